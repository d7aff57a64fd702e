#include "windows/recipes/FeedUIResult.h"

#include "economy/production/ComponentJobQueueData.h"

void FeedUIResult::SetRecipes(const ComponentJobQueueData& queue) {
    Receipes.emplace();
    for (const auto& recipe : queue.RecipeList) Receipes->push_back(recipe.Get());
}

void FeedUIResult::AddPlainEntry(const Item& item) {
    if (!Receipes) Receipes.emplace();
    Receipes->push_back(plainEntries.emplace_back(Make<ItemCraftData>(item)).Get());
}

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
