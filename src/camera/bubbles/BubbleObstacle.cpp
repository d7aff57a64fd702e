#include "camera/bubbles/BubbleObstacle.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"

FIELDS(BubbleObstacle)

const std::vector<Rect>& BubbleObstacle::Places() {
    static std::vector<Rect> places;
    static std::optional<uint64_t> frame;
    if (frame == Clock::Frame()) return places;
    frame = Clock::Frame();
    places.clear();
    for (const BubbleObstacle* obstacle : shown)
        if (obstacle) places.push_back(Frame::Of(obstacle->GetObject()).ScreenRect());
    std::erase_if(places, [](const Rect& place) { return place.width <= 0 || place.height <= 0; });
    return places;
}

// Whatever is the nearest touches the edge of the screen or of an obstacle on either axis, or rests on it.
Vector2 BubbleObstacle::WayAround(const Rect& bubble, Vector2 reach) {
    const std::vector<Rect>& places = Places();
    const Vector2 size = bubble.Size(), farthest = Vector2(Screen::Size()) - size;
    auto isWithinReach = [&](Vector2 way) { return glm::all(glm::lessThanEqual(glm::abs(way), reach)); };
    // Most are out of sight.
    if (!isWithinReach(glm::clamp(bubble.Min(), Vector2(0), farthest) - bubble.Min())) return {};

    const size_t choices = 3 + 2 * places.size();
    auto choice = [&](int axis, size_t index) {
        if (index == 0) return bubble.Min()[axis];
        if (index < 3) return index == 1 ? 0.f : farthest[axis];
        const Rect& place = places[(index - 3) / 2];
        return index % 2 ? place.Min()[axis] - size[axis] : place.Max()[axis];
    };
    auto isFree = [&](Vector2 corner) {
        if (glm::any(glm::lessThan(corner, Vector2(0))) || glm::any(glm::greaterThan(corner, farthest))) return false;
        const Rect moved{corner.x, corner.y, size.x, size.y};
        return std::ranges::none_of(places, [&](const Rect& place) { return place.Overlaps(moved); });
    };
    if (isFree(bubble.Min())) return {};

    Vector2 best(0);
    float shortest = INFINITY;
    for (size_t across = 0; across < choices; ++across) {
        for (size_t up = 0; up < choices; ++up) {
            const Vector2 corner(choice(0, across), choice(1, up)), way = corner - bubble.Min();
            if (!isWithinReach(way) || glm::length(way) >= shortest || !isFree(corner)) continue;
            shortest = glm::length(way);
            best = way;
        }
    }
    return best;
}
