#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

namespace Engine {
class Button;
class Image;
class Text;
}

// The panel of the storage window in which the player picks an item kind, and how many of it. A pick lasts until that
// window closes, and ends in exactly one of its two callbacks.
class UILoadGoods : public Component {
    OBJECT(UILoadGoods, Component)
public:
    // These are kept during the pick and have no owner, so they hold a Ref to whatever they ask.
    // The most that the caller takes of a kind; without one, 999.
    using ItemLimiter = std::function<double(const ItemData&)>;
    // What the caller gives for a stack; without one, its basic price.
    using PriceCalculator = std::function<Item(const Item&)>;
    // How many of a kind the caller holds back already, apart from the target; without one, none.
    using LoadedCount = std::function<double(const ItemData&, const Item& target)>;

    // The one that woke last.
    static UILoadGoods* Instance() { return instance; }

    // The pick begins at the item's kind and count, and is written into it.
    void Init(const Item& item, bool showCountSelector, Callback<> onSelected, Callback<> onCanceled,
              ItemLimiter itemLimiter = {}, PriceCalculator priceCalculator = {}, LoadedCount loadedCount = {});
    void SelectItem(const ItemData* kind);

    void Up();
    void Down();
    void UpMax();
    void AcceptItem();

    void OnWake() override;

private:
    struct Pick {
        Item itemTarget;
        bool showCountSelector = false;
        Callback<> onSelected, onCanceled;
        ItemLimiter itemLimiter;
        PriceCalculator priceCalculator;
        LoadedCount loadedCount;
    };

    double LargestCount(const ItemData& kind) const;
    void ShowKind();
    void SetProgress();
    void OnStorageClosed();

    static inline Ref<UILoadGoods> instance;

    Ref<Button> sendOrder, upButton, downButton, maxButton;
    Ref<Image> itemImage;
    Ref<Text> itemNameText, emptyText;
    Ref<SceneObject> countBlock, priceBlock;
    Ref<Text> vipCurCount, vipMaxCount, priceText;

    Pick pick;
    Ref<const ItemData> itemSelected;
    double currentCount = 0, currentMax = 0;
};
