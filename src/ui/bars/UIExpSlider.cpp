/*
 * Carries a count across level borders: the base's count draws through SetValue, which calls
 * LevelUp at the maximum, and LevelUp begins a new count for the next level while the shown level
 * is behind the player's.
 */
#include "ui/bars/UIExpSlider.h"

#include "economy/experience/PlayerExperience.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "state/player/Player.h"

FIELDS(UIExpSlider, levelText, maxText)

static int PlayerLevel() { return Player::Current() ? Player::Current()->Level() : 1; }

static double HeldExperience() {
    return Player::Current() ? PlayerItems::Current()->ItemCount(Item::ExperienceID()) : 0;
}

bool UIExpSlider::IsMaxed() { return instance && instance->maxValue <= instance->valueCurrent; }
bool UIExpSlider::IsUpdating() { return instance && instance->UIValueSlider::IsUpdating(); }

void UIExpSlider::Refresh() {
    if (instance) instance->LevelUp();
}

void UIExpSlider::Init(double value) {
    // Set reads the level through SetTargetValue, so it has to be right before that call.
    level = PlayerLevel();
    Set(value, PlayerExperience::MaxExp(), true);
}

void UIExpSlider::SetTargetValue(double) {
    UIValueSlider::SetTargetValue(HeldExperience() + PlayerExperience::ExpBetweenLevels(level, PlayerLevel()));
}

void UIExpSlider::SetValue(double value) {
    UIValueSlider::SetValue(value);
    if (maxValue >= 0 && value >= maxValue) LevelUp();
    else ShowLevel();
}

void UIExpSlider::LevelUp() {
    if (level >= PlayerLevel()) return ShowLevel();
    // Both changes must come before Set: the count starts from valueCurrent, and its target and
    // maximum depend on the level.
    valueCurrent = 0;
    ++level;
    Set(HeldExperience(), PlayerExperience::ExpAtLevel(level), false);
    ShowLevel();
    PlayerExperience::LevelUpAnimationFinished(level);
}

// Without a level table the maximum is negative, and the caption stays.
void UIExpSlider::ShowLevel() {
    if (levelText) levelText->SetText(ToText(level));
    if (!maxText) return;
    const bool full = maxValue >= 0 && maxValue <= valueCurrent;
    maxText->GetObject().SetActive(full);
    SetActiveCount(!full);
}

void UIExpSlider::AnimationFinish() {
    UIValueSlider::AnimationFinish();
    // The base reports the end before its last drawing, and it is that drawing which may raise the
    // level. A count that ends at a border is therefore still behind here and raises no event.
    if (level == PlayerLevel()) OnAnimationEnd();
}
