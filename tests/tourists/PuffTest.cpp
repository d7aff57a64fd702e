/*
 * Checks that a puff emits particles at the requested position, and that its Spawned handle turns
 * false once the effect has run out.
 */
#include "engine/draw/ParticleSystem.h"
#include "support/GameTest.h"
#include "tourists/clickers/ClickerObjectBase.h"

using Puff = GameTest;

TEST_F(Puff, PlaysAtItsPlaceAndReturnsToThePool) {
    StartEngine();
    Spawned<> puff = ClickerObjectBase::PlayPuff({1, 0, 2});
    Frames(5);
    ASSERT_TRUE(puff);
    EXPECT_EQ(puff->Position(), Vector3(1, 0, 2));
    EXPECT_GT(puff->GetComponentBelow<ParticleSystem>()->ParticleCount(), 0);
    RunFor(4);
    EXPECT_FALSE(puff);
}
