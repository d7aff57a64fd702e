/*
 * Measures what a player lacks for a level, from the level table and the experience he holds.
 */
#include "economy/experience/PlayerExperienceHelper.h"

#include "economy/experience/PlayerExperience.h"

static double ExperienceOf(const Player& player) { return PlayerItems::Get(&player)->ItemCount(Item::ExperienceID()); }

namespace PlayerExperienceHelper {

double ExpNeedToLevel(const Player& player) { return ExpNeedToLevel(player, player.Level() + 1); }

double ExpNeedToLevel(const Player& player, int level) {
    // With needs of 300 and 400 for levels 3 and 4, a player at level 3 who holds 250 lacks 450
    // for level 5.
    return std::max(PlayerExperience::ExpBetweenLevels(player.Level(), level) - ExperienceOf(player), 0.0);
}

void LevelUp(Player& player) {
    // Items come whole, and rounding down would leave him just short.
    double lack = std::ceil(ExpNeedToLevel(player));
    PlayerItems::Get(&player)->AddItem(Item::ExperienceID(), lack, nullptr, ProcessMethod::NoCheck);
}

int LevelQuater(const Player& player) {
    constexpr int last = 3;
    double quarter = PlayerExperience::ExpAtLevel(player.Level()) / 4;
    // Holding 250 of 400 gives 2.5, so quarter 2. A need of 0 counts as the last quarter.
    return quarter > 0 ? Clamp(TruncateTo(ExperienceOf(player) / quarter), 0, last) : last;
}

}
