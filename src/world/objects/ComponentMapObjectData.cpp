/*
 * Holds the map state of one entity and passes each change on to the MapObject of its current
 * view, if there is one. Setters store the value first, so a view that comes later receives it in
 * OnViewEnable. Settings and the default placement give the starting state in OnInit. Serialize
 * writes only what differs from that, and Deserialize lays it over the defaults again, then brings
 * the view to the map.
 */
#include "world/objects/ComponentMapObjectData.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/Player.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

FIELDS(ComponentMapObjectData, Size, IsUsedTentHeight, tentHeight, entrancePosition, preEntrancePosition, FocusOnTap,
       AllowOtherPlayerClicks)

static uint64_t KeyOf(const Object* owner) { return owner ? owner->Id() : 0; }

// What has no place or size in any game counts as not saved: moved to the end of the range, the thing would be out of
// the player's reach, or cover his farm.
static void ReadCoordinate(const JsonObject& json, std::string_view key, float& coordinate) {
    // A value outside the range comes back as its end, so one that reaches the end is refused and
    // the coordinate keeps what it had.
    constexpr float farthest = Map::FarthestSaved;
    if (float saved = json.GetWithin(key, coordinate, -farthest, farthest); std::abs(saved) < farthest)
        coordinate = saved;
}

static std::optional<Vector3> SavedSize(const JsonObject& json) {
    constexpr float largest = 50;
    if (!json.Has("x")) return {};
    // The lower limit is -1 and not 0 so that a negative side can still be told apart: -5 becomes
    // -1 and is refused, while with 0 it would pass as a flat side. Likewise 60 becomes 50, which
    // is no longer below the largest. A missing side counts as 0 and is accepted.
    auto side = [&](std::string_view key) { return json.GetWithin(key, 0.f, -1, largest); };
    const Vector3 size(side("x"), side("y"), side("z"));
    const auto [shortest, longest] = std::minmax({size.x, size.y, size.z});
    return shortest >= 0 && longest < largest ? std::optional(size) : std::nullopt;
}

// A view that the entity has let go of may live on, and is no longer this one's to drive.
MapObject* ComponentMapObjectData::GetMapObject() const { return View() ? mapObject.Get() : nullptr; }

Vector3 ComponentMapObjectData::GetSize(bool applyFlip) const {
    Vector3 size = customMapSize.value_or(Size);
    // Replaces the height alone, of the custom or the authored size; the footprint stays.
    size.y = heightSeen.value_or(size.y);
    return Map::Flipped(size, applyFlip && isFlipped);
}

void ComponentMapObjectData::SetHeightSeen(float value) {
    heightSeen = value;
    if (MapObject* view = GetMapObject()) view->ApplyToMap();
}

void ComponentMapObjectData::SetMapSize(Vector3 value) {
    // The authored size is stored as no custom size at all, so Serialize leaves it out.
    customMapSize = SamePosition(value, Size) ? std::nullopt : std::optional(value);
}

Vector3 ComponentMapObjectData::EntrancePosition(Vector3 position, Vector3 offset, bool flipped) {
    return position + Map::Flipped(offset, flipped);
}

Vector3 ComponentMapObjectData::EntrancePosition() const {
    return EntrancePosition(Entity()->ViewObjectPosition(), entrancePosition, isFlipped);
}

Vector3 ComponentMapObjectData::PreEntrancePosition() const {
    return EntrancePosition(Entity()->ViewObjectPosition(), preEntrancePosition, isFlipped);
}

Vector3 ComponentMapObjectData::RandomBorderPosition(bool forceFront, float offset) const {
    // Half a footprint toward the front or the back; a forced front rules out the negative half.
    float side = forceFront || Random::Value() > 0.5f ? 0.5f : -0.5f;
    float along = Random::Value() - 0.5f;
    bool onSideOfX = Random::Value() >= 0.5f;
    Vector3 share = Map::Flipped({along, 0, side}, onSideOfX);
    // The offset counts twice because the share is at most a half. For a footprint of 4 by 2 and
    // an offset of 1, the front side toward +z lies at 0.5 * (2 + 2) = 2, one beyond the edge at
    // 1, and x runs from -3 to 3. The share has no height, so y stays the entity's.
    return Entity()->ViewObjectPosition() + share * (MapSize() + 2 * offset);
}

Vector3 ComponentMapObjectData::RandomInsidePosition() const {
    // The flipped size, so the point lies inside the footprint as it stands now.
    Vector3 half = MapSize() * 0.5f;
    float x = Random::Range(-half.x, half.x), z = Random::Range(-half.z, half.z);
    return Entity()->ViewObjectPosition() + Vector3(x, 0, z);
}

void ComponentMapObjectData::IsClickableSet(const Object* owner, bool clickable, uint8_t priority) {
    // Calls without an owner share the key 0, and so a single vote: the later one replaces the
    // earlier.
    clickableMap.Set(KeyOf(owner), {clickable, priority});
    IsClickableUpdate();
}

void ComponentMapObjectData::IsClickableReset(const Object* owner) {
    // Without a vote to withdraw the result can't have changed, and the view is left alone.
    if (clickableMap.Remove(KeyOf(owner))) IsClickableUpdate();
}

void ComponentMapObjectData::IsClickableUpdate() {
    if (MapObject* view = GetMapObject()) view->SetClickable(IsClickable());
}

void ComponentMapObjectData::SetDraggable(bool value) {
    isDraggable = value;
    IsDraggableUpdate();
}

void ComponentMapObjectData::IsDraggableUpdate() {
    if (MapObject* view = GetMapObject()) view->SetDraggable(isDraggable);
}

void ComponentMapObjectData::SetFlipped(bool flipped, bool applyToMap) {
    isFlipped = flipped;
    if (MapObject* view = GetMapObject()) view->SetFlipped(flipped, applyToMap);
}

void ComponentMapObjectData::OnObjectSelect() {
    if (FocusOnTap) Focus();
    Pump();
    bool isOwn = Player::IsCurrent(Entity()->GetPlayer());
    // On a friend's farm the camera and the pump have already answered the tap; only the handlers
    // are held back.
    if (!isOwn && !AllowOtherPlayerClicks) return;
    bool consumed = OnSelectFirst.Any(false, isOwn);
    // A handler of the first stage may have destroyed the entity, and then the second stage must
    // not run for it.
    if (!consumed && !Entity()->IsDestroyed()) OnSelectSecond(isOwn);
}

void ComponentMapObjectData::Focus() const {
    GameCamera* camera = GameCamera::Instance();
    MapObject* view = GetMapObject();
    if (!camera || !view) return;
    if (IsDynamic) camera->Follow(&view->GetObject());
    else camera->Show(view);
}

void ComponentMapObjectData::Pump() {
    if (MapObject* view = GetMapObject()) view->Pump();
}

void ComponentMapObjectData::StartDisney() {
    if (MapObject* view = GetMapObject()) view->StartDisney();
}

void ComponentMapObjectData::StopDisney() {
    if (MapObject* view = GetMapObject()) view->StopDisney();
}

void ComponentMapObjectData::StartDisney(SceneObject& part) {
    if (MapObject* view = GetMapObject()) view->StartDisney(part);
}

void ComponentMapObjectData::StopDisney(SceneObject& part) {
    if (MapObject* view = GetMapObject()) view->StopDisney(part);
}

void ComponentMapObjectData::OnSettingsChanged() {
    // Starts over from the settings, so draggability and the flags that a behaviour has changed
    // are lost; votes and the custom size stay. The view then has to be set up again, as it still
    // shows the old state.
    OnInit();
    if (EntityView* view = View()) OnViewEnable(*view);
}

void ComponentMapObjectData::OnInit() {
    const ComponentMapObjectSettings& authored = Settings();
    IsDynamic = authored.IsDynamic;
    UseSafety = authored.UseSafety;
    Storeable = authored.Storeable;
    Sellable = authored.Sellable;
    RaiseWhenDrag = authored.RaiseWhenDrag;
    UnclickableByNode = authored.UnclickableByNode;
    isDraggable = authored.Draggable;
    // The default flip is kept apart from the current one, because Serialize compares against it
    // and Deserialize falls back on it.
    if (const EntityPlacement* placement = Entity()->Defaults()) isFlipped = isFlippedDefault = placement->IsFlipped;
}

void ComponentMapObjectData::OnViewEnable(EntityView& view) {
    mapObject = view.GetComponent<MapObject>();
    if (!mapObject) return Log::Error("The root of its view has no MapObject", this);
    // The view is tied to this data before it gets the state, which may have changed while there
    // was no view.
    mapObject->Init(*this);
    IsDraggableUpdate();
    IsClickableUpdate();
    IsFlippedUpdate();
}

JsonObject ComponentMapObjectData::Serialize() {
    Vector3 position = Entity()->ViewObjectPosition();
    bool flipped = isFlipped;
    // A drag may yet be cancelled, and may hover where nothing can stand.
    if (MapObject* view = GetMapObject(); view && view->IsDragged()) {
        // So the place and flip from before the drag are saved. The map's position is converted to
        // the local space of the entity's controller first.
        position = Entity()->Controller()->GetObject().ToLocal(Map::DraggedObjectPositionOrigin());
        flipped = Map::DraggedObjectFlipOrigin();
    }

    JsonObject json;
    // This assigns the whole object, so it has to come before the other keys are set.
    if (customMapSize) json = {{"x", customMapSize->x}, {"y", customMapSize->y}, {"z", customMapSize->z}};
    // An entity at its default position saves none; one without a default placement saves it each
    // time.
    if (const EntityPlacement* placement = Entity()->Defaults();
        !placement || !SamePosition(position, placement->Position)) {
        json.Set("px", position.x);
        json.Set("pz", position.z);
    }
    if (flipped != isFlippedDefault) json.Set("f", flipped);
    // Null says that nothing differs from the defaults, and Deserialize returns at once for it.
    return json.Count() ? json : nullptr;
}

void ComponentMapObjectData::Deserialize(const JsonObject& json) {
    if (!json) return;
    // A refused or missing size leaves the present one in place.
    if (auto size = SavedSize(json)) customMapSize = size;
    SetFlipped(json.Get("f", isFlippedDefault));
    ReadPosition(json);
    // Comes last, when size, flip and position are all read, so that the view is applied with the
    // final state.
    if (MapObject* view = GetMapObject()) view->ApplyToMap();
}

int ComponentMapObjectData::CellsCovered(const JsonObject& json) const {
    const Vector3 size = SavedSize(json).value_or(Size);
    // What moves covers no ground. Other sides are rounded up and count at least one cell: 2.5 by
    // 0 gives 3 * 1 = 3. A flip wouldn't change the product, so it isn't read.
    return Settings().IsDynamic ? 0 : std::max(CeilTo(size.x), 1) * std::max(CeilTo(size.z), 1);
}

void ComponentMapObjectData::ReadPosition(const JsonObject& json) {
    // Starts from the present position, which remains for each coordinate that is missing or
    // refused; the height is never read.
    Vector3 position = Entity()->ViewObjectPosition();
    ReadCoordinate(json, "px", position.x);
    ReadCoordinate(json, "pz", position.z);
    // Older versions kept it in the entity's own record.
    if (Entity()->GetPlayer()->IsVersionChanged()) {
        // Read second, so that a valid coordinate found here wins over px or pz.
        ReadCoordinate(Entity()->JSONData(), "x", position.x);
        ReadCoordinate(Entity()->JSONData(), "z", position.z);
    }
    Entity()->SetViewObjectPosition(position);
}
