/*
 * Ties an entity's view to the map. Init stores the entity's map component, from which size and
 * flags are read on each call; it then sets up the colliders or, for a reused view, brings it back
 * to rest and onto the grid. SetCollider is the common path: it fits a dynamic object's box,
 * gathers the colliders, stamps the grid and raises OnInit. Motions are left to the scaling
 * member, and the look of a drag to a DragFeedback that removes itself once it has returned.
 * OnDisable takes the view off the grid and out of the list again.
 */
#include "world/objects/MapObject.h"

#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/scene/Pool.h"
#include "presentation/behaviours/Billboard.h"
#include "state/entities/EntityBase.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/DragFeedback.h"

FIELDS(MapObject, Is2DRoot, ScalingRoot)

void MapObject::OnWake() {
    GetObject().SetLayer(LayersManager::clickableLayer);
    if (!ScalingRoot) FindScalingRoot();
    scaling = MapObjectScaling(*ScalingRoot, Is2DRoot);
}

void MapObject::FindScalingRoot() {
    auto* billboard = GetObject().GetComponentBelow<Billboard>();
    Is2DRoot = billboard;
    ScalingRoot = billboard ? &billboard->GetObject() : &GetObject();
}

void MapObject::Init(ComponentMapObjectData& owner) {
    data = &owner;
    // A pooled view serves other entities afterwards, and may do so already when this one ends.
    if (!Pool::Of(GetObject())) Entity()->OnThisEntityDestroy.AddOnce<&MapObject::OnEntityDestroy>(this);
    // Needs the data set above, since the size is read through it; without data the size is zero.
    scaling.DampFor(MapSize());

    if (!std::exchange(isInitialized, true)) {
        InitColliders();
    } else {
        scaling.Rest();
        ApplyToMap();
    }
    PlayAppearance();
}

void MapObject::OnDisable() {
    // A motion cut short would otherwise leave the view squashed, and an unfinished drag would
    // leave it dimmed and lifted for its next use.
    scaling.Rest();
    if (dragFeedback) dragFeedback->EndNow();
    std::erase(objectList, Ref(this));
    RemoveFromMap();
    OnRemove(*this);
}

// The view may stay behind to play its farewell, but no longer as a thing on the map.
void MapObject::OnEntityDestroy(bool isClearing) {
    if (isClearing) return;
    if (colliders)
        for (BoxCollider* box : *colliders) Destroy(box);
    Destroy(this);
}

ComponentMapObjectData* MapObject::Data() const { return data; }
EntityBase* MapObject::Entity() const { return data ? data->Entity() : nullptr; }
EntityView* MapObject::View() const { return data ? data->View() : nullptr; }

bool MapObject::IsDynamic() const { return data && data->IsDynamic; }
bool MapObject::UnclickableByNode() const { return data && data->UnclickableByNode; }
bool MapObject::UseSafety() const { return data && data->UseSafety; }
bool MapObject::Storeable() const { return data && data->Storeable; }

std::span<const Ref<INodeChecker>> MapObject::GetNodeCheckers() const {
    return data ? data->Settings().GetNodeCheckers() : std::span<const Ref<INodeChecker>>();
}

Vector3 MapObject::GetSize(bool applyFlip) const { return data ? data->GetSize(applyFlip) : Vector3(); }

Vector3 MapObject::MapSize() const {
    // A footprint of 1.5 by 2 counts as 2 by 2 cells; the height stays as it is.
    Vector3 size = Size();
    return {std::ceil(size.x), size.y, std::ceil(size.z)};
}

Bounds MapObject::BoundingBoxCeiledFor(Vector3 position, Vector3 size) {
    return Map::GetBoundingBox(position, size, false);
}

void MapObject::ApplyToMap() {
    if (Map* map = Map::Instance(); map && data && IsActiveAndEnabled()) map->ObjectPut(this);
}

void MapObject::RemoveFromMap() {
    if (Map* map = Map::Instance()) map->ObjectRemove(this);
}

void MapObject::SetFlipped(bool flipped, bool applyToMap) {
    if (std::exchange(isFlipped, flipped) == flipped) return;
    // The data supplies the footprint, so it is turned before the object snaps to the grid.
    if (data) data->SetFlipped(flipped, false);
    if (Is2DRoot) scaling.Mirror(flipped);
    Map::SnapToNavGrid(this);

    if (!applyToMap) return;
    // A dragged object isn't stamped on the grid here; its drag is begun anew instead.
    if (IsDragged()) Map::Instance()->StartDrag(this);
    else ApplyToMap();
}

void MapObject::SetClickable(bool value) {
    if (std::exchange(isClickable, value) == value) return;
    // Before Init only the flag is stored, without an event, and InitColliders reads it later. An
    // object that was first shown unclickable gets its colliders set up here.
    if (colliders) EnableColliders();
    else if (isInitialized) SetCollider();
    else return;
    OnIsClickableChanged(*this, value);
}

void MapObject::OnTap() {
    if (data) data->OnObjectSelect();
}

void MapObject::OnTapCharged() {
    if (Map* map = Map::Instance()) map->StartDrag(this);
}

void MapObject::StartDrag(Callback<> onConfirm, Callback<> onCancel) {
    if (Map* map = Map::Instance()) map->StartDrag(this, std::move(onConfirm), std::move(onCancel));
}

bool MapObject::IsDragged() const { return Map::DraggedObject() == this; }

void MapObject::OnDragStart() {
    Pump();
    // DragFeedback takes the first child in its constructor, so an object without children is
    // pumped but neither faded nor lifted.
    if (GetObject().Children().empty()) return;
    // A feedback still on its way back from the last drag is used again; a second one would back
    // up sprites that are already dimmed.
    if (!dragFeedback) dragFeedback = &GetObject().AddComponent<DragFeedback>(*this);
    dragFeedback->PlayForward();
}

void MapObject::OnDragEnd() {
    if (dragFeedback) dragFeedback->PlayReverse();
}

void MapObject::SelectSkipToEnd() {
    if (dragFeedback) dragFeedback->SkipToEnd();
}

BoxCollider* MapObject::Collider() {
    if (!collider) SetCollider();
    return collider;
}

void MapObject::InitColliders() {
    // An unclickable object is neither stamped nor announced through OnInit here. That waits until
    // SetClickable or RequestColliders calls SetCollider.
    if (isClickable) return SetCollider();
    for (BoxCollider* box : GetObject().GetComponents<BoxCollider>()) box->SetEnabled(false);
}

void MapObject::RequestColliders() {
    if (!colliders) SetCollider();
}

void MapObject::SetCollider() {
    if (IsDynamic()) {
        if (!collider) collider = &GetObject().AddComponent<BoxCollider>();
        collider->isTrigger = true;
        FitCollider();
    }
    // Gathered after the dynamic box is added, so that EnableColliders switches that one too.
    auto found = GetObject().GetComponents<BoxCollider>();
    colliders.emplace(found.begin(), found.end());
    EnableColliders();
    ApplyToMap();
    OnInit(*this);
}

void MapObject::ResetCollider() {
    if (collider) FitCollider();
    ApplyToMap();
}

void MapObject::FitCollider() {
    Vector3 size = Size();
    Bounds box = BoundingBoxCeiledFor({}, size);
    // The box turns to the camera with the object, and then has to span the footprint's diagonal.
    if (Is2DRoot && ScalingRoot == &GetObject() && size.x > 0)
        box = {AxisUp * (size.y / 2), size * (std::hypot(size.x, size.z) / size.x)};
    collider->center = box.center;
    collider->size = box.size;
}

void MapObject::EnableColliders() {
    // A box may have been destroyed since it was gathered, which leaves an empty reference in the
    // list.
    for (BoxCollider* box : *colliders)
        if (box) box->SetEnabled(isClickable);
}
