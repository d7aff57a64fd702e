/*
 * Starts a new profile at a chosen level and hands out goods. Set keeps the level until the
 * new-profile event, whose handler writes it into the profile and puts off the goods, the lessons
 * and OnReached until the player has loaded. Give serves for single items too, and makes room
 * before it adds.
 */
#include "app/StartingLevel.h"

#include "economy/experience/PlayerExperience.h"
#include "quests/steps/Tutorials.h"
#include "state/items/ItemDatabase.h"

namespace StartingLevel {

namespace {

// Enough for a few recipes and any one repair, and room for some harvests beside it.
constexpr double GoodsOfAKind = 10, SpareRoom = 40;

int wanted = 0;

// Stops when the storage has the room or can't grow further, so the room isn't certain.
void MakeRoom(ItemStorage& storage, double room) {
    while (storage.Room() < room && storage.Size().CanUpgrade()) storage.SetStorageLevel(storage.StorageLevel() + 1);
}

void GiveMeans(int level) {
    PlayerItems& items = *PlayerItems::Current();
    // Level 5 gets 1000 + 200 * 25 = 6000 coins and 50 + 50 = 100 gems.
    Give(Item::CoinID(), 1000 + 200 * level * level);
    Give(Item::GemID(), 50 + 10 * level);
    for (const ItemData* kind : ItemDatabase::Instance())
        if (kind->Level <= level && !items.GetStorage(kind->id).Unlimited()) Give(kind->id, GoodsOfAKind);
    // Comes after the goods, so that the spare room is what is left beside them.
    for (ItemStorage* storage : items.Storages()) MakeRoom(*storage, SpareRoom);
}

// The level is read like a saved one, so nothing takes it for a level-up.
void WriteLevel(Player& player, ProfileDictionary& profile) {
    // Back to 0 at once, so the level serves one profile only.
    const int level = std::exchange(wanted, 0);
    if (!level) return;
    profile[ProfileKey::Level] = ToText(level);
    player.WhenLoaded(&player, [level] {
        GiveMeans(level);
        Tutorials::PassLessonsBelow(level);
        OnReached(level);
    });
}

}

void Set(int level) {
    if (level < 1 || level > PlayerExperience::Maxlevel())
        throw std::invalid_argument(Format("The levels go from 1 to {0}", PlayerExperience::Maxlevel()));
    wanted = level;
    Player::OnNewProfile.AddOnce<&WriteLevel>();
}

void Give(int itemId, double count, DisplayType display) {
    PlayerItems& items = *PlayerItems::Current();
    MakeRoom(items.GetStorage(itemId), count);
    items.AddItem(itemId, count, nullptr, ProcessMethod::NoCheck, display);
}

}
