/*
 * Compares the player's level at the start and again on an event: the end of the bar's animation,
 * or the level-up itself, as WaitForAnimation chooses.
 */
#include "game_steps/progress/TutorialConditionOnLevel.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "ui/bars/UIExpSlider.h"

FIELDS(TutorialConditionOnLevel, Level, WaitForAnimation)
CONSTANTS(TutorialConditionOnLevel, Name)

bool TutorialConditionOnLevel::IsReached() const { return Player::Current()->Level() >= Level; }

void TutorialConditionOnLevel::Begin() {
    // A level reached before the step began completes it without waiting for the bar.
    if (IsReached()) Complete();
    else if (WaitForAnimation) Listen<&Self::OnAnimationEnd>(UIExpSlider::OnAnimationEnd);
    else Listen<&Self::OnLevelUp>(Player::OnLevelUp);
}

void TutorialConditionOnLevel::OnLevelUp(Player& player) {
    if (Player::IsCurrent(&player) && IsReached()) Complete();
}

void TutorialConditionOnLevel::OnAnimationEnd() {
    // An animation that ends doesn't prove the level by itself.
    if (IsReached()) Complete();
}
