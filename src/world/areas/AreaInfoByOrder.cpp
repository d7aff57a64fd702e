/*
 * Sets an area's terms by how many areas the player has paid for so far. Level, price, reward and
 * time all go through CurrentInfo, which works out the row afresh from the AreaManager's counts at
 * each call. No position is stored here, so the answers move on as soon as those counts do.
 */
#include "world/areas/AreaInfoByOrder.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "world/areas/AreaManager.h"

FIELDS(AreaInfoByOrder, LevelNeededTag, OrderedInfo)
FIELDS(AreaInfoByOrder::UnlockInfo, Level, UnlockTime, Price, Rewards)

const AreaInfoByOrder::UnlockInfo* AreaInfoByOrder::CurrentInfo() const {
    const AreaManager* manager = AreaManager::Instance();
    if (!manager || OrderedInfo.empty()) return nullptr;
    // Areas open from the start are taken off: 5 open, 1 in progress and 3 by default give 3, the
    // fourth row. With only two rows the clamp gives 1, the last.
    int paidFor =
        int(manager->AreasUnlocked.size() + AreaManager::AreasInProgress().size()) - manager->UnlockedByDefaultCount();
    const auto& row = OrderedInfo[size_t(Clamp(paidFor, 0, int(OrderedInfo.size()) - 1))];
    return row ? &*row : nullptr;
}

std::optional<std::string> AreaInfoByOrder::GetAreaUnlockable(const Area&) const {
    const UnlockInfo* info = CurrentInfo();
    if (!info || Player::Current()->Level() >= info->Level) return std::nullopt;
    return LevelNeededTag.Get(info->Level);
}

AreaInfoController::Items AreaInfoByOrder::CurrentList(ItemList UnlockInfo::*list, const Items& custom) const {
    const UnlockInfo* info = CurrentInfo();
    // Without a row the list is empty, even when the area has a custom one. A custom list counts
    // only if it has items.
    return !info ? ItemList() : HasAny(custom) ? *custom : info->*list;
}

AreaInfoController::Items AreaInfoByOrder::GetAreaPrice(const Area&, const Items& customPrice) const {
    return CurrentList(&UnlockInfo::Price, customPrice);
}

AreaInfoController::Items AreaInfoByOrder::GetAreaReward(const Area&, const Items& customReward) const {
    return CurrentList(&UnlockInfo::Rewards, customReward);
}

int AreaInfoByOrder::GetAreaUnlockTime(const Area&, int) const {
    const UnlockInfo* info = CurrentInfo();
    return info ? info->UnlockTime : 0;
}
