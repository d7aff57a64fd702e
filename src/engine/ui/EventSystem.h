#pragma once

#include "engine/ui/PointerEvent.h"

namespace Engine {

struct Touch;

// To a second tap, everything below it is the same as what took the first: a list of rewards, of which he means each.
class TapsAsOne : public Component {
    OBJECT(TapsAsOne, Component)
};

// A finger may be on its way to what was there before, so it hears nobody until the player can have seen it.
class TapsOnceSeen : public Component {
    OBJECT(TapsOnceSeen, Component)
public:
    // By whoever has looked for so long.
    bool IsUnseen(double looked) const;
    void Surprise(double seconds);

    void OnEnable() override;
    void OnDisable() override;

private:
    double seenFrom = 0, hidden = -INFINITY;
};

// On a button that costs or plays something. It may also come, or change its meaning, under a finger that is busy
// tapping what was there before: it hears that one only after a pause.
class TapsAfterPause : public TapsOnceSeen {
    OBJECT(TapsAfterPause, TapsOnceSeen)
};

// Turns fingers into pointer events. Without a running one, nothing in the interface is touched.
class EventSystem : public Component {
    OBJECT(EventSystem, Component)
public:
    // Null when none runs.
    static EventSystem* Current();
    // The frame's turn.
    static void Update();

    // What all raycasters find, the topmost first.
    void RaycastAll(Vector2 position, std::vector<RaycastResult>& results);
    // The topmost, or null.
    SceneObject* ObjectAt(Vector2 position);
    // How far a finger moves before it drags, in pixels.
    float DragThreshold() const;

    // Many people tap twice. What the first tap has brought up under the finger isn't meant by the second: that one
    // reaches only what took the first, be it a widget or the world, and for anybody else it never happened. Whoever
    // still taps after a second has seen what is there, unless it TapsAfterPause, and a swipe is no tap.
    static bool IsMeantForAnother(Vector2 press);
    // It follows a tap there so closely that the player can't have seen yet what that did.
    static bool IsSecondTap(Vector2 press);
    // What is there hears nobody yet.
    static bool IsUnseen(Vector2 position);
    // What comes up in this frame is the answer to a finger, though not what that meant: it takes longer to see.
    static void AnswerOtherwise();
    // The object and all below it do something else from now on, and so count as others: a button that has just come to
    // speed up the next job, or to close what it has opened. ModeSwitcher and each opening window see to it themselves.
    static void Renew(const SceneObject& object);

    // Much of the interface is moved by itself now: a tap of the next moment was aimed at where things stood, and is
    // dropped.
    static void ExpectMove();

    // Before anybody handles it; also when it hits nothing.
    static inline Event<const PointerEvent&> OnPress;
    // Before the clicked object handles it: that may hide or destroy it.
    static inline Event<const SceneObject&> OnClick;

    void OnEnable() override;
    void OnDisable() override;

private:
    struct Finger {
        // The player's eyes follow it. A thumb that only holds the device moved long ago.
        bool IsDragging() const;

        PointerEvent event;
        Ref<SceneObject> taker, clicked, hovered;
        double lastMoved = 0, looked = 0;  // until its press
    };
    struct Tap {
        bool GoesOn(Vector2 press) const;
        // The finger hasn't paused there yet, however long it has been tapping.
        bool GoesOnUnpaused(Vector2 press) const;

        Vector2 place;
        Ref<SceneObject> taker;
        double first = -INFINITY, last = -INFINITY;  // of those that mean the same
        bool isTakerRenewed = false;
    };

    void Follow(const Touch& touch);
    void Locate(Finger& finger);
    void Press(Finger& finger);
    void Drag(Finger& finger);
    void Release(Finger& finger);
    void Hover(Finger& finger, SceneObject* object);
    void CancelLost();
    void DropSecondTap();
    // A tap that came too soon to what costs something may be the first of several, wherever the next ones go.
    void AwaitPause(SceneObject* taker);

    float dragThreshold = 10;  // at 160 dots per inch

    std::vector<Finger> fingers;
    Tap lastTap;
    Ref<SceneObject> tappedTooSoon;
    double lastMove = -INFINITY;
    std::vector<RaycastResult> hits, ofOne;
    bool interrupted = false;
};

}
