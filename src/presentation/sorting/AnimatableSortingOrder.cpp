/*
 * Takes its start value from the object on waking, then writes the field back at each late frame,
 * cut to a whole number: 2.9 gives order 2.
 */
#include "presentation/sorting/AnimatableSortingOrder.h"

#include "engine/draw/Renderer.h"
#include "engine/draw/SortingGroup.h"
#include "engine/object/Fields.h"

FIELDS(AnimatableSortingOrder, sortingLayer)

void AnimatableSortingOrder::OnWake() {
    renderer = GetComponent<Renderer>();
    group = GetComponent<SortingGroup>();
    // With both present the group's order is read, and the renderer's own is overwritten at the
    // first late frame.
    if (group) sortingLayer = float(group->SortingOrder());
    else if (renderer) sortingLayer = float(renderer->SortingOrder());
}

void AnimatableSortingOrder::OnLateFrame() {
    if (renderer) renderer->SetSortingOrder(TruncateTo(sortingLayer));
    if (group) group->SetSortingOrder(TruncateTo(sortingLayer));
}
