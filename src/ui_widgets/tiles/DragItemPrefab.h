#pragma once

#include "ui_widgets/tiles/ItemPrefab.h"

class EntityCategorySettings;
class ItemCraftData;
class ModeSwitcher;
class UIValueSlider;

// The engine's drag handlers under other names, which leaves OnDragEnd free for the tiles' event.
class IDragSteps : public IDragHandler {
public:
    virtual void BeginDrag(PointerEvent& event) = 0;
    virtual void Drag(PointerEvent& event) = 0;
    // Without an event the drag is cancelled.
    virtual void EndDrag(PointerEvent* event) = 0;

protected:
    ~IDragSteps() = default;

private:
    void OnDragBegin(PointerEvent& event) final { BeginDrag(event); }
    void OnDrag(PointerEvent& event) final { Drag(event); }
    void OnDragEnd(PointerEvent& event) final { EndDrag(event.isLost ? nullptr : &event); }
};

// A tile that the player drags out of its window. It only lifts its ClickTarget, follows the finger and puts it back:
// what a drop means is up to those who listen. Its hint comes at the press.
class DragItemPrefab : public ItemPrefab, public IDragSteps {
    OBJECT(DragItemPrefab, ItemPrefab)
public:
    enum class ItemMode : uint8_t { Enough, NotEnough, Inactive };

    // A drop nearer than this to the press, in pixels, is cancelled.
    static constexpr float MinDropDistance = 64;

    // With the tile's EntryID. The icon is back in its place when the end is told.
    static inline Event<int> OnDragStart;
    static inline Event<int, bool /*isCanceled*/> OnDragEnd, OnAfterDragEnd;
    // Of the drag whose end was told last: nobody let go, as when a call comes in. Some windows take also a cancelled
    // drop, but none this.
    static bool WasLost() { return wasLost; }
    static void CallDragStart(int itemId) { OnDragStart(itemId); }
    static void CallDragEnd(int itemId, bool isCanceled);

    bool Draggable = true;
    Ref<SceneObject> DragParent;  // holds the icon during a drag; its own parent, unless one is named

    using ItemPrefab::Init;
    void Init() override;
    void Deinit() override;
    void Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive, bool) override;
    void Init(const DatabaseEntry* entry, double needed, double owned, bool isActive,
              bool useFontColorSettings) override;
    // The tile that harvests: only a picture.
    void Init(Sprite* basket, const EntityCategorySettings* owner, bool isActive);
    // It shows the component at that index, or the product where there is none. Below the recipe's level it is locked,
    // unless `isActive` is true.
    void Init(const ItemCraftData* recipe, const EntityCategorySettings* owner, bool showItemCount, int componentIndex,
              std::optional<bool> isActive);

    const ItemCraftData* Recipe() const;
    const Item& RecipeItemShown() const { return recipeItemShown; }
    const EntityCategorySettings* OwnerSettings() const;
    bool IsDragging() const { return isDragging; }
    ItemMode Mode() const;
    void SetMode(ItemMode value);

    // From now on the text follows the player's count while the tile is dragged, and whenever it is told to.
    void UpdateTextOnDrag();
    void RefreshCount();
    void ShowBG(bool visible);
    void ResetPosition();
    // In place of the level.
    void SetInactiveText(std::string_view text);

    // A bar that drains until that second of the game clock; the action runs a tick later. Start it after Init.
    void StartTimer(int64_t endTime, int duration, Callback<> onEnd);
    void StopTimer();
    void SetProgress(float fraction);

    void SetAnimSpeed(float speed) override;
    void ShowHint() override;
    void BeginDrag(PointerEvent& event) override;
    void Drag(PointerEvent& event) override;
    void EndDrag(PointerEvent* event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

    void OnLoaded() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool CanDrag() const { return Active() && Draggable && ClickTarget; }
    void Lift();
    void RenewMode(ItemMode value);
    void ShowNeedLevel(std::string_view text, bool withStar);
    void ShowCount(double count, Color color);
    void ShowPlainCount();
    void ShowRecipeCount();
    void OnTick();

    static inline bool wasLost = false;

    Ref<SceneObject> BG, DefeaultParent;
    Ref<Engine::Text> NeedLevelText;  // may be the tile's own text
    Ref<SceneObject> NeedLevelStar;
    Ref<Animator> DragAnim;
    Ref<SceneObject> ProgressPanel;  // the bar's own object, unless one is named
    Ref<UIValueSlider> Progress;
    Color DefaultTextColor = Color::White;
    Ref<ModeSwitcher> modes;

    Ref<const EntityCategorySettings> ownerSettings;
    Ref<const ItemCraftData> shownRecipe;
    Item recipeItemShown;
    void (DragItemPrefab::*ActionOnDrag)() = nullptr;
    bool isDragging = false;
    // A start was told, and its end wasn't yet. It outlasts an Init, since lists are refilled under the finger.
    bool owesDragEnd = false;

    int64_t timerNext = -1;
    int timerDuration = 0;
    Callback<> onTimerEnd;
};
