#pragma once

#include "support/GameTest.h"

// The village without a window, a lesson, a drag or a friend's farm: from wherever a player stands, he can get back to
// it without a restart, and it answers him.
class BareVillage : public GameTest {
protected:
    // Windows may be waiting for their turn, one for each level gained. Lessons are played through.
    static void LeaveEverything();
    // Nothing opens by itself while it looks.
    static void ExpectNothingStuck();

private:
    static bool TakeStep();
    static bool IsLessonNear();
    static bool FollowLesson();
    static void ExpectTheVillageAlone();
    static void ExpectTouchesToWork();
    static double NumberAt(std::string_view path);
};
