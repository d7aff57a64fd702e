#pragma once

#include "state/entities/ComponentData.h"
#include "world/objects/ClickableVotes.h"
#include "world/objects/ComponentMapObjectSettings.h"

class ComponentMapObject;
class MapObject;

// An entity's footprint, flip and entrance, and what a tap on it does. It outlives the entity's views and drives the
// MapObject of each; whatever needs a view does nothing while there is none. It saves the entity's position.
class ComponentMapObjectData : public ComponentData<ComponentMapObject, ComponentMapObjectSettings> {
    OBJECT(ComponentMapObjectData, ComponentData)
public:
    // As authored, in cells: across, high and deep.
    Vector3 Size;
    bool FocusOnTap = true;               // a tap brings the camera; not to what is tapped one after the other
    bool AllowOtherPlayerClicks = false;  // taps reach the handlers also on a friend's farm

    // They begin as the settings', and a behaviour may change them for its entity.
    bool IsDynamic = false, UseSafety = false, Storeable = false, Sellable = false;
    bool RaiseWhenDrag = false, UnclickableByNode = false;

    // None without a view.
    MapObject* GetMapObject() const;

    // Sizes and points

    // The custom size, if there is one.
    Vector3 GetSize(bool applyFlip) const;
    Vector3 MapSize() const { return GetSize(true); }
    // Unflipped. It is saved as the custom size, unless it is the authored one.
    void SetMapSize(Vector3 value);
    // Of a kind's data: how much ground an entity with this saved record would stand on.
    int CellsCovered(const JsonObject& json) const;
    const std::optional<Vector3>& CustomMapSize() const { return customMapSize; }
    // Its view is lower or higher than what it stands for. Not saved.
    void SetHeightSeen(float value);
    // What a construction tent covers: never the custom size, never flipped.
    Vector3 WorldSize() const { return {Size.x, TentHeight(), Size.z}; }
    float TentHeight() const { return IsUsedTentHeight ? tentHeight : Size.y; }

    bool GotEntrance() const { return Settings().SpecifyEntrance; }
    bool IsEntrancePosUsed() const { return GotEntrance(); }
    static Vector3 EntrancePosition(Vector3 position, Vector3 offset, bool flipped);
    Vector3 EntrancePosition() const;
    Vector3 PreEntrancePosition() const;
    // On the footprint's edge, moved outward by the offset. The front sides are those toward +x and +z.
    Vector3 RandomBorderPosition(bool forceFront = false, float offset = 0) const;
    Vector3 RandomInsidePosition() const;

    // State

    bool IsClickable() const { return clickableMap.Result(); }
    // An owner's vote stays until it is withdrawn, also when the owner is gone. The highest priority decides.
    void IsClickableSet(const Object* owner, bool clickable, uint8_t priority);
    void IsClickableReset(const Object* owner);

    bool IsDraggable() const { return isDraggable; }
    void SetDraggable(bool value);

    // Turned by a quarter: x and z are swapped.
    bool IsFlipped() const { return isFlipped; }
    void SetFlipped(bool flipped, bool applyToMap = true);

    // Taps

    // Both are told whether the entity is the local player's. All of the first stage are called; when one of them
    // answers true, the second stage is left out.
    Hook<bool(bool)> OnSelectFirst;
    Event<bool> OnSelectSecond;
    // As a tap does: the camera comes, or follows what moves, the view pumps, and the two stages run.
    void OnObjectSelect();

    void Pump();
    // The squash-and-stretch loop of a working building; or of one part of it.
    void StartDisney();
    void StopDisney();
    void StartDisney(SceneObject& part);
    void StopDisney(SceneObject& part);

    std::optional<Vector3> KindSize() const override { return Size; }
    void OnSettingsChanged() override;
    void OnInit() override;
    void OnViewEnable(EntityView& view) override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

private:
    void Focus() const;
    void IsClickableUpdate();
    void IsDraggableUpdate();
    void IsFlippedUpdate() { SetFlipped(isFlipped); }
    void ReadPosition(const JsonObject& json);

    bool IsUsedTentHeight = false;
    float tentHeight = 0;
    Vector3 entrancePosition, preEntrancePosition;  // from the entity's position, unflipped

    Ref<MapObject> mapObject;
    std::optional<Vector3> customMapSize;
    std::optional<float> heightSeen;
    ClickableVotes clickableMap;
    bool isDraggable = true, isFlipped = false, isFlippedDefault = false;
};
