/*
 * Runs particle systems with chosen frame lengths and checks how many particles live, where they
 * are and what is drawn. Effects are given as JSON; particles come either from their rate and
 * bursts or from direct calls to Emit and EmitAt. Most checks read the system's particles or
 * bounds, and the last two draw into a small window and compare single pixels. Quarter-second
 * frames keep the times exact in binary.
 */
#include "engine/draw/ParticleSystem.h"

#include "engine/draw/Sprite.h"
#include "support/GameTest.h"

namespace {

class ParticleTest : public GameTest {
protected:
    ParticleSystem& With(std::string_view effect) {
        return Build<ParticleSystem>(Format(R"({ "particleSystem": { "effect": { {0} } } })", effect));
    }
    static void Quarters(int count) { Frames(count, 0.25); }
};

TEST_F(ParticleTest, EmitsTheSameHoweverTheFramesFall) {
    // Counts after two seconds. A rate of 10.5 for one second gives 10 whole particles, and 10.3
    // over the 1.5 s after the delay gives 15. A burst at the very end of the duration still
    // counts: 3 + 4. Cycles of 0.11 s start 19 times, the last at 1.98, and 19 × 3 = 57.
    const std::pair<const char*, int> cases[] = {
        {R"("rate": 10.5, "duration": 1)", 10},
        {R"("rate": 10.3, "loop": true, "delay": 0.5)", 15},
        {R"("bursts": [[0, 3], [1, 4]], "duration": 1)", 7},
        {R"("bursts": [[0, 3]], "duration": 0.11, "loop": true)", 57},
        {R"("rate": 1000, "maxParticles": 20)", 20},
    };
    for (auto [effect, expected] : cases)
        for (int frames : {8, 128}) {
            ParticleSystem& system = With(Format(R"({0}, "lifetime": 9)", effect));
            // Eight frames last 0.25 s each, longer than two cycles of 0.11 s, so one frame has to
            // emit the bursts of several cycles. The lifetime of 9 keeps any particle from dying
            // meanwhile.
            Frames(frames, 2.0 / frames);
            EXPECT_EQ(system.ParticleCount(), expected) << effect << " in " << frames;
        }
}

TEST_F(ParticleTest, PlaysStopsAndEndsWithItsChildren) {
    auto& system = Build<ParticleSystem>(R"({
        "particleSystem": { "playAutomatically": false, "effect": { "duration": 0.1, "bursts": [[0, 2]], "lifetime": 0.5 } },
        "children": [
            { "name": "smoke", "particleSystem": { "playAutomatically": false, "effect": { "loop": true, "rate": 4 } } },
            { "name": "off", "active": false, "particleSystem": { "effect": { "loop": true, "rate": 4 } } }] })");
    EXPECT_FALSE(system.IsAlive());
    system.Play();
    // A second Play while playing must not emit the burst again: the count below stays 2.
    system.Play();
    Quarters(2);
    EXPECT_EQ(system.ParticleCount(), 2);
    Quarters(1);
    EXPECT_FALSE(system.IsAlive(WithChildren::No));
    // Stops the looping child as well, but lets its living particles run out.
    system.Stop();
    Quarters(3);
    EXPECT_TRUE(system.IsAlive()) << "the smoke finishes";
    Quarters(1);
    // The inactive child loops without end, so this would stay true if it were counted.
    EXPECT_FALSE(system.IsAlive());

    system.Play();
    Quarters(1);
    // Deactivating drops the particles at once, and coming back does not start the effect, as it
    // doesn't play automatically.
    system.GetObject().SetActive(false);
    system.GetObject().SetActive(true);
    EXPECT_FALSE(system.IsAlive()) << "nothing is left for a pooled effect's next use";
}

TEST_F(ParticleTest, ParticlesEmittedByHandCanBeSteeredAndStillAge) {
    ParticleSystem& system = With(R"("lifetime": 0.75, "direction": [2, 0, 0], "speed": 4, "force": [0, -8, 0])");
    system.Stop();
    system.EmitAt({1, 1, 1});
    system.EmitAt({});
    // A particle without lifetime left is dropped by the next step, which leaves one of the two.
    system.Particles()[1].remainingLifetime = 0;
    Quarters(2);
    ASSERT_EQ(system.ParticleCount(), 1);
    // The direction is normalised, so half a second at speed 4 moves x from 1 to 3. The force
    // gives y = 1 - 8 × 0.5² / 2 = 0, the exact parabola, which adding up whole steps of 0.25 s
    // would miss.
    EXPECT_EQ(system.Particles()[0].position, Vector3(3, 0, 1));
    Quarters(1);
    EXPECT_EQ(system.ParticleCount(), 0);
}

TEST_F(ParticleTest, OnlyParticlesInWorldSpaceStayBehind) {
    for (bool world : {false, true}) {
        ParticleSystem& system =
            With(Format(R"("worldSpace": {0}, "direction": [0, 1, 0], "speed": 4)", world ? "true" : "false"));
        system.GetObject().SetPosition({10, 0, 0});
        system.GetObject().SetLocalScale({-2, 2, 2});
        system.Emit(1);
        // Moving after the emission separates the two cases: a particle in world space stays at x
        // = 10, a local one goes along to 20. In both the scale doubles the rise, 4 × 0.25 × 2 =
        // 2.
        system.GetObject().SetPosition({20, 0, 0});
        Quarters(1);
        EXPECT_EQ(system.WorldBounds()->center, Vector3(world ? 10 : 20, 2, 0));
    }
}

TEST_F(ParticleTest, ShapesFollowTheirScale) {
    const std::pair<const char*, bool (*)(Vector3)> cases[] = {
        {"sphere", [](Vector3 p) { return glm::length(p) <= 1; }},
        {"shell", [](Vector3 p) { return std::abs(glm::length(p) - 1) < 1e-4; }},
        {"box", [](Vector3 p) { return std::max(std::abs(p.x), std::abs(p.y)) <= 1; }},
        {"frame", [](Vector3 p) { return std::max(std::abs(p.x), std::abs(p.y)) == 1; }},
    };
    for (auto [shape, holds] : cases) {
        ParticleSystem& system = With(Format(R"("shape": "{0}", "speed": 1)", shape));
        // Full widths of 8 and 2 are half widths of 4 and 1, which the division below turns back
        // into a unit shape. The depth is 0, so z is divided by 1 and must already be zero.
        system.SetShapeScale({8, 2, 0});
        system.Emit(200);
        Vector3 low, high;
        for (const Particle& particle : system.Particles()) {
            Vector3 place = particle.position / Vector3(4, 1, 1);
            ASSERT_TRUE(holds(place) && place.z == 0 && particle.velocity.z == 0) << shape;
            low = glm::min(low, place);
            high = glm::max(high, place);
        }
        // Particles must come near the edge on all four sides, or a shape that filled only its
        // middle would pass.
        EXPECT_GT(std::min({high.x, high.y, -low.x, -low.y}), 0.8) << shape;
    }
}

TEST_F(ParticleTest, ASeedRepeatsAnEffectAndASteadyStreamAllocatesNothing) {
    ParticleSystem& system = With(R"("loop": true, "rate": 40, "speed": [1, 5])");
    for (uint32_t seed : {7, 7, 8}) {
        // Setting the seed restarts the random sequence, so the first two particles match and the
        // third does not.
        system.SetRandomSeed(seed);
        system.Emit(1);
    }
    EXPECT_EQ(system.Particles()[0].velocity, system.Particles()[1].velocity);
    EXPECT_NE(system.Particles()[0].velocity, system.Particles()[2].velocity);

    system.SetEmissionRate(system.EmissionRate() / 2);
    Quarters(8);
    // Two seconds at 20 a second emit 40, of which about 20 are still alive. Deaths now balance
    // births, so the next quarter second can reuse the room that is there.
    EXPECT_NEAR(system.ParticleCount(), 20, 1);
    EXPECT_EQ(AllocationsIn([&] { system.Simulate(0.25f), system.IsAlive(); }), 0u);
}

TEST_F(ParticleTest, RunThroughTheirSheetWhoseFirstPictureCanBeReplaced) {
    ParticleSystem& system = With(R"("sprites": ["puff", "spark"], "sheetCycles": 2)");
    system.SetSprite(&Sprite::White());
    system.Emit(1);
    // Two pictures in two cycles make four turns in a lifetime, and each quarter second brings the
    // next one. The replacement stands in for "puff" in the second cycle too.
    for (Sprite* expected : {&Sprite::White(), &Sprite::Get("spark"), &Sprite::White()}) {
        Geometry quads;
        system.AddQuads(quads, Matrix(1));
        EXPECT_EQ(quads.vertices.at(0).uv, expected->Uv().Min());
        Quarters(1);
    }
}

TEST_F(ParticleTest, AreDrawnFacingTheCameraAndChangeOverTheirLife) {
    OpenWindow({100, 100});
    // The camera looks along x, so a quad that stayed in the xy plane would be seen edge-on. Ten
    // units fill 100 pixels.
    Build(
        R"({ "rotation": [0, 90, 0], "position": [-10, 0, 0], "camera": { "orthographicSize": 5, "background": "#000000" } })");
    ParticleSystem& system = With(R"("lifetime": 1, "size": 2, "sizeOverLife": [[0, 1], [0.5, 3, "step"]],
                                     "colorOverLife": [[0, "#ff0000"], [0.5, "#00ff00", "step"]])");
    system.EmitAt({0, 2, 0});
    Draw();
    // The centre is at pixel (50, 70) and size 2 reaches 10 pixels each way, so x = 55 is covered
    // and 75 is not. At half its life the size triples to 6, and a reach of 30 covers both.
    EXPECT_EQ(Pixel(55, 75), Color(1, 0, 0));
    EXPECT_EQ(Pixel(75, 75), Color::Black);
    Quarters(2);
    Draw();
    EXPECT_EQ(Pixel(75, 75), Color(0, 1, 0));
    Quarters(2);
    Draw();
    EXPECT_EQ(Pixel(55, 75), Color::Black) << "the camera must not keep the last one";
}

TEST_F(ParticleTest, InTheInterfaceTheyKeepTheirPlaceAmongWidgets) {
    OpenWindow({90, 90});
    // The particle's sorting layer and order would lift it above the widgets if they counted here.
    // Its place among the siblings must decide, so the green image after it covers it.
    auto& system = Build<ParticleSystem>(R"({ "use": "widgets/Screen", "children": [
        { "frame": { "size": 600 }, "image": { "color": "#0000ff" } },
        { "frame": { "size": [400, 900] }, "mask": {}, "children": [{ "particleGraphic": {},
            "particleSystem": { "sortingLayer": "UI", "sortingOrder": 1, "effect": { "size": 500, "colors": ["#ff0000"] } } }] },
        { "frame": { "size": 100 }, "image": { "color": "#00ff00" } }] })");
    system.Emit(1);
    Draw();
    EXPECT_EQ(Pixel(45, 45), Color(0, 1, 0)) << "covered";
    // Measured from the centre at 45, 22 pixels up is within the particle's 500 and 28 is not. The
    // same 22 sideways falls outside the mask, which is only 400 wide.
    EXPECT_EQ(Pixel(45, 67), Color(1, 0, 0));
    EXPECT_EQ(Pixel(45, 73), Color(0, 0, 1)) << "beyond its size";
    EXPECT_EQ(Pixel(67, 45), Color(0, 0, 1)) << "masked";
    Quarters(4);
    Draw();
    EXPECT_EQ(Pixel(45, 67), Color(0, 0, 1));
}

}
