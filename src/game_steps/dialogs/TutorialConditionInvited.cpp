/*
 * Waits for a calm stretch at home, then shows the invitation, or completes if there is no text.
 * StageUpdate measures the calm, takes the invitation away when it breaks and asks again when it
 * returns. The shared asking tells whose invitation is up: it holds back a second asker with a
 * text, and lets OnAccepted and End act only for the owner.
 */
#include "game_steps/dialogs/TutorialConditionInvited.h"

#include "camera/ExShow.h"
#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "game_steps/dialogs/UIInvitation.h"
#include "presentation/effects/AudioController.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"
#include "ui/drops/AttractedParticles.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "world/map/Map.h"

FIELDS(TutorialConditionInvited, Text)
CONSTANTS(TutorialConditionInvited, Name)

void TutorialConditionInvited::Begin() {
    hasAsked = false;
    calmSeconds = 0;
    Listen<&Self::OnAccepted>(UIInvitation::OnAccepted);
    EnableUpdate();
}

void TutorialConditionInvited::StageUpdate() {
    // Several windows may have waited for the same calm, and she doesn't come up under a finger.
    // Once he has seen her, she is back as soon as what came between is over: whoever plays fast rests no longer.
    constexpr float momentAgain = 0.3f;
    const float moment = hasAsked ? momentAgain : 1;
    const bool isTouching = Input::PointerHeld(), isCalm = IsCalm();
    const bool isGaining = !hasAsked && AttractedParticles::TotalParticles() > 0;
    // Any break starts the count anew: a touch after 0.9 seconds of the first wait costs another
    // full second.
    calmSeconds = isCalm && !isTouching && !isGaining ? calmSeconds + Clock::Delta() : 0;
    // A touch or flying particles only reset the count; an invitation already up stays until the
    // calm itself is lost.
    if (!isCalm) return End();
    if (calmSeconds < moment) return;
    // Reached again on each update while the calm lasts, so Show is repeated and a missing
    // invitation window is simply tried again.
    if (Text.IsAssigned()) Ask();
    else Complete();
}

bool TutorialConditionInvited::IsCalm() {
    auto isOther = [&](const Tutorial* lesson) { return lesson && lesson != Root() && !lesson->IsWeak(); };
    return Player::IsAtHome() && !(Text.IsAssigned() && asking && asking != this) && !GUIManager::AnyWindowsOpened() &&
           !GUIManager::IsAnyUIHidden() && !UITutorialInterface::IsOpen() && !Map::IsDragging() && !ExShow::IsOn() &&
           InputRestrictions::GetRestrictions() == InputRestrictions::Restrictions::None &&
           std::ranges::none_of(Tutorials::ActiveTutorials(), isOther);
}

void TutorialConditionInvited::Ask() {
    UIInvitation* invitation = UIInvitation::Instance();
    if (!invitation) return;
    if (!std::exchange(hasAsked, true)) AudioController::Play("shine_short");
    asking = this;
    invitation->Show(Text);
}

void TutorialConditionInvited::OnAccepted() {
    if (asking == this) Complete();
}

void TutorialConditionInvited::End() {
    if (asking != this) return;
    asking = nullptr;
    if (UIInvitation* invitation = UIInvitation::Instance()) invitation->Hide();
}
