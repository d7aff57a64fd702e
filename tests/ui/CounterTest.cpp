#include "economy/boosters/VIP.h"
#include "engine/draw/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/tweens/TweenColor.h"
#include "state/player/Player.h"
#include "support/PlayerTest.h"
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
        counter->Init(40);
    }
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
    counter->AnimationStart(first, 100, 3);
    EXPECT_EQ(counter->VisualValue(), 60);
    EXPECT_EQ(Arrive(first), "60");
    EXPECT_THROW(counter->AnimationStart(first, 999, 9), std::logic_error);
    counter->AnimationStart(second, 150, 0);
    EXPECT_EQ(Arrive(second), "90");
    EXPECT_EQ(Arrive(first), "120");
    EXPECT_EQ(Arrive(first), "150");
    EXPECT_THAT(listener.heard, ElementsAre("step", "step", "finish", "step", "step", "finish", "end"));

    listener.heard.clear();
    Log::OnLine.Add<&Listener::Logged>(&listener);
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
    people.AnimationStep(&gain);
    EXPECT_EQ(TextOf("label"), "12.5K");
    EXPECT_EQ(WidgetAt<Text>("label").GetColor(), FontColorSettings::GoodColor());
    people.StartTween(Color::Black);
    EXPECT_EQ(WidgetAt<Text>("label").GetColor(), Color::Black);
    EXPECT_FLOAT_EQ(WidgetAt<TweenColor>("icon").duration, 0.3f);
}

TEST_F(IndicatorTest, LostPiecesStillEndOnTheTotalAndTheNormalLook) {
    for (int arrivals : {0, 1}) {
        counter->AnimationStart(first, 500 + arrivals, 5);
        if (arrivals) Arrive(first);
        RunFor(0.5);
        EXPECT_EQ(IsLit(), arrivals > 0);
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
    const Color own = flash.to;
    custom.Pulse();
    EXPECT_NE(flash.to, own);
    custom.GetObject().SetActive(false);
    custom.GetObject().SetActive(true);
    custom.FinalPulse();
    EXPECT_EQ(flash.to, own);
}

class CounterTest : public PlayerTest {
protected:
    void Start(std::string levels = R"([{ "Level": 1, "experienceExpression": "L * 100",
                                          "RewardDynamicList": [{ "item": "coins", "count": 7 }] }])") {
        Data("settings/PlayerExperience.json", Format(R"({ "maxLevel": 5, "levels": {0} })", levels));
        ItemKind("bread");
        StartPlayer(TestInterface::With("", R"({ "name": "all", "children": [{ "use": "widgets/ExperienceBar" },
            { "use": "widgets/CoinCounter" }, { "use": "widgets/StorageCounter" } ] })"));
        TestInterface::Settle();
        Player::OnLevelUpAnimation.Add<&Listener::Passed>(&listener);
        UIExpSlider::OnAnimationEnd.Add<&Listener::End>(&listener);
    }
    static std::string Experience() { return TextOf("ExperienceBar/level") + ": " + TextOf("ExperienceBar/label"); }
    int Heard(std::string_view what) const { return int(std::ranges::count(listener.heard, what)); }

    Listener listener;
};

TEST_F(CounterTest, CoinsClimbToTheExactTotalWhateverHappensMeanwhile) {
    Start();
    Give("coins", 800);
    EXPECT_EQ(TextOf("CoinCounter/label"), "100");
    Frames(6);
    Give("coins", 433);
    Frames(6);
    Items().RemoveItem(ItemId("coins"), 3, nullptr);
    RunFor(1);
    EXPECT_EQ(TextOf("CoinCounter/label"), "1\u00a0230");

    SceneObject& all = WidgetAt("all");
    Give("coins", 70);
    all.SetActive(false);
    Give("coins", 5);
    all.SetActive(true);
    EXPECT_EQ(TextOf("CoinCounter/label"), "1\u00a0305");

    Restart();
    TestInterface::Settle();
    EXPECT_EQ(TextOf("CoinCounter/label"), "1\u00a0305");
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0u);
}

TEST_F(CounterTest, TheStorageCounterFollowsGoodsUpgradesAndBoosters) {
    Data("settings/VIP.json", R"({ "Bonuses": [{ "is": "BonusUnlimitedStorage", "name": "room", "StorageTag": "barn" }],
        "Settings": [{ "BoosterType": "Multitool", "Bonuses": ["room"] }] })");
    Start();
    Give("bread", 12);
    Give("coins", 10);
    RunFor(1);
    EXPECT_EQ(TextOf("StorageCounter/label"), "12 / 100");
    ASSERT_TRUE(Items().GetStorage("barn").TryUpgrade());
    RunFor(1);
    EXPECT_EQ(TextOf("StorageCounter/label"), "12 / 150");
    VIP::BoosterAddLevel(BoosterType::Multitool);
    VIP::OnVIPBoosterActiveChanged(BoosterType::Multitool, true);  // as its purchase does
    RunFor(1);
    EXPECT_EQ(TextOf("StorageCounter/label"), "12");
}

TEST_F(CounterTest, TheExperienceBarFillsOnceForEachLevel) {
    Start();
    Give("experience", 40);
    EXPECT_TRUE(UIExpSlider::IsUpdating());
    RunFor(2);
    EXPECT_EQ(Experience(), "1: 40 / 100");
    EXPECT_THAT(listener.heard, ElementsAre("end"));

    listener.heard.clear();
    Give("experience", 290);
    EXPECT_EQ(Experience(), "1: 40 / 100");
    RunFor(4);
    EXPECT_EQ(Experience(), "3: 30 / 300");
    EXPECT_THAT(listener.heard, ElementsAre("level", "level", "end"));
    EXPECT_EQ(TextOf("CoinCounter/label"), "14") << "although nobody has shown the rewards";

    Restart();
    TestInterface::Settle();
    EXPECT_EQ(Experience(), "3: 30 / 300");
    EXPECT_EQ(Heard("level"), 2);
}

TEST_F(CounterTest, LevelsGainedWhileHiddenArePassedAfterwardsUpToTheLast) {
    Start();
    SceneObject& all = WidgetAt("all");
    all.SetActive(false);
    Give("experience", 100);
    RunFor(1);
    EXPECT_FALSE(UIExpSlider::IsUpdating());
    all.SetActive(true);
    RunFor(2);
    EXPECT_EQ(Experience(), "2: 0 / 200");
    EXPECT_THAT(listener.heard, ElementsAre("level", "end"));

    Give("experience", 5000);
    RunFor(5);
    EXPECT_EQ(TextOf("ExperienceBar/level"), "5");
    EXPECT_EQ(Heard("level"), 4);
    EXPECT_TRUE(UIExpSlider::IsMaxed());
    EXPECT_EQ(TextOf("ExperienceBar/full"), "Max");
    EXPECT_FALSE(FindWidget("ExperienceBar/label"));
}

TEST_F(CounterTest, WithoutLevelsTheBarIsFullAndShowsTheValueAlone) {
    Start("[]");
    Give("experience", 25);
    RunFor(2);
    EXPECT_EQ(Experience(), "1: 25");
    EXPECT_EQ(WidgetAt<Image>("ExperienceBar/fill").FillAmount(), 1);
}

}
