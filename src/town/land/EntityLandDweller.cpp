/*
 * Ties an entity to an area of land and removes it with an effect once that area is open; it
 * listens for unlocks while its view is enabled.
 */
#include "town/land/EntityLandDweller.h"

#include "engine/object/Fields.h"
#include "presentation/effects/Effects.h"
#include "world/areas/Area.h"
#include "world/map/Node.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityLandDweller)

void EntityLandDweller::Init() {
    Base::Init();
    auto* map = GetData<ComponentMapObjectData>();
    if (!map) return;
    map->SetDraggable(false);
    map->IsDynamic = true;
}

void EntityLandDweller::OnViewEnable() {
    Base::OnViewEnable();
    Area::OnGlobalUnlocked.AddOnce<&EntityLandDweller::Check>(this);
}

void EntityLandDweller::OnViewDisable() {
    Base::OnViewDisable();
    Area::OnGlobalUnlocked.Remove<&EntityLandDweller::Check>(this);
}

// An open area tells it again whenever a neighbour changes.
void EntityLandDweller::Check(Area&, bool unlocked) {
    // The area in the event is ignored, since the entity looks at its own. While vanishing runs, a
    // repeated event can't play the effect twice.
    if (unlocked && area && area->Unlocked() && ViewObject() && !vanishing) StartRoutine(vanishing, WaitAndDestroy());
}

Routine EntityLandDweller::WaitAndDestroy() {
    Effects::Play(Position());
    co_await Seconds(0.5f);
    Destroy();
}

std::vector<Node*> EntityLandDweller::FreeNodes(Area& area) {
    std::vector<Node*> free = area.Nodes();
    // Filters a local list, so the area's own keeps its occupied cells.
    std::erase_if(free, [](const Node* node) { return node->Count() > 0; });
    return free;
}
