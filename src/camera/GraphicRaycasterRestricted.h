/*
 * Filters what a touch hits on a canvas: the base class gathers the hits, then the restrictions'
 * shared event lets its subscribers edit the list.
 */
#pragma once

#include "camera/InputRestrictions.h"
#include "engine/ui/GraphicRaycaster.h"

// For canvases whose touches obey the input restrictions.
class GraphicRaycasterRestricted : public GraphicRaycaster {
    OBJECT(GraphicRaycasterRestricted, GraphicRaycaster)
public:
    static constexpr auto& OnRaycast = InputRestrictions::ClickUITransfer;
    static inline Event<const PointerEvent&> OnEmptyRaycast;

    void Raycast(const PointerEvent& pointer, std::vector<RaycastResult>& results) override;
};
