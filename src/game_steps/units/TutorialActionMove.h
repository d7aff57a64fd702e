#pragma once

#include "game_steps/units/TutorialActionWalk.h"

// Walks units to a point. An entity that is a TutorialActionMoveReactor is told before, and when its unit has stopped.
class TutorialActionMove : public TutorialActionWalk {
    OBJECT(TutorialActionMove, TutorialActionWalk)
public:
    static constexpr std::string_view Name = "Visual/MoveUnit";

    Vector3 Target;
    Vector2 AreaSize;  // with one they wander around the point, until something else stops them

protected:
    void BeforeMoving(EntityBase& entity) override;
    bool SetWalking(Unit& unit) override;

private:
    static void OnLedUnitStop(Unit& unit);
};
