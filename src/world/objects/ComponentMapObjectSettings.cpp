/*
 * Picks from the owner's checkers those whose bit is set in the mask, and keeps the picked list
 * until the mask changes or a reset drops it.
 */
#include "world/objects/ComponentMapObjectSettings.h"

#include "engine/object/Fields.h"
#include "world/objects/ComponentMapObject.h"

FIELDS(ComponentMapObjectSettings, IsDynamic, UseSafety, Draggable, RaiseWhenDrag, UnclickableByNode, nodeCheckerMask,
       SpecifyEntrance, Storeable, Sellable)

void ComponentMapObjectSettings::SetNodeCheckerMask(int32_t value) {
    if (std::exchange(nodeCheckerMask, value) != value) ResetCheckers();
}

std::span<const Ref<INodeChecker>> ComponentMapObjectSettings::GetNodeCheckers() {
    if (nodeCheckers) return *nodeCheckers;
    nodeCheckers.emplace();
    const auto& all = static_cast<ComponentMapObject&>(Owner()).NodeCheckers;
    // Bits repeat beyond 32 checkers: a mask of 5 picks indices 0 and 2, then 32 and 34.
    for (size_t i = 0; i < all.size(); ++i)
        if (nodeCheckerMask < 0 || (nodeCheckerMask >> (i % 32) & 1)) nodeCheckers->push_back(all[i].Get());
    return *nodeCheckers;
}
