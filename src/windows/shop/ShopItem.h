#pragma once

#include "engine/ui/PointerEvent.h"
#include "ui/lists/GUIItem.h"
#include "ui/scrolling/IPooledScrollPanelItem.h"

namespace Engine {
class Button;
class Frame;
class Image;
class ScrollView;
}
class EntityBuildData;
class EntityBuilder;
class EntityData;
class GUIList;
class ModeSwitcher;
class TweenScaleMulti;

// A row of the shop. A drag on it scrolls the list, and pulls the row along; one that gets far enough to the right
// leaves the shop with a construction site under the finger.
class ShopItem : public GUIItem, public IPooledScrollPanelItem, public IDragHandler, public IClickHandler {
    OBJECT(ShopItem, GUIItem)
public:
    enum class Modes : uint8_t { Ready, NeedLevel, BoughtOut, Hidden };
    struct Info;
    struct ShopItemInfo;

    // A share of the screen's width. Rows must lie left of it, or scrolling would buy.
    static constexpr float popTreshold = 0.35f;
    static constexpr Vector2 dragDelta{2, 0.1f};

    // One "no" keeps the kind in the list, whatever the player pulls.
    static inline Hook<bool(EntityData&)> MayTakeOut;

    // Lets the shop come back when what was dragged out of it has been placed.
    static void Install();
    static const EntityData* LastBought();
    static void ForgetLastBought() { lastBought = nullptr; }
    // Once for each purchase, and only while one more can be bought. After several in a row it says why it stays shut.
    static void OpenShop(EntityData& kind);

    EntityData* Entity() const;
    // It can be bought.
    bool Active() const { return _active; }
    Modes Mode() const;
    bool IsDragging() const { return finger.has_value(); }
    void ShowHint();

    RowData Data() const override { return data; }
    void SetData(RowData value) override { data = std::move(value); }
    void OnShow() override;
    void OnHide() override {}

    void OnDragPossible(PointerEvent& event) override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnPointerClick(PointerEvent&) override { ShowNewBadge(false); }

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    using GUIItem::Init;
    void Init(const ShopItemInfo& info);
    void SetItemDescription(const ShopItemInfo& info);
    void ShowPriceAnew();
    void ShowNewBadge(bool shown);
    void ShowLaterPrice(const EntityBuildData* pack);
    Routine ShowAnimation(int levelNeeded);

    bool MayLeaveList(const PointerEvent& event) const;
    static bool IsFarEnough(const PointerEvent& event);
    bool IsInSight() const;
    void PullAlong(const PointerEvent& event);
    Routine Return();
    void Buy();
    static void OnPlacementEnded(EntityBuilder& site, bool confirmed);

    static inline Ref<EntityData> lastBought;
    static inline bool openShop = false;         // it has come back since the last purchase
    static inline Ref<EntityData> cameBackWith;  // while purchases of it follow one another

    std::vector<Ref<Image>> image;
    Ref<Image> newBuildingImage, coinImage;
    Ref<Text> nameText, priceText, countText, descriptionText;
    Ref<SceneObject> tooDear;  // while he can't pay the price
    Ref<GUIList> laterPrice;   // what the finished site will take
    Ref<Button> infoButton;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<Frame> dragger;        // all that is seen of it; it rests on its anchor
    Ref<ScrollView> scroller;  // the one above it, unless one is named
    bool takeMoney = true;

    RowData data;
    Ref<EntityData> entity;
    Ref<TweenScaleMulti> tweener;
    bool _active = false;
    std::optional<int> finger;
    RoutineHandle returning;
};
