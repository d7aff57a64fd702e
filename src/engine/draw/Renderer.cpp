/*
 * Keeps the list of enabled renderers, and for each one its bounds and sorting group. Both are
 * kept with a stamp and worked out again when it no longer matches. MarkChanged() raises the
 * version, which is the upper half of the bounds' stamp.
 */
#include "engine/draw/Renderer.h"

#include "engine/draw/Camera.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/Texture.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Renderer, sortingLayer, sortingOrder, material)

static std::vector<Renderer*> renderers;

const std::vector<Renderer*>& Renderer::All() { return renderers; }

void Renderer::OnEnable() {
    if (place) return;
    renderers.push_back(this);
    place = uint32_t(renderers.size());
    // Nobody tells a hidden object that it has got another parent.
    Renderer::OnParentChanged();
}

void Renderer::OnDisable() {
    if (!place) return;
    // The last one takes the gap: when 2 of the places 1, 2, 3 goes, the third gets place 2. The
    // own place is cleared at the end, since this may be the last one itself.
    renderers.back()->place = place;
    renderers[place - 1] = renderers.back();
    renderers.pop_back();
    place = 0;
}

void Renderer::OnParentChanged() {
    groupStamp = 0;
    MarkChanged();
}

Material& Renderer::SharedMaterial() const {
    Material* set = material;
    return set ? *set : Material::Default();
}

Material& Renderer::OwnMaterial() {
    // When another material has been set since, a new copy is made from that one.
    if (!ownMaterial || material != ownMaterial.Get()) {
        ownMaterial = Clone(SharedMaterial());
        SetSharedMaterial(ownMaterial);
    }
    return *ownMaterial;
}

bool Renderer::IsSeenBy(const Camera& camera) const {
    return !drawnElsewhere && camera.layers.Has(GetObject().GetLayer());
}

const std::optional<Bounds>& Renderer::KeptBounds(uint32_t placement) {
    if (uint64_t stamp = uint64_t(version) << 32 | placement; stamp != boundsStamp) {
        keptBounds = WorldBounds();
        boundsStamp = stamp;
    }
    return keptBounds;
}

SortingGroup* Renderer::Group() {
    if (groupStamp != SortingGroup::MembershipVersion()) {
        group = SortingGroup::Around(&GetObject());
        groupStamp = SortingGroup::MembershipVersion();
    }
    return group;
}

}
