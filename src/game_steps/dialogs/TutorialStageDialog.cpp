/*
 * Shows one line of speech and decides whether the script waits for Next. Begin settles on bubble
 * or panel, and the object that shows the line is let through the input restrictions while the
 * step waits. If nothing can show it, the step completes, so the script doesn't hang. Closing
 * earlier lines can advance the script, so the phase noted at the start is compared again after
 * such calls.
 */
#include "game_steps/dialogs/TutorialStageDialog.h"

#include "camera/InputRestrictions.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "ui_widgets/guide/BubbleDialog.h"

FIELDS(TutorialStageDialog, Text, data, HideNextButton, Position, DoNotWait, CloseOnAnyClick, SpeakerObject)
CONSTANTS(TutorialStageDialog, Name)

template <class T> static T* FirstThatExists(const std::vector<Ref<T>>& targets) {
    // Passes over empty references: if the first target is gone, the second is taken.
    auto first = std::ranges::find_if(targets, &Ref<T>::Get);
    return first == targets.end() ? nullptr : first->Get();
}

std::string TutorialStageDialog::Autoname() const {
    return Text.IsAssigned() ? "Dialog: " + Text.tag : Base::Autoname();
}

// Taking an earlier line away runs what waited for it, which may move this script on or end it.
void TutorialStageDialog::Begin() {
    using enum UITutorialInterface::TutorialPosition;
    const uint32_t begun = Phase();
    if (Position == OverHead) {
        UITutorialInterface::Hide(true);
        if (!UITutorialInterface::IsMapInSight() || BubbleDialog::IsMetOnlyInWindows(SpeakerObject)) Position = TopLeft;
    }
    SceneObject* shown = Position == OverHead ? ShowInBubble() : ShowInPanel();
    if (!IsStillIn(begun)) return;
    if (shown && Waits()) InputRestrictions::Allow(this, InputRestrictions::Restrictions::None, *shown);
    else Complete();
}

void TutorialStageDialog::End() { InputRestrictions::Disallow(this); }

SceneObject* TutorialStageDialog::SpeakerTemplate() const { return SpeakerObject ? SpeakerObject->Prefab() : nullptr; }

EntityBase* TutorialStageDialog::SpeakingEntity() {
    // For a speaker met only in windows the targets are ignored, and ShowInPanel falls back to the
    // prefab.
    EntityBase* first = BubbleDialog::IsMetOnlyInWindows(SpeakerObject) ? nullptr : FirstThatExists(Targets());
    return first ? BubbleDialog::GetTarget(first, SpeakerTemplate()) : nullptr;
}

// A line may outlive its turn, and then must not complete a later one.
Callback<> TutorialStageDialog::NextOfThisTurn() {
    if (DoNotWait) return {};
    // The phase is the one in which the line was shown: shown in phase 4 and tapped in phase 5, it
    // does nothing.
    return {this, [this, begun = Phase()] {
                if (IsStillIn(begun)) OnNext();
            }};
}

SceneObject* TutorialStageDialog::ShowInBubble() {
    auto showAt = [this](auto* speaker) {
        return BubbleDialog::Show(speaker, Root(), Line(), CloseOnAnyClick, !HideNextButton, NextOfThisTurn());
    };
    BubbleDialog* bubble = nullptr;
    // A speaking entity goes before any widget, which is tried only when there is none.
    if (EntityBase* speaker = SpeakingEntity()) bubble = showAt(speaker);
    else if (SceneObject* widget = FirstThatExists(UITargets()))
        bubble = showAt(widget->GetComponentBelow<BubbleNode>());
    return bubble ? &bubble->GetObject() : nullptr;
}

SceneObject* TutorialStageDialog::ShowInPanel() {
    const uint32_t begun = Phase();
    BubbleDialog::Hide(Root());
    // Null doesn't make Begin complete here, as its own phase check fails too.
    if (!IsStillIn(begun)) return nullptr;

    Object* character = SpeakingEntity();
    if (!character) character = SpeakerTemplate();
    if (HideNextButton) UITutorialInterface::Show(Line(), {}, Position, false, character);
    else UITutorialInterface::Show(Line(), NextOfThisTurn(), Position, DoNotWait, character, CloseOnAnyClick);
    // An open panel is the sign that the line is up; otherwise Begin gets null and completes.
    if (!UITutorialInterface::IsOpen()) return nullptr;

    // A line that any tap dismisses may be the script's last word, and outlives it.
    if (Root() && (HideNextButton || !DoNotWait)) UITutorialInterface::HideWith(*Root());
    return &WindowBase::FindElement<UITutorialInterface>()->GetObject();
}
