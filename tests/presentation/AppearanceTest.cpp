/*
 * Objects that appear, hop or replace one another are tested by their scale, position and activity
 * at chosen moments. The fixture listens to sound requests and counts the pops, and it notes when
 * a batch has finished. Two themes return: an animation that is cut short by hiding must leave the
 * object as it was before, and a step must come neither before nor after its time, so checks stand
 * on both sides of it.
 */
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Pool.h"
#include "presentation/appearance/AnimJumping.h"
#include "presentation/appearance/BatchReplacer.h"
#include "presentation/appearance/BatchShower.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/Effects.h"
#include "support/GameTest.h"

namespace {

// The handlers are bound as template arguments and so keep their results in statics. Nothing in
// this fixture sets them back, and the exact counts in the tests rely on a start from zero.
struct AppearanceTest : GameTest {
    AppearanceTest() { AudioController::OnAudioRequested3D.Add<&Hear>(); }
    static void Hear(std::string_view sound, Vector3, float) { pops += sound == "pop"; }
    static void Finish() { finished = true; }
    static inline int pops = 0;
    static inline bool finished = false;
};

TEST_F(AppearanceTest, APopKeepsABillboardsMirrorAndSizeEvenWhenCutShort) {
    SceneObject& object = Build(R"({"popOnEnable": {}, "children": [{"billboard": {}, "scale": [-2, 2, 3]}]})");
    SceneObject& picture = *object.Children()[0];
    // A pop starts at a fifth of the size: -2 becomes -0.4 and 2 becomes 0.4, while the z of 3 is
    // left alone. The sign must survive because it mirrors the picture. With a billboard below,
    // the picture is scaled in place of its parent; without one, the object itself is.
    EXPECT_EQ(picture.LocalScale(), Vector3(-0.4f, 0.4f, 3));
    Frames(2);
    // The pop is cut off while the picture is still small. If the second pop took that size for
    // the full one, it would end below -2, 2, 3.
    object.SetActive(false);
    object.SetActive(true);
    RunFor(0.4);
    EXPECT_EQ(picture.LocalScale(), Vector3(-2, 2, 3));
    EXPECT_EQ(object.LocalScale(), Vector3(1));
    EXPECT_EQ(Build(R"({"popOnEnable": {}})").LocalScale(), Vector3(0.2f));
}

TEST_F(AppearanceTest, AJumperHopsAgainAndAgainAndIsNeverLeftInTheAir) {
    // The object is tilted by 60 degrees, so a hop along its own axis would move x as well. With
    // local space off, x must stay exactly 0.
    SceneObject& object = Build(R"({"rotation": [0, 0, 60], "animJumping": {"JumpInLocalSpace": false}})");
    for (int hop = 0; hop < 2; ++hop) {
        ASSERT_TRUE(RunUntil([&] { return object.Position().y > 0.79f; }));
        EXPECT_EQ(object.Position().x, 0);
        ASSERT_TRUE(RunUntil([&] { return object.Position().y == 0 && object.LocalScale() == Vector3(1); }));
    }
    ASSERT_TRUE(RunUntil([&] { return object.Position().y > 0.5f; }));
    EXPECT_EQ(AllocationsIn([] { Frames(3); }), 0u);
    object.SetActive(false);
    EXPECT_EQ(object.Position(), Vector3(0));
}

TEST_F(AppearanceTest, ABatchIsShownInGroups) {
    auto& shower = Build<BatchShower>(R"({"batchShower": {"PausePer": 2}, "children": [{}, {}, {}, {}, {}]})");
    shower.OnFinish.Add<&Finish>();
    EXPECT_TRUE(CallByName(shower, "Show"));
    // Five children in groups of two appear as 2, 4 and 5, the first group within the call itself.
    // Each child pops once, and the finish is told together with the last group, not a pause
    // later.
    for (int shown : {2, 4, 5}) {
        EXPECT_EQ(std::ranges::count_if(shower.GetObject().Children(), &SceneObject::IsActive), shown);
        EXPECT_EQ(pops, shown);
        EXPECT_EQ(finished, shown == 5);
        RunFor(0.25);
    }
}

TEST_F(AppearanceTest, AReplacerSwapsShrinksAndPopsAndCanBeginAnew) {
    // Old and new objects lie in pairs close to each other: a at 0 with X at 0.14, and c at 1 with
    // Y at 1.15. The first pair swaps at once and the second one pause later. The billboard c
    // stays visible for a while beside Y because it shrinks first.
    auto& replacer = Build<BatchReplacer>(R"({"batchReplacer": {"Source": "#old", "Target": "#new", "PausePer": 1},
      "children": [
        {"name": "old", "children": [{"name": "a"}, {"name": "b", "position": [1, 0, 0],
                                      "children": [{"name": "c", "billboard": {}, "scale": 2}]}]},
        {"name": "new", "children": [{"name": "X", "position": [0.14, 0, 0]}, {"name": "Y", "position": [1.15, 0, 0]}]}]})");
    SceneObject& root = replacer.GetObject();
    auto shown = [&] {
        std::string names;
        for (const char* path : {"old/a", "old/b/c", "new/X", "new/Y"})
            if (root.FindChild(path)->IsActiveInScene()) names += root.FindChild(path)->Name();
        return names;
    };
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(shown(), "ac");
        EXPECT_EQ(root.FindChild("old/b/c")->LocalScale(), Vector3(2));
        replacer.Show();
        EXPECT_EQ(shown(), "cX");
        RunFor(0.25);
        EXPECT_EQ(shown(), "cXY");
        RunFor(0.3);
        EXPECT_EQ(shown(), "XY");
        // Hiding and showing the root brings the old objects back and hides the new ones. The
        // second round checks this, including c's scale of 2, which the shrinking had changed.
        root.SetActive(false);
        root.SetActive(true);
    }
    EXPECT_EQ(pops, 2);
}

TEST_F(AppearanceTest, AnEffectStaysFourSecondsOrAsLongAsItsParticles) {
    Data(
        "templates/particles/Smoke.json",
        R"({"children": [{"particleSystem": {"playAutomatically": false, "effect": {"duration": 5, "lifetime": [1, 2]}}}]})");
    StartEngine();
    Effects::Play({1, 2, 3});
    Effects::Play({}, "Smoke");
    Effects::Play({}, "Unheard");
    EXPECT_TRUE(TookOneError("Unheard"));
    SceneObject& pool = Pool::Find("particles")->GetObject();
    SceneObject &puff = *pool.FindChild("Puff"), &smoke = *pool.FindChild("Smoke");
    EXPECT_EQ(puff.Position(), Vector3(1, 2, 3));
    EXPECT_TRUE(smoke.GetComponentBelow<ParticleSystem>()->IsEmitting());
    // Puff has to go at 4 s, between 3.9 and 4.1. The loop then goes on from 4.1 for Smoke: it is
    // still there at 6.9 and gone at 7.1, as 5 s of emission plus the longest lifetime of 2 s make
    // 7.
    for (SceneObject* effect : {&puff, &smoke}) {
        RunFor(effect == &puff ? 3.9 : 2.8);
        EXPECT_TRUE(effect->IsActive());
        RunFor(0.2);
        EXPECT_FALSE(effect->IsActive());
    }
}

}
