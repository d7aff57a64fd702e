#pragma once

#include "economy/boosters/BoosterType.h"

class BoosterSettings;
class VirtualGood;

// Which boosters a bundle of the bank grants.
namespace ExVIP {

std::vector<BoosterSettings*> GetBoosters(const VirtualGood& good);
bool GotBooster(const VirtualGood& good, BoosterType type);
inline bool GotBooster(const VirtualGood& good) { return !GetBoosters(good).empty(); }

}
