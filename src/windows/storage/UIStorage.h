#pragma once

#include "ui/windows/EntityWindowBase.h"
#include "windows/storage/StorageCategories.h"
#include "windows/storage/UILoadGoods.h"

class GUIList;
class ItemPrefab;
class ModeSwitcher;
class UIValueSlider;

// Both number the modes of a switcher.
enum class StorageMode : uint8_t { Browsing, Selecting, SingleSelecting };
enum class StorageLimitMode : uint8_t { Normal, Bigger, Unlimited };

// What one storage holds and how full it is. It is also where other features let the player pick an item.
class UIStorage : public EntityWindowBase {
    OBJECT(UIStorage, EntityWindowBase)
public:
    // These three give the window also when it refuses, and null when there is none.
    // Without a storage, the player's first.
    static UIStorage* Show(ItemStorage* storage = nullptr);
    // The player picks a kind that he holds, and a count; they are written into the item. Exactly one of the
    // callbacks runs: the second when the window refuses, closes, or is wanted for something else before he has sent.
    // Sending leaves it open.
    static UIStorage* GetItem(const Item& item, Callback<> onSelected, Callback<> onCanceled,
                              UILoadGoods::ItemLimiter itemLimiter = {},
                              UILoadGoods::PriceCalculator priceCalculator = {},
                              UILoadGoods::LoadedCount loadedCount = {});
    // The same for only a kind, one of these, held or not.
    static UIStorage* GetItemData(const Item& item, Callback<> onSelected, Callback<> onCanceled,
                                  ItemList allowedItems);

    // Offers the upgrade of a storage, or of the one that has no room for these.
    static void Extend(ItemStorage* storage);
    static void Extend(const Item& item) { Extend(ItemList{item}); }
    static void Extend(const ItemList& items);

    // The one that is shown, else the player's first.
    static ItemStorage& TargetStorage();

    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;

    StorageMode Mode() const { return mode; }
    StorageLimitMode LimitMode() const;

    // By its place among the player's storages.
    void SwitchStorage(int index);
    // The bars count from one amount to another, or from one capacity to another.
    void ShowFillAnimation(double from, double to);
    void ShowUpdateAnimation(int from, int to);

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    struct Request {
        ItemStorage* storage = nullptr;
        StorageMode mode = StorageMode::Browsing;
        std::optional<ItemList> customItemList;
        std::function<bool(const Item&)> isItemVisible;
    };
    struct Fill {
        double amount, size;
    };

    // Whether it is open on that request afterwards.
    bool OpenFor(Request request);
    void SetMode(StorageMode value);
    void ShowTarget();
    void OnLanguageChanged();
    void CheckLimitMode();
    void ExtendStorage();
    void StepStorage(int direction);

    const StorageCategories* FirstCategory(const ItemStorage& storage) const;
    void ChangeCategory(const StorageCategories* category);
    void OnTabClick(int index) { ChangeCategory(&Categories[size_t(index)]); }
    void FillTabs();
    void FillItems();
    bool IsListed(const Item& item) const;
    Routine LoadItems(ItemList listed);
    void LoadOnTap(ItemPrefab& tile);

    void SetBars(Fill fill);
    Routine AnimateBars(Fill from, Fill to, double seconds);

    static inline Ref<ItemStorage> targetStorage;

    Ref<Button> extendButton, leftButton, rightButton;
    Ref<GUIList> items, tabs;
    Ref<SceneObject> emptyNote;
    std::vector<Ref<UIValueSlider>> progressBars;
    Ref<Text> storeName;
    Ref<Image> storeIcon;
    Ref<ModeSwitcher> storeModeSwitch, limitModeSwitcher;
    Ref<UILoadGoods> loadGoodsWindow;
    std::vector<StorageCategories> Categories;

    StorageMode mode = StorageMode::Browsing;
    const StorageCategories* currentCategory = nullptr;
    std::optional<ItemList> customItemList;
    std::function<bool(const Item&)> isItemVisible;
    RoutineHandle loadItemRoutine, animRoutine;
    std::map<uint64_t, double> lastFill;  // by the storage's Id: its amount when the window last closed on it
};
