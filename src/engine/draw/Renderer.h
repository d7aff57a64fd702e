#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/SortingLayer.h"
#include "engine/scene/Component.h"

namespace Engine {

class Batch;
class Camera;
class SortingGroup;

// Whatever cameras draw, while it is active and enabled. A derived class that overrides OnEnable, OnDisable,
// OnParentChanged, OnLoaded or OnMemberAnimated calls the one here too.
class Renderer : public Component {
    OBJECT(Renderer, Component)
public:
    SortingLayer GetSortingLayer() const { return sortingLayer; }
    void SetSortingLayer(SortingLayer value) { Change(sortingLayer, value); }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { Change(sortingOrder, value); }
    // Of two in one place, the one with the greater number is drawn later.
    uint64_t Age() const { return age; }

    // The default one when none is set.
    Material& SharedMaterial() const;
    void SetSharedMaterial(Material* value) { Change(material, Ref<Material>(value)); }
    // A copy that only this renderer uses, made when first asked for; it costs a draw call.
    Material& OwnMaterial();

    // A camera keeps what was drawn until one of its renderers moves, comes, goes or calls this.
    void MarkChanged() { ++version; }
    // Only in frames that are drawn, and only when the camera can't keep what it has. Changes no scene.
    virtual void Draw(Batch& batch, const Camera& camera) = 0;
    // By the camera's layer mask, unless overridden.
    virtual bool IsSeenBy(const Camera& camera) const;
    // A widget shows it, and so no camera does.
    void SetDrawnElsewhere(bool value) { Change(drawnElsewhere, value); }
    // What has bounds is left out while they are off the screen. They are kept like what was drawn.
    virtual std::optional<Bounds> WorldBounds() const { return {}; }

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnLoaded() override { MarkChanged(); }
    void OnMemberAnimated() override { MarkChanged(); }

protected:
    template <class Value> void Change(Value& member, const Value& value) {
        if (member == value) return;
        member = value;
        MarkChanged();
    }

private:
    friend class DrawOrder;
    friend class CameraPicture;

    // The active and enabled ones, in no order.
    static const std::vector<Renderer*>& All();
    const std::optional<Bounds>& KeptBounds(uint32_t placement);
    SortingGroup* Group();

    SortingLayer sortingLayer = SortingLayer::Default;
    int sortingOrder = 0;
    Ref<Material> material;

    Owned<Material> ownMaterial;
    bool drawnElsewhere = false;
    uint32_t version = 0;
    uint32_t place = 0;  // in the list of all, from 1
    uint64_t age = NextSortingAge();

    std::optional<Bounds> keptBounds;
    uint64_t boundsStamp = UINT64_MAX;
    SortingGroup* group = nullptr;
    uint32_t groupStamp = 0;
};

}
