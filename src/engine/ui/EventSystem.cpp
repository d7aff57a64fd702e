/*
 * Turns the touches of a frame into pointer events for the handlers they hit, and holds back taps
 * that were aimed at something else. Update keeps a fixed order: looking time, lost fingers, taps
 * to drop, then Follow for the touches, and the wheel. A Finger carries its state from Press over
 * Drag to Release, where an accepted tap becomes lastTap, by which later presses are judged.
 * ObjectAt overwrites the shared hits, which Locate reads right after it. The system enabled first
 * serves until it is disabled.
 */
#include "engine/ui/EventSystem.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/GraphicRaycaster.h"
#include "engine/ui/Raycaster.h"

namespace Engine {

FIELDS(TapsAsOne)
FIELDS(TapsOnceSeen)
FIELDS(TapsAfterPause)
FIELDS(EventSystem, dragThreshold)

static std::vector<EventSystem*> systems;

static float Slack() { return GraphicRaycaster::FingerSize() / 2; }
static bool IsSamePlace(Vector2 a, Vector2 b) { return glm::distance(a, b) < Slack(); }

// Counts from the last tap, with a limit that counts from the first. With both at 10.0 it holds
// until 10.4; a dropped tap at 10.3 moves the end to 10.7, but further ones can't move it past
// 11.0. Before the first tap both are -INFINITY, so it is false.
bool EventSystem::Tap::GoesOn(Vector2 press) const {
    constexpr double doubleTapSeconds = 0.4, longestSeconds = 1;
    return Clock::Now() < std::min(last + doubleTapSeconds, first + longestSeconds) && IsSamePlace(press, place);
}

// Has no limit from the first tap: dropped taps less than 0.7 s apart keep it going.
bool EventSystem::Tap::GoesOnUnpaused(Vector2 press) const {
    constexpr double pauseSeconds = 0.7;
    return Clock::Now() < last + pauseSeconds && IsSamePlace(press, place);
}

bool EventSystem::Finger::IsDragging() const {
    constexpr double longestPause = 2;
    return Clock::Now() < lastMoved + longestPause && !IsSamePlace(event.position, event.pressPosition);
}

// Null for the world.
static SceneObject* TakerOf(SceneObject* hit) {
    if (auto* whole = hit ? hit->GetComponentAbove<TapsAsOne>() : nullptr) return &whole->GetObject();
    SceneObject* handler = Handlers::Find<IClickHandler>(hit);
    return handler ? handler : hit;
}

static TapsAfterPause* CostlyOf(const SceneObject* taker) {
    auto* costly = taker ? taker->GetComponent<TapsAfterPause>() : nullptr;
    return costly && costly->IsEnabled() ? costly : nullptr;
}

// For so long the player could look.
static double secondsLooked = 0;

// The default argument is evaluated at each call, so a call without it takes the looking time of
// that moment.
static bool IsStillUnseen(const SceneObject* taker, double looked = secondsLooked) {
    const auto* part = taker ? taker->GetComponent<TapsOnceSeen>() : nullptr;
    return part && part->IsEnabled() && part->IsUnseen(looked);
}

// Marks a frame by being equal to Clock::Now(), which must therefore stay the same throughout a
// frame.
static double answeredOtherwise = -INFINITY;

// How long it takes to see what comes up in this frame. By a finger it does so while that is down, or as it lifts.
static double SecondsToSee(double unasked) {
    constexpr double asked = 0.45, otherwise = 0.9;
    if (answeredOtherwise == Clock::Now()) return otherwise;
    return Input::Touches().empty() ? unasked : asked;
}

bool TapsOnceSeen::IsUnseen(double looked) const { return looked < seenFrom; }
// Counts in looking time, which stands still during a drag. A shorter surprise can't cut a longer
// one: at 20.0, 0.9 and then 0.45 leave seenFrom at 20.9.
void TapsOnceSeen::Surprise(double seconds) { seenFrom = std::max(seenFrom, secondsLooked + seconds); }

// A list that fills itself anew hides its tiles within a frame.
void TapsOnceSeen::OnEnable() {
    constexpr double unasked = 0.6;
    // Hidden and shown again within a frame, both times are equal and nothing is a surprise. At
    // the first showing hidden is -INFINITY, so that is one.
    if (Clock::Now() > hidden) Surprise(SecondsToSee(unasked));
}
void TapsOnceSeen::OnDisable() { hidden = Clock::Now(); }

template <class Handler>
static void Send(SceneObject* object, void (Handler::*hook)(PointerEvent&), PointerEvent& event) {
    Handlers::Send<Handler>(object, [&](Handler& handler) { (handler.*hook)(event); });
}

EventSystem* EventSystem::Current() { return systems.empty() ? nullptr : systems.front(); }
void EventSystem::OnEnable() { systems.push_back(this); }

// A handler may be the one that switches it off, so the fingers are let go of only in its next turn.
void EventSystem::OnDisable() {
    std::erase(systems, this);
    interrupted = true;
}

void EventSystem::Update() {
    EventSystem* system = Current();
    if (!system) return;
    if (std::ranges::none_of(system->fingers, &Finger::IsDragging)) secondsLooked += Clock::Delta();
    system->CancelLost();
    system->DropSecondTap();
    for (const Touch& touch : Input::Touches()) system->Follow(touch);
    if (float notches = Input::Wheel(); notches != 0)
        Handlers::SendUp<IWheelHandler>(system->ObjectAt(Input::PointerPosition()),
                                        [&](IWheelHandler& handler) { handler.OnWheel(notches); });
}

// At 320 dpi the 10 become 20 pixels; below 160 dpi they stay 10.
float EventSystem::DragThreshold() const { return dragThreshold * std::max(Screen::Dpi() / 160, 1.f); }

void EventSystem::RaycastAll(Vector2 position, std::vector<RaycastResult>& results) {
    results.clear();
    PointerEvent pointer{.position = position};
    for (size_t i = 0; i < Raycaster::All().size(); ++i) {
        Raycaster* raycaster = Raycaster::All()[i];
        ofOne.clear();
        Guarded(raycaster, [&] { raycaster->Raycast(pointer, ofOne); });
        results.insert(results.end(), ofOne.begin(), ofOne.end());
    }
    // Greatest first in each key, and a later key decides only between equals. The distance is
    // negated so that the nearer comes first, as -5 is greater than -8.
    std::ranges::sort(results, std::greater(), [](const RaycastResult& result) {
        return std::tuple(result.cameraDepth, result.order, -result.distance, result.canvasAge, result.depth);
    });
}

SceneObject* EventSystem::ObjectAt(Vector2 position) {
    RaycastAll(position, hits);
    return hits.empty() ? nullptr : hits.front().object.Get();
}

bool EventSystem::IsMeantForAnother(Vector2 press) {
    constexpr double aimingSeconds = 0.3;
    EventSystem* system = Current();
    if (system && Clock::Now() < system->lastMove + aimingSeconds) return true;
    if (!system) return false;
    const Tap& tap = system->lastTap;
    const SceneObject* taker = TakerOf(system->ObjectAt(press));
    if (IsStillUnseen(taker)) return true;
    // If a tap at 10.0 has opened a window, one at 10.2 in the same place is kept from the
    // window's button, whose taker differs. At 10.5 an ordinary button that has been seen hears
    // it, one with TapsAfterPause not before 10.7.
    if (!(CostlyOf(taker) ? tap.GoesOnUnpaused(press) : tap.GoesOn(press))) return false;
    // By its identity, which it keeps when it is gone.
    return tap.isTakerRenewed || Ref(taker).Id() != tap.taker.Id();
}

bool EventSystem::IsSecondTap(Vector2 press) {
    const EventSystem* system = Current();
    return system && system->lastTap.GoesOn(press);
}

bool EventSystem::IsUnseen(Vector2 position) {
    EventSystem* system = Current();
    return system && IsStillUnseen(TakerOf(system->ObjectAt(position)));
}

void EventSystem::AnswerOtherwise() { answeredOtherwise = Clock::Now(); }

void EventSystem::Renew(const SceneObject& object) {
    constexpr double unasked = 0.4;
    for (auto* button : object.GetComponentsBelow<TapsAfterPause>(true)) button->Surprise(SecondsToSee(unasked));
    // The mark lasts until Release stores the next tap, which replaces the whole of lastTap.
    EventSystem* system = Current();
    if (system && system->lastTap.taker && system->lastTap.taker->IsChildOf(object))
        system->lastTap.isTakerRenewed = true;
}

void EventSystem::ExpectMove() {
    if (EventSystem* system = Current()) system->lastMove = Clock::Now();
}

void EventSystem::AwaitPause(SceneObject* taker) {
    // Longer than between the uneven taps of a hurried finger, shorter than until he tries again.
    constexpr double secondsToPause = 0.55;
    // The button stays remembered, so taps elsewhere put it off too: tapped at 20.0 of looking
    // time, it hears nobody before 20.55, and after another tap at 20.4 not before 20.95.
    if (CostlyOf(taker) && IsStillUnseen(taker)) tappedTooSoon = taker;
    if (IsStillUnseen(tappedTooSoon)) CostlyOf(tappedTooSoon)->Surprise(secondsToPause);
    else tappedTooSoon = nullptr;
}

// Whoever goes on tapping still means the first.
void EventSystem::DropSecondTap() {
    auto isTap = [](const Touch& touch) { return touch.phase == Touch::Phase::Began && !touch.isSwipe; };
    for (const Touch& touch : Input::Touches())
        if (isTap(touch)) AwaitPause(TakerOf(ObjectAt(touch.position)));
    auto second = std::ranges::find_if(
        Input::Touches(), [&](const Touch& touch) { return isTap(touch) && IsMeantForAnother(touch.position); });
    if (second == Input::Touches().end()) return;
    // Keeps the series going, while first stays as it is, since GoesOn takes its limit from there.
    if (lastTap.GoesOnUnpaused(second->position)) lastTap.last = Clock::Now();
    Input::Ignore(second->finger, Slack());
}

void EventSystem::Follow(const Touch& touch) {
    if (touch.phase == Touch::Phase::Began)
        fingers.push_back({{.finger = touch.finger, .eligibleForClick = !touch.isSwipe}});
    auto finger = std::ranges::find(fingers, touch.finger, [](const Finger& known) { return known.event.finger; });
    if (finger == fingers.end()) return;
    finger->event.position = touch.position;
    finger->event.delta = touch.delta;
    finger->lastMoved = touch.lastMoved;
    Locate(*finger);
    if (touch.phase == Touch::Phase::Began) Press(*finger);
    else if (touch.delta != Vector2()) Drag(*finger);
    if (touch.phase != Touch::Phase::Ended) return;
    Release(*finger);
    fingers.erase(finger);
}

void EventSystem::Locate(Finger& finger) {
    PointerEvent& event = finger.event;
    event.hit = ObjectAt(event.position);
    // Looks past the dragged object and what is below it, so that whatever lies beneath gets the
    // hover. event.hit remains the topmost.
    auto under = std::ranges::find_if(hits, [&](const RaycastResult& result) {
        return result.object && !(event.dragging && event.dragged && result.object->IsChildOf(*event.dragged));
    });
    Hover(finger, Handlers::Find<IHoverHandler>(under == hits.end() ? nullptr : under->object.Get()));
}

void EventSystem::Hover(Finger& finger, SceneObject* object) {
    if (finger.hovered == object) return;
    Send(std::exchange(finger.hovered, object), &IHoverHandler::OnPointerLeave, finger.event);
    Send(finger.hovered, &IHoverHandler::OnPointerEnter, finger.event);
}

void EventSystem::Press(Finger& finger) {
    PointerEvent& event = finger.event;
    event.pressPosition = event.position;
    event.pressHit = event.hit;
    finger.taker = TakerOf(event.hit);
    // Release compares with this, so that holding doesn't count as seeing. If a TapsAfterPause
    // button is pressed at 20.4 and renewed at 20.7 under the finger, seenFrom becomes 21.15, and
    // even a release at 25 doesn't click it.
    finger.looked = secondsLooked;
    Guarded(this, [&] { OnPress(event); });

    SceneObject* pressed = Handlers::Find<IPressHandler>(event.hit);
    finger.clicked = Handlers::Find<IClickHandler>(event.hit);
    event.pressed = pressed ? pressed : finger.clicked.Get();
    Send(pressed, &IPressHandler::OnPointerDown, event);
    event.dragged = Handlers::Find<IDragHandler>(event.hit);
    Send(event.dragged, &IDragHandler::OnDragPossible, event);
}

void EventSystem::Drag(Finger& finger) {
    PointerEvent& event = finger.event;
    if (!event.dragged) return;
    if (!event.dragging) {
        // Measured from the press, not from frame to frame: with a threshold of 10, two moves of 6
        // in one direction begin a drag.
        if (glm::distance(event.position, event.pressPosition) < DragThreshold()) return;
        Send(event.dragged, &IDragHandler::OnDragBegin, event);
        event.dragging = true;
    }
    // A button in a list that begins to scroll is let go of, unclicked.
    if (event.pressed != event.dragged) {
        // An object that takes both press and drag doesn't get here: it stays pressed and can
        // still be clicked after the drag. For others pressed is cleared, so that Release doesn't
        // let go of them again.
        event.eligibleForClick = false;
        Send(std::exchange(event.pressed, nullptr), &IPressHandler::OnPointerUp, event);
    }
    Send(event.dragged, &IDragHandler::OnDrag, event);
}

void EventSystem::Release(Finger& finger) {
    PointerEvent& event = finger.event;
    // It has changed under the finger, however long that rests there.
    if (IsStillUnseen(finger.taker, finger.looked)) {
        AwaitPause(finger.taker);
        event.eligibleForClick = false;
    }
    // Stored before the click is sent, because its handler may call Renew, which marks lastTap;
    // storing it later would wipe out the mark.
    if (event.eligibleForClick && !event.dragging && IsSamePlace(event.position, event.pressPosition))
        lastTap = {event.position, finger.taker, Clock::Now(), Clock::Now()};
    Send(event.pressed, &IPressHandler::OnPointerUp, event);
    // Checked after OnPointerUp, whose handler may have destroyed the object. The finger must also
    // lift over the click handler on which it went down.
    if (event.eligibleForClick && finger.clicked && finger.clicked == Handlers::Find<IClickHandler>(event.hit)) {
        Guarded(this, [&] { OnClick(*finger.clicked); });
        Send(finger.clicked, &IClickHandler::OnPointerClick, event);
    }
    event.eligibleForClick = false;
    if (event.dragging) Send(event.dragged, &IDragHandler::OnDragEnd, event);
    Hover(finger, nullptr);
}

void EventSystem::CancelLost() {
    const bool all = std::exchange(interrupted, false);
    auto isLost = [&](const Finger& finger) {
        return all || !std::ranges::count(Input::Touches(), finger.event.finger, &Touch::finger);
    };
    for (Finger& finger : fingers) {
        if (!isLost(finger)) continue;
        // Release then still ends press, drag and hover, but neither clicks nor stores a tap.
        finger.event.eligibleForClick = false;
        finger.event.isLost = true;
        Release(finger);
    }
    std::erase_if(fingers, isLost);
}

}
