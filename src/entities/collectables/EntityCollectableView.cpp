/*
 * Keeps one child under the view's root to match the entity's lives. With a live entity the swap
 * waits for its animation-complete event; otherwise the lives come from the kind's authored
 * behaviour and nothing is subscribed. Both ways end in SetPrefab(int), which leaves the view
 * alone if the wanted template is already up.
 */
#include "entities/collectables/EntityCollectableView.h"

#include "engine/object/Fields.h"
#include "entities/collectables/EntityCollectable.h"
#include "presentation/effects/Effects.h"
#include "state/entities/EntityData.h"

FIELDS(EntityCollectableView, Prefabs)

void EntityCollectableView::Init(EntityBase* entity, EntityData& kind) {
    owner = dynamic_cast<EntityCollectable*>(entity);
    if (owner) {
        owner->OnCollecAnimationComplete.AddOnce<&Self::UpdatePrefab>(this);
        SetPrefab();
    } else if (auto* authored = dynamic_cast<const EntityCollectable*>(&kind.SerializedBahaviour())) {
        SetPrefab(authored->Lives());
    }
}

void EntityCollectableView::OnDestroy() {
    if (owner) owner->OnCollecAnimationComplete.Remove<&Self::UpdatePrefab>(this);
    owner = nullptr;
}

void EntityCollectableView::UpdatePrefab() {
    SetPrefab();
    Effects::Play(GetObject().Position());
}

void EntityCollectableView::SetPrefab() {
    if (owner) SetPrefab(owner->Lives());
}

void EntityCollectableView::SetPrefab(int lives) {
    const int last = int(Prefabs.size()) - 1;
    // One life takes index 0. With three templates, 5 lives clamp to index 2 and 0 lives to index
    // 0. An empty list is sorted out first, since clamp needs a lower bound that isn't above the
    // upper.
    SceneObject* wanted = last < 0 ? nullptr : Prefabs[size_t(std::clamp(lives - 1, 0, last))].Get();
    if (wanted == activePrefab) return;
    activePrefab = wanted;
    // Walks a copy, as destroying a child may change the list itself.
    for (SceneObject* child : std::vector(GetObject().Children())) DestroyNow(child);
    activeInstance = nullptr;
    if (!wanted) return;
    activeInstance = &Instantiate(*wanted, &GetObject());
    activeInstance->SetLocalPosition({});
    GetObject().SetLocalScale(Vector3(1));
}
