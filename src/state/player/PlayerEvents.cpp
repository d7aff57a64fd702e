/*
 * Passes loads and level-ups on to the statistics, for the local player alone, as friends' players
 * raise the same events. A level-up sets the new level before it sends the event.
 */
#include "state/player/PlayerEvents.h"

#include "services/statistics/Statistics.h"
#include "state/player/Player.h"

static void OnLoaded(Player& player, bool) {
    if (Player::IsCurrent(&player)) Statistics::SetPlayerLevel(player.Level());
}

// Coming back from a friend is no login.
static void OnLoadFinished(Player& player, bool first) {
    // The event also comes after a failed load; Loaded() is false then, and neither FIRST nor
    // LOGIN is sent.
    if (Player::IsCurrent(&player) && player.Loaded() && first)
        Statistics::SetEvent(player.IsNewProfile() ? StatEvent::FIRST : StatEvent::LOGIN);
}

static void OnLevelUp(Player& player) {
    if (!Player::IsCurrent(&player)) return;
    Statistics::SetPlayerLevel(player.Level());
    Statistics::SetEvent(StatEvent::LEVEL, ToText(player.Level()));
}

void PlayerEvents::Init() {
    Player::OnLoaded.AddOnce<&OnLoaded>();
    Player::OnLoadFinished.AddOnce<&OnLoadFinished>();
    Player::OnLevelUp.AddOnce<&OnLevelUp>();
}
