#pragma once

#include "state/items/PlayerItems.h"
#include "support/GameTest.h"

// The game with a local player, whose profile goes through the real archive on the disk. Whatever the village's
// data says, the player starts with nothing, has no level table, boosters, quests or achievements, and these storages:
//   "barn" for goods, "silo" for crops: 100 each, and 50 more for each of 3 levels at 10, 20 and 30 coins;
//   "wallet" for currencies and unique kinds, unlimited.
class PlayerTest : public GameTest {
protected:
    PlayerTest();

    // Before the start. Adds an item kind, in place of the village's of that name, and gives its id.
    // Members as in its file: R"("BasicPrice": 5, "Level": 2)".
    int ItemKind(std::string_view name, std::string_view category = "goods", std::string_view members = "");
    // A scene of the player and these further children: R"({ "use": "Map" }, { … })".
    // Runs until the profile has loaded.
    Player& StartPlayer(std::string_view moreInScene = "");

    static Player& Me() { return *Player::Current(); }
    static PlayerItems& Items() { return *PlayerItems::Current(); }
    static int ItemId(std::string_view name);
    static Item Stack(std::string_view name, double count) { return Item(ItemId(name), count); }
    // Also beyond the capacity.
    static void Give(std::string_view name, double count);
    static double Count(std::string_view name) { return Items().ItemCount(ItemId(name)); }

    // Saves, and loads the same player again from the disk.
    static void SaveAndReload();
    // The game quits, time passes, and it starts again: every object of the scene is a new one afterwards.
    static void Restart(double secondsClosed = 0);
    // The two halves of that, for a test that touches the stored files in between. Opening tolerates a failed load.
    static void CloseGame();
    static void OpenGame();
    // Saves, and gives what the disk then holds of a section.
    static JsonObject SavedSection(std::string_view key);
    // Loads the local player from the present profile with some of its texts replaced.
    static void LoadWith(const ProfileDictionary& replaced);

    // Shows the farm of another profile, as a visit does, and comes back.
    static Player& VisitFriend(ProfileDictionary profile = {}, std::string_view userId = "");
    static void ReturnHome();

    static void Await(const RoutineHandle& load);

private:
    int nextItemId = 30'000;
};
