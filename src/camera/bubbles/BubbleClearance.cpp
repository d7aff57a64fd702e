/*
 * Moves an object that hangs over a thing to the nearest spot on the screen that no widget covers.
 * Once a frame, ViewOf projects the screen and the widgets into the camera's plane, and all
 * clearances share the result. OnLateFrame measures the object's touchable box in that plane, has
 * WayOut search for a shift, and eases towards it. A new search is made only when the view rests
 * or the object has just appeared; otherwise the last shift is kept relative to the anchor.
 */
#include "camera/bubbles/BubbleClearance.h"

#include "camera/bubbles/BubbleGroup.h"
#include "camera/bubbles/BubbleObstacle.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"

FIELDS(BubbleClearance)

namespace {

// To a place in the room that is free of the widgets. Whatever is the nearest touches an edge of the room or of a
// widget on either axis, or rests on it.
std::optional<Vector2> ShortestWay(const Rect& bubble, const Rect& room, std::span<const Rect> widgets) {
    // For the bubble's lower corner. If the bubble is larger than the room, highest falls below
    // lowest, no corner passes isFree, and the result is empty.
    const Vector2 size = bubble.Size(), lowest = room.Min(), highest = room.Max() - size;
    auto isFree = [&](Vector2 corner) {
        if (glm::any(glm::lessThan(corner, lowest)) || glm::any(glm::greaterThan(corner, highest))) return false;
        // One that rests on a widget doesn't overlap it by a rounding.
        constexpr float hair = 0.001f;
        const Rect moved = Rect::Between(corner + hair, corner + size - hair);
        return std::ranges::none_of(widgets, [&](const Rect& widget) { return widget.Overlaps(moved); });
    };
    // Per axis: the present place, the room's two ends, and both sides of each widget. One widget
    // makes 5 choices, so 25 corners to try.
    const size_t choices = 3 + 2 * widgets.size();
    auto choice = [&](int axis, size_t index) {
        if (index == 0) return bubble.Min()[axis];
        if (index < 3) return index == 1 ? lowest[axis] : highest[axis];
        const Rect& widget = widgets[(index - 3) / 2];
        // Index 3 is just before the first widget, 4 just after it, 5 just before the second.
        return index % 2 ? widget.Min()[axis] - size[axis] : widget.Max()[axis];
    };
    std::optional<Vector2> best;
    float shortest = INFINITY;
    for (size_t across = 0; across < choices; ++across) {
        for (size_t up = 0; up < choices; ++up) {
            const Vector2 corner(choice(0, across), choice(1, up)), way = corner - bubble.Min();
            // The length is compared first, which spares the widget test for corners that can't
            // win. Of equally short ways the first found stays.
            if (glm::length(way) >= shortest || !isFree(corner)) continue;
            shortest = glm::length(way);
            best = way;
        }
    }
    return best;
}

// Out from under the display, at most a little beside what it belongs to.
std::optional<Vector2> WayOut(const Rect& bubble, float height, const Rect& screen, std::span<const Rect> widgets) {
    if (std::ranges::none_of(widgets, [&](const Rect& widget) { return widget.Overlaps(bubble); })) return Vector2(0);
    // For a bubble of 2 by 2 at a height of 4, this is 2 + 1.5 = 3.5 sideways and 4 + 1 = 5 up or
    // down.
    const Vector2 reach(height / 2 + bubble.width * 0.75f, height + bubble.height / 2);
    const Rect room =
        Rect::Between(glm::max(bubble.Min() - reach, screen.Min()), glm::min(bubble.Max() + reach, screen.Max()));
    static std::vector<Rect> near;
    near.clear();
    std::ranges::copy_if(widgets, std::back_inserter(near), [&](const Rect& widget) { return widget.Overlaps(room); });
    return ShortestWay(bubble, room, near);
}

// What can't be touched may stay where it is. From the object's place, in its own units.
std::optional<Rect> TouchedPart(const SceneObject& object) {
    // The limits start the wrong way round, so without any box low stays above high and nothing is
    // returned.
    constexpr float none = std::numeric_limits<float>::max();
    Vector2 low(none), high(-none);
    for (const SceneObject* part : object.Children()) {
        const auto* box = part->IsActive() ? part->GetComponent<BoxCollider>() : nullptr;
        if (!box) continue;
        const Vector2 scale(part->LocalScale());
        const Vector2 centre = Vector2(part->LocalPosition()) + Vector2(box->center) * scale;
        low = glm::min(low, centre - Vector2(box->size) * scale / 2.f);
        high = glm::max(high, centre + Vector2(box->size) * scale / 2.f);
    }
    return low.x < high.x ? std::optional(Rect::Between(low, high)) : std::nullopt;
}

// The plane that the camera faces, and what of it is seen in this frame.
struct View {
    Vector3 right, up, ahead;
    Rect screen;
    std::vector<Rect> widgets;
    float pixel = 0;
    bool rests = false;

    Vector2 PlaceOf(Vector3 point) const { return {glm::dot(right, point), glm::dot(up, point)}; }

    void Update(const Camera& camera) {
        static std::vector<Rect> onScreen;
        right = camera.GetObject().Right();
        up = camera.GetObject().Up();
        ahead = camera.GetObject().Forward();
        // The orthographic size is half the height seen: 5 over 1000 pixels makes 0.01 units a
        // pixel.
        const float unit = 2 * camera.orthographicSize / float(camera.PixelSize().y);
        const Vector2 size = Vector2(camera.PixelSize()) * unit;
        const Vector2 corner = PlaceOf(camera.GetObject().Position()) - size / 2.f;
        // Compares with the frame before, so it has to come before pixel, screen and onScreen are
        // overwritten. A drift of less than half a pixel counts as rest.
        rests = unit == pixel && glm::distance(corner, screen.Min()) < unit / 2 && onScreen == BubbleObstacle::Places();
        pixel = unit;
        screen = {corner.x, corner.y, size.x, size.y};
        onScreen = BubbleObstacle::Places();
        widgets.clear();
        for (const Rect& place : onScreen)
            widgets.push_back(Rect::Between(corner + place.Min() * unit, corner + place.Max() * unit));
    }
};

const View& ViewOf(const Camera& camera) {
    static std::optional<uint64_t> frame;
    static View view;
    // Only the first caller in a frame updates. A second update would compare the view with
    // itself, and it would seem to rest while the map moves.
    if (std::exchange(frame, Clock::Frame()) != Clock::Frame()) view.Update(camera);
    return view;
}

}

void BubbleClearance::OnDisable() { GoHome(); }

void BubbleClearance::GoHome() {
    // With isSeen cleared, the next sight counts as an appearance, and the shift is then taken at
    // once rather than eased.
    if (std::exchange(isSeen, false)) GetObject().SetLocalPosition({});
}

void BubbleClearance::Release(const BubbleGroup& group) {
    if (auto* clearance = group.GetComponent<BubbleClearance>()) clearance->SetEnabled(false);
}

void BubbleClearance::OnLateFrame() {
    const Camera* camera = Camera::Main();
    const SceneObject* anchor = GetObject().Parent();
    if (!camera || !camera->orthographic || !anchor || !anchor->Parent()) return;
    const View& view = ViewOf(*camera);
    const Vector2 place = view.PlaceOf(anchor->Position());
    // How high the anchor stands over the thing, as seen on the screen; it sets how far the bubble
    // may stray.
    const float height = glm::distance(place, view.PlaceOf(anchor->Parent()->Position()));
    const float scale = Bubbles::GetBubblesScale();

    // Most are out of sight.
    const Vector2 farthest(height + 3 * scale);
    if (!Rect::Between(place - farthest, place + farthest).Overlaps(view.screen)) return GoHome();
    const std::optional<Rect> touched = TouchedPart(GetObject());
    if (!touched) return GoHome();

    // A finger aims at the whole picture, which is a little larger, and bobs.
    constexpr float border = 0.22f;
    const Rect bubble =
        Rect::Between(place + (touched->Min() - border) * scale, place + (touched->Max() + border) * scale);
    // Reads wanted before the search replaces it: a bubble that had no place before also appears
    // at its new one without gliding in from behind the camera.
    const bool appears = !std::exchange(isSeen, true) || !wanted;
    if (view.rests || appears) wanted = WayOut(bubble, height, view.screen, view.widgets);
    if (!wanted) {
        // Out of sight but still active, so that later frames can bring it back.
        GetObject().SetPosition(anchor->Position() - view.ahead * camera->farPlane);
        return;
    }
    constexpr float easeSpeed = 15;
    // False on an appearance, so the position is then written even for a zero shift, and replaces
    // one behind the camera.
    const bool wasHome = !appears && shift == Vector2(0);
    // At 60 frames a second this covers a quarter of what is left. The clamp keeps frames longer
    // than 1/15 second from overshooting.
    shift = appears ? *wanted : Lerp(shift, *wanted, Clamp01(Clock::Delta() * easeSpeed));
    // Easing alone would only come near. An exact zero also lets wasHome hold, and the object is
    // then left alone.
    if (glm::distance(shift, *wanted) < view.pixel / 2) shift = *wanted;
    // What it hangs on may grow meanwhile, or turn round.
    if (!wasHome || shift != Vector2(0))
        GetObject().SetPosition(anchor->Position() + view.right * shift.x + view.up * shift.y);
}
