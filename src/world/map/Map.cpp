#include "world/map/Map.h"

#include "camera/ExShow.h"
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleFill.h"
#include "camera/bubbles/BubbleNode.h"
#include "core/UnlockCondition.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/ui/EventSystem.h"
#include "state/items/ItemStorage.h"
#include "state/player/Player.h"
#include "world/map/IMapObjectDraggable.h"

FIELDS(Map, dragEnabled, dragUnlockCondition, cancelDragOnTap, enableOrderedClicksForColliders, progressBubble)

// Up to this share of a long press it may still be a tap, and shows nothing.
static constexpr float SilentCharge = 0.2f;

Map::Map() = default;
Map::~Map() = default;

void Map::OnWake() {
    Base::OnWake();
    if (dragUnlockCondition) dragUnlockCondition->Init();
    Player::OnBeforeLoad.Add<&Map::Reset>(this);
    GameCamera::OnPreClick.Add<&Map::CameraOnPreClick>(this);
    GameCamera::OnClickValidate.Add<&Map::CameraOnClickValidate>(this);
    GameCamera::OnClickBeginCharge.Add<&Map::CameraOnClickBeginCharge>(this);
    GameCamera::OnClickCharging.Add<&Map::CameraOnClickCharging>(this);
    GameCamera::OnClickCharged.Add<&Map::CameraOnClickCharged>(this);
    GameCamera::OnClickEndCharge.Add<&Map::CameraOnClickEndCharge>(this);
    GameCamera::OnClick.Add<&Map::CameraOnClick>(this);
    ItemStorage::OnUpgradeRequested.Add<&Map::StorageOnUpgradeRequested>(this);
}

void Map::OnFrame() {
    Base::OnFrame();
    // A flight of the camera ends a press without a word.
    if (!Input::PointerHeld()) CameraOnClickEndCharge();
    TapInFlight();
}

// On its way the camera reads no touches. Whoever taps what he sees meanwhile means that thing, and not what has come
// under his finger since.
void Map::TapInFlight() {
    const GameCamera* camera = GameCamera::Instance();
    if (Input::PointerWentDown() && camera && camera->IsShowing() && !GameCamera::IsPointerOverUIObject()) {
        pressedInFlight = GetScreenPointObjectInFlight();
        pressedPoint = Input::PointerPosition();
    } else if (!Input::PointerHeld() && pressedInFlight) {
        SceneObject* target = std::exchange(pressedInFlight, nullptr);
        if (!Input::PointerWentUp() || IsDragging()) return;
        if (!camera || !camera->IsWithinTap(Input::PointerPosition() - pressedPoint)) return;
        NoteTap();
        if (!GameCamera::CheckClickAllowed(target, false)) return;
        // The camera doesn't tell of this tap, and the flight may be a show's.
        if (!GameCamera::IsRestricted(GameCamera::Restrictions::Clicks)) ExShow::ClickTarget();
        DeliverTap(*target);
    }
}

void Map::Reset(Player& player, bool isFirstLoad) {
    if (isFirstLoad && Player::IsCurrent(&player)) return;
    DragCancel(true);
    DeselectCurrentMapObject(false);
}

bool Map::IsDragAvailable() const { return dragEnabled && (!dragUnlockCondition || dragUnlockCondition->IsUnlocked()); }

// The camera's object takes what the interface must not get.
void Map::CameraOnPreClick(bool) {
    EventSystem* events = EventSystem::Current();
    const GameCamera* camera = GameCamera::Instance();
    if (!events || !camera || !GameCamera::IsRestricted(GameCamera::Restrictions::UI)) return;
    if (events->ObjectAt(Input::PointerPosition()) == &camera->GetObject()) OnRefused();
}

// A press on the object that waits to be placed is the drag's, and the camera must not scroll with it.
bool Map::CameraOnClickValidate() {
    pressedInFlight = nullptr;  // the flight has given way
    const SceneObject* pressed = GetScreenPointObjectAuto();  // LastTarget, until the next press
    if (!pressed || !Player::IsAtHome()) return true;
    IMapObject* dragged = DraggedObject();
    if (!dragged || !PointRayContainsObject(dragged->GetSceneObject())) return true;
    StartDrag(dragged);
    return false;
}

void Map::CameraOnClick(bool clicksAllowed) {
    NoteTap();
    OnBeforeClick(LastTarget(), clicksAllowed);
    OnClick(LastTarget(), clicksAllowed);
    if (IsDragging()) {
        if (cancelDragOnTap) DeselectCurrentMapObject(false);
        return;
    }
    SceneObject* target = LastTarget();
    if (GameCamera::CheckClickAllowed(target, false)) DeliverTap(*target);
    else if (clicksAllowed) DeselectCurrentMapObject(target, true);
    else OnRefused();
}

void Map::DeliverTap(SceneObject& target) {
    NoteTaker(target);
    Ref<SceneObject> tapped = &target;
    Handlers::SendUp<IMapObject>(tapped, [this](IMapObject& object) {
        if (!object.IsClickable()) return;
        OnObjectClick(object);
        SelectMapObject(&object);
    });
    Handlers::SendUp<IClickable>(tapped, [](IClickable& clickable) {
        auto* object = dynamic_cast<IMapObject*>(&clickable);
        if (!object || object->IsClickable()) clickable.OnTap();
    });
}

// Whoever taps again what a full storage has refused still means that.
void Map::StorageOnUpgradeRequested(ItemStorage&) { ForgetTap(); }

bool Map::CameraOnClickBeginCharge() {
    SceneObject* target = LastTarget();
    if (!Player::IsAtHome() || IsDragging() || !GameCamera::CheckClickAllowed(target, true)) return false;
    auto* chargeable = target->GetComponentAbove<IClickChargeable>();
    if (auto* object = dynamic_cast<IMapObject*>(chargeable); object && !MayPickUp(*object)) return false;
    longPressTarget = chargeable;
    return chargeable;
}

// Whoever is led could neither put it down nor call it off.
bool Map::MayPickUp(IMapObject& object) const {
    if (GameCamera::IsRestricted(GameCamera::Restrictions::Clicks)) return false;
    auto* draggable = dynamic_cast<IMapObjectDraggable*>(&object);
    if (!IsDragAvailable() || !draggable || !draggable->Draggable()) return false;
    bool allowed = true;
    IsDragAllowed(object, allowed);
    return allowed;
}

void Map::CameraOnClickCharging(float progress) {
    if (!longPressTarget || !progressBubble || progress < SilentCharge) return;
    if (!progressBubbleInstance) {
        BubbleNode* node = Bubbles::GetBubbleNode(&longPressTarget->GetSceneObject());
        if (!node) return;
        progressBubbleInstance = node->GroupAdd("longpress", 1)->AddPrefab(progressBubble.Get());
    }
    progressBubbleInstance->Set(InverseLerp(SilentCharge, 1, progress));
}

void Map::CameraOnClickCharged() {
    if (longPressTarget) longPressTarget->OnTapCharged();
}

void Map::CameraOnClickEndCharge() {
    longPressTarget = nullptr;
    if (BubbleFill* bubble = std::exchange(progressBubbleInstance, nullptr)) bubble->Owner()->RemoveGroup(0, 0);
}
