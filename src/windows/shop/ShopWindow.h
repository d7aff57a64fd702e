#pragma once

#include "ui/requests/GUIController.h"
#include "ui/windows/WindowBase.h"
#include "windows/shop/ShopCategory.h"
#include "windows/shop/ShopItem.h"

class GUIList;
class PooledScrollPanel;
class ShopHint;

// The shop of all that stands on the map: a tab for each group of categories, and below it a row for each kind.
class ShopWindow : public WindowBase {
    OBJECT(ShopWindow, WindowBase)
public:
    enum class SpritesEnum { People, Timer, MaxPeople };

    // Where a kind is listed. It points into the window, and holds as long as that does.
    struct ShopItemPath {
        uint8_t CategoryIndex = 0;
        const ShopCategory* Category = nullptr;
        uint8_t SubcategoryIndex = 0;
        const ShopSubCategory* Subcategory = nullptr;
        Ref<EntityData> Item;  // none in the path to a category
    };

    // After each load of the list, also the opening's: first the one, then the other.
    static inline Event<> OnAllItemsLoad, OnCategoryChanged;
    // Never raised while each tab has a single subcategory.
    static inline Event<> OnSubcategoryChanged;

    // None before it has woken.
    static ShopWindow* Instance() { return instance; }
    // At the kind's row; without a kind, at the tab that it was left on. An open shop only remembers the kind for the
    // next load of its list.
    static void Show(EntityData* kind = nullptr);
    static void Show(DatabaseCategory category);
    void Init(EntityData* kind);
    void OpenFromButton() override { Init(nullptr); }

    static Sprite* GetPriceSprite(SpritesEnum which);
    // Those of the kinds that have shop packs: first what can be bought, by level, and last what is at its limit.
    static std::vector<ShopItem::Info> FillItems(std::span<const int> ids);

    // Of two tabs that list it, the later one.
    std::optional<ShopItemPath> GetItemPath(const EntityData* kind) const;
    // To the subcategory that begins with a kind of that category.
    std::optional<ShopItemPath> GetItemPath(DatabaseCategory category) const;
    bool IsCategorySelected(const ShopItemPath& path) const { return path.Category == currentCat; }
    bool IsSubcatSelected(const ShopItemPath& path) const { return path.Subcategory == currentSubCat; }
    // What a guide points at on the way to a kind: its tab, the arrow towards its subcategory while that is the next
    // step, and its row, which is scrolled into sight, once the subcategory is selected.
    Button* GetCategoryObject(const ShopItemPath& path) const;
    Button* GetSubcategoryObject(const ShopItemPath& path) const;
    ShopItem* GetItemObject(const ShopItemPath& path);
    PooledScrollPanel& Rows() const;
    // The rows in sight.
    const std::vector<Ref<ShopItem>>& AllItems() const { return allItems; }

    // What is in no tab selects the first.
    void changeCategory(const EntityData* kind) { changeCategory(GetItemPath(kind)); }
    void changeCategory(DatabaseCategory category) { changeCategory(GetItemPath(category)); }
    // None stands for the first.
    void changeCategory(const ShopCategory* tab, const ShopSubCategory* subcategory);
    // Inside the open shop, to the kind's tab and row.
    void JumpTo(EntityData& kind);

    // In pixels, also while it slides in.
    float Width() const;

    // At the height of that point of the world.
    void HintShow(EntityData* kind, Vector2 position);
    void HintHide();

    void OnWake() override;

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void OnShopRequested(const GUIController::ShopTarget& target);
    std::optional<ShopItemPath> FindLast(const std::function<bool(const ShopSubCategory&)>& matches) const;
    void changeCategory(const std::optional<ShopItemPath>& path);
    void OnTabClick(int index);
    void LoadItems();
    void KeepOrder(std::vector<ShopItem::Info>& rows) const;
    void FillTabs();
    void OnRowShown(IPooledScrollPanelItem& row);
    void OnRowHidden(IPooledScrollPanelItem& row);
    void KeepInertia();
    void OnLanguageChanged();

    static inline Ref<ShopWindow> instance;

    Ref<Button> closeButton;
    Ref<GUIList> tabs;
    Ref<PooledScrollPanel> items;
    Ref<ScrollView> scroller;
    Ref<Text> titleText;
    Ref<Text> newInShopCountText;  // its parent is the badge
    Ref<ShopHint> hint;
    std::vector<Ref<Sprite>> priceImages;
    std::vector<ShopCategory> Categories;  // they stay in place once it has woken

    const ShopCategory *prevCategory = nullptr, *currentCat = nullptr;
    const ShopSubCategory* currentSubCat = nullptr;
    Ref<EntityData> currentEntityData;   // asked for, and not yet scrolled to
    std::vector<Ref<EntityData>> order;  // of the rows as they were shown last
    std::vector<Ref<ShopItem>> allItems;
    bool allTabsLoad = false;
};
