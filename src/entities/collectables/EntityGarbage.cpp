/*
 * A collectable that is fixed in place, tells OnRemoved of its end unless the farm is being
 * cleared, and falls back to an animation of its own when OnCollectAnimation has no listener.
 */
#include "entities/collectables/EntityGarbage.h"

#include "engine/object/Fields.h"
#include "entities/collectables/TapBlock.h"
#include "state/entities/ComponentAnimatorData.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityGarbage)

void EntityGarbage::Init() {
    EntityCollectable::Init();
    if (auto* map = GetData<ComponentMapObjectData>()) map->SetDraggable(false);
}

void EntityGarbage::OnDestroy(bool isClearing) {
    if (!isClearing) OnRemoved(*this);
    EntityCollectable::OnDestroy(isClearing);
}

std::optional<Routine> EntityGarbage::CollectAnimation() {
    if (OnCollectAnimation.IsEmpty()) return DefaultCollectAnimation();
    return EntityCollectable::CollectAnimation();
}

Routine EntityGarbage::DefaultCollectAnimation() {
    constexpr uint8_t priority = 5;
    constexpr float overlapSeconds = 0.6f;
    TapBlock block(*this, *this, priority);
    co_await NextFrame();
    // Read after the frame has passed: with 2 seconds of animation left it waits 1.4.
    co_await Seconds((anims ? anims->TimeTillAnimationEnd() : 0) - overlapSeconds);
}

JsonObject EntityGarbage::Serialize() {
    if (!Defaults()) return EntityCollectable::Serialize();
    // Full lives give no record at all; 1 life of 3 gives just the id and an "lv" of 1.
    if (Lives() == LivesMax()) return nullptr;
    return {{"eId", ID()}, {"lv", Lives()}};
}
