#include "entities/collectables/EntityMorphable.h"

#include "engine/object/Fields.h"
#include "entities/collectables/SwipeCleanTarget.h"
#include "state/entities/PlayerEntities.h"

FIELDS(EntityMorphable, target)

EntityData* EntityMorphable::Target() const { return target; }

void EntityMorphable::Start() {
    if (Lives() == 0 && AutoDestroy && !CurrentAnimation()) DestroySelf();
    else EntityCollectable::Start();
}

CollectResult EntityMorphable::Collect(bool forced, const ItemData* tool) {
    if (!GetViewComponent<SwipeCleanTarget>()) return EntityCollectable::Collect(forced, tool);
    if (IsOutOfReach()) return CollectResult::UnknownError;
    tool = ToolInPlay(forced, tool);
    if (LacksTool(tool)) return CollectResult::RequiredItemError;
    if (!TryCollect(forced || tool)) return CollectResult::StorageError;
    SpendTool(tool);
    SetLives(0);
    DestroySelf();
    return CollectResult::Success;
}

// In its own list: by the end of an animation another farm may be the one that is shown.
void EntityMorphable::DestroySelf() {
    if (IsDestroyed()) return;
    const Vector3 place = ViewObjectWorldPosition();
    Ref<SceneObject> leaving = ViewGameObject();
    Destroy(/*isClearing*/ false, /*removeView*/ false);
    DestroyNow(leaving);
    // Seen at once, or a frame would show neither.
    if (EntityBase* successor = Create(target, place, 0, Controller())) successor->ViewObjectCreate();
}
