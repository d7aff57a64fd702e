/*
 * Works out price, reward and unlock time from formulas, unless the area brings its own.
 * ArgumentsFor counts anew at each call, from the AreaManager's open areas and those in progress,
 * so the price and time of one area can change as the player expands. Without a manager both
 * totals are zero.
 */
#include "world/areas/AreaInfoBySize.h"

#include "engine/object/Fields.h"
#include "world/areas/AreaManager.h"

FIELDS(AreaInfoBySize, areaPrice, UnlockTime, areaReward)

float AreaInfoBySize::TotalSpaceUnlocked() {
    float space = 0;
    // Areas open by default add nothing to T, though ArgumentsFor counts them in C.
    if (const AreaManager* manager = AreaManager::Instance())
        for (const Area* area : manager->AreasUnlocked)
            if (!area->UnlockedByDefault) space += area->Space();
    for (const Area* area : AreaManager::AreasInProgress()) space += area->Space();
    return space;
}

std::array<Expression::Arg, 3> AreaInfoBySize::ArgumentsFor(const Area& area) {
    const AreaManager* manager = AreaManager::Instance();
    size_t count = (manager ? manager->AreasUnlocked.size() : 0) + AreaManager::AreasInProgress().size();
    return {{{"C", count}, {"S", area.Space()}, {"T", TotalSpaceUnlocked()}}};
}

AreaInfoController::Items AreaInfoBySize::GetAreaPrice(const Area& area, const Items& customPrice) const {
    if (HasAny(customPrice)) return customPrice;
    ItemList price = ItemDynamic::AsItems(areaPrice, ArgumentsFor(area));
    // A formula may give zero or less; such an item drops out of the price.
    std::erase_if(price, [](const Item& item) { return !(item.Count() > 0); });
    return price;
}

AreaInfoController::Items AreaInfoBySize::GetAreaReward(const Area& area, const Items& customReward) const {
    if (HasAny(customReward)) return customReward;
    return ItemDynamic::AsItems(areaReward, {{"S", area.Space()}});
}

int AreaInfoBySize::GetAreaUnlockTime(const Area& area, int customTime) const {
    // Zero is a custom time too; only a negative one asks the formula. With S = 100 and T = 500
    // the default gives (100 + 10) * 180 = 19800 seconds.
    return customTime >= 0 ? customTime : TruncateTo(UnlockTime.Evaluate(ArgumentsFor(area)));
}
