/*
 * Checks that the village answers to what is in it and to touches: butterflies over a new flower
 * bed, sparkles with a sound where the lawn is tapped, and specks around the place in view. Shows
 * reads the live particles of a system found by its name, so an effect counts when one of its
 * particles is near enough.
 */
#include "camera/GameCamera.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Scenes.h"
#include "play/PlayTest.h"
#include "presentation/effects/AudioController.h"
#include "support/WorldTouches.h"

namespace {

class VillageAmbience : public PlayTest {
protected:
    // On the ground's plan.
    static bool Shows(std::string_view effect, Vector3 place, float within) {
        auto* system = Scenes::FindInAnyScene(Format("Ambience/{0}", effect))->GetComponent<ParticleSystem>();
        return std::ranges::any_of(system->Particles(), [&](const Particle& particle) {
            return std::hypot(particle.position.x - place.x, particle.position.z - place.z) < within;
        });
    }
};

TEST_F(VillageAmbience, ANewFlowerBedGetsButterfliesAndATapSparkles) {
    static std::vector<std::pair<std::string, float>> sounds;
    // The listener is a template argument and can't capture anything, so the list it writes to is
    // static.
    static constexpr auto note = +[](std::string_view name, float volume) { sounds.emplace_back(name, volume); };
    const Vector3 bed(8.5f, 0, -12.5f), lawn(10.5f, 0, -12.5f), far(-20, 0, 20);
    Launch(8);
    Play("look @8,-13\ntap MainDisplay/shop\ndrag Shop/flower_bed @8.5,-12.5\nwait 1");
    Tidy();
    EXPECT_TRUE(RunUntil([&] { return Shows("effects/Butterflies", bed, 2); }, 60));  // it lands beside the finger

    AudioController::OnAudioRequested2D.Add<note>();
    GameCamera::Block(GameCamera::Instance(), GameCamera::Restrictions::Clicks);
    WorldTouches::Tap(lawn);
    // The wide radius means nowhere at all. That the list below holds a single sound shows that
    // the blocked tap was silent too.
    EXPECT_FALSE(Shows("tap", lawn, 100));
    GameCamera::Unblock(GameCamera::Instance());
    WorldTouches::Tap(lawn);
    EXPECT_TRUE(Shows("tap", lawn, 0.5f));
    EXPECT_THAT(sounds, testing::ElementsAre(testing::Pair("ground_tap", 0.5f)));

    WorldTouches::LookAt(far);
    EXPECT_TRUE(RunUntil([&] { return Shows("specks", far, 12); }));
}

}
