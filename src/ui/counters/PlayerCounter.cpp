/*
 * Turns changes of the current player's items into calls on a ResourceIndicator. Item, load and
 * level events lead to ReadTotal, which asks the subclass for the maximum and the total. A gain
 * then starts an animation keyed by this component, which Climb steps through; other changes go
 * through Follow.
 */
#include "ui/counters/PlayerCounter.h"

#include "engine/object/Fields.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"
#include "ui/counters/ResourceIndicator.h"

FIELDS(PlayerCounter)

static constexpr int MostSteps = 8;
static constexpr float StepSeconds = 0.06f;

static bool IsPlayerLoaded() { return Player::Current() && Player::Current()->Loaded(); }

// It listens to the changes themselves, not to the moments to show them: those may be held back for good.
void PlayerCounter::OnWake() {
    indicator = &GetObject().GetOrAddComponent<ResourceIndicator>();
    Player::OnLoadFinished.Add<&PlayerCounter::OnLoadFinished>(this);
    Player::OnLevelUp.Add<&PlayerCounter::Follow>(this);
    PlayerItems::ItemsUpdatedEventGlobal.Add<&PlayerCounter::OnItemsUpdated>(this);
    if (IsPlayerLoaded()) indicator->Init(ReadTotal());
}

void PlayerCounter::OnDisable() {
    StopAllRoutines();
    // With its routine stopped the key would get no more steps, so it is ended here and the
    // indicator jumps to its target.
    if (indicator) indicator->AnimationEnd(*this);
}

void PlayerCounter::OnLoadFinished(Player& player, bool) {
    if (Player::IsCurrent(&player) && player.Loaded()) indicator->Init(ReadTotal());
}

double PlayerCounter::ReadTotal() {
    const PlayerItems& items = *PlayerItems::Current();
    if (auto limit = Limit(items)) indicator->SetMax(*limit);
    return Total(items);
}

void PlayerCounter::Follow() {
    if (!IsPlayerLoaded()) return;
    // A climb in progress keeps its steps and only gets a new goal, which the steps left share
    // out.
    if (indicator->IsRunning(*this)) indicator->SetTargetValue(ReadTotal(), 0);
    else indicator->SetValue(ReadTotal(), true);
}

void PlayerCounter::OnItemsUpdated(Player& player, int id, double difference) {
    if (!Player::IsCurrent(&player) || !player.Loaded() || !Counts(*PlayerItems::Current(), id)) return;
    if (difference <= 0 || !IsActiveAndEnabled() || indicator->IsRunning(*this)) return Follow();
    // A gain of 2.5 climbs in 3 steps, one of 500 in 8.
    indicator->AnimationStart(*this, ReadTotal(), std::min(CeilTo(difference), MostSteps));
    // The last Climb may still be in its closing wait; it would find the new key running and take
    // steps too.
    StopAllRoutines();
    StartRoutine(Climb());
}

Routine PlayerCounter::Climb() {
    while (indicator->IsRunning(*this)) {
        indicator->AnimationStep(this);
        co_await Seconds(StepSeconds);
    }
}
