/*
 * Starts a scene tutorial by its AutoStart rule once the local player is loaded, and reports each
 * start and stop to Tutorials, which keeps the play counts.
 */
#include "quests/steps/Tutorial.h"

#include "engine/object/Fields.h"
#include "quests/steps/Tutorials.h"

FIELDS(Tutorial, SavegameKey, AutoStart, level)

void Tutorial::OnEnable() {
    Player::OnAfterLoaded.AddOnce<&Tutorial::OnLoad>(this);
    existing.push_back(this);
    TutorialBase::OnEnable();
}

void Tutorial::OnDisable() {
    Player::OnAfterLoaded.Remove<&Tutorial::OnLoad>(this);
    std::erase(existing, this);
}

void Tutorial::OnLoad(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    if (AutoStart == AutoStartType::EveryTime || (AutoStart == AutoStartType::Once && Tutorials::PlayCount(this) == 0))
        Begin();
}

void Tutorial::TryBegin() {
    if (!IsPlaying() && Player::Current()) OnLoad(*Player::Current(), false);
}

bool Tutorial::IsPlaying() const { return TutorialBase::IsPlaying() || Tutorials::IsPlaying(this); }

void Tutorial::SetIsWeak(bool value) {
    // Corrects the count of a run under way: at 3, turning weak makes it 2, and turning back makes
    // it 3 again. It comes before the base call, which changes what IsWeak answers.
    if (value != IsWeak() && Tutorials::IsPlaying(this))
        Tutorials::PlayeCountSet(*this, Tutorials::PlayCount(this) + (value ? -1 : 1));
    TutorialBase::SetIsWeak(value);
}

void Tutorial::OnBegin() {
    // The scene outlives loads, and branches would pass over what an earlier run has completed.
    ResetStages();
    OnGlobalTutorialBegin(SavegameKey);
    // A listener to the event above may have stopped the run already, and then it must not be
    // recorded as begun.
    if (TutorialBase::IsPlaying()) Tutorials::Begin(*this);
}

void Tutorial::OnStop() {
    OnGlobalTutorialEnd(SavegameKey);
    Tutorials::Stop(*this);
}
