/*
 * Components that accompany an animator or a clip are tested on one small controller called Cat,
 * whose two states both play the same sliding clip. The fixture registers that data, and each test
 * builds a cat or a small scene with the companion in question, lets time pass, and reads
 * parameters, state or position. Several tests hide and show the object halfway, because the
 * companions differ in what outlives that.
 */
#include "core/language/Language.h"
#include "engine/anim/Animator.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Text.h"
#include "presentation/animators/AnimationEventPasser.h"
#include "presentation/animators/TimerInAnimation.h"
#include "support/GameTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"

namespace {

struct AnimatorCompanionsTest : GameTest {
    AnimatorCompanionsTest() {
        // The clip moves x from 1 to 11 in 10 s, so x is 1 plus the seconds played. An x of 0
        // therefore means that the clip has not touched the object, or that its pose was taken
        // back.
        Data("clips/Slide.json", R"({"loop": true, "tracks": {"position.x": [[0, 1], [10, 11]]}})");
        Data("animators/Cat.json", R"({
            "parameters": {"random": 0.0, "switch": "trigger", "Start": "trigger", "fed": false},
            "states": {"sit": "Slide", "walk": "Slide"}})");
    }
    Animator& Cat(std::string_view companion) {
        return Build<Animator>(Format(R"({"animator": {"controller": "Cat"}, "parts": [{0}]})", companion));
    }
    static void HideAndShow(const Component& part) {
        part.GetObject().SetActive(false);
        part.GetObject().SetActive(true);
    }
};

TEST_F(AnimatorCompanionsTest, OnlyOneKindOfRandomAnimatorGoesOnAfterHiding) {
    Animator &lasting = Cat(R"("RandomAnimator")"), &once = Cat(R"("once::RandomAnimator")");
    // At 1.9 s the random value is set but the switch has not come, and at 4.1 s it has. After
    // hiding, the same 4.1 s are given again. The second cat's trigger was up before and reads
    // false at the end, so hiding clears triggers, and a true one on the first cat must be new.
    RunFor(1.9);
    EXPECT_TRUE(lasting.GetFloat("random") > 0 && !lasting.GetBool("switch"));
    RunFor(2.2);
    EXPECT_TRUE(lasting.GetBool("switch") && once.GetBool("switch"));
    HideAndShow(lasting);
    HideAndShow(once);
    RunFor(4.1);
    EXPECT_TRUE(lasting.GetBool("switch"));
    EXPECT_FALSE(once.GetBool("switch"));
}

TEST_F(AnimatorCompanionsTest, RandomizedAnimationsBeginApart) {
    SceneObject& herd = Build(R"({"animationsRandomize": {"SpeedRange": [2, 3]}, "children": [
        {"animator": {"controller": "Cat"}}, {"animator": {"controller": "Cat"}},
        {"clipPlayer": {"clips": {"go": "Slide"}, "defaultClip": "go"}}]})");
    // A frame of no length starts the components without moving any clip forward. The differing
    // times and the clip player's time above 0 therefore come from the randomizing alone.
    Frames(1, 0);
    auto cats = herd.GetComponentsBelow<Animator>();
    EXPECT_NE(cats[0]->CurrentState().normalizedTime, cats[1]->CurrentState().normalizedTime);
    EXPECT_NEAR(cats[0]->Speed(), 2.5, 0.5);
    EXPECT_GT(herd.GetComponentBelow<ClipPlayer>()->Time("go"), 0);
}

TEST_F(AnimatorCompanionsTest, AClipReachesItsCompanionsByName) {
    // Each event names a method, and the companions on the stage that have it answer. The events
    // lie at 0.1 s and 0.2 s, so half a second passes them all before the clip of 1 s can end.
    // SendAnimationEvent comes twice, but singleUse lets one through, hence a count of 1.
    SceneObject& stage = Build(R"({"animationInAnimation": {"anim": "#cat"}, "animatorSync": {"_animators": ["#cat"]},
        "animatorParticleController": {}, "animationEventPasser": {"singleUse": true},
        "spriteSetter": {"sprites": ["#cat"]},
        "clipPlayer": {"defaultClip": "show", "clips": {"show": {"length": 1, "events": [
            [0.1, "SwitchAnimation", "walk"], [0.1, "SetTrigger", "switch"], [0.1, "StartAnimate"], [0.1, "Play"],
            [0.1, "Set", {"Sprite": "puff"}], [0.1, "SendAnimationEvent"], [0.2, "SendAnimationEvent"]]}}},
        "children": [{"name": "cat", "animator": {"controller": "Cat"}, "spriteRenderer": {}},
                     {"particleSystem": {"playAutomatically": false, "effect": {"duration": 5}}}]})");
    int passed = 0;
    stage.GetComponent<AnimationEventPasser>()->OnAnimationEvent = {&stage, [&] { ++passed; }};
    RunFor(0.5);
    Animator& cat = *stage.GetComponentBelow<Animator>();
    EXPECT_TRUE(cat.CurrentState().IsName("walk") && cat.GetBool("switch") && cat.GetBool("Start"));
    EXPECT_TRUE(stage.GetComponentBelow<ParticleSystem>()->IsEmitting());
    EXPECT_EQ(cat.GetComponent<SpriteRenderer>()->GetSprite(), Sprite::Find("puff"));
    EXPECT_EQ(passed, 1);
}

TEST_F(AnimatorCompanionsTest, AResetterKeepsTheStateButNotThePose) {
    Animator& cat = Cat(R"("AnimatorResetter", {"is": "AnimSwitcher", "Targets": ["#"], "OffAnim": "walk"})");
    cat.SetBool("fed", true);
    RunFor(1);
    EXPECT_TRUE(cat.CurrentState().IsName("walk"));
    HideAndShow(cat);
    // The clip had moved the cat to an x of about 2, so 0 shows that the pose went back to what it
    // was before the clip. The bool set earlier must survive the same hiding.
    EXPECT_EQ(cat.GetObject().Position().x, 0);
    EXPECT_TRUE(cat.GetBool("fed"));
}

TEST_F(AnimatorCompanionsTest, ADelayedAnimatorStandsStillMeanwhile) {
    Animator& cat = Cat(R"({"is": "DelayAnimation", "animator": "#", "delay": 1})");
    RunFor(0.9);
    EXPECT_EQ(cat.GetObject().Position().x, 0);
    // 0.9 s lies before the delay of 1 s and 1.2 s after it. The clip begins at x = 1, so a value
    // above 1 means that it has started and moved on.
    RunFor(0.3);
    EXPECT_GT(cat.GetObject().Position().x, 1);
}

TEST_F(AnimatorCompanionsTest, ATimerCountsWhileItsWindowIsOpen) {
    StartGame(TestInterface::Scene(R"({ "use": "widgets/Window", "parts": ["WindowBase"], "children": [
        { "name": "timer", "text": {}, "timerInAnimation": { "timeText": "#timer", "fullTime": 30 } } ] })"));
    TestInterface::Settle();
    GUIManager::OpenWindow<WindowBase>();
    WindowBase& window = *GUIManager::GetWindow<WindowBase>();
    auto& timer = *window.GetObject().GetComponentBelow<TimerInAnimation>();
    timer.StartTimer();
    RunFor(2.5);
    window.Close();
    RunFor(5);
    // 30 - 2.5 leaves 27.5 s, which is shown rounded up as 28. The 5 s after closing must not
    // count, or the text would be near 23.
    EXPECT_EQ(timer.GetComponent<Text>()->GetText(), Language::SecToTime(28));
}

}
