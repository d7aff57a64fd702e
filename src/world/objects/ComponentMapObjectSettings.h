#pragma once

#include "state/entities/ComponentSettings.h"
#include "world/map/INodeChecker.h"

class ComponentMapObjectSettings : public ComponentSettings {
    OBJECT(ComponentMapObjectSettings, ComponentSettings)
public:
    bool IsDynamic = false;  // it moves by itself, and takes no cells
    bool UseSafety = false;  // it keeps the ring of cells around it free
    bool Draggable = true;
    bool RaiseWhenDrag = true;
    bool UnclickableByNode = false;  // only its colliders take taps
    bool SpecifyEntrance = false;
    bool Storeable = false;
    bool Sellable = false;

    // A bit for each of the controller's checkers, the lowest for the first; negative for all of them.
    int32_t NodeCheckerMask() const { return nodeCheckerMask; }
    void SetNodeCheckerMask(int32_t value);
    // Picked once: changes of the controller's list are seen only after a reset.
    std::span<const Ref<INodeChecker>> GetNodeCheckers();
    void ResetCheckers() { nodeCheckers.reset(); }

private:
    int32_t nodeCheckerMask = -1;
    std::optional<std::vector<Ref<INodeChecker>>> nodeCheckers;
};
