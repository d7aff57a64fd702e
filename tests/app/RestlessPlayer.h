#pragma once

#include "app/Dice.h"
#include "app/Sights.h"
#include "engine/scene/SceneObject.h"

// Plays with his fingers alone. He mostly does what leads somewhere, but fumbles, gives up halfway and never waits for
// a window to come to rest. He keeps nothing of the game from one frame to the next but names, so it may restart under
// his hand.
class RestlessPlayer {
public:
    // He lets time pass with the given function, which runs one frame of that length.
    RestlessPlayer(Dice& dice, std::function<void(float)> runFrame) : dice(dice), runFrame(std::move(runFrame)) {}

    void MakeMove();
    // Between two frames of a move: a second finger comes or goes.
    void Fidget();
    void LiftFingers();

private:
    void Buy();
    void Work();
    void Rearrange();
    void Explore();
    void EndPlacement();
    void PressButtons();
    void TapBubble() { TapOneOf(Sights::Bubbles()); }
    void TapAround();
    void DragAround();
    void ScrollToVillage();
    void ScrollTo(Vector2 point);
    void Pinch();
    void Dawdle() { Wait(dice.Between(0.5f, 3)); }

    // Half the time that of whose kind he has touched the least, so that he gets about.
    Sights::Sight Choose(const Sights::Points& points);
    void TapOneOf(const Sights::Points& points);
    void TapAgain(const Ref<SceneObject>& aim);
    void Press(Vector2 point, float seconds = 0);
    void Slide(Vector2 to);
    void Lift();
    void Wait(float seconds);
    Vector2 Anywhere();
    Vector2 AnyTarget();
    Vector2 OneOfOrAnywhere(const Sights::Points& points) { return points.empty() ? Anywhere() : Choose(points).point; }

    Dice& dice;
    std::function<void(float)> runFrame;
    float frameTime = 1.f / 30;
    Vector2 finger;
    std::map<std::string, int> touches;
    bool secondFingerIsDown = false;
};
