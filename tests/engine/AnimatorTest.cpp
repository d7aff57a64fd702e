/*
 * Drives ClipPlayer and Animator through exact frame times and reads the results off a small
 * puppet. With builds the object from inline data and points puppet and body at it; Playing gives
 * it a ClipPlayer whose default clip is A, and Running an Animator with the given controller. A
 * test then lets quarters of a second pass and looks at the members the tracks wrote and the words
 * the events said. Rise takes level from 0 to 10 in one second and High holds it at 100, so a
 * blend can be read as a number.
 */
#include "engine/anim/Animator.h"

#include "engine/anim/ClipPlayer.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "support/GameTest.h"

using testing::ElementsAre;

// The target of tracks and events: FIELDS lists the members a track can name, METHODS what an
// event can call, private or not. Its level starts at 5, which tells a return to rest from High
// and from either end of Rise.
class Puppet : public Component {
    OBJECT(Puppet, Component)
public:
    void OnMemberAnimated() override { ++writes; }

    float level = 5;
    Color color;
    Ref<AnimationClip> favourite;
    int writes = 0;
    std::vector<std::string> heard;

private:
    void Say(std::string word) { heard.push_back(word); }
    void Vanish() { GetObject().SetActive(false); }
    // Destroys the whole object, the player included, while that player is still sending events.
    void Perish() { DestroyNow(&GetObject()); }
    // Starts the clip again from inside one of its own events.
    void Again() { GetComponent<ClipPlayer>()->Play("A"); }
};
FIELDS(Puppet, level, color, favourite)
METHODS(Puppet, Say, Vanish, Perish, Again)

namespace {

class MotionTest : public GameTest {
protected:
    MotionTest() {
        Data("clips/Rise.json", R"({ "tracks": { "Puppet.level": [[0, 0], [1, 10]] } })");
        // A single value instead of keys is a constant track, so the length has to be given.
        Data("clips/High.json", R"({ "loop": true, "length": 2, "tracks": { "Puppet.level": 100 } })");
    }

    template <class Player> Player& With(std::string_view members) {
        // The player sits beside Puppet on the root, with body and arm below it, so tracks can
        // address children by name. Calling this again in a test moves puppet and body to the new
        // object.
        auto& player = Build<Player>(Format(R"({ "parts": ["Puppet", { "is": "{0}", {1} }],
            "children": [{ "name": "body", "position": [1, 2, 3], "children": [{ "name": "arm" }] }] })",
                                            TypeName<Player>(), members));
        puppet = player.template GetComponent<Puppet>();
        body = player.GetObject().FindChild("body");
        return player;
    }
    // Takes a clip written in place or the name of one, which then needs its own quotes.
    ClipPlayer& Playing(std::string_view clip) {
        return With<ClipPlayer>(Format(R"("defaultClip": "A", "clips": { "High": "High", "A": {0} })", clip));
    }
    Animator& Running(std::string_view controller) {
        return With<Animator>(Format(R"("controller": {0})", controller));
    }
    // 0.25 is exact in binary, so sums of such frames can be compared without a tolerance.
    static void Quarters(int count) { Frames(count, 0.25); }

    Ref<Puppet> puppet;
    Ref<SceneObject> body;
};
using ClipTest = MotionTest;
using AnimatorTest = MotionTest;

TEST_F(ClipTest, WritesMembersOfEveryKindAndLeavesThemAtTheEnd) {
    ClipPlayer& player = Playing(R"({ "tracks": {
        "scale": [[0, 1], [1, 3]], "body.position.y": [[0, 0], [1, 8]], "arm.rotation.z": [[0, 0], [1, 360]],
        "arm.active": [[0, true], [0.5, false]], "Puppet.color": [[0, "#000000"], [1, "#ffffff"]],
        "Puppet.favourite": [[0, "Rise"], [0.5, "High"]] } })");
    SceneObject& arm = *body->FindChild("arm");
    EXPECT_EQ(puppet->color, Color::Black) << "the first pose shows before any frame";

    Quarters(1);
    // A quarter of the way the root's scale is 1.5 and the local y is 2, and the scale carries
    // over to the child's world position.
    EXPECT_EQ(body->Position(), Vector3(1, 2, 3) * 1.5f);
    EXPECT_NEAR(arm.LocalEuler().z, 90, 0.01);
    EXPECT_EQ(puppet->color, Color(0.25f, 0.25f, 0.25f));
    // An asset cannot be blended, so the first key holds until the next one at 0.5.
    EXPECT_EQ(puppet->favourite, Assets::Find<AnimationClip>("Rise"));
    EXPECT_TRUE(arm.IsActiveInScene());

    // 1.25 s in all, past the end of a one-second clip, whose last pose stays.
    Quarters(4);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_FALSE(arm.IsActiveInScene());
    EXPECT_EQ(body->LocalPosition(), Vector3(1, 8, 3));
    EXPECT_EQ(puppet->favourite, Assets::Find<AnimationClip>("High"));
}

TEST_F(ClipTest, AComponentHearsOnlyOfChanges) {
    Playing(R"("High")");
    Quarters(3);
    // The track gives 100 in every frame, but only the first write changes anything.
    EXPECT_EQ(puppet->writes, 1);
}

TEST_F(ClipTest, EventsComeOnceEachRoundInTheirOrder) {
    // The end event is listed first to show that time, not position in the list, decides the
    // order.
    Playing(R"({ "loop": true, "length": 0.125, "events": [["end", "Say", "z"], [0, "Say", "a"]] })");
    // Frames in which no time passes must not send the event at 0 a second time.
    Frames(2, 0);
    EXPECT_THAT(puppet->heard, ElementsAre("a"));
    // A quarter holds two rounds of 0.125, and each brings the end of one round and the start of
    // the next.
    Quarters(1);
    EXPECT_THAT(puppet->heard, ElementsAre("a", "z", "a", "z", "a"));
}

TEST_F(ClipTest, AnEventMayHideDestroyOrRestart) {
    Playing(R"({ "events": [["end", "Vanish"]] })");
    Frames();
    EXPECT_FALSE(body->IsActiveInScene()) << "also a clip without length ends";

    // Both events fall into the same frame. After Perish the player is gone, so it must not go on
    // to the second.
    Playing(R"({ "events": [[0.1, "Perish"], [0.2, "Say", "late"]] })");
    Quarters(1);
    EXPECT_FALSE(puppet);

    // The last timed event gives the clip its length of 0.5 s, so four quarters hold two rounds.
    Playing(R"({ "events": [[0.5, "Say", "round"], ["end", "Again"]] })");
    Quarters(4);
    EXPECT_THAT(puppet->heard, ElementsAre("round", "round"));
}

TEST_F(ClipTest, TimeSpeedAndCrossFade) {
    ClipPlayer& player = Playing(R"("Rise")");
    player.SetTime("A", 0.5f);
    // Halted at 0.5, Rise gives 5. Halfway through the fade that makes (5 + 100) / 2 = 52.5.
    player.SetSpeed("A", 0);
    player.CrossFade("High", 0.5f);
    Quarters(1);
    EXPECT_FLOAT_EQ(puppet->level, 52.5f);
    Quarters(1);
    EXPECT_FALSE(player.IsPlaying("A"));
    EXPECT_EQ(puppet->level, 100);
}

TEST_F(AnimatorTest, FollowsParametersAndTriggers) {
    // The way to shake names no from, so it is open from work as well. Reaching work takes both
    // conditions at once, which is why setting on alone leaves the animator in idle.
    Animator& animator = Running(R"({ "parameters": { "on": false, "count": 0, "hit": "trigger" },
        "states": { "idle": null, "work": "High", "shake": { "clip": "Rise", "speed": 2, "next": "idle" } },
        "transitions": [{ "from": "idle", "to": "work", "when": "on & count >= 2" }, { "to": "shake", "when": "hit" }] })");
    animator.SetBool("on", true);
    Quarters(1);
    EXPECT_TRUE(animator.CurrentState().IsName("idle"));
    animator.SetInteger(NameHash("count"), 2);
    Quarters(1);
    EXPECT_EQ(puppet->level, 100);

    // Keeps idle from leading straight back to work later, as count is still 2.
    animator.SetBool("on", false);
    animator.SetTrigger("hit");
    Quarters(2);
    EXPECT_FALSE(animator.GetBool("hit"));
    // Speed 2 plays the one-second Rise in 0.5 s. The first of the two frames enters shake and the
    // second moves it by 0.25 s, which is half of it.
    EXPECT_EQ(animator.CurrentState().length, 0.5f);
    EXPECT_EQ(animator.CurrentState().normalizedTime, 0.5f);
    // A stray value, to show that rest means the 5 from before the animation and not whatever was
    // there last.
    puppet->level = -1;
    Quarters(1);
    EXPECT_TRUE(animator.CurrentState().IsName("idle"));
    EXPECT_EQ(puppet->level, 5) << "what no state writes goes back to rest";
}

TEST_F(AnimatorTest, ALoopIsLeftOnlyAtItsExitTime) {
    Animator& animator = Running(R"({ "parameters": { "on": true }, "states": { "work": "High", "idle": null },
        "transitions": [{ "from": "work", "to": "idle", "when": "!on", "at": 1 }] })");
    // High lasts 2 s, so these frames make 1.25 rounds. Five more make 1.875, still inside the
    // second round, and the sixth reaches 2, where the exit opens again.
    Quarters(10);
    animator.SetBool("on", false);
    Quarters(5);
    EXPECT_EQ(animator.CurrentState().normalizedTime, 1.875f);
    Quarters(1);
    EXPECT_TRUE(animator.CurrentState().IsName("idle"));
}

TEST_F(AnimatorTest, AnInterruptedCrossFadeGoesOnFromWhatIsShown) {
    Animator& animator = Running(R"({ "states": { "high": "High", "rest": null, "rise": "Rise" } })");
    Quarters(1);
    // The duration is a share of the current state: 0.25 of High's 2 s is 0.5 s. One quarter is
    // therefore half the fade, midway between 100 and the resting 5.
    animator.CrossFade("rest", 0.25f);
    Quarters(1);
    EXPECT_TRUE(animator.CurrentState().IsName("high") && animator.NextState().IsName("rest"));
    EXPECT_FLOAT_EQ(puppet->level, 52.5f);

    // This duration is in seconds. The new fade sets out from the blended 52.5, so the first
    // update must not jump to either state.
    animator.CrossFadeInFixedTime("rise", 1);
    animator.Update(0);
    EXPECT_FLOAT_EQ(puppet->level, 52.5f);
    Quarters(4);
    EXPECT_FALSE(animator.IsInTransition());
    EXPECT_EQ(puppet->level, 10);
}

TEST_F(AnimatorTest, LayersLieOverEachOtherAndAParameterMayBeTheClock) {
    Animator& animator = Running(R"({ "parameters": { "stage": 0.3 },
        "states": { "grow": { "clip": "Rise", "timeBy": "stage" } },
        "layers": [{ "states": { "none": null, "high": "High" } }] })");
    // The parameter places Rise instead of the passing time, so level stays 3 however many frames
    // go by.
    Quarters(2);
    EXPECT_FLOAT_EQ(puppet->level, 3);
    // Layer 1 lies over the base. Its empty first state let the base show through until now.
    animator.Play("high", 1);
    Quarters(1);
    EXPECT_EQ(puppet->level, 100);
    EXPECT_EQ(AllocationsIn([&] { animator.Update(0.1f); }), 0u);
}

TEST_F(AnimatorTest, AStateBegunAtItsVeryEndStillSendsTheLastEvent) {
    Animator& animator = Running(R"({ "states": { "Show": "Rise",
        "Hide": { "clip": { "length": 0.3, "events": [[0, "Say", "skipped"], ["end", "Say", "done"]] } } } })");
    // No frame has run, so Show stands at 0 and Hide begins at 1, its very end. The event at 0
    // lies behind that point, while the end event is still due, and due once.
    animator.Play("Hide", 0, 1 - animator.CurrentState().normalizedTime);
    Quarters(3);
    EXPECT_THAT(puppet->heard, ElementsAre("done"));
}

TEST_F(AnimatorTest, HidingResetsItUnlessItKeepsItsState) {
    Animator& animator = Running(R"({ "parameters": { "on": false }, "states": { "idle": null, "high": "High" } })");
    // With the state kept, high and the set parameter survive hiding. Without it the parameter
    // returns to false and the animator to its first state, idle, where level rests at 5.
    for (bool keep : {true, false}) {
        animator.SetKeepStateOnDisable(keep);
        animator.Play("high");
        animator.SetBool("on", true);
        Quarters(1);
        animator.GetObject().SetActive(false);
        animator.GetObject().SetActive(true);
        Quarters(1);
        EXPECT_EQ(animator.GetBool("on"), keep);
        EXPECT_EQ(puppet->level, keep ? 100 : 5);
    }
}

TEST_F(AnimatorTest, TheControllerCanBeTakenOffAndPutBack) {
    Animator& animator = Running(R"({ "states": { "rise": "Rise" } })");
    AnimatorController* controller = animator.Controller();
    Quarters(3);
    animator.SetController(nullptr);
    // Without a controller there is no state to play, and level goes back to its resting value.
    EXPECT_FALSE(animator.Play("rise"));
    Quarters(1);
    EXPECT_EQ(puppet->level, 5);
    animator.SetController(controller);
    Quarters(1);
    // The state begins anew: 0.25 s into Rise gives 2.5, whereas going on from 0.75 s would give
    // 10.
    EXPECT_EQ(puppet->level, 2.5f);
}

int warnings = 0;
void CountWarning(const LogLine& line) { warnings += line.type == LogType::Warning; }

TEST_F(AnimatorTest, WhatIsMissingIsToldOnceAndHangsNobody) {
    // Subscribed before the build, so warnings raised while loading are counted too.
    Log::OnLine.Add<&CountWarning>();
    // With its clip not found, lost has nothing to play and must still pass on to odd.
    Animator& animator = Running(R"({ "states": { "lost": { "clip": "Nowhere", "next": "odd" },
        "odd": { "clip": { "length": 1, "loop": true, "tracks": { "leg.scale": 2 }, "events": [[0, "Shout"]] } } } })");
    EXPECT_TRUE(TookOneError("Nowhere"));
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(animator.Play("dance"));
        animator.SetTrigger("jump");
        Quarters(6);
    }
    EXPECT_TRUE(animator.CurrentState().IsName("odd"));
    // One each for the child leg, the method Shout, the state dance and the trigger jump, although
    // the loop and the repeated calls meet them more than once.
    EXPECT_EQ(warnings, 4);
}

}
