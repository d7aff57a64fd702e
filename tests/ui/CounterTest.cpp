/*
 * Checks that the numbers on screen reach the exact totals while gains overlap, get lost, are
 * hidden or are cut off by a restart. The first tests drive a single indicator by hand: a gain is
 * started under a key with a target and a number of steps, each step moves the text closer, and
 * the last one settles it. The later tests start a whole player with the interface and let gains
 * of items drive the counters, the storage indicator and the experience bar, then compare their
 * texts once enough time has passed.
 */
#include "economy/boosters/VIP.h"
#include "economy/experience/PlayerExperience.h"
#include "engine/draw/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/tweens/TweenColor.h"
#include "state/player/Player.h"
#include "support/PlayerTest.h"
#include "support/TestCounters.h"
#include "support/TestInterface.h"
#include "ui/bars/UIExpSlider.h"
#include "ui/counters/PeopleIndicator.h"
#include "ui/fonts/FontColorSettings.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Listener : Object {
    void Step() { heard.push_back("step"); }
    void Finish() { heard.push_back("finish"); }
    void End() { heard.push_back("end"); }
    void Passed() { heard.push_back("level"); }
    void Logged(const LogLine& line) { heard.push_back(line.message); }
    std::vector<std::string> heard;
};

class IndicatorTest : public GameTest {
protected:
    IndicatorTest() {
        counter = BuildUi(R"({ "use": "widgets/Counter" })").GetComponent<ResourceIndicator>();
        // The tests on this counter take their numbers from this start at 40.
        counter->Init(40);
    }
    // The step is made first and the text read after it, so the result is what this arrival shows.
    std::string Arrive(const Object& key) { return counter->AnimationStep(&key), TextOf("label"); }
    static bool IsLit() { return WidgetAt<Image>("icon").GetMaterial().shader == Shader::Lit; }

    Ref<ResourceIndicator> counter;
    Listener listener;
    Object first, second;
};

TEST_F(IndicatorTest, OverlappingGainsShareWhatIsLeft) {
    counter->OnAnimationStep.Add<&Listener::Step>(&listener);
    counter->OnAnimationFinish.Add<&Listener::Finish>(&listener);
    counter->OnAllAnimationsFinished.Add<&Listener::End>(&listener);
    // From 40 to 100 in 3 steps is 20 each, so the first arrival shows 60.
    counter->AnimationStart(first, 100, 3);
    EXPECT_EQ(counter->VisualValue(), 60);
    EXPECT_EQ(Arrive(first), "60");
    // A key that still has steps to come may not be started again, and the failed call must leave
    // the target alone.
    EXPECT_THROW(counter->AnimationStart(first, 999, 9), std::logic_error);
    // A gain of 0 steps still gets one. From 60 to 150 there are 90 left for three arrivals, two
    // of the first gain and one of the second, so they show 90, 120 and 150.
    counter->AnimationStart(second, 150, 0);
    EXPECT_EQ(Arrive(second), "90");
    EXPECT_EQ(Arrive(first), "120");
    EXPECT_EQ(Arrive(first), "150");
    // The first "finish" belongs to the second gain, which ends while the other is running; "end"
    // waits until both are through.
    EXPECT_THAT(listener.heard, ElementsAre("step", "step", "finish", "step", "step", "finish", "end"));

    listener.heard.clear();
    Log::OnLine.Add<&Listener::Logged>(&listener);
    // One arrival too many changes neither the text nor the events, but leaves a line in the log.
    EXPECT_EQ(Arrive(first), "150");
    EXPECT_THAT(listener.heard, ElementsAre(HasSubstr("is called more times")));
}

using PeopleIndicatorTest = GameTest;
TEST_F(PeopleIndicatorTest, ItsNumberIsShortAndTakesAColourWithEachPulse) {
    auto& people = *BuildUi(R"({ "use": "widgets/Counter", "remove": ["ResourceIndicator"], "peopleIndicator": {
        "label": "#label", "shortForm": false, "icon": "#icon", "iconColorTweener": "#icon" } })")
                        .GetComponent<PeopleIndicator>();
    Object gain;
    people.Init(12000);
    people.AnimationStart(gain, 13000, 2);
    // The first of two steps from 12000 to 13000 gives 12500, which is shortened although
    // shortForm is off.
    people.AnimationStep(&gain);
    EXPECT_EQ(TextOf("label"), "12.5K");
    EXPECT_EQ(WidgetAt<Text>("label").GetColor(), FontColorSettings::GoodColor());
    people.StartTween(Color::Black);
    EXPECT_EQ(WidgetAt<Text>("label").GetColor(), Color::Black);
    EXPECT_FLOAT_EQ(WidgetAt<TweenColor>("icon").duration, 0.3f);
}

TEST_F(IndicatorTest, LostPiecesStillEndOnTheTotalAndTheNormalLook) {
    for (int arrivals : {0, 1}) {
        // The target differs by one between the rounds, so the second, which starts from 500,
        // still has something to gain.
        counter->AnimationStart(first, 500 + arrivals, 5);
        if (arrivals) Arrive(first);
        RunFor(0.5);
        EXPECT_EQ(IsLit(), arrivals > 0);
        // At most one of the five steps has come. Ending the gain jumps to its total and drops the
        // steps that are left.
        counter->AnimationEnd(first);
        EXPECT_EQ(TextOf("label"), ToText(500 + arrivals));
        EXPECT_EQ(counter->StepsToTargetValue(), 0);
        EXPECT_TRUE(IsLit()) << "the flash's dark colours would blacken the plain picture";
        RunFor(0.3);
        EXPECT_FALSE(IsLit());
        EXPECT_EQ(WidgetAt<Image>("icon").GetColor(), Color::White);
    }
}

TEST_F(IndicatorTest, HidingInAHitKeepsTheFinalPulsesOwnColours) {
    auto& custom = *BuildUi(R"({ "use": "widgets/Counter",
        "set": { "ResourceIndicator.isCustom": true, "ResourceIndicator.targetColor": "#ff0000" } })")
                        .GetComponent<ResourceIndicator>();
    const TweenColor& flash = *custom.GetObject().GetComponentBelow<TweenColor>();
    // A copy, while flash stays a live reference, so later changes of the tween can be compared
    // with it.
    const Color own = flash.to;
    custom.Pulse();
    EXPECT_NE(flash.to, own);
    // Hiding cuts the pulse off halfway. Its changed colour must not remain in the tween for the
    // final pulse.
    custom.GetObject().SetActive(false);
    custom.GetObject().SetActive(true);
    custom.FinalPulse();
    EXPECT_EQ(flash.to, own);
}

class CounterTest : public PlayerTest {
protected:
    // One entry covers the higher levels as well: its expression asks for 100 at level 1, 200 at
    // level 2 and 300 at level 3.
    void Start(std::string levels = R"([{ "Level": 1, "experienceExpression": "L * 100",
                                          "RewardDynamicList": [{ "item": "coins", "count": 7 }] }])") {
        Data("settings/PlayerExperience.json", Format(R"({ "maxLevel": 5, "levels": {0} })", levels));
        ItemKind("bread");
        StartPlayer(TestInterface::With("", TestCounters));
        TestInterface::Settle();
        // Subscribed after the interface has settled, so nothing from the start itself is
        // recorded.
        Player::OnLevelUpAnimation.Add<&Listener::Passed>(&listener);
        UIExpSlider::OnAnimationEnd.Add<&Listener::End>(&listener);
    }
    static void Gain(std::string_view item, double count) {
        Items().AddItem(Stack(item, count), nullptr, ProcessMethod::NoCheck);
    }
    static std::string Experience() { return TextOf("ExperienceBar/level") + ": " + TextOf("ExperienceBar/label"); }
    int Heard(std::string_view what) const { return int(std::ranges::count(listener.heard, what)); }

    Listener listener;
};

TEST_F(CounterTest, CoinsClimbToTheExactTotalWhateverHappensMeanwhile) {
    Start();
    Gain("coins", 800);
    // The total is credited at once, but the text waits for the first piece to arrive.
    EXPECT_EQ(TextOf("CoinCounter/label"), "0");
    ASSERT_TRUE(RunUntil([] { return TextOf("CoinCounter/label") != "0"; }));
    EXPECT_LT(WidgetAt<ResourceIndicator>("CoinCounter").Value(), 100);
    Gain("coins", 433);
    Frames(6);
    // Taken away while pieces are still on their way: 800 + 433 - 3 must come out as 1230.
    Items().RemoveItem(ItemId("coins"), 3, nullptr);
    RunFor(3);
    EXPECT_EQ(TextOf("CoinCounter/label"), "1230");

    SceneObject& all = WidgetAt("all");
    Gain("coins", 70);
    // One gain is cut off by the hiding and the next is made while hidden; both must be in the
    // text afterwards, 1230 + 70 + 5.
    all.SetActive(false);
    Gain("coins", 5);
    RunFor(3);
    all.SetActive(true);
    EXPECT_EQ(TextOf("CoinCounter/label"), "1305");

    Gain("coins", 20);
    Frames(30);
    // The restart comes in the middle of the last gain, and the text must start from the full
    // 1325.
    Restart();
    TestInterface::Settle();
    EXPECT_EQ(TextOf("CoinCounter/label"), "1325");
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0u);
}

TEST_F(CounterTest, AStoragesIndicatorComesAndGoesAndFollowsUpgradesAndBoosters) {
    Data("settings/VIP.json", R"({ "Bonuses": [{ "is": "BonusUnlimitedStorage", "name": "room", "StorageTag": "barn" }],
        "Settings": [{ "BoosterType": "Multitool", "Bonuses": ["room"] }] })");
    Start();
    Gain("coins", 10);
    EXPECT_FALSE(FindWidget("storages/bar"));
    Gain("bread", 8);
    Give("bread", 3);
    RunFor(3);
    EXPECT_EQ(TextOf("storages/label"), "11 / 100");
    ASSERT_TRUE(Items().GetStorage("barn").TryUpgrade());
    Gain("bread", 1);
    RunFor(3.3);
    // The timing is chosen so that the indicator would have left by now, had the last bread not
    // come.
    EXPECT_EQ(TextOf("storages/label"), "12 / 150") << "the new stream has put off its leaving";

    VIP::BoosterAddLevel(BoosterType::Multitool);
    VIP::OnVIPBoosterActiveChanged(BoosterType::Multitool, true);  // as its purchase does
    EXPECT_TRUE(FindWidget("storages/unlimited"));
    EXPECT_FALSE(FindWidget("storages/label"));
    RunFor(0.5);
    EXPECT_FALSE(FindWidget("storages/bar"));
    EXPECT_FALSE(WidgetAt<Image>("storages/icon").IsEnabled());

    Items().GetStorage("barn").SetUnlimited(false);
    // The storage and the booster are put back separately, and then the numbers return: 12 less 2
    // of the upgraded 150.
    VIP::OnVIPBoosterActiveChanged(BoosterType::Multitool, false);
    Items().RemoveItem(ItemId("bread"), 2);
    RunFor(1);
    EXPECT_EQ(TextOf("storages/label"), "10 / 150");
}

TEST_F(CounterTest, TheExperienceBarFillsOnceForEachLevel) {
    Start();
    Gain("experience", 40);
    EXPECT_TRUE(RunUntil(UIExpSlider::IsUpdating));
    RunFor(2);
    EXPECT_EQ(Experience(), "1: 40 / 100");
    EXPECT_EQ(Heard("level"), 0);
    EXPECT_GT(Heard("end"), 0);

    listener.heard.clear();
    // Together with the 40 this makes 330: 100 for the first level, 200 for the second, and 30
    // left towards the 300 of the third.
    Gain("experience", 290);
    EXPECT_EQ(Experience(), "1: 40 / 100");
    RunFor(6);
    EXPECT_EQ(Experience(), "3: 30 / 300");
    EXPECT_THAT(listener.heard, ElementsAre("level", "level", "end"));
    // The rewards of both levels are held back until their effects are applied, which then adds 2
    // times 7 coins.
    EXPECT_EQ(TextOf("CoinCounter/label"), "0");
    PlayerExperience::ApplyRewardEffects(nullptr);
    RunFor(2);
    EXPECT_EQ(TextOf("CoinCounter/label"), "14");

    Restart();
    TestInterface::Settle();
    EXPECT_EQ(Experience(), "3: 30 / 300");
    // The count is still that from before the restart: levels already passed are not announced
    // again.
    EXPECT_EQ(Heard("level"), 2);
}

TEST_F(CounterTest, LevelsGainedWhileHiddenArePassedAfterwardsUpToTheLast) {
    Start();
    SceneObject& all = WidgetAt("all");
    all.SetActive(false);
    Gain("experience", 100);
    RunFor(2);
    // While hidden the bar does not run; the level is passed once it is shown again.
    EXPECT_FALSE(UIExpSlider::IsUpdating());
    all.SetActive(true);
    RunFor(2);
    EXPECT_EQ(Experience(), "2: 0 / 200");
    EXPECT_THAT(listener.heard, ElementsAre("level", "end"));

    Gain("experience", 5000);
    RunFor(8);
    EXPECT_EQ(TextOf("ExperienceBar/level"), "5");
    // The gain is far more than the 900 needed from level 2 to the last, 5, so three levels join
    // the one already heard.
    EXPECT_EQ(Heard("level"), 4);
    EXPECT_TRUE(UIExpSlider::IsMaxed());
    EXPECT_EQ(TextOf("ExperienceBar/full"), "Max");
    EXPECT_FALSE(FindWidget("ExperienceBar/label"));
}

TEST_F(CounterTest, WithoutLevelsTheBarIsFullAndShowsTheValueAlone) {
    Start("[]");
    Gain("experience", 25);
    RunFor(3);
    // With no levels there is nothing to reach, so the text has no second number and the bar
    // counts as full.
    EXPECT_EQ(Experience(), "1: 25");
    EXPECT_EQ(WidgetAt<Image>("ExperienceBar/fill").FillAmount(), 1);
}

}
