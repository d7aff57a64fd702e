#pragma once

#include "economy/boosters/BoosterType.h"

class BoosterSettings;
class VirtualGood;

// Which boosters a bundle of the bank grants.
namespace ExVIP {

std::vector<BoosterSettings*> GetBoosters(const VirtualGood& good);
bool GotBooster(const VirtualGood& good, BoosterType type);
inline bool GotBooster(const VirtualGood& good) { return !GetBoosters(good).empty(); }
// The player has all that its boosters can be: he would pay for its items alone.
bool IsOwned(const VirtualGood& good);

}
