#pragma once

#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialPrefab.h"
#include "support/PlayerTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Notes "+name" as it begins and "-name" as it ends, and waits unless it is instant.
class Probe : public TutorialCondition {
    OBJECT(Probe, TutorialCondition)
public:
    using TutorialCondition::EnableUpdate;
    bool instant = false;
    std::function<void()> onBegin, onEnd;
    int updates = 0;

private:
    void Begin() override;
    void StageUpdate() override { ++updates; }
    void End() override;
};

// A linear branch whose hooks the test fills.
class OpenBranch : public TutorialPrefab {
    OBJECT(OpenBranch, TutorialPrefab)
public:
    using TutorialPrefab::StateRes;
    bool continueOnEmpty = true;
    std::function<void()> onBegin = [] {};
    std::function<StateRes()> onLast = [] { return StateRes::Continue; };

private:
    bool ContinueOnEmpty() const override { return continueOnEmpty; }
    void OnBegin() override { onBegin(); }
    StateRes OnStageChangedLast() override { return onLast(); }
};

class StepsTest : public PlayerTest {
public:
    static inline std::vector<std::string> heard;

protected:
    // A letter is a probe that waits, with "!" an instant one; ( ) is a linear branch, [ ] a parallel one, and a letter
    // before a bracket names it: "a L(b! c) P[(d) (e)]".
    static std::string Steps(std::string_view outline);
    // With a loaded player. Further steps, as JSON, follow those of the outline.
    TutorialBase& Runner(std::string_view outline, std::string_view more = "");
    template <class T = Probe> T& Step(std::string_view name) { return *TreeChild(name).GetComponent<T>(); }
    // Since the last call.
    static std::string Heard();

    Ref<TutorialBase> runner;

private:
    SceneObject& TreeChild(std::string_view name);
};
