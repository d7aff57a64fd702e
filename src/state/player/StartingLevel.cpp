/*
 * Hands the local player coins, gems and goods to suit a level, enlarging storages first. The
 * player's PlayerItems must exist already, as it is used unchecked.
 */
#include "state/player/StartingLevel.h"

#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"

namespace StartingLevel {

// Goes up level by level and stops at the last upgrade, so the room may still fall short.
static void MakeRoom(ItemStorage& storage, double room) {
    while (storage.Room() < room && storage.Size().CanUpgrade()) storage.SetStorageLevel(storage.StorageLevel() + 1);
}

void Give(int itemId, double count, DisplayType display) {
    PlayerItems& items = *PlayerItems::Current();
    MakeRoom(items.GetStorage(itemId), count);
    items.AddItem(itemId, count, nullptr, ProcessMethod::NoCheck, display);
}

void GiveMeans(int level) {
    // Enough for a few recipes and any one repair, and room for some harvests beside it.
    constexpr double goodsOfAKind = 10, spareRoom = 40;
    PlayerItems& items = *PlayerItems::Current();
    // At level 5 that is 1000 + 200 * 25 = 6000 coins, and 100 gems below.
    Give(Item::CoinID(), 1000 + 200 * level * level);
    Give(Item::GemID(), 50 + 10 * level);
    for (const ItemData* kind : ItemDatabase::Instance())
        if (kind->Level <= level && !items.GetStorage(kind->id).Unlimited()) Give(kind->id, goodsOfAKind);
    // Comes last, since the goods have taken up room by now.
    for (ItemStorage* storage : items.Storages()) MakeRoom(*storage, spareRoom);
}

}
