/*
 * Turns the state of the scene's areas into a list of entries and back. Serialize writes the index
 * of an open area, and two times more for one in progress. Deserialize prepares all the areas
 * first, then hands each entry to ReadAreaEntry, which opens an area or sets its timer. Loading
 * and reaching a starting level both do their work between Area::UnlockingBegin and UnlockingEnd.
 */
#include "world/areas/AreaSavedata.h"

#include "core/collections/ExList.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/player/StartingLevel.h"
#include "world/areas/AreaInfoByOrder.h"
#include "world/areas/AreaManager.h"

FIELDS(AreaSavedata)

namespace {

// The land of that very level is still for sale.
void OpenAreasBelow(int level) {
    if (!AreaManager::Instance()) return;
    Area::UnlockingBegin();
    for (Area* area : AreaManager::Instance()->Areas())
        if (area->Mode == Area::AreaMode::Normal && area->Level < level) area->Deserialize();
    Area::UnlockingEnd();
}

void ReadAreaEntry(const AreaManager& manager, const JsonObject& entry) {
    // Without this, an entry that names nothing would open every area that replaces none.
    const int id = entry.Get("i", -1);
    if (id < 0) return;

    Area* area = manager[id];
    if (!area) {
        // The scene no longer has the saved area: those with its index as their OwnerIndex open
        // instead, even if its timer was still running.
        for (Area* heir : manager.Areas())
            if (heir->OwnerIndex == id) heir->Deserialize();
        return;
    }
    if (area->Unlocked() || !ExList::Contains(manager.Areas(), area)) return;
    const int64_t finish = entry.GetWithin("t", int64_t(0), 0, Clocks::LastSecond);
    area->SetUnlockTimeCashed(entry.GetWithin("tc", 0, 0, INT_MAX));
    // An entry without "t" reads as 0 and opens at once, which is how Serialize stores an open
    // area. A timer that ran out while the player was away opens here too.
    if (finish < Clocks::Time()) area->Deserialize();
    else area->SetUnlockFinishTime(finish);
}

}

void AreaSavedata::Install() { StartingLevel::OnReached.AddOnce<&OpenAreasBelow>(); }

// Without a manager there are no areas to list, and the save would look like that of a player who
// has bought nothing.
bool AreaSavedata::CanSave() const { return Base::CanSave() && AreaManager::Instance(); }

JsonObject AreaSavedata::Serialize() {
    JsonArray entries;
    if (const AreaManager* manager = AreaManager::Instance())
        for (Area* area : manager->Areas()) {
            if (area->UnlockedByDefault) continue;
            if (int64_t finish = area->UnlockFinishTime(); finish > 0)
                entries.Add(JsonObject{{"i", area->Index()}, {"t", finish}, {"tc", area->UnlockTimeCashed()}});
            else if (area->Unlocked()) entries.Add(JsonObject{{"i", area->Index()}});
        }
    return entries.Count() ? JsonObject{{"o", entries}} : nullptr;
}

void AreaSavedata::Deserialize(const JsonObject& json) {
    const AreaManager* manager = AreaManager::Instance();
    if (!manager) return;
    Area::UnlockingBegin();
    for (Area* area : manager->Areas()) area->BeforeDeserialize();
    const JsonArray entries = json.GetArray("o");
    for (const JsonValue& entry : entries | std::views::reverse) ReadAreaEntry(*manager, entry.AsObject());
    Area::UnlockingEnd();
}

bool AreaSavedata::SelfTest() {
    bool failed = false;
    auto check = [&](const ItemList& items, std::string_view list, size_t row) {
        for (const Item& item : items) {
            // Goes on after a find, so that one run logs each item without a kind.
            if (item.Data()) continue;
            Log::Error(Format("Zones. {0} of area with index {1} in AreaInfoByOrder contains null", list, row));
            failed = true;
        }
    };
    // Any other controller has no such table, and passes.
    if (auto* table = dynamic_cast<AreaInfoByOrder*>(AreaManager::Controller()))
        for (size_t row = table->OrderedInfo.size(); row-- > 0;)
            if (const auto& info = table->OrderedInfo[row]) {
                check(info->Price, "1. Price", row);
                check(info->Rewards, "2. Rewards", row);
            }
    if (!failed) Log::Info("Zones is Ok.");
    return failed;
}
