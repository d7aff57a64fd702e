#pragma once

#include "world/map/MapDragging.h"
#include "world/map/MapPicking.h"

class BubbleFill;
class ItemStorage;
class Player;
class UnlockCondition;

// The scene's one map, and the name under which the game uses all of its layers: the grid, placement, picking, the
// selection and dragging. This last one turns the camera's gestures into taps and long presses on objects.
class Map : public MapDragging, public MapPicking {
    OBJECT(Map, MapDragging)
public:
    // No land reaches so far: what a save puts farther out is damaged.
    static constexpr float FarthestSaved = 1000;

    Map();
    ~Map() override;
    // The newest; null when there is none.
    static Map* Instance() { return static_cast<Map*>(instance.Get()); }

    using OnClickDelegate = Event<SceneObject* /*target*/, bool /*clicksAllowed*/>;
    using IsDragAllowedDelegate = Event<IMapObject&, bool& /*isDragAllowed*/>;

    // First at every tap, in every mode, also on bare ground. Whoever clears the way for its answer hears it before.
    static inline OnClickDelegate OnBeforeClick, OnClick;
    // A touch, also one on the interface, that restrictions kept from doing anything.
    static inline Event<> OnRefused;
    // Before the object is selected, and told of the tap.
    static inline MapObjectEventHandler OnObjectClick;
    // A subscriber may forbid that a long press picks the object up.
    static inline IsDragAllowedDelegate IsDragAllowed;

    bool IsDragAvailable() const;

private:
    void OnWake() override;
    void OnFrame() override;
    void Reset(Player& player, bool isFirstLoad);

    void CameraOnPreClick(bool clicksAllowed);
    bool CameraOnClickValidate();
    void CameraOnClick(bool clicksAllowed);
    void DeliverTap(SceneObject& target);
    void StorageOnUpgradeRequested(ItemStorage&);

    bool CameraOnClickBeginCharge();
    bool MayPickUp(IMapObject& object) const;
    void CameraOnClickCharging(float progress);
    void CameraOnClickCharged();
    void CameraOnClickEndCharge();
    void TapInFlight();

    bool dragEnabled = true;
    Owned<UnlockCondition> dragUnlockCondition;
    bool cancelDragOnTap = false;    // a tap beside a waiting drag accepts it
    Ref<BubbleFill> progressBubble;  // fills while a press grows long

    Ref<IClickChargeable> longPressTarget;
    Ref<BubbleFill> progressBubbleInstance;

    Ref<SceneObject> pressedInFlight;
    Vector2 pressedPoint{};
};
