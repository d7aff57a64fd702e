#pragma once

// An entity that is told when a script's walk step takes over its unit, and when that unit has stopped.
class TutorialActionMoveReactor {
public:
    // Also without a unit, and then no end follows.
    virtual void TutorialMoveBegin() = 0;
    virtual void TutorialMoveEnd() = 0;

protected:
    ~TutorialActionMoveReactor() = default;
};
