#include "engine/system/Input.h"

#include "engine/system/Clock.h"

namespace Engine::Input {

namespace {

struct Keys {
    bool back = false;
    float wheel = 0;
    std::string typed;
};

std::vector<Touch> touches, reports;
std::optional<int> primary;
Vector2 pointerPosition;
Keys keys, nextKeys;

Touch* Find(std::optional<int> finger) {
    for (Touch& touch : touches)
        if (touch.finger == finger) return &touch;
    return nullptr;
}

// One whose end was never reported would be the pointer for ever. A thumb that only holds the device isn't meant either.
void ForgetResting() {
    constexpr double longestRest = 10;
    for (size_t i = touches.size(); i-- > 0;)
        if (Clock::Now() - touches[i].lastMoved > longestRest) Ignore(touches[i].finger);
}

// False when the finger began or ended in this frame already: that must be seen first.
bool Apply(const Touch& report) {
    Touch* touch = Find(report.finger);
    if (!touch) {
        // A mouse also moves with its button up, and its wheel turns where it points.
        if (report.phase == Touch::Phase::Moved && touches.empty()) pointerPosition = report.position;
        if (report.phase != Touch::Phase::Began) return true;
        ForgetResting();
        if (touches.empty()) primary = report.finger;
        touches.push_back(report);
        touches.back().lastMoved = Clock::Now();
    } else if (touch->phase == Touch::Phase::Began || touch->phase == Touch::Phase::Ended) {
        return false;
    } else if (report.phase == Touch::Phase::Began) {
        Ignore(report.finger);  // it was lost
        return false;
    } else if (report.phase == Touch::Phase::Ended) {
        touch->phase = Touch::Phase::Ended;
    } else {
        touch->phase = Touch::Phase::Moved;
        touch->lastMoved = Clock::Now();
        touch->delta += report.position - std::exchange(touch->position, report.position);
    }
    return true;
}

bool PointerIs(Touch::Phase phase) {
    const Touch* touch = Find(primary);
    return touch && touch->phase == phase;
}

}

std::span<const Touch> Touches() { return touches; }
bool PointerWentDown() { return PointerIs(Touch::Phase::Began); }
bool PointerWentUp() { return PointerIs(Touch::Phase::Ended); }
bool PointerHeld() { return Find(primary) && !PointerWentUp(); }
Vector2 PointerPosition() { return pointerPosition; }
bool BackWentDown() { return keys.back; }
bool TakeBack() { return std::exchange(keys.back, false); }
float Wheel() { return keys.wheel; }
std::string_view TypedText() { return keys.typed; }

void Ignore(int finger) {
    std::erase_if(touches, [&](const Touch& touch) { return touch.finger == finger; });
    if (primary == finger) primary.reset();
}

void Press(Vector2 position, int finger) { reports.push_back({finger, Touch::Phase::Began, position}); }
void Move(Vector2 position, int finger) { reports.push_back({finger, Touch::Phase::Moved, position}); }
void Release(int finger) { reports.push_back({finger, Touch::Phase::Ended}); }
void PressBack() { nextKeys.back = true; }
void TurnWheel(float notches) { nextKeys.wheel += notches; }
void LoseFingers() {
    touches.clear();
    reports.clear();
    primary.reset();
}
void TypeText(std::string_view text) { nextKeys.typed += text; }

void BeginFrame() {
    keys = std::exchange(nextKeys, {});
    if (PointerWentUp()) primary.reset();
    std::erase_if(touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Ended; });
    for (Touch& touch : touches) touch = {touch.finger, Touch::Phase::Stationary, touch.position, {}, touch.lastMoved};

    reports.erase(reports.begin(), std::find_if_not(reports.begin(), reports.end(), Apply));
    // Two thumbs take turns: the one that comes down as the pointer lifts is the next pointer, from the next frame on.
    if (PointerWentUp()) {
        auto next = std::ranges::stable_partition(touches, [](const Touch& t) { return t.phase != Touch::Phase::Began; });
        reports.insert(reports.begin(), next.begin(), next.end());
        touches.erase(next.begin(), next.end());
    }
    if (const Touch* touch = Find(primary)) pointerPosition = touch->position;
}

}
