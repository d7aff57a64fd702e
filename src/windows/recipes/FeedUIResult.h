#pragma once

#include "economy/production/ItemCraftData.h"

namespace Engine {
class Sprite;
}
class BonusItem;
class ComponentJobQueueData;

// What a recipe window is to show. It is made anew for each refresh, and filled by the window's SetUIInfo.
class FeedUIResult {
public:
    using Recipes = std::vector<const ItemCraftData*>;

    // What is different about the tile of one product.
    struct CustomSettings {
        int Item = ::Item::NoKind;
        std::optional<bool> IsActive, ShowItemCount;
        std::optional<std::string> CustomInactiveText;  // in place of the level
        int64_t Timer = -1;                             // the second of the game clock at which a cooldown ends
        int TimerLength = -1;
    };

    Sprite* HarvestSprite = nullptr;  // with one, the basket comes first on every page
    bool HarvestActive = true;

    std::optional<Recipes> Receipes;
    bool ShowRecipeItemCount = true;
    bool ShowRecipeComponent = false;  // the first one, in place of the product
    bool RecipesActive = true;
    bool HideHighLevelItems = true;  // a page ends at its first locked recipe

    // With any, the progress window is asked for.
    std::vector<Ref<ComponentJobQueueData>> ProgressbarTargets;
    bool AutoMainTarget = true;
    bool AutoClose = true;  // when there is neither a basket nor a list of recipes

    void SetRecipes(const ComponentJobQueueData& queue);
    // A tool or the like, which is dragged as it is: it has no components and takes no time.
    void AddPlainEntry(const Item& item);
    // A tile for an item that the subscription refills.
    void AddBonusToRecipes(const ItemData* item);
    void AddBonusToRecipes(const BonusItem* bonus);

    // Valid until the settings of another item are made.
    CustomSettings& GetSettings(int itemId);
    const CustomSettings* ItemFindSettings(int itemId) const;
    void ItemSetActive(int itemId, bool value) { GetSettings(itemId).IsActive = value; }
    void ItemSetInactiveText(int itemId, std::string text) { GetSettings(itemId).CustomInactiveText = std::move(text); }
    void ItemShowItemCount(int itemId, bool value) { GetSettings(itemId).ShowItemCount = value; }
    void ItemSetTimer(int itemId, int64_t end, int length);

private:
    std::vector<CustomSettings> CustomSettingList;
    std::vector<Owned<ItemCraftData>> plainEntries;
};
