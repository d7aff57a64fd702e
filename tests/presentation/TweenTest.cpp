/*
 * Checks the tweens frame by frame: how their factor advances, turns, rests and is eased, whom
 * they notify at the end, and which component they change. Most tests build a tween from JSON,
 * advance the clock with Steps and compare exact values, which works because Step is a binary
 * fraction. A tween takes a step of its own besides those of the frames, so expected values are
 * often one or two steps ahead of the frame count. TweenerTest and the counter test do the same
 * for the classes that report values to callbacks or write them as text.
 */
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/tweens/CounterTextAnimated.h"
#include "presentation/tweens/FloatLinearTweener.h"
#include "presentation/tweens/TweenAlpha.h"
#include "presentation/tweens/TweenColor.h"
#include "presentation/tweens/TweenScale.h"
#include "presentation/tweens/TweenScaleDisney.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "support/GameTest.h"

namespace tweens {

// Stands in for a game component that authored tweens call by method name, hence the registration
// of both methods below.
class Receiver : public Component {
    OBJECT(Receiver, Component)
public:
    void Arrived(UITweener* tween) { sender = tween; }
    void Count() { ++count; }

    Ref<UITweener> sender;
    int count = 0;
};
FIELDS(Receiver)
METHODS(Receiver, Arrived, Count)

}

namespace {

// A sixteenth of a second adds up without rounding.
constexpr double Step = 1.0 / 16;

struct TweenTest : GameTest {
    // Its object's x scale is the eased factor.
    TweenScale& Tween(std::string_view members = "") {
        return Build<TweenScale>(Format(R"({"tweenScale": {"from": 0, "to": 1, {0}}})", members));
    }
    static void Steps(int count) { Frames(count, Step); }
};

// The first frame moves two steps, as starting adds one. PlayForward adds another, so after the
// second frame there are four. PlayReverse goes back to 3/16 while the duration is still 1; only
// then is it halved, so the next frame takes 2/16 and leaves 1/16. Setting the duration before
// PlayReverse would change the result.
TEST_F(TweenTest, StartAndPlayEachAddAStepOfTheirOwn) {
    TweenScale& tween = Tween();
    Steps(1);
    EXPECT_EQ(tween.Value().x, 2 * Step);
    tween.PlayForward();
    Steps(1);
    EXPECT_EQ(tween.Value().x, 4 * Step);
    tween.PlayReverse();
    tween.duration = 0.5f;
    Steps(1);
    EXPECT_EQ(tween.Value().x, Step);
    // Running tweens must not allocate in a frame.
    EXPECT_EQ(AllocationsIn([] { Frames(3, 0.001); }), 0u);
}

// The delay of 0.25 is four steps. At a time scale of 0 the first tween runs on by real time,
// while the other, bound to the game's clock, stays at 0. Enabling it again starts the wait anew
// but keeps the factor reached.
TEST_F(TweenTest, TheDelayCountsFromEachEnablingOnTheChosenClock) {
    TweenScale &real = Tween(R"("delay": 0.25)"), &game = Tween(R"("ignoreTimeScale": false)");
    Clock::SetScale(0);
    Steps(4);
    EXPECT_EQ(real.Value().x, 1) << "untouched while it waits";
    Steps(2);
    EXPECT_EQ(real.TweenFactor(), 2 * Step);
    real.SetEnabled(false);
    real.SetEnabled(true);
    Steps(4);
    EXPECT_EQ(real.TweenFactor(), 2 * Step);
    EXPECT_EQ(game.TweenFactor(), 0);
}

TEST_F(TweenTest, StylesTurnRestAndWrap) {
    struct Case {
        const char* members;
        std::vector<float> factors;
    };
    for (const Case& c : {Case{R"("style": "Loop")", {0.8f, 0.2f, 0.6f}},
                          Case{R"("style": "PingPong")", {0.8f, 0.8f, 0.4f, 0, 0.4f, 0.8f}},
                          Case{R"("style": "Once")", {0.8f, 1, 1}}}) {
        TweenScale& tween = Tween(c.members);
        // Makes a step worth 0.4, set before the first frame, which takes two and so reaches 0.8.
        // From there 1.2 wraps to 0.2 in a loop, is mirrored to 0.8 by PingPong, and stops at 1
        // for Once.
        tween.duration = float(Step / 0.4);
        for (float factor : c.factors) {
            Steps(1);
            EXPECT_NEAR(tween.Value().x, factor, 1e-4) << c.members;
        }
    }
    // At 0.25 a step the tween is at 1 after three frames and back at 0 after seven, without a
    // rest at the top. The eighth turns it forward and starts the rest of 2 seconds, or 32 steps,
    // so it first moves again in the fortieth frame.
    TweenScale& resting = Tween(R"("style": "PingPong", "duration": 0.25, "cycleDelay": 2)");
    Steps(8);
    EXPECT_EQ(resting.GetDirection(), AnimationOrTween::Direction::Forward);
    Steps(31);
    EXPECT_EQ(resting.Value().x, 0);
    Steps(1);
    EXPECT_EQ(resting.Value().x, 0.25f);
}

// EaseIn at 0.5 is 1 - sin(45 degrees) = 0.2929, and steeper curves square it to 0.0858. Input
// beyond the range is clamped, so 7 gives 1. The curve is applied after the easing and may leave
// the range: 0.2929 * 4 = 1.1716.
TEST_F(TweenTest, MethodsAndCurvesShapeTheFactor) {
    const std::tuple<const char*, float, float> cases[] = {
        {R"("method": "EaseIn")", 0.5f, 0.2929f},
        {R"("method": "EaseIn", "steeperCurves": true)", 0.5f, 0.0858f},
        {R"("method": "EaseOut", "steeperCurves": true)", 0.5f, 0.9142f},
        {R"("method": "EaseInOut", "steeperCurves": true)", 0.25f, 0.0165f},
        {R"("method": "BounceIn")", 0.8f, 0.94f},
        {R"("method": "BounceOut")", 7, 1},
        {R"("method": "EaseIn", "animationCurve": [[0, 0], [1, 4]])", 0.5f, 1.1716f}};
    for (auto [members, at, expected] : cases) {
        TweenScale& tween = Tween(members);
        tween.Sample(at, false);
        EXPECT_NEAR(tween.Value().x, expected, 1e-4) << members;
    }
}

// The tween sits on a child and reaches its parent in both ways: by the callback's method name and
// through eventReceiver. Toggle sends the finished tween back, so the second end is at 0 and is
// counted too.
TEST_F(TweenTest, AFinishNotifiesAuthoredCallbacksAndTheReceiver) {
    auto& receiver = Build<tweens::Receiver>(R"({"parts": ["tweens::Receiver"], "children": [{"tweenScale": {
        "duration": 0.2, "onFinished": "Count", "eventReceiver": "#", "callWhenFinished": "Arrived"}}]})");
    Steps(10);
    ASSERT_TRUE(receiver.sender);
    EXPECT_FALSE(receiver.sender->IsEnabled());
    EXPECT_EQ(receiver.count, 1);
    receiver.sender->Toggle();
    Steps(10);
    EXPECT_EQ(receiver.count, 2);
    EXPECT_EQ(receiver.sender->TweenFactor(), 0);
}

TEST_F(TweenTest, CallbacksMayRestartTheTweenAndChangeItsList) {
    TweenScale &tween = Tween(R"("duration": 0.2)"), &inner = Tween(R"("duration": 0, "enabled": false)");
    std::string heard;
    // Declared before it is assigned, so that the callback can name itself for removal.
    EventDelegate leaving;
    leaving = {&tween, [&] {
                   heard += "leaving ";
                   tween.RemoveOnFinished(leaving);
                   tween.AddOnFinished({&tween, [&] { heard += "added "; }});
                   tween.PlayReverse();
                   inner.Play();
               }};
    tween.AddOnFinished(leaving);
    tween.onFinished.Add({&tween, [&] { heard += "once "; }}, true);
    tween.AddOnFinished({&tween, [&] { heard += "kept "; }});
    inner.AddOnFinished({&inner, [&] { heard += "inner "; }});
    Steps(20);
    // Changes made during a notification take effect in the next one. "added" therefore waits for
    // the end of the reverse run, where it comes before "kept", while "once" is gone. The inner
    // tween does reach its end, but its own callback isn't heard when it is played from another's.
    EXPECT_EQ(heard, "leaving once kept added kept ");
    EXPECT_EQ(inner.Value().x, 1);
}

TEST_F(TweenTest, BeginTakesOnlyAnUngroupedTweenAndEndsAtOnceWithoutADuration) {
    TweenScale& grouped = Tween(R"("tweenGroup": 3, "enabled": false)");
    SceneObject& object = grouped.GetObject();
    TweenScale& added = TweenScale::Begin(object, 0, Vector3(2));
    EXPECT_NE(&added, &grouped);
    EXPECT_FALSE(added.IsEnabled());
    EXPECT_EQ(&TweenScale::Begin(object, 1, Vector3(4)), &added);
    Steps(7);
    // Seven frames and one extra step make 8/16 of the way from 2 to 4.
    EXPECT_EQ(object.LocalScale(), Vector3(3));
}

// Stages are factors on the given scale, and a mirrored axis keeps its sign. The frame at the
// start uses up the extra step, so eight more reach the middle stage: 2 * 1.25 = 2.5, with x at
// -2.5.
TEST_F(TweenTest, StagesKeepTheMirrorAndALoopEndsWithItsPass) {
    SceneObject& object = Build(R"({"scale": [-1, 1, 1], "parts": ["TweenScaleMulti"]})");
    Steps(1);
    EXPECT_EQ(TweenScaleMulti::Begin(object, 1, Vector3(2), {}), nullptr);
    TweenScaleMulti::Begin(object, 1, Vector3(2), {Vector3(1), Vector3(1.25f), Vector3(1)});
    Steps(8);
    EXPECT_EQ(object.LocalScale(), Vector3(-2.5f, 2.5f, 2.5f));
    Steps(9);

    TweenScaleDisney::Begin(object, 1, object.LocalScale(), {Vector3(1), Vector3(0), Vector3(1)});
    Steps(20);
    // Stop comes in the second pass of 16 steps. The tween goes on until that pass is over, at
    // step 32, so that the object isn't left at a scale in between. The middle stage of 0 must not
    // lose the mirror either.
    TweenScaleDisney::Stop(object);
    Steps(12);
    EXPECT_FALSE(object.GetComponent<TweenScaleDisney>()->IsEnabled());
    EXPECT_EQ(object.LocalScale(), Vector3(-2, 2, 2));
}

// A component on the object itself comes before those of its children. A mesh gets a material of
// its own, as tinting the shared default would colour others too. Without a target the value keeps
// a fallback, black or 1, whatever was asked for.
TEST_F(TweenTest, ColourAndAlphaFindTheirTargets) {
    const Color red{1, 0, 0};
    SceneObject& sprite = Build(R"({"spriteRenderer": {}, "children": [{"image": {}, "group": {}}]})");
    TweenColor::Begin(sprite, 0, red);
    TweenAlpha::Begin(sprite, 0, 0.5f);
    EXPECT_EQ(sprite.GetComponent<SpriteRenderer>()->GetColor(), red.WithAlpha(0.5f));

    SceneObject& parent = Build(R"({"children": [{"image": {}, "group": {}}]})");
    TweenColor::Begin(parent, 0, red);
    TweenAlpha::Begin(parent, 0, 0.5f);
    EXPECT_EQ(parent.GetComponentBelow<Image>()->GetColor(), red);
    EXPECT_EQ(parent.GetComponentBelow<Group>()->Alpha(), 0.5f);

    auto& mesh = Build<MeshRenderer>(R"({"meshRenderer": {}})");
    EXPECT_EQ(TweenColor::Begin(mesh.GetObject(), 0, red).GetMaterial(), &mesh.OwnMaterial());
    EXPECT_EQ(mesh.OwnMaterial().color, red);
    EXPECT_EQ(Material::Default().color, Color::White);

    SceneObject& bare = Build("{}");
    EXPECT_EQ(TweenColor::Begin(bare, 0, red).Value(), Color::Black);
    EXPECT_EQ(TweenAlpha::Begin(bare, 0, 0).Value(), 1);
}

TEST_F(TweenTest, FrameTweensEaseByThemselves) {
    auto& frame = Build<Frame>(R"({"frame": {}, "tweenPosition": {"to": [100, 0]}, "tweenSize": {"to": 100},
                                   "tweenAnchor": {"to": 1}})");
    // Three frames and the extra step make a quarter of the run, and (1 - cos(45 degrees)) / 2 =
    // 0.14645.
    Steps(3);
    EXPECT_NEAR(frame.AnchoredPosition().x, 14.645f, 0.01);
    EXPECT_NEAR(frame.SizeDelta().y, 14.645f, 0.01);
    EXPECT_NEAR(frame.Pivot().x, 0.14645f, 1e-4);
    EXPECT_EQ(frame.GetAnchors().max, frame.Pivot());
}

struct TweenerTest : TweenTest {
    TweenerTest() {
        tweener.Set(0, 0, 1, 4, 8, {&tweener, [this](float value) { heard += Format("{0} ", value); }},
                    {&tweener, [this](bool forward) { heard += forward ? "there " : "back "; }});
    }
    FloatLinearTweener& tweener = Build<FloatLinearTweener>(R"({"floatLinearTweener": {}})");
    std::string heard;
};

// The rates 4 and 8 mean 0.25 a step forward and 0.5 a step back. Turning at 0.75 gives 0.25 and
// then 0, clamped, and the end is reported once.
TEST_F(TweenerTest, ItTurnsAroundUnderWayAndCanStartAgainFromItsCallback) {
    tweener.PlayForward();
    Steps(3);
    tweener.PlayReverse();
    Steps(5);
    EXPECT_EQ(std::exchange(heard, {}), "0.25 0.5 0.75 0.25 0 back ");

    tweener.onFinished = {&tweener, [&](bool forward) { forward ? tweener.PlayReverse() : void(); }};
    tweener.PlayForward();
    Steps(10);
    EXPECT_EQ(heard, "0.25 0.5 0.75 1 0.5 0 ");
}

// Hiding keeps the value of 0.5 but drops the run, and a run asked for while hidden isn't made up
// for later. SetToFinished cancels the way back, reports the forward end value of 1 and leaves out
// the finish callback.
TEST_F(TweenerTest, HidingEndsTheRunSilentlyAndTheNextOneStarts) {
    tweener.PlayForward();
    Steps(2);
    tweener.GetObject().SetActive(false);
    tweener.PlayForward();
    EXPECT_TRUE(tweener.Done());
    tweener.GetObject().SetActive(true);
    Steps(2);
    tweener.PlayForward();
    Steps(3);
    tweener.PlayReverse();
    tweener.SetToFinished();
    Steps(3);
    EXPECT_EQ(heard, "0.25 0.5 0.75 1 there 1 ");
}

TEST_F(TweenTest, ACounterShowsEveryStepAndANewCountCancelsTheOld) {
    auto& counter = Build<CounterTextAnimated>(R"({"text": {}, "counterTextAnimated": {}})");
    Text& text = *counter.GetComponent<Text>();
    std::vector<std::string> shown;
    bool done = false;
    counter.Set(0, 5, {&counter, [](Text&) { ADD_FAILURE(); }});
    counter.Set(997, 1000, {&counter, [&](Text&) { done = true; }});
    ASSERT_TRUE(RunUntil([&] { return shown.push_back(text.GetText()), done; }));
    // The text is read at each check and often hasn't changed, so neighbouring repeats are
    // dropped. What remains must hold each number once, after the text's empty start.
    shown.erase(std::unique(shown.begin(), shown.end()), shown.end());
    EXPECT_THAT(shown, testing::ElementsAre("", "997", "998", "999", "1000"));

    for (auto [round, last] : {std::pair{true, "100K"}, {false, "100000"}}) {
        counter.round = round;
        counter.Set(200000, 100000);
        RunFor(0.35);
        EXPECT_EQ(text.GetText(), last);
    }
}

}
