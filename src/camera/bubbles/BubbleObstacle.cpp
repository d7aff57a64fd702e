/*
 * Gathers the screen rectangles of the enabled obstacles, leaving out empty ones.
 */
#include "camera/bubbles/BubbleObstacle.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Frame.h"

FIELDS(BubbleObstacle)

const std::vector<Rect>& BubbleObstacle::Places() {
    static std::vector<Rect> places;
    static std::optional<uint64_t> frame;
    // The first call in a frame fills the list; later ones get the same, even if a widget has
    // moved since.
    if (frame == Clock::Frame()) return places;
    frame = Clock::Frame();
    places.clear();
    for (const BubbleObstacle* obstacle : shown)
        if (obstacle) places.push_back(Frame::Of(obstacle->GetObject()).ScreenRect());
    std::erase_if(places, [](const Rect& place) { return place.width <= 0 || place.height <= 0; });
    return places;
}
