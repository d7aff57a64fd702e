#pragma once

#include "camera/GameCamera.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialStage.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"

class ComponentJobQueueData;

// Scripts on a map with the guide's panel and bubbles. Three entities stand there, whose views are named:
// A, a "hut" at (4, 0, 0); B, a "hut" at (-6, 0, -3); C, a "kiosk" at (-1, 0, 8). Huts are of the category "homes".
class ScriptTest : public MapObjectTest {
protected:
    void SetUp() override;

    // Each entry is one step's members. The newest tutorial is kept in script; Run also begins it.
    Tutorial& Write(const std::vector<std::string>& steps, std::string_view name = "script");
    Tutorial& Run(const std::vector<std::string>& steps, std::string_view name = "script");
    template <class T = TutorialStage> T& StepAt(size_t index) const {
        return dynamic_cast<T&>(*script->Stages.at(index));
    }
    // Completes the step that holds the script.
    void GoOn() const { script->CurrentStage()->Complete(); }
    // Runs the steps on these targets, between two pauses of which the first is over when this returns.
    void Try(std::vector<std::string> steps, const TargetList& targets = {}, const UITargetList& objects = {});
    bool IsThrough() const { return script->StageIndex() == std::ssize(script->Stages) - 1; }
    // The entity targets, then each of the others behind a bar; "-" is an empty entry.
    std::string Chosen() const;
    static bool MayTap(const EntityBase& entity);
    static ComponentJobQueueData& Jobs(const EntityBase& entity);

    // Steps of the kinds "tutorialAction…" and "tutorialCondition…".
    static std::string Action(std::string_view kind, std::string_view members = "");
    static std::string Condition(std::string_view kind, std::string_view members = "");
    // A step that makes the widget "knob" the target.
    static std::string Knob();
    static inline const std::string Pause = R"("tutorialActionPause": {})";
    static inline const std::string Huts = R"("tutorialActionSetTarget": { "kinds": ["hut"] })";
    static inline const std::string Kiosk = R"("tutorialActionSetTarget": { "kinds": ["kiosk"] })";
    static inline const std::string Restrict = R"("tutorialActionCtrl": {})";

    Ref<Tutorial> script;
    Ref<EntityBase> a, b, c;
};
