/*
 * Turns reports that come at any time into a state that holds still for a frame. Press, Move,
 * Release and the key functions only queue; BeginFrame applies the queue in order and stops at the
 * first report that would hide an earlier one, such as a release in the frame of its press. One
 * finger, the primary, acts as the pointer. Ignored fingers are kept aside until they end, press
 * again or move far enough to count as a swipe.
 */
#include "engine/system/Input.h"

#include "engine/system/Clock.h"
#include "engine/system/Strings.h"

namespace Engine::Input {

namespace {

struct Keys {
    bool back = false;
    float wheel = 0;
    std::string typed;
};

struct Ignored {
    Touch press;
    float distance;
};

std::vector<Touch> touches, reports;
std::vector<Ignored> ignored;
std::optional<int> primary;
Vector2 pointerPosition;
std::vector<Vector2> pointerWay;
Keys keys, nextKeys;

// Gives null for an empty optional, so the pointer functions need no check of their own. The
// result holds only until touches changes.
Touch* Find(std::optional<int> finger) {
    for (Touch& touch : touches)
        if (touch.finger == finger) return &touch;
    return nullptr;
}

// One whose end was never reported would be the pointer for ever, and a thumb that only holds the device isn't meant.
void ForgetResting() {
    constexpr double longestRest = 10;
    // Backwards, because Ignore erases from the same vector.
    for (size_t i = touches.size(); i-- > 0;)
        if (Clock::Now() - touches[i].lastMoved > longestRest) Ignore(touches[i].finger);
}

void Begin(const Touch& touch) {
    // Comes first: if the resting finger was the only one, the new one can become the pointer.
    ForgetResting();
    if (touches.empty()) primary = touch.finger;
    touches.push_back(touch);
    touches.back().lastMoved = Clock::Now();
}

// True once it has: the report is then for the next frame.
bool BeginsAsSwipe(const Touch& report) {
    auto known = std::ranges::find(ignored, report.finger, [](const Ignored& one) { return one.press.finger; });
    if (known == ignored.end()) return false;
    const bool isMoving = report.phase == Touch::Phase::Moved;
    if (isMoving && glm::distance(report.position, known->press.position) < known->distance) return false;
    const Touch press = known->press;
    // A new press or the end of the finger also ends the ignoring.
    ignored.erase(known);
    if (isMoving) Begin(press);
    return isMoving;
}

// False when the finger began or ended in this frame already: that must be seen first.
bool Apply(const Touch& report) {
    Touch* touch = Find(report.finger);
    if (!touch) {
        if (BeginsAsSwipe(report)) return false;
        // A mouse also moves with its button up, and its wheel turns where it points.
        if (report.phase == Touch::Phase::Moved && touches.empty()) pointerPosition = report.position;
        if (report.phase == Touch::Phase::Began) Begin(report);
    } else if (touch->phase == Touch::Phase::Began || touch->phase == Touch::Phase::Ended) {
        return false;
    } else if (report.phase == Touch::Phase::Began) {
        // The report stays queued and begins a new touch in the next frame.
        Ignore(report.finger);  // it was lost
        return false;
    } else if (report.phase == Touch::Phase::Ended) {
        touch->phase = Touch::Phase::Ended;
    } else {
        touch->phase = Touch::Phase::Moved;
        touch->lastMoved = Clock::Now();
        // Adds up, as several moves may be applied in one frame.
        touch->delta += report.position - std::exchange(touch->position, report.position);
        if (touch->finger == primary) pointerWay.push_back(report.position);
    }
    return true;
}

bool PointerIs(Touch::Phase phase) {
    const Touch* touch = Find(primary);
    return touch && touch->phase == phase;
}

}

// The span looks into the vector itself, so Ignore, LoseFingers and BeginFrame make it invalid.
std::span<const Touch> Touches() { return touches; }
bool PointerWentDown() { return PointerIs(Touch::Phase::Began); }
bool PointerWentUp() { return PointerIs(Touch::Phase::Ended); }
// True from the frame of the press until the one before the release.
bool PointerHeld() { return Find(primary) && !PointerWentUp(); }
Vector2 PointerPosition() { return pointerPosition; }
std::span<const Vector2> PointerWay() { return pointerWay; }
bool BackWentDown() { return keys.back; }
// Whoever takes the press hides it from all who ask later in the frame.
bool TakeBack() { return std::exchange(keys.back, false); }
float Wheel() { return keys.wheel; }
std::string_view TypedText() { return keys.typed; }

void Ignore(int finger, float distance) {
    if (const Touch* touch = Find(finger))
        ignored.push_back({{.finger = finger, .position = touch->position, .isSwipe = true}, distance});
    std::erase_if(touches, [&](const Touch& touch) { return touch.finger == finger; });
    if (primary == finger) primary.reset();
}

void Press(Vector2 position, int finger) { reports.push_back({finger, Touch::Phase::Began, position}); }
void Move(Vector2 position, int finger) { reports.push_back({finger, Touch::Phase::Moved, position}); }
// Has no position: the touch ends where it was last.
void Release(int finger) { reports.push_back({finger, Touch::Phase::Ended}); }
void PressBack() { nextKeys.back = true; }
void TurnWheel(float notches) { nextKeys.wheel += notches; }
void LoseFingers() {
    touches.clear();
    reports.clear();
    ignored.clear();
    primary.reset();
}
void TypeText(std::string_view text) { nextKeys.typed += text; }
void PasteText(std::string_view text) {
    // A line break becomes one space, whether it is "\n" or "\r\n". Without the cast, bytes of
    // letters beyond ASCII could be negative and become spaces too.
    for (char c : Trim(text))
        if (c != '\r') nextKeys.typed += uint8_t(c) < ' ' ? ' ' : c;
}

void BeginFrame() {
    keys = std::exchange(nextKeys, {});
    // Must look before the ended touches are erased, or the primary would keep naming a finger
    // that is gone.
    if (PointerWentUp()) primary.reset();
    std::erase_if(touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Ended; });
    for (Touch& touch : touches) touch = {touch.finger, Touch::Phase::Stationary, touch.position, {}, touch.lastMoved};

    // The way starts where the last frame's ended, so that the two join.
    pointerWay.assign(1, pointerPosition);
    reports.erase(reports.begin(), std::find_if_not(reports.begin(), reports.end(), Apply));
    // Two thumbs take turns: the one that comes down as the pointer lifts is the next pointer, from the next frame on.
    if (PointerWentUp()) {
        auto next =
            std::ranges::stable_partition(touches, [](const Touch& t) { return t.phase != Touch::Phase::Began; });
        // They go in front, since later reports of the same fingers may still be waiting.
        reports.insert(reports.begin(), next.begin(), next.end());
        touches.erase(next.begin(), next.end());
    }
    if (const Touch* touch = Find(primary)) pointerPosition = touch->position;
    // The jump from the old place to the new press is no part of the way.
    if (PointerWentDown()) pointerWay.assign(1, pointerPosition);
}

}
