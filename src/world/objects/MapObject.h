#pragma once

#include "core/ISizeDefine.h"
#include "engine/scene/Component.h"
#include "world/checkers/IMapObjectSafety.h"
#include "world/map/IMapObjectDraggable.h"
#include "world/objects/MapObjectScaling.h"

class ComponentMapObjectData;
class DragFeedback;
class EntityBase;
class EntityView;
namespace Engine {
class BoxCollider;
}

// On the root of an entity's view: what the grid holds, a finger picks and a drag moves. Its size and flags are those
// of the entity's map component; without one, as in a portrait, it has no size and never meets the map.
// The box colliders beside it take taps while it is clickable. Its first child is lifted during a drag.
class MapObject : public Component, public IMapObjectDraggable, public IMapObjectSafety, public ISizeDefine {
    OBJECT(MapObject, Component)
public:
    // Each time its colliders are set up, and when it is disabled.
    static inline Event<MapObject&> OnInit, OnRemove;
    // The enabled ones.
    static const std::vector<Ref<MapObject>>& ObjectList() { return objectList; }

    // Each time the view is shown.
    void Init(ComponentMapObjectData& owner);
    // All none before that, and once the entity is gone.
    ComponentMapObjectData* Data() const;
    EntityBase* Entity() const;
    EntityView* View() const;

    SceneObject& GetSceneObject() const override { return GetObject(); }
    bool IsDynamic() const override;
    bool UnclickableByNode() const override;
    bool UseSafety() const override;
    bool Storeable() const;
    std::span<const Ref<INodeChecker>> GetNodeCheckers() const override;

    // Place

    Vector3 GetSize(bool applyFlip) const override;
    Vector3 Size() const override { return GetSize(true); }
    // The flipped footprint in whole cells.
    Vector3 MapSize() const;
    // From a little below the ground up to its height.
    Bounds BoundingBox() const { return BoundingBoxCeiledFor(GetObject().Position()); }
    Bounds BoundingBoxCeiledFor(Vector3 position) const { return BoundingBoxCeiledFor(position, Size()); }
    static Bounds BoundingBoxCeiledFor(Vector3 position, Vector3 size);

    // Stamps it on the grid where it stands now.
    void ApplyToMap();
    void RemoveFromMap();

    // Only a flat drawing is mirrored; any footprint is turned, and snapped to the grid anew.
    bool IsFlipable() const override { return Is2DRoot; }
    bool IsFlipped() const override { return isFlipped; }
    void SetFlipped(bool flipped, bool applyToMap = true) override;

    // Taps and drags

    bool IsClickable() const override { return isClickable; }
    // The map component's votes overrule it.
    void SetClickable(bool value);
    Event<MapObject&, bool> OnIsClickableChanged;
    void OnTap() override;
    void OnTapCharged() override;

    bool Draggable() const override { return draggable; }
    void SetDraggable(bool value) { draggable = value; }
    void StartDrag(Callback<> onConfirm, Callback<> onCancel);
    bool IsDragged() const;
    void OnDragStart() override;
    void OnDragEnd() override;
    // The fading and lifting of a drag jumps to where it is heading.
    void SelectSkipToEnd();

    // Colliders

    // The one that is built for a dynamic object; none for others, which keep their authored ones.
    BoxCollider* Collider();
    // Builds or collects them, and stamps the object. A request does so only the first time.
    void SetCollider();
    void RequestColliders();
    // After a change of its size.
    void ResetCollider();

    // Motions

    void PlayAppearance() { scaling.PlayAppearance(); }
    void Pump() { scaling.Pump(); }
    void StartDisney() { scaling.StartDisney(); }
    void StopDisney() { scaling.StopDisney(); }
    void StartDisney(SceneObject& part) { scaling.StartDisney(part); }
    void StopDisney(SceneObject& part) { MapObjectScaling::StopDisney(part); }

protected:
    void OnWake() override;
    void OnEnable() override { objectList.push_back(this); }
    void OnDisable() override;

private:
    void FindScalingRoot();
    void InitColliders();
    void FitCollider();
    void EnableColliders();
    void OnEntityDestroy(bool isClearing);

    static inline std::vector<Ref<MapObject>> objectList;

    // What pumps, and is mirrored when it is flat. Unless authored: the first billboard, else the object itself.
    Ref<SceneObject> ScalingRoot;
    bool Is2DRoot = false;

    Ref<ComponentMapObjectData> data;
    MapObjectScaling scaling;
    Ref<DragFeedback> dragFeedback;
    Ref<BoxCollider> collider;
    std::optional<std::vector<Ref<BoxCollider>>> colliders;  // once they are set up
    bool isInitialized = false, isClickable = true, draggable = true, isFlipped = false;
};
