#pragma once

#include "state/profile/ProfileDictionary.h"

// What the local player has, as lines that a failing test can show. None of it is read from what is saved.
namespace Holdings {

using Lines = std::multiset<std::string>;

// The level, the storages' levels and what is in them.
Lines Goods();
// Each with its place; one that is being moved with the place that it came from, and an animal with its yard's.
Lines Buildings();
// Each building's waiting places, jobs and products.
Lines Work();
// All that the sections would save now.
ProfileDictionary Profile();
// Each value of its goods, orders, quests, lessons, land and rooms, with the way to it.
Lines Told(const ProfileDictionary& profile);
// These end by themselves in a moment, also while the clock stands still.
bool IsAJobDue();
bool IsATentOpening();
// It waits for a tap, and a load opens it without.
bool IsLandCleared();
// One could begin, and waits for a lesson or for a new level's celebration. A load waits for neither.
bool IsAQuestDue();
// Of a quest that claims by itself. It waited for room, or for a window to close, and a load tries again. Or it is
// claimed, and the quest is about to end.
bool IsARewardDue();

// Whatever must never be: a count below zero, two buildings on one cell, an animal without a yard.
Lines Faults();

}
