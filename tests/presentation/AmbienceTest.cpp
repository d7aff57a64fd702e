/*
 * Small scenes are built from JSON, the clock is stepped by hand, and the tests count what
 * particles, a cursor and sounds have done by then. The fixture registers a one-particle template
 * called Mark, places spawners that name it, and reads plays back as a map from x to count. The
 * cases cover the shared particle manager, an effect started by an animation event, the cursor's
 * place and pressed mode, and the random pauses between noises. Times are chosen just before and
 * after a limit, or long enough for random choices to even out.
 */
#include "core/time/Clocks.h"
#include "engine/draw/Camera.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Pool.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Input.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/CustomCursor.h"
#include "presentation/effects/EffectsEventHandler.h"
#include "presentation/effects/GlobalParticleManager.h"
#include "presentation/switching/ModeSwitcher.h"
#include "support/GameTest.h"
#include "ui/windows/GUIManager.h"

using testing::ElementsAre;

namespace {

class AmbienceTest : public GameTest {
protected:
    // Each play leaves one particle where it was.
    AmbienceTest() {
        // One burst of one particle that lives 1000 s lets a play be counted long after it
        // happened. World space keeps that particle where it was played even when the system moves
        // on to another spawner.
        Data("templates/Mark.json", R"({ "scale": 2, "particleSystem": { "playAutomatically": false,
            "effect": { "duration": 0.01, "bursts": [[0, 1]], "worldSpace": true, "lifetime": 1000 } } })");
    }
    SceneObject& Spawner(int x) {
        return Build(Format(R"({ "position": [{0}, 0, 0], "globalParticleSpawner": { "System": "Mark" } })", x));
    }
    // How often it has played at each x since the last call.
    static std::map<int, int> TakePlays(SceneObject& manager) {
        std::map<int, int> plays;
        auto* system = manager.GetComponentBelow<ParticleSystem>();
        for (const Particle& particle : system->Particles()) ++plays[RoundTo(particle.position.x)];
        // Clearing makes each call count just the plays since the one before, so a bare call also
        // serves to start anew.
        system->Clear();
        return plays;
    }
};

TEST_F(AmbienceTest, OneCopyPlaysAtTheEnabledSpawnPoints) {
    Build(R"({ "parts": ["GlobalParticleSpawner"] })");
    SceneObject& manager = Build(R"({ "parts": ["GlobalParticleManager"] })");
    SceneObject &first = Spawner(1), &second = Spawner(2);
    Frames();
    EXPECT_EQ(TakePlays(manager).size(), 1u) << "due at once";
    // 1400 frames of 0.1 s are 140 s, so about 97 plays mean one every 1.4 s or so. The wide
    // tolerances are there because pauses and places vary.
    Frames(1400, 0.1);
    std::map<int, int> plays = TakePlays(manager);
    EXPECT_NEAR(plays[1] + plays[2], 97, 10);
    EXPECT_GT(std::min(plays[1], plays[2]), 30);

    first.SetActive(false);
    DestroyNow(&second);
    RunFor(5);
    EXPECT_TRUE(TakePlays(manager).empty());
    // Hiding and showing the manager must not add a second copy of the system, hence the single
    // child at the end. The destroyed spawner at x = 2 must not come back either.
    manager.SetActive(false);
    manager.SetActive(true);
    first.SetActive(true);
    RunFor(5);
    EXPECT_THAT(TakePlays(manager), ElementsAre(testing::Key(1)));
    EXPECT_EQ(manager.Children().size(), 1u);
}

TEST_F(AmbienceTest, MoreSpawnPointsShortenThePauseByTheKoef) {
    for (int x : {1, 1, 1, 1}) Spawner(x);
    // Four spawners share x = 1, so the plays add up under one key during 80 * 0.125 = 10 s. A
    // koef of 0 keeps the pause of 2 s (5 plays), and 1 divides it by the four spawners to 0.5 s
    // (20 plays). A koef of 0.5 lies halfway at 1.25 s (8 plays), and 7 counts as 1.
    for (auto [koef, plays] : {std::pair{0.0, 5}, {0.5, 8}, {1.0, 20}, {7.0, 20}}) {
        SceneObject& manager = Build(Format(R"({ "globalParticleManager": { "systems": [
            {}, { "System": "Mark", "Intervals": 2, "IntervalKoef": {0} } ] } })",
                                            koef));
        Frames(80, 0.125);
        EXPECT_EQ(TakePlays(manager)[1], plays) << koef;
    }
}

TEST_F(AmbienceTest, AnAnimationsEffectTakesThePlaceAndScaleOfItsObjectForFourSeconds) {
    // Without members the effect takes the object's own x of 5 and scale of 3. With the hand as
    // target, x is 5 + 1 * 3 = 8, since the parent's scale stretches the child's offset, and the
    // scale stays at the template's 2.
    for (auto [members, x, scale] :
         {std::tuple{"", 5, 3}, {R"("changeScale": false, "scalableTransform": "#hand")", 8, 2}}) {
        Build<EffectsEventHandler>(Format(R"({ "position": [5, 0, 0], "scale": 3, "effectsEventHandler": { {0} },
            "children": [{ "name": "hand", "position": [1, 0, 0] }] })",
                                          members))
            .Play("Mark");
        RunFor(3.9);
        auto* effect = Pool::Get("particles").GetObject().GetComponentBelow<ParticleSystem>();
        ASSERT_TRUE(effect && effect->ParticleCount() == 1);
        EXPECT_EQ(effect->Particles()[0].position.x, x);
        EXPECT_EQ(effect->GetObject().LocalScale().x, scale);
        RunFor(0.2);
        EXPECT_FALSE(effect->GetObject().IsActive());
    }
}

TEST_F(AmbienceTest, TheCursorFollowsAndPresses) {
    auto& cursor = Build<CustomCursor>(R"({ "use": "preview/Cursor" })");
    Input::Press({300, 200});
    RunFor(0.2);
    const Vector2 seen(GUIManager::GetCamera()->WorldToScreen(cursor.GetObject().Position()));
    EXPECT_LT(glm::distance(seen, {300, 200}), 0.1);
    EXPECT_EQ(cursor.GetComponent<ModeSwitcher>()->Mode(), 1);
    Input::Release();
    Frames(2);
    EXPECT_EQ(cursor.GetComponent<ModeSwitcher>()->Mode(), 0);
}

TEST_F(AmbienceTest, ANoiseRepeatsAfterWholeSecondsWhileItIsShown) {
    static std::vector<int64_t> times;
    // The handler is a template argument of Add, so it must be a constant function without
    // captures. That is why the times are static too.
    static constexpr auto note = +[](std::string_view, Vector3, float) { times.push_back(Clocks::Time()); };
    AudioController::OnAudioRequested3D.Add<note>();
    SceneObject& owl = Build(R"({ "randomNoise": { "playOnEnable": false, "minPauseSec": 5, "randomPauseSec": 3 } })");
    owl.SetActive(false);
    owl.SetActive(true);
    int64_t last = Clocks::Time();
    Frames(2000, 0.1);
    std::set<int64_t> pauses;
    // The inner exchange returns the previous time while storing the new one, so each difference
    // is one pause. The set drops repeats: 5 plus a random 0, 1 or 2 gives 5, 6 and 7, and the
    // bound of 3 itself is not reached.
    for (int64_t time : std::exchange(times, {})) pauses.insert(time - std::exchange(last, time));
    EXPECT_THAT(pauses, ElementsAre(5, 6, 7));

    owl.SetActive(false);
    Frames(200, 0.1);
    EXPECT_TRUE(times.empty());
    // Here playOnEnable is left at its default, so the noise sounds at once, before a frame has
    // run.
    Build(R"({ "randomNoise": { "minPauseSec": 5 } })");
    EXPECT_EQ(times.size(), 1u);
}

}
