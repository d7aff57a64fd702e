/*
 * Fills in the list of recipes for a window and the exceptions for single items. Receipes holds
 * bare pointers, to the queue's recipes or to entries that plainEntries owns, so it must not be
 * used after they are gone. SetRecipes starts the list afresh and so must come before the Add
 * methods, whose tiles it would drop.
 */
#include "windows/recipes/FeedUIResult.h"

#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "economy/boosters/BonusItem.h"
#include "economy/boosters/VIP.h"
#include "economy/production/ComponentJobQueueData.h"
#include "state/items/ItemData.h"

void FeedUIResult::SetRecipes(const ComponentJobQueueData& queue) {
    Receipes.emplace();
    for (const auto& recipe : queue.RecipeList) Receipes->push_back(recipe.Get());
}

void FeedUIResult::AddPlainEntry(const Item& item) {
    if (!Receipes) Receipes.emplace();
    Receipes->push_back(plainEntries.emplace_back(Make<ItemCraftData>(item)).Get());
}

void FeedUIResult::AddBonusToRecipes(const ItemData* item) {
    auto refillsIt = [&](BonusItem& bonus) { return bonus.Item == item; };
    AddBonusToRecipes(VIP::GetBonusInfo<BonusItem>(BoosterType::Subscribtion, refillsIt));
}

void FeedUIResult::AddBonusToRecipes(const BonusItem* bonus) {
    if (!bonus || !bonus->Item) return;
    const int id = bonus->Item->id;
    // A usable bonus is active or has at least one piece left, and shows a cooldown if its next
    // timer lies ahead. Any other gets an inactive tile without a count.
    const bool usable = bonus->IsActive() || bonus->Count() >= 1;
    AddPlainEntry(Item(id, 1));
    ItemSetActive(id, usable);
    if (!usable) {
        ItemSetInactiveText(id, Language::Get("vip"));
        ItemShowItemCount(id, false);
    } else if (bonus->NextTimer() > Clocks::Time()) {
        ItemSetTimer(id, bonus->NextTimer(), bonus->Cooldown());
    }
}

// Makes the settings when there are none, whereas ItemFindSettings returns null and adds nothing.
FeedUIResult::CustomSettings& FeedUIResult::GetSettings(int itemId) {
    const auto found = std::ranges::find(CustomSettingList, itemId, &CustomSettings::Item);
    if (found != CustomSettingList.end()) return *found;
    CustomSettings& added = CustomSettingList.emplace_back();
    added.Item = itemId;
    return added;
}

const FeedUIResult::CustomSettings* FeedUIResult::ItemFindSettings(int itemId) const {
    const auto found = std::ranges::find(CustomSettingList, itemId, &CustomSettings::Item);
    return found == CustomSettingList.end() ? nullptr : &*found;
}

void FeedUIResult::ItemSetTimer(int itemId, int64_t end, int length) {
    CustomSettings& settings = GetSettings(itemId);
    settings.Timer = end;
    settings.TimerLength = length;
}
