#pragma once

#include "game_steps/units/TutorialActionWalk.h"

class BezierPath;

// Walks units along a curve. Their entities are not told.
class TutorialActionMovePath : public TutorialActionWalk {
    OBJECT(TutorialActionMovePath, TutorialActionWalk)
public:
    static constexpr std::string_view Name = "Visual/MoveUnitPath";

    Ref<BezierPath> Path;

protected:
    void Begin() override;
    bool SetWalking(Unit& unit) override;
};
