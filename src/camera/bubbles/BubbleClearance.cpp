#include "camera/bubbles/BubbleClearance.h"

#include "camera/bubbles/BubbleGroup.h"
#include "camera/bubbles/BubbleObstacle.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"

FIELDS(BubbleClearance)

namespace {

// How much of a bubble another mustn't cover, on either axis: what it shows is in its middle. In a crowd it is less.
constexpr float CoreShares[] = {0.6f, 0.3f, 0};

Rect Moved(const Rect& rect, Vector2 way) { return {rect.x + way.x, rect.y + way.y, rect.width, rect.height}; }

Rect MiddleOf(const Rect& rect, float share) {
    const Vector2 size = rect.Size() * share;
    return Rect::Between(rect.Center() - size / 2.f, rect.Center() + size / 2.f);
}

// To a place in the room that is free of the others. Whatever is the nearest touches an edge of the room or of another
// on either axis, or rests on it.
std::optional<Vector2> ShortestWay(const Rect& bubble, const Rect& room, std::span<const Rect> others) {
    const Vector2 size = bubble.Size(), lowest = room.Min(), highest = room.Max() - size;
    auto isFree = [&](Vector2 corner) {
        if (glm::any(glm::lessThan(corner, lowest)) || glm::any(glm::greaterThan(corner, highest))) return false;
        const Rect moved{corner.x, corner.y, size.x, size.y};
        return std::ranges::none_of(others, [&](const Rect& other) { return other.Overlaps(moved); });
    };
    if (isFree(bubble.Min())) return Vector2(0);

    const size_t choices = 3 + 2 * others.size();
    auto choice = [&](int axis, size_t index) {
        if (index == 0) return bubble.Min()[axis];
        if (index < 3) return index == 1 ? lowest[axis] : highest[axis];
        const Rect& other = others[(index - 3) / 2];
        return index % 2 ? other.Min()[axis] - size[axis] : other.Max()[axis];
    };
    std::optional<Vector2> best;
    float shortest = INFINITY;
    for (size_t across = 0; across < choices; ++across) {
        for (size_t up = 0; up < choices; ++up) {
            const Vector2 corner(choice(0, across), choice(1, up)), way = corner - bubble.Min();
            if (glm::length(way) >= shortest || !isFree(corner)) continue;
            shortest = glm::length(way);
            best = way;
        }
    }
    return best;
}

// What can't be touched may stay where it is. From the object's place, in its own units.
std::optional<Rect> TouchedPart(const SceneObject& object) {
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
    uint64_t number = 0;  // another one after each change

    Vector2 PlaceOf(Vector3 point) const { return {glm::dot(right, point), glm::dot(up, point)}; }

    void Update(const Camera& camera) {
        static std::vector<Rect> onScreen;
        right = camera.GetObject().Right();
        up = camera.GetObject().Up();
        ahead = camera.GetObject().Forward();
        const float unit = 2 * camera.orthographicSize / float(camera.PixelSize().y);
        const Vector2 size = Vector2(camera.PixelSize()) * unit;
        const Vector2 corner = PlaceOf(camera.GetObject().Position()) - size / 2.f;
        rests = unit == pixel && glm::distance(corner, screen.Min()) < unit / 2 && onScreen == BubbleObstacle::Places();
        number += !rests;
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
    if (std::exchange(frame, Clock::Frame()) != Clock::Frame()) view.Update(camera);
    return view;
}

}

void BubbleClearance::OnEnable() {
    stands = isSeen = false;
    shift = {};
    shown.push_back(this);
}

void BubbleClearance::OnDisable() {
    std::erase(shown, this);
    GetObject().SetLocalPosition({});
}

void BubbleClearance::Release(const BubbleGroup& group) {
    if (auto* clearance = group.GetComponent<BubbleClearance>()) clearance->SetEnabled(false);
}

std::optional<Vector2> BubbleClearance::FindWay(const Rect& from, const Rect& room,
                                                std::span<const Rect> widgets) const {
    static std::vector<Rect> places;
    for (float share : CoreShares) {
        places.assign(widgets.begin(), widgets.end());
        for (const BubbleClearance* other : shown) {
            if (share == 0 || !other || other == this || !other->stands) continue;
            // One that has yet to come out from under the display will mostly not have to.
            const Vector2 way = other->sight == sight ? other->wanted : other->beside;
            const Rect middle = MiddleOf(Moved(other->own, way), share);
            if (middle.Overlaps(room)) places.push_back(middle);
        }
        if (std::optional<Vector2> way = ShortestWay(from, room, places)) return way;
    }
    return {};
}

// It stays near: what rises higher hides the things behind, and takes their taps. Nor does it sink below what it
// belongs to, which is about as wide as it is high.
Vector2 BubbleClearance::WayBesideOthers(float height) const {
    const float side = std::max(height, own.width) / 2;
    const Rect room = Rect::Between(own.Min() - Vector2(side, height), own.Max() + Vector2(side, own.height * 0.7f));
    return FindWay(own, room, {}).value_or(Vector2(0));
}

// Onto the screen and out from under the display, at most a little beside what it belongs to. Where there is no such
// place, as far onto the screen as it may.
Vector2 BubbleClearance::WayIntoSight(const Rect& screen, std::span<const Rect> widgets, float height) const {
    const Vector2 reach(height / 2 + own.width * 0.75f, height + own.height / 2);
    const Rect from = Moved(own, beside), room = Rect::Between(own.Min() - reach, own.Max() + reach);
    const Rect inSight = Rect::Between(glm::max(room.Min(), screen.Min()), glm::min(room.Max(), screen.Max()));
    if (ShortestWay(from, inSight, widgets) == Vector2(0)) return {};
    if (std::optional<Vector2> way = FindWay(from, inSight, widgets)) return *way;
    const Vector2 corner = glm::clamp(from.Min(), screen.Min(), screen.Max() - own.Size());
    return glm::clamp(corner, room.Min(), room.Max() - own.Size()) - from.Min();
}

void BubbleClearance::OnLateFrame() {
    const Camera* camera = Camera::Main();
    const SceneObject* anchor = GetObject().Parent();
    if (!camera || !camera->orthographic || !anchor || !anchor->Parent()) return;
    const View& view = ViewOf(*camera);
    const Vector2 place = view.PlaceOf(anchor->Position());
    const float height = glm::distance(place, view.PlaceOf(anchor->Parent()->Position()));
    const float scale = Bubbles::GetBubblesScale();

    // Most are out of sight.
    const Vector2 farthest(height + 3 * scale);
    if (!Rect::Between(place - farthest, place + farthest).Overlaps(view.screen)) {
        isSeen = false;
        return;
    }
    const std::optional<Rect> touched = TouchedPart(GetObject());
    if (!touched) return void(stands = false);
    const Rect bubble = Rect::Between(place + touched->Min() * scale, place + touched->Max() * scale);

    const bool moves = std::exchange(home, place) != place, stood = stands;
    if (moves) beside = wanted = {};
    const bool rests = std::exchange(own, bubble) == bubble;
    stands = stands && rests;
    if (!stands && (rests || !isSeen)) {
        sight = 0;
        wanted = beside = WayBesideOthers(height);
        stands = true;
    }
    if (stands && view.rests && std::exchange(sight, view.number) != view.number)
        wanted = beside + WayIntoSight(view.screen, view.widgets, height);

    constexpr float easeSpeed = 15;
    const Vector2 former = shift;
    shift = std::exchange(isSeen, true) ? Lerp(shift, wanted, Clamp01(Clock::Delta() * easeSpeed)) : wanted;
    if (glm::distance(shift, wanted) < view.pixel / 2) shift = wanted;
    if (!moves && shift == former && stands == stood) return;
    // One that stands is seen, and found by a finger, before those of passers-by.
    constexpr float nearer = 10;
    GetObject().SetPosition(anchor->Position() + view.right * shift.x + view.up * shift.y -
                            view.ahead * (stands ? nearer : 0));
}
