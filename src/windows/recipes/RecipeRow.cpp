/*
 * Fills a row with tiles for a producer's recipes, and shows or hides them around a drag. The Add
 * methods only append, so whoever fills the row clears it first if need be. AddRecipes gives each
 * tile its Init, then its picture, then its active state, and the settings for its item last, so
 * that these have the final word. The other methods walk the tiles through Tiles().
 */
#include "windows/recipes/RecipeRow.h"

#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/tiles/DragItemPrefab.h"

FIELDS(RecipeRow::CustomEntityIcon, Entity, Icon)
FIELDS(RecipeRow, customIcons)

static bool IsPlainEntry(const ItemCraftData& recipe) { return recipe.Components.empty() && recipe.Time < 1; }

// Without a setting of its own, a tile is active if its item has data and the player has reached
// its level: at level 5 an item of level 6 is inactive.
static void InitPlainTile(DragItemPrefab& tile, const Item& item, bool showCount, std::optional<bool> isActive) {
    const ItemData* kind = item.Data();
    const std::string count = showCount ? ToStringShortened(PlayerItems::Current()->ItemCount(item.Id())) : "";
    tile.Init(kind, count, isActive.value_or(kind && Player::Current()->Level() >= kind->Level), true);
    if (showCount) tile.UpdateTextOnDrag();
}

DragItemPrefab& RecipeRow::AddTile() { return *GetItem<DragItemPrefab>(nullptr, true); }

void RecipeRow::AddBasket(const EntityData& owner, Sprite* sprite, bool active) {
    AddTile().Init(sprite, &owner.Settings(), active);
}

void RecipeRow::AddRecipes(const EntityData& owner, const FeedUIResult::Recipes& recipes, const FeedUIResult& info) {
    // Counts from 0 in each call, so a basket added before doesn't shift the index of a recipe.
    for (int position = 0; const ItemCraftData* recipe : recipes) {
        const auto* custom = info.ItemFindSettings(recipe->Item.Id());
        const auto settings = custom ? *custom : FeedUIResult::CustomSettings();
        const bool showCount = settings.ShowItemCount.value_or(info.ShowRecipeItemCount);

        DragItemPrefab& tile = AddTile();
        tile.index = position++;
        if (IsPlainEntry(*recipe)) InitPlainTile(tile, recipe->Item, showCount, settings.IsActive);
        else tile.Init(recipe, &owner.Settings(), showCount, info.ShowRecipeComponent ? 0 : -1, settings.IsActive);
        if (Sprite* icon = CustomIconOf(owner)) tile.SetImage(icon);
        if (!info.RecipesActive) tile.SetActive(false);
        // After the line above, so an item whose own IsActive is true stays active even when
        // RecipesActive is false.
        ApplySettings(tile, settings);
    }
}

void RecipeRow::ApplySettings(DragItemPrefab& tile, const FeedUIResult::CustomSettings& settings) {
    if (settings.IsActive) tile.SetActive(*settings.IsActive);
    if (!tile.Active() && settings.CustomInactiveText) tile.SetInactiveText(*settings.CustomInactiveText);
    // A time that has passed, or a length of zero, starts no cooldown.
    if (settings.Timer >= Clocks::Time() && settings.TimerLength > 0)
        tile.StartTimer(settings.Timer, settings.TimerLength, {this, [this] { OnCooldownEnd(); }});
}

Sprite* RecipeRow::CustomIconOf(const EntityData& owner) const {
    for (const CustomEntityIcon& custom : customIcons)
        if (custom.Entity == &owner) return custom.Icon;
    return nullptr;
}

std::vector<DragItemPrefab*> RecipeRow::Tiles() const {
    std::vector<DragItemPrefab*> tiles;
    // The cast is to a reference, and throws if the row holds some other kind of item.
    for (GUIItem& entry : *this) tiles.push_back(&dynamic_cast<DragItemPrefab&>(entry));
    return tiles;
}

void RecipeRow::RefreshCounts() {
    for (DragItemPrefab* tile : Tiles())
        if (tile->Mode() != DragItemPrefab::ItemMode::Inactive) tile->RefreshCount();
}

void RecipeRow::ShowAll() {
    for (DragItemPrefab* tile : Tiles()) {
        tile->GetObject().SetActive(true);
        tile->ShowBG(true);
    }
}

void RecipeRow::HideAllButDragged() {
    for (DragItemPrefab* tile : Tiles()) {
        // The dragged tile loses only its background, as its object must stay on for the drag.
        if (tile->IsDragging()) tile->ShowBG(false);
        else tile->GetObject().SetActive(false);
    }
}

void RecipeRow::HideAll() {
    for (DragItemPrefab* tile : Tiles()) {
        tile->EndDrag(nullptr);
        tile->GetObject().SetActive(false);
    }
}
