#include "camera/bubbles/BubbleObstacle.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"

FIELDS(BubbleObstacle)

// How much of a bubble another mustn't cover, on either axis: what it shows is in its middle. In a crowd it is less.
static constexpr float CoreShares[] = {0.6f, 0.3f, 0};

static Rect MiddleOf(const Rect& rect, float share) {
    const Vector2 size = rect.Size() * share;
    return Rect::Between(rect.Center() - size / 2.f, rect.Center() + size / 2.f);
}

void BubbleObstacle::BeginFrame() {
    if (frame == Clock::Frame()) return;
    frame = Clock::Frame();
    bubbles.clear();
    widgets.clear();
    for (const BubbleObstacle* obstacle : shown)
        if (obstacle) widgets.push_back(Frame::Of(obstacle->GetObject()).ScreenRect());
    std::erase_if(widgets, [](const Rect& place) { return place.width <= 0 || place.height <= 0; });
}

// Whatever is the nearest touches the edge of the screen or of an obstacle on either axis, or rests on it.
static std::optional<Vector2> ShortestWay(const Rect& bubble, const Rect& reach, std::span<const Rect> places) {
    const Vector2 size = bubble.Size(), farthest = Vector2(Screen::Size()) - size;
    auto isFree = [&](Vector2 corner) {
        if (glm::any(glm::lessThan(corner, Vector2(0))) || glm::any(glm::greaterThan(corner, farthest))) return false;
        const Rect moved{corner.x, corner.y, size.x, size.y};
        return std::ranges::none_of(places, [&](const Rect& place) { return place.Overlaps(moved); });
    };
    if (isFree(bubble.Min())) return Vector2(0);

    const size_t choices = 3 + 2 * places.size();
    auto choice = [&](int axis, size_t index) {
        if (index == 0) return bubble.Min()[axis];
        if (index < 3) return index == 1 ? 0.f : farthest[axis];
        const Rect& place = places[(index - 3) / 2];
        return index % 2 ? place.Min()[axis] - size[axis] : place.Max()[axis];
    };
    std::optional<Vector2> best;
    float shortest = INFINITY;
    for (size_t across = 0; across < choices; ++across) {
        for (size_t up = 0; up < choices; ++up) {
            const Vector2 corner(choice(0, across), choice(1, up)), way = corner - bubble.Min();
            if (way != glm::clamp(way, reach.Min(), reach.Max())) continue;
            if (glm::length(way) >= shortest || !isFree(corner)) continue;
            shortest = glm::length(way);
            best = way;
        }
    }
    return best;
}

Vector2 BubbleObstacle::WayAround(const Rect& bubble, Vector2 reach) {
    // Beside another it stays near: what rises higher hides the things behind, and takes their taps. Nor does it sink below
    // what it belongs to.
    const float rise = bubble.height * 0.7f, foot = bubble.height / 2 - reach.y;
    const Rect besideOthers = Rect::Between({-reach.x, foot}, {reach.x, rise});

    // Most are out of sight.
    const Vector2 farthest = glm::max(reach, besideOthers.Max());
    const Rect room = Rect::Between(bubble.Min() - farthest, bubble.Max() + farthest);
    if (!room.Overlaps({0, 0, float(Screen::Size().x), float(Screen::Size().y)})) return {};

    BeginFrame();
    static std::vector<Rect> places;
    auto isNear = [&](const Rect& place) { return place.Overlaps(room); };
    std::optional<Vector2> way;
    for (float core : CoreShares) {
        places.clear();
        std::ranges::copy_if(widgets, std::back_inserter(places), isNear);
        if (core > 0)
            for (const Rect& other : bubbles)
                if (isNear(other)) places.push_back(MiddleOf(other, core));
        way = ShortestWay(bubble, core > 0 ? besideOthers : Rect::Between(-reach, reach), places);
        if (way) break;
    }
    const Vector2 corner = bubble.Min() + way.value_or(Vector2(0));
    bubbles.push_back({corner.x, corner.y, bubble.width, bubble.height});
    return way.value_or(Vector2(0));
}
