/*
 * Tests the ready-made buttons: speed-up, price, video, check box and plain text. Some tests build
 * a bare widget, others start a player with a whole interface. The outcome is read from counters,
 * from the button's mode and from the text that can be seen. TestVideos stands in for the video
 * service where a test needs videos to load and end.
 */
#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "support/TestVideos.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/ITargetedWindow.h"
#include "ui_widgets/buttons/CheckBoxButton.h"
#include "ui_widgets/buttons/PriceButton.h"
#include "ui_widgets/buttons/SimpleTextButton.h"
#include "ui_widgets/buttons/UISpeedUpButton.h"
#include "ui_widgets/buttons/UIVideoButton.h"

using testing::ElementsAre;

class SpeedUpSampleWindow : public WindowBase, public ITargetedWindow {
    OBJECT(SpeedUpSampleWindow, WindowBase)
public:
    std::vector<Ref<EntityBase>> GetTargets() const override { return targets; }
    std::vector<Ref<EntityBase>> targets;
};
FIELDS(SpeedUpSampleWindow)

namespace {

class ButtonsTest : public EntityTest {
protected:
    // Written in the constructor, so that the template exists before a test starts the player. The
    // rewards are listed under Ready alone, so a test brings the button into that mode before it
    // reads them.
    ButtonsTest() {
        Data("templates/VideoButton.json", R"({ "use": "widgets/Button", "remove": ["label"],
            "parts": [{ "is": "UIVideoButton", "button": "#", "rewardList": "#rewards", "modeSwitcher": "#" }],
            "modeSwitcher": { "mode": 2, "ModeObjects": [
                { "ModeName": "Ready", "Objects": ["#rewards"] }, { "ModeName": "Loading" }, { "ModeName": "HasNotVideo" }] },
            "children": [
                { "name": "rewards", "row": {}, "parts": [{ "is": "GUIList", "entryTemplate": "widgets/IconLabel" }] }] })");
    }
};

TEST_F(ButtonsTest, TheNewestSpeedUpButtonIsCurrentAndSecondaryOnesComeFirst) {
    int shown = 0, hidden = 0;
    UISpeedUpButton::OnShow = Callback<>([&] { ++shown; });
    UISpeedUpButton::OnHide = Callback<>([&] { ++hidden; });
    const char* secondary = R"({ "parts": [{ "is": "UISpeedUpButton", "IsSecondary": true }] })";
    auto &first = Build<UISpeedUpButton>(secondary), &second = Build<UISpeedUpButton>(secondary);
    // With true the secondary buttons are passed over, and there is no other yet. With false they
    // go before main, although main is the newest: second, then first, then main, as each is
    // destroyed in turn.
    EXPECT_EQ(UISpeedUpButton::Current(true), nullptr);
    auto& main = Build<UISpeedUpButton>(R"({ "parts": ["UISpeedUpButton"] })");
    EXPECT_EQ(UISpeedUpButton::Current(true), &main);
    // Showing is reported with a delay: nothing right after building, all three after 0.15
    // seconds.
    EXPECT_EQ(shown, 0);
    RunFor(0.15);
    EXPECT_EQ(shown, 3);

    for (UISpeedUpButton* button : {&second, &first, &main}) {
        EXPECT_EQ(UISpeedUpButton::Current(false), button);
        DestroyNow(&button->GetObject());
    }
    EXPECT_EQ(UISpeedUpButton::Current(false), nullptr);
    EXPECT_EQ(hidden, 3);
}

TEST_F(ButtonsTest, ASpeedUpButtonHasTheTargetsOfItsOpenWindow) {
    EntityKind("mill", "{}");
    StartPlayer(TestInterface::With(R"({ "use": "widgets/Window", "parts": ["SpeedUpSampleWindow"],
        "children": [{ "use": "widgets/SpeedUpButton" }] })"));
    TestInterface::Settle();
    // Two mills of one kind: targets are compared as entities, so the other one doesn't match.
    const std::vector<Ref<EntityBase>> mill{&Create("mill")}, other{&Create("mill")};
    auto* window = GUIManager::OpenWindow<SpeedUpSampleWindow>();
    window->targets = mill;
    EXPECT_TRUE(UISpeedUpButton::GotTarget(true, mill));
    EXPECT_FALSE(UISpeedUpButton::GotTarget(true, other));
    window->Close();
    EXPECT_FALSE(UISpeedUpButton::GotTarget(true, mill));
}

TEST_F(ButtonsTest, APriceButtonShowsItsPriceOrThatItIsFree) {
    auto& button = *BuildUi(R"({ "use": "widgets/SpeedUpButton" })").GetComponent<PriceButton>();
    button.SetPrice(12);
    EXPECT_EQ(TextOf("amount"), "12");
    EXPECT_FALSE(FindWidget("label"));
    button.SetMode(PriceButton::Modes::Free);
    EXPECT_EQ(TextOf("label"), "Free");
    EXPECT_FALSE(FindWidget("amount"));
}

TEST_F(ButtonsTest, AVideoButtonListsItsRewardsAndDoesNothingWithoutAVideo) {
    StartPlayer(TestInterface::With("", R"({ "use": "VideoButton" })", R"({ "use": "ui/FloatingMessage" })"));
    TestInterface::Settle();
    auto& button = WidgetAt<UIVideoButton>("VideoButton");
    // The second call replaces the rewards of the first, so two gem entries give way to one of
    // coins. The empty item leaves that entry as it is, which is why the list still counts 1.
    button.Init(ItemList{Stack("gems", 1), Stack("gems", 2)}, {}, "gift");
    button.Init(Stack("coins", 100000), {});
    button.Init(Item(), {});
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::HasNotVideo);

    // Ready is set by hand though no video is there; the tap puts the mode back.
    button.SetMode(UIVideoButton::Modes::Ready);
    EXPECT_EQ(WidgetAt<GUIList>("rewards").Count(), 1);
    EXPECT_EQ(TextOf("rewards/label"), "+100000");
    TapWidget("VideoButton");
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::HasNotVideo);
    EXPECT_FALSE(FindWidget("FloatingMessage/label")) << "the service was asked, and answered that it was skipped";
}

TEST_F(ButtonsTest, AVideoButtonRewardsOnlyWatchedVideosAndNoneBeyondTheLimit) {
    StartPlayer(TestInterface::With("", R"({ "use": "VideoButton" })", R"({ "use": "ui/FloatingMessage" })"));
    TestInterface::Settle();
    TestVideos videos(1);
    auto& button = WidgetAt<UIVideoButton>("VideoButton");
    int watched = 0;
    button.Init(Stack("gems", 3), Callback<>([&] { ++watched; }), "gift");
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::Loading);
    videos.Load();
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::Ready);

    // The first round breaks the video off: watched stays 0 and the gems are 3 * 0 = 0. The second
    // sees it through, which gives 1 and 3 * 1 = 3.
    for (bool toTheEnd : {false, true}) {
        TapWidget("VideoButton");
        EXPECT_EQ(videos.PlayingTag(), "gift");
        videos.End(toTheEnd);
        EXPECT_EQ(watched, toTheEnd);
        EXPECT_EQ(Count("gems"), 3 * toTheEnd);
    }
    EXPECT_EQ(TextOf("FloatingMessage/label"), Language::Get("ads_skipped"));

    // The broken-off video did not use up the allowance, since the next one still played. After
    // one watched to the end, a tap starts nothing.
    TapWidget("VideoButton");
    EXPECT_EQ(videos.PlayingTag(), "");
    EXPECT_EQ(button.Mode(), UIVideoButton::Modes::HasNotVideo);
}

TEST_F(ButtonsTest, OnlyATapOnACheckBoxIsReported) {
    struct Listener : Object {
        void Changed(bool on) { heard.push_back(on); }
        std::vector<bool> heard;
    } listener;
    auto& box = *BuildUi(R"({ "use": "widgets/CheckBox" })").GetComponent<CheckBoxButton>();
    box.OnChange.Add<&Listener::Changed>(&listener);
    // A change made by code goes unreported, so the first value heard is the false of the tap that
    // turns the box off.
    box.SetActive(true);
    TapWidget(box.GetObject());
    TapWidget(box.GetObject());
    EXPECT_THAT(listener.heard, ElementsAre(false, true));
}

TEST_F(ButtonsTest, AReusedEntryRunsOnlyItsLastAction) {
    auto& entry = *BuildUi(R"({ "use": "widgets/Button", "simpleTextButton": { "text": "#label" } })")
                       .GetComponent<SimpleTextButton>();
    std::string taps;
    entry.Init({&entry, [&] { taps += "old"; }}, "Old");
    entry.Init({&entry, [&] { taps += "new"; }}, "New");
    TapWidget(entry.GetObject());
    // From here the action is gone but the text stays: the last tap adds nothing to taps.
    entry.Deinit();
    TapWidget(entry.GetObject());
    EXPECT_EQ(taps, "new");
    EXPECT_EQ(TextOf("label"), "New");
}

}
