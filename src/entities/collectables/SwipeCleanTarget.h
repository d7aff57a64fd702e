#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
class BoxCollider;
}

// One part to rub clean. Its animator gets the trigger "Swipe" and the truth value "isCleared".
class CleanableTarget {
public:
    RECORD(CleanableTarget)
    int numswap = 0;

    // The collider's; none without one.
    SceneObject* GetGameObject() const;
    // Counts once for each time that the finger comes onto it.
    void Swipe();
    void Leave() { touch = false; }
    bool IsCleared() const { return isCleared; }
    // A clean part lets the finger through.
    void SetIsCleared(bool value);

private:
    friend class SwipeCleanTarget;

    Ref<BoxCollider> collider;
    Ref<Animator> animator;  // unless authored, the one beside the collider
    bool isCleared = false, touch = false;
};

// On the root of a view that is cleaned by rubbing. A finger finds the nearest collider, so the parts' must stand
// before the view's own. The counts last as long as the view.
//
//     "swipeCleanTarget": { "targets": [ { "collider": "#head" }, { "collider": "#foot" } ] }
class SwipeCleanTarget : public Component {
    OBJECT(SwipeCleanTarget, Component)
public:
    const std::vector<CleanableTarget>& Targets() const { return targets; }

    bool IsCleaning() const { return isCleaning; }
    // Each false is one more attempt.
    void SetIsCleaning(bool value);
    bool IsPassedByAttempts() const { return attempts >= attemptsBeforePass; }

    // With each place on the finger's way over the screen.
    void Rub(Vector2 finger) { MakeSwap(PartUnder(finger)); }
    // The same with what is under the finger, or none.
    void MakeSwap(const SceneObject* object);
    // Marks the parts that have had enough, up to the one that makes the whole clean.
    bool CheckClean();
    bool CheckCleanTarget(CleanableTarget& target) const;

    void OnWake() override;

private:
    const SceneObject* PartUnder(Vector2 finger) const;

    std::vector<CleanableTarget> targets;
    int needSwap = 3;                // swipes that clean a part
    float needPercent = 1;           // the share of the parts that must be clean
    uint8_t attemptsBeforePass = 3;  // after which it counts as clean anyway

    int attempts = 0;
    bool isCleaning = false;
};
