#pragma once

#include "core/language/StringLocale.h"
#include "quests/steps/TutorialStage.h"
#include "ui_widgets/guide/UITutorialInterface.h"

class EntityData;

// A line of speech: in a bubble over the speaker, or in the guide's panel. While it waits for Next, that takes touches
// whatever is restricted.
class TutorialStageDialog : public TutorialAction {
    OBJECT(TutorialStageDialog, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/Dialog";

    StringLocale Text;
    std::vector<std::string> data;  // for the text's placeholders
    bool HideNextButton = false;    // nothing is waited for, and only the script takes the line away
    // OverHead needs a target. Once a window has been in its way, it is TopLeft for good.
    UITutorialInterface::TutorialPosition Position = UITutorialInterface::TutorialPosition::OverHead;
    bool DoNotWait = false;
    bool CloseOnAnyClick = false;
    Ref<EntityData> SpeakerObject;

    void OnNext() { Complete(); }

    std::string Autoname() const override;
    int GetCost() const override { return Waits() ? 1 : 0; }
    void OnDestroy() override { End(); }

protected:
    void Begin() override;
    void End() override;

private:
    bool Waits() const { return !HideNextButton && !DoNotWait; }
    std::string Line() const { return Language::GetWith(Text.tag, data); }
    SceneObject* SpeakerTemplate() const;
    EntityBase* SpeakingEntity();
    Callback<> NextOfThisTurn();
    // Both give what shows the line, or null when nothing can.
    SceneObject* ShowInBubble();
    SceneObject* ShowInPanel();
};
