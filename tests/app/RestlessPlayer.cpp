/*
 * Plays one random move at a time through the touch input, such as a purchase, a drag or a few
 * taps. Moves are built from Press, Slide and Lift, which keep the first finger's place in finger
 * and let frames pass through Wait. The runFrame callback may do anything in between, even move
 * the second finger or load the game anew, so the moves mostly ask Sights again after a wait
 * instead of trusting earlier points. Choices are drawn from dice, so the same seed can bring the
 * same touches.
 */
#include "app/RestlessPlayer.h"

#include "engine/scene/FrameLoop.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/EventSystem.h"
#include "state/items/PlayerItems.h"
#include "support/WorldTouches.h"
#include "ui/windows/GUIManager.h"
#include "world/map/Map.h"

namespace {

constexpr int SecondFinger = 1;

SceneObject* ButtonAt(Vector2 point) {
    EventSystem* events = EventSystem::Current();
    return Handlers::Find<IClickHandler>(events ? events->ObjectAt(point) : nullptr);
}

Vector2 Middle() { return Vector2(Screen::Size()) * 0.5f; }

}

void RestlessPlayer::MakeMove() {
    using Self = RestlessPlayer;
    // One frame rate for the whole move: at 10 frames a second each frame lasts 0.1 seconds, and
    // fast gestures shrink to a few steps.
    frameTime = 1 / dice.OneOf<float>({60, 30, 30, 20, 20, 10});
    if (secondFingerIsDown && dice.Chance(0.7f)) Fidget();
    // Buy and Rearrange may leave a building in the air. In three of ten cases it stays there
    // while another move begins.
    if (Map::IsDragging() && dice.Chance(0.7f)) return EndPlacement();
    (this->*dice.OneOf<void (Self::*)()>({&Self::Buy, &Self::Buy, &Self::Work, &Self::Work, &Self::Work, &Self::Work,
                                          &Self::Rearrange, &Self::Explore, &Self::Explore, &Self::Explore,
                                          &Self::Explore, &Self::PressButtons, &Self::PressButtons, &Self::TapBubble,
                                          &Self::TapAround, &Self::DragAround, &Self::Pinch, &Self::Dawdle}))();
}

void RestlessPlayer::Fidget() {
    // The flag is cleared first, so the branch that releases can simply return; only a finger that
    // moves on sets it again.
    if (std::exchange(secondFingerIsDown, false)) {
        if (dice.Chance(0.5f)) return Input::Release(SecondFinger);
        Input::Move(AnyTarget(), SecondFinger);
        secondFingerIsDown = true;
        return;
    }
    Input::Press(AnyTarget(), SecondFinger);
    secondFingerIsDown = dice.Chance(0.3f);
    if (!secondFingerIsDown) Input::Release(SecondFinger);
}

void RestlessPlayer::LiftFingers() {
    Input::Release();
    Input::Release(SecondFinger);
    secondFingerIsDown = false;
}

void RestlessPlayer::Buy() {
    if (Sights::ShopRows().empty()) {
        TapOneOf(Sights::ButtonsOf("bottom"));
        Wait(0.3f);
    }
    if (dice.Chance(0.7f)) TapOneOf(Sights::ButtonsOf("tabs"));
    if (Sights::ShopRows().empty()) return;
    if (dice.Chance(0.4f)) {
        Press(dice.OneOf(Sights::ShopRows()));
        Slide(finger + Vector2(0, dice.Between(-200, 600)));
        Lift();
    }
    Press(OneOfOrAnywhere(Sights::ShopRows()));
    // Sideways at the row's own height first, since up and down is how the list was scrolled
    // above.
    Slide({Middle().x, finger.y});
    // An animal goes onto its yard.
    Slide(dice.Chance(0.3f) ? OneOfOrAnywhere(Sights::Workplaces()) : Anywhere());
    Lift();
}

// Opens a field, a yard or a factory, and drags its tiles over it and over its neighbours.
void RestlessPlayer::Work() {
    if (Sights::Workplaces().size() < 3) ScrollToVillage();
    TapOneOf(Sights::Workplaces());
    Wait(dice.Between(0, 0.8f));
    // Asked anew for each drag, as the last one may have changed or closed the tiles.
    for (auto tiles = Sights::Tiles(); !tiles.empty() && dice.Chance(0.75f); tiles = Sights::Tiles()) {
        Press(dice.OneOf(tiles));
        Slide(OneOfOrAnywhere(Sights::Selected()) + dice.Within(15));
        while (dice.Chance(0.6f)) Slide(OneOfOrAnywhere(Sights::Workplaces()));
        Lift();
    }
    if (dice.Chance(0.4f)) PressButtons();
}

void RestlessPlayer::Rearrange() {
    if (Sights::Buildings().empty()) ScrollToVillage();
    Press(OneOfOrAnywhere(Sights::Buildings()), WorldTouches::LongPressSeconds);
    Slide(dice.Chance(0.4f) ? OneOfOrAnywhere(Sights::Buildings()) : Anywhere());
    Lift();
    while (dice.Chance(0.4f)) TapOneOf(Sights::BubblesWith(Icons::flip));
    if (dice.Chance(0.7f)) EndPlacement();
}

// Goes and touches something, however far away.
void RestlessPlayer::Explore() {
    const Sights::Points village = Sights::Village();
    if (village.empty()) return;  // a farm is on its way
    // Kept by name, because its point on the screen changes with each scroll.
    const std::string wanted = Choose(village).name;
    auto isOther = [&](const Sights::Sight& sight) { return sight.name != wanted; };
    // One drag moves the view by half a screen at most in each direction, so a distant place takes
    // several.
    for (int tries = 0; tries < 10; ++tries) {
        Sights::Points seen = Sights::Buildings(), all = Sights::Village();
        std::erase_if(seen, isOther);
        if (!seen.empty()) {
            TapOneOf(seen);
            break;
        }
        std::erase_if(all, isOther);
        if (!all.empty()) ScrollTo(all.front());
    }
    Wait(dice.Between(0.2f, 0.8f));
    PressButtons();
}

void RestlessPlayer::EndPlacement() { TapOneOf(Sights::BubblesWith(dice.Chance(0.7f) ? Icons::ok : Icons::cancel)); }

void RestlessPlayer::PressButtons() {
    do TapOneOf(Sights::Buttons());
    while (dice.Chance(0.6f));
}

void RestlessPlayer::TapAround() {
    Vector2 point = AnyTarget();
    do {
        Press(point, dice.Chance(0.2f) ? WorldTouches::LongPressSeconds : 0);
        Lift();
    } while (dice.Chance(0.5f));
}

void RestlessPlayer::DragAround() {
    Press(AnyTarget());
    Slide(Anywhere());
    Lift();
}

void RestlessPlayer::ScrollToVillage() {
    if (const Sights::Points village = Sights::Village(); !village.empty()) ScrollTo(Choose(village));
}

void RestlessPlayer::ScrollTo(Vector2 point) {
    if (GUIManager::AnyWindowsOpened()) Input::PressBack();
    Wait(0.2f);
    Press(Middle());
    // The finger goes as far to the other side of the middle as the point is from it, and the
    // ground follows. On a screen 1600 wide, a point at x = 1000 takes the finger from 800 to 600.
    // One at 3000 would need -1400, which is clamped to 0.
    Slide(glm::clamp(Middle() * 2.f - point, Vector2(0), Middle() * 2.f));
    Wait(0.2f);
    Lift();
}

void RestlessPlayer::Pinch() {
    Input::Press(AnyTarget(), SecondFinger);
    Press(AnyTarget());
    Slide(Anywhere());
    Input::Release(SecondFinger);
    if (dice.Chance(0.5f)) Slide(Anywhere());
    Lift();
}

void RestlessPlayer::TapOneOf(const Sights::Points& points) {
    if (points.empty()) return;
    const Vector2 point = Choose(points);
    // Noted before the press, which already runs a frame in which the button may move.
    const Ref<SceneObject> aim = ButtonAt(point);
    Press(point);
    if (dice.Chance(0.5f)) TapAgain(aim);
    Lift();
}

// As fast as many people do. He hasn't seen yet what his first tap has brought up, and so pays for nothing there.
// Nothing interrupts him that might cost something as well. But a button that slid from under his first tap, and back,
// is what he means to press.
void RestlessPlayer::TapAgain(const Ref<SceneObject>& aim) {
    auto gems = [] { return PlayerItems::Current() ? PlayerItems::Current()->ItemCount(Item::GemID()) : 0; };
    auto runFrames = [this] {
        // Straight through FrameLoop, not through runFrame, which could interrupt.
        for (int frame = 0; frame < 2; ++frame) FrameLoop::Run(frameTime);
    };
    const bool hasSlid = ButtonAt(finger) != aim.Get();
    Input::Release();
    runFrames();
    // The first tap missed the button, so a second one would be his first on it, and may rightly
    // pay.
    if (hasSlid && ButtonAt(finger) == aim.Get()) return;
    const double before = gems();
    Input::Press(finger);
    runFrames();
    Input::Release();
    runFrames();
    EXPECT_GE(gems(), before) << "The second of two taps has paid";
}

Sights::Sight RestlessPlayer::Choose(const Sights::Points& points) {
    // A name not met before counts as 0 and so comes first; with counts of 3, 0 and 1 the second
    // is taken. The points must not be empty, which the callers check.
    auto leastTouched = [&] {
        return *std::ranges::min_element(points, {}, [&](auto& sight) { return touches[sight.name]; });
    };
    Sights::Sight chosen = dice.Chance(0.5f) ? leastTouched() : dice.OneOf(points);
    ++touches[chosen.name];
    return chosen;
}

void RestlessPlayer::Press(Vector2 point, float seconds) {
    Input::Press(finger = point);
    Wait(seconds);
}

void RestlessPlayer::Slide(Vector2 to) {
    Vector2 from = finger;
    // At least one step, and the last ends exactly at the goal: 0.25 seconds at 10 frames a second
    // make three steps, at 1/3, 2/3 and 1.
    for (int step = 1, steps = CeilTo(dice.Between(0.03f, 0.3f) / frameTime); step <= steps; ++step) {
        Input::Move(finger = Lerp(from, to, float(step) / float(steps)));
        Wait(0);
    }
}

void RestlessPlayer::Lift() {
    Input::Release();
    Wait(dice.Chance(0.3f) ? 0 : dice.Between(0, 0.4f));
}

// For a frame at least.
void RestlessPlayer::Wait(float seconds) {
    // The frame comes before the check, so 0 still gives one; 0.25 seconds at 0.1 a frame give
    // three.
    do runFrame(frameTime);
    while ((seconds -= frameTime) > 0);
}

Vector2 RestlessPlayer::Anywhere() { return Middle() + dice.Within(1) * Middle(); }

Vector2 RestlessPlayer::AnyTarget() {
    using namespace Sights;
    // Only the list that was drawn is looked up. Buttons stand twice, which gives them two chances
    // in six.
    return OneOfOrAnywhere(dice.OneOf<Points (*)()>({Buttons, Buttons, Tiles, ShopRows, Bubbles, Buildings})());
}
