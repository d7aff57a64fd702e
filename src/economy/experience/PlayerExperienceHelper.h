#pragma once

class Player;

namespace PlayerExperienceHelper {

// What he still lacks for that level, or for his next; never below 0.
double ExpNeedToLevel(const Player& player);
double ExpNeedToLevel(const Player& player, int level);
// Gives him just that.
void LevelUp(Player& player);
// In which quarter of his level he stands, from 0 to 3.
int LevelQuater(const Player& player);

}
