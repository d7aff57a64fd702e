/*
 * Drives one hinged body through a turn, a motor run, a slowing under drag and a spell of being
 * inactive, comparing speed and angle after simulated time.
 */
#include "engine/physics/HingedBody.h"
#include "support/GameTest.h"

TEST_F(GameTest, AHingedBodyFollowsItsMotorRunsDownAndIsAtRestWhenItIsShownAgain) {
    auto& body = Build<HingedBody>(R"({ "hingedBody": { "angularDrag": 1, "maxMotorTorque": 10 } })");
    SceneObject& object = body.GetObject();
    body.MoveRotation(90);
    Frames();
    EXPECT_NEAR(object.LocalEuler().z, 90, 0.01);

    body.StartMotor(360);
    RunFor(2);
    EXPECT_NEAR(body.AngularSpeed(), 360, 1);
    const float before = body.Rotation();
    RunFor(0.1);
    // Repeat wraps the difference, since the Euler angle may have passed a full turn.
    EXPECT_NEAR(Repeat(object.LocalEuler().z - before, 360), 36, 8);  // a step more or less

    body.StopMotor();
    RunFor(1);
    // Drag 1 over one second leaves 1/e of the speed, about 132.
    EXPECT_NEAR(body.AngularSpeed(), 360 / std::exp(1), 8);
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);

    const float hidden = body.Rotation();
    object.SetActive(false);
    RunFor(1);
    object.SetActive(true);
    RunFor(1);
    EXPECT_EQ(body.AngularSpeed(), 0);
    EXPECT_NEAR(body.Rotation(), hidden, 0.01);
}
