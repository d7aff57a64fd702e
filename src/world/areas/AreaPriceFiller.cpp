/*
 * Walks the table of an AreaInfoByOrder, changing it in place, and stops at the first row that
 * can't take both kinds.
 */
#include "world/areas/AreaPriceFiller.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/items/ItemData.h"
#include "world/areas/AreaInfoByOrder.h"

FIELDS(AreaPriceFiller, areaController, price, reward)
METHODS(AreaPriceFiller, Fill)

void AreaPriceFiller::Fill() {
    if (!areaController) return Log::Error("It has no areaController", this);
    auto setFirst = [](const ItemList& items, const ItemData* kind) {
        if (items.empty() || !items.front()) return false;
        items.front().SetData(kind);
        return true;
    };
    for (size_t row = 0; row < areaController->OrderedInfo.size(); ++row) {
        const auto& info = areaController->OrderedInfo[row];
        // Empty slots are passed over. An error at row 2 leaves rows 0 and 1 changed and the later
        // ones untouched; if only the reward is missing, that row's price has already changed.
        if (info && !(setFirst(info->Price, price) && setFirst(info->Rewards, reward)))
            return Log::Error(Format("Row {0} has an empty price or reward", row), this);
    }
}
