#pragma once

#include "engine/object/Event.h"
#include "engine/object/Task.h"
#include "state/items/Item.h"

class GamePromo;

// What the player gets for installing promoted games that he has clicked.
namespace BannerReward {

using Games = std::vector<Ref<GamePromo>>;

// The player has closed the dialog that shows a reward.
inline Event<> RewardsCollected;

// Those that are found on the device for the first time, and those that were found before and are yet to be paid.
Task<Games> CheckInstalledGames(Games games);
// True when a reward is on its way; it waits until the interface is free.
Task<bool> TryReward(Games games, ItemList reward);
ItemList Multiply(const ItemList& items, int factor);
void Reward(const ItemList& items, const std::string& gameList);

}
