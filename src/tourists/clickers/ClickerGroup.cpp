/*
 * Numbers a group on demand and works out how many of its collectables may exist.
 */
#include "tourists/clickers/ClickerGroup.h"

#include "engine/object/Fields.h"
#include "tourists/clickers/ClickerManager.h"
#include "tourists/clickers/ClickerSavedata.h"

FIELDS(ClickerGroup, index, name, CollectSound, Drop, MaxCount, UnlockLevel, NeedUnlockArea, QuestRequired,
       NotFoundMessage, CollectCount, RestoreSpeed)

int ClickerGroup::Index() {
    if (index <= 0 && Owner) index = Owner->GetNextGroupIndex();
    return index;
}

int ClickerGroup::AllowedCount() const {
    const ClickerSavedata* counts = ClickerSavedata::Current();
    // With a CollectCount of 17, 12 clicks and a MaxCount of 10, 5 are allowed; with 2 Usages, 3
    // more are available.
    const int remaining = std::max(CollectCount.Value(), 0) - (counts ? counts->GetClicks(this) : 0);
    return std::max(0, std::min(MaxCount, remaining));
}

int ClickerGroup::AvailableCount() const { return std::max(0, AllowedCount() - Usages); }
