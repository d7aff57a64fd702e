/*
 * Collects the renderers once the camera is known, then sorts them again at each end of frame;
 * offsets start at the object's own position, so moving the whole object leaves the orders alone.
 */
#include "presentation/sorting/SpriteSorter.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"

FIELDS(SpriteSorter, Renderers)

Routine SpriteSorter::Sort() {
    co_await WaitForCamera();
    Collect();
    // The wait is the loop's step, so the first pass follows the collecting at once.
    for (;; co_await EndOfFrame()) {
        std::erase(Renderers, nullptr);
        Vector3 origin = GetObject().Position();
        for (SpriteRenderer* renderer : Renderers)
            renderer->SetSortingOrder(OrderOf(renderer->GetObject().Position() - origin));
    }
}

void SpriteSorter::Collect() {
    auto found = GetObject().GetComponentsBelow<SpriteRenderer>(true);
    Renderers.assign(found.begin(), found.end());
}
