#pragma once

#include "ui/lists/GUIList.h"
#include "windows/recipes/FeedUIResult.h"

class DragItemPrefab;
class EntityData;

// The tiles of a recipe window, DragItemPrefabs: it makes them from recipes, and puts them out of a drag's way.
class RecipeRow : public GUIList {
    OBJECT(RecipeRow, GUIList)
public:
    struct CustomEntityIcon {
        RECORD(CustomEntityIcon)
        Ref<EntityData> Entity;
        Ref<Sprite> Icon;  // for all of that kind's recipe tiles
    };

    // A tile's cooldown has run out.
    Event<> OnCooldownEnd;

    // Both add to what is there, for a producer of that kind.
    void AddBasket(const EntityData& owner, Sprite* sprite, bool active);
    void AddRecipes(const EntityData& owner, const FeedUIResult::Recipes& recipes, const FeedUIResult& info);

    // Also those that hide during a drag.
    std::vector<DragItemPrefab*> Tiles() const;
    void ShowAll();
    // What the player owns, on the tiles that tell of it.
    void RefreshCounts();
    void HideAllButDragged();
    // A drag ends as cancelled.
    void HideAll();

private:
    DragItemPrefab& AddTile();
    void ApplySettings(DragItemPrefab& tile, const FeedUIResult::CustomSettings& settings);
    Sprite* CustomIconOf(const EntityData& owner) const;

    std::vector<CustomEntityIcon> customIcons;
};
