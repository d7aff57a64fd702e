/*
 * Tests rewarded videos, interstitials and banners with their limits on number and time, against
 * an ad network played by the test. ScriptedMediation makes itself the current network and notes
 * the loads and shows it is asked for, while the test reports loading, reward and closing through
 * Tell. StartAds must run first: it starts the managers, reports the units as loaded and drops the
 * requests made so far. Answers and statistics gather in a shared list that Heard reads. Skip
 * moves the clock in a running game and Restart lets time pass with the game closed, since the
 * limits must hold in both.
 */
#include "BankTest.h"
#include "camera/sound/Sound.h"
#include "camera/sound/SoundManager.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Frame.h"
#include "services/ads/AdMediation.h"
#include "services/ads/AdsVostek.h"
#include "services/ads/BannersVostek.h"
#include "services/ads/InterstitialsVostek.h"
#include "services/ads/VideoAdsWrapper.h"
#include "services/statistics/Statistics.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

// A source of the test's own; its placement is its name.
class SampleVideos : public VideoAdsWrapper {
    OBJECT(SampleVideos, VideoAdsWrapper)
public:
    // Static, because the manager makes the sources itself from the wrapperType in the settings
    // and the test holds none of them.
    static inline std::vector<std::string> heard;
    static inline bool ready = false;

    void LoadAd(float) override { heard.push_back(Format("{0} at {1}", data.placementID, Clocks::Time() - start)); }
    std::string_view ProviderNameShort() const override { return data.placementID; }
    bool IsVideoReady() const override { return ready; }
    void ShowVideo() override {
        VideoAdsWrapper::ShowVideo();
        heard.push_back(data.placementID);
        VideoShown(true, "net");
    }

private:
    void Init() override { start = Clocks::Time(); }
    static inline int64_t start = 0;
};
FIELDS(SampleVideos)

class TrackedSample : public WindowBase {
    OBJECT(TrackedSample, WindowBase)
};
FIELDS(TrackedSample)
class DerivedSample : public TrackedSample {
    OBJECT(DerivedSample, TrackedSample)
};
FIELDS(DerivedSample)

namespace {

using Moment = AdMediation::Moment;

// Everything is ready as soon as it is asked for, and the test tells the rest.
class ScriptedMediation : public Object, public AdMediation {
public:
    // The managers find the network through Current, so the fixture's member registers itself
    // before a test starts them.
    ScriptedMediation() { Current = this; }
    using AdMediation::Tell;

    std::vector<std::string> asked;
    std::vector<std::string> Asked() { return std::exchange(asked, {}); }
    bool isReady = true;

private:
    bool NeedsKey() const override { return false; }
    std::string Version() const override { return "1"; }
    void SetSdkKey(const std::string&) override {}
    void Initialize() override { TellInitialized(); }
    bool IsInitialized() const override { return true; }
    bool IsTablet() const override { return false; }
    void Load(AdFormat, const std::string& unit) override { asked.push_back("load " + unit); }
    bool IsReady(AdFormat, const std::string&) const override { return isReady; }
    void Show(AdFormat, const std::string& unit) override { asked.push_back("show " + unit); }
    std::optional<std::string> NetworkOf(const std::string&) const override { return "net"; }
    void SetBannerPlacement(const std::string&, std::string_view) override {}
    void CreateBanner(const std::string&) override {}
    void SetBannerColor(const std::string&, Color) override {}
    void ShowBanner(const std::string&) override { asked.push_back("show banner"); }
    void HideBanner(const std::string&) override { asked.push_back("hide banner"); }
};

class Ads : public BankTest {
protected:
    // The manager starts once the profile has loaded, as in the game.
    void StartAds(std::string_view managers, std::string_view more = "") {
        Start(Format(R"({ "parts": ["PluginManager"], "children": [ { {0} } ] }, {1})", managers, more));
        Statistics::OnEvent.Add<&NoteEvent>();
        for (auto unit : {"test_video", "test_interstitial"}) ScriptedMediation::Tell(Moment::Loaded, unit);
        RunFor(0.2);
        service.Asked();
    }
    static void Placements(std::string_view lists) {
        Data("settings/BundleManager.json", Format(R"({ "Bundles": [ { "BundleName": "com.vostek.farmandtown",
            "Data": [ { "is": "BundleDataAds", {0} } ] } ] })",
                                                   lists));
    }
    // The reward has to be told before the closing: a video hidden without it was closed early,
    // answers "no" and costs nothing from the pool. The two frames let the answer arrive.
    static void Watch(std::string_view tag, bool toTheEnd = true) {
        AdsVostek::ShowRewardVideo(Callback<bool>([](bool ok) { heard.push_back(ok ? "yes" : "no"); }), tag);
        if (toTheEnd) ScriptedMediation::Tell(Moment::RewardReceived, "test_video");
        ScriptedMediation::Tell(Moment::Hidden, "test_video");
        Frames(2);
    }
    static void NoteEvent(std::string_view name, int, std::span<const std::string> data) {
        std::string line(name);
        for (const std::string& each : data) line += " " + each;
        heard.push_back(line);
    }
    static void NoteReady() { heard.push_back("ready"); }

    // Five videos at most, one more every 600 seconds. The tag own has its own two a day, and free
    // has no limit.
    static constexpr std::string_view pool = R"("adsVostek": { "poolSizeExp": "5", "cooldownTimeExp": "600",
        "tagSettings": [ { "tag": "own", "showsPerDay": 2 }, { "tag": "free", "unlimited": true } ] })";

    ScriptedMediation service;
};

TEST_F(Ads, ThePoolComesBackWithTimeAndKeepsWhatHasPassedOfTheNextUnit) {
    StartAds(pool);
    for (int i = 0; i < 3; ++i) Watch("any");
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 2);
    // Of 5 videos 3 were watched. 1500 seconds bring back two, 2 + 2 = 4, and 300 seconds remain
    // towards the next.
    Skip(1500);
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 4);
    Watch("any", false);
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 4) << "closed early";
    Watch("any");
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 3);
    // The 300 seconds left over and 290 with the game closed make 590, still short of 600; ten
    // more complete the unit.
    Restart(290);
    RunFor(0.2);
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 3);
    Skip(10);
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 4);

    // The fourth video was owed to the time that had passed, so a clock set back leaves the three
    // that were there after the last one watched.
    Skip(-100'000);
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 3) << "with the clock set back";
    Me().Save(true);
    Skip(600);
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 4) << "from the next save on it refills again";
    while (AdsVostek::GetLeftCount("any") > 0) Watch("any");
    EXPECT_FALSE(AdsVostek::RewardVideoReady("any"));
    Skip(100'000);
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 5);
}

TEST_F(Ads, ATagOfItsOwnIsFullAgainAtFive) {
    StartAds(pool);
    // The daily renewal can fall due while the game runs, seen at a save, or while it is closed,
    // seen at a load. A whole day passes over the hour of renewal whatever the time at which the
    // test starts.
    for (bool closed : {false, true}) {
        for (int i = 0; i < 2; ++i) Watch("own");
        EXPECT_FALSE(AdsVostek::RewardVideoReady("own"));
        EXPECT_EQ(AdsVostek::GetLeftCount("any"), 5);
        SaveAndReload();
        EXPECT_EQ(AdsVostek::GetLeftCount("own"), 0);
        constexpr double day = 86400;
        if (closed) Restart(day), RunFor(0.2);
        else Skip(day), Me().Save(true);
        EXPECT_EQ(AdsVostek::GetLeftCount("own"), 2) << (closed ? "at a load" : "at a save");
    }
    Watch("free");
    EXPECT_EQ(AdsVostek::GetLeftCount("free"), INT_MAX);
}

TEST_F(Ads, AStrangeProfileLosesNothingElseAndAFriendsChangesNothing) {
    StartAds(pool);
    Watch("own");
    const JsonObject saved = SavedSection("cdt");
    // Numbers out of range, wrong types and an array in place of the object: the profile must
    // still load, and the counts must stay within 0 to 5 for the pool and at most 2 for the tag.
    for (auto ads : {R"({"last":1e300,"pool":-7,"sum":"x","tag_own":1e99})", R"([1])", R"({"last":-5,"pool":1e12})"}) {
        LoadWith({{"cdt", Format(R"({"ads":{0}})", ads)}});
        EXPECT_TRUE(Me().Loaded());
        EXPECT_GE(AdsVostek::GetLeftCount("any"), 0);
        EXPECT_LE(AdsVostek::GetLeftCount("any"), 5);
        EXPECT_LE(AdsVostek::GetLeftCount("own"), 2);
    }
    LoadWith({{"cdt", saved.ToJson()}});
    // On a visit the player's own count of 1 is kept apart from the friend's section, and no video
    // is offered until the return.
    VisitFriend({{"cdt", R"({"ads":{"tag_own":0}})"}});
    EXPECT_EQ(AdsVostek::GetLeftCount("own"), 1);
    EXPECT_FALSE(AdsVostek::RewardVideoReady("own"));
    ReturnHome();
    EXPECT_TRUE(AdsVostek::RewardVideoReady("own"));
    EXPECT_EQ(AdsVostek::GetLeftCount("own"), 1);
}

TEST_F(Ads, EachCallerIsAnsweredOnceAndOnTheMainThread) {
    StartAds(pool, R"({ "use": "services/Sound" })");
    auto isMuted = [] { return Sound::GetCategoryVolume("SFX") == 0; };
    SoundManager::ToggleSound(true);
    Heard();

    Watch("a");
    EXPECT_THAT(Heard(),
                ElementsAre("AD_FAIL double_call net", "AD_FAIL no_answer net", "yes", "AD a net", "EVENT AD1"));

    AdsVostek::ShowRewardVideo({}, "b");
    EXPECT_TRUE(isMuted());
    // The report comes from another thread, as an SDK may send it, and must wait for the next
    // frames instead of calling back from there. The reward alone completes this video, without a
    // report that it was hidden.
    std::thread([] { ScriptedMediation::Tell(Moment::RewardReceived, "test_video"); }).join();
    EXPECT_THAT(Heard(), IsEmpty());
    Frames(3);
    EXPECT_THAT(Heard(), ElementsAre("AD b net")) << "a caller who wants no answer";
    EXPECT_FALSE(isMuted());

    AdsVostek::ShowRewardVideo(Callback<bool>([](bool ok) { heard.push_back(ok ? "yes" : "no"); }), "c");
    ScriptedMediation::Tell(Moment::DisplayFailed, "test_video");
    Frames(2);
    EXPECT_THAT(Heard(), ElementsAre("no"));
    EXPECT_FALSE(isMuted());
    EXPECT_EQ(AdsVostek::GetLeftCount("any"), 3);
}

TEST_F(Ads, AskingInEveryFrameAllocatesNothingAndBringsNoStormOfLoads) {
    service.isReady = false;
    StartAds(pool);
    AdsVostek::RewardVideoReady("any");
    RunFor(2);
    service.Asked();
    size_t allocated = 0;
    for (int i = 0; i < 600; ++i) {
        allocated += AllocationsIn([] { EXPECT_FALSE(AdsVostek::RewardVideoReady("any")); });
        Frames();
    }
    EXPECT_EQ(allocated, 0u);
    EXPECT_LE(service.Asked().size(), 7u) << "in ten seconds";

    AdsVostek::OnVideoReady.Add<&NoteReady>();
    // Nobody asks any more from here on: the manager must notice by itself within about a second,
    // and tell it once.
    service.isReady = true;
    Heard();
    RunFor(1.1);
    EXPECT_THAT(Heard(), ElementsAre("ready"));
}

TEST_F(Ads, SourcesLoadOneAfterAnotherAndTheWorthiestIsShown) {
    Placements(R"("VideoAdPlacements": [
        { "wrapperType": "SampleVideos", "placementID": "a", "expectedCPM": 2 },
        { "wrapperType": "SampleVideos", "placementID": "worthless", "expectedCPM": 0 },
        { "wrapperType": "WindowBase", "placementID": "no source" },
        { "wrapperType": "SampleVideos", "placementID": "b", "expectedCPM": 1.7 },
        { "wrapperType": "SampleVideos", "placementID": "c", "expectedCPM": 1.7 } ])");
    SampleVideos::heard.clear();
    StartAds(pool);
    // The waits grow from one second to two, so c follows at 1 + 2 = 3.
    RunFor(3.3);
    EXPECT_THAT(SampleVideos::heard, ElementsAre("a at 0", "b at 1", "c at 3"));

    SampleVideos::heard.clear();
    SampleVideos::ready = true;
    // All are ready all the time, yet the shows go round: first a with its 2, then the two at 1.7,
    // and a again only after both.
    for (int i = 0; i < 4; ++i) AdsVostek::ShowRewardVideo({}, "free"), Frames(2);
    EXPECT_THAT(SampleVideos::heard, ElementsAre("a", "c", "b", "a"));
}

// Interstitials

class Interstitials : public Ads {
protected:
    Interstitials() { Good("purse", 4.99); }
    void Open() {
        StartAds(R"("interstitialsVostek": { "minLevel": 1, "trackedWindows": ["TrackedSample"],
                 "filteredSettings": [ { "spendingMask": "IsPaying", "stayingMask": "Unknown", "disabled": true } ] })",
                 TestInterface::With(R"({ "use": "widgets/Window", "parts": ["TrackedSample"] },
                                        { "use": "widgets/Window", "parts": ["DerivedSample"] })"));
        TestInterface::Settle();
    }
    // What was shown after it.
    template <class Window = TrackedSample> std::vector<std::string> OpenAndClose() {
        service.Asked();
        GUIManager::OpenWindow<Window>();
        TestInterface::Settle();
        GUIManager::CloseAllWindows();
        TestInterface::Settle();
        RunFor(0.2);
        std::vector<std::string> shown = service.Asked();
        // Loads may come at any time; what counts is the shows. A shown one has to be reported as
        // hidden, or it would stay open for the manager.
        std::erase(shown, "load test_interstitial");
        if (!shown.empty()) ScriptedMediation::Tell(Moment::Hidden, "test_interstitial"), Frames(2);
        return shown;
    }
};

TEST_F(Interstitials, FollowTrackedWindowsAndKeepTheirDistance) {
    Open();
    // 1700 seconds are too few for a new player, 1800 are enough. The derived window is tried
    // first then, so its silence is due to its type, which isn't on the list of tracked windows.
    Skip(1700);
    EXPECT_THAT(OpenAndClose(), IsEmpty()) << "a new player";
    Skip(100);
    EXPECT_THAT(OpenAndClose<DerivedSample>(), IsEmpty());
    Heard();
    EXPECT_THAT(OpenAndClose(), ElementsAre("show test_interstitial"));
    EXPECT_THAT(Heard(), ElementsAre("INTER TrackedSample net"));
    // Between two shows 7100 seconds are too few and 7200 are enough. The restart fills that up,
    // but a new session needs about three minutes of its own.
    Skip(7100);
    EXPECT_THAT(OpenAndClose(), IsEmpty());
    Restart(7200);
    TestInterface::Settle();
    EXPECT_THAT(OpenAndClose(), IsEmpty()) << "just after a start";
    Skip(180);
    EXPECT_THAT(OpenAndClose(), ElementsAre("show test_interstitial"));

    // The last show now lies 30 days in the future, which must not silence the interstitials for
    // that long; the usual 7200 seconds suffice.
    for (bool isClosed : {true, false}) {
        if (isClosed) Restart(-30 * 86400);
        else Skip(-30 * 86400);
        TestInterface::Settle();
        Skip(7200);
        EXPECT_THAT(OpenAndClose(), ElementsAre("show test_interstitial")) << "the clock was ahead";
    }
}

TEST_F(Interstitials, APurchaseEndsThemAndReachesTheStatistics) {
    Open();
    Skip(2000);
    Heard();
    Register("purse", 4.5);
    EXPECT_THAT(Heard(), ElementsAre("PAYMENT purse", "EVENT PURCHASE1", "EVENT PURCHASE2", "EVENT PURCHASE3",
                                     "EVENT PURCHASE5"));
    EXPECT_THAT(OpenAndClose(), IsEmpty());
    // Setting this by hand beats the filter for paying players and is saved with the profile.
    InterstitialsVostek::SetDisabled(false);
    SaveAndReload();
    Skip(2000);
    EXPECT_THAT(OpenAndClose(), ElementsAre("show test_interstitial")) << "whoever forces them";
}

// Banners

TEST_F(Ads, ABannerComesAndGoesAndTheInterfaceMakesRoom) {
    Good("purse", 4.99);
    StartAds(R"("bannersVostek": { "minLevel": 2, "filteredSettings": [
                 { "spendingMask": "IsPaying", "stayingMask": "Unknown", "disabled": true } ] })",
             TestInterface::With(R"({ "name": "tall", "use": "widgets/Window", "frame": { "size": [700, 800] },
                                      "parts": ["TrackedSample"] })"));
    GUIManager::OpenWindow<TrackedSample>();
    TestInterface::Settle();
    // The upper edge of the interface: 900 without a banner, 850 under one of 50, and 750 under
    // one of 150.
    auto room = [] { return Frame::Of(WidgetAt("hud")).ScreenRect().Max().y; };
    RunFor(3);
    EXPECT_THAT(service.Asked(), IsEmpty()) << "below its level";
    Me().SetLevel(2);
    Player::OnLevelUp(Me());
    EXPECT_THAT(service.Asked(), ElementsAre("show banner"));
    EXPECT_EQ(room(), 850);
    EXPECT_TRUE(EventSystem::IsMeantForAnother({800, 450})) << "a tap at what has just moved";
    BannersVostek::OnShown(150);  // as high as on a phone's dense screen
    EXPECT_LE(Frame::Of(WidgetAt("tall/title")).ScreenRect().Max().y, 750);

    // With frames of a second each the banner stays for about 120 seconds: still there after 119,
    // gone after 121.
    Frames(119, 1);
    EXPECT_FALSE(EventSystem::IsMeantForAnother({800, 450}));
    Frames(2, 1);
    EXPECT_THAT(service.Asked(), ElementsAre("hide banner"));
    EXPECT_EQ(room(), 900);
    // Levelling up must not cut the pause short. It lasts more than 7 and at most 12 seconds.
    Player::OnLevelUp(Me());
    Frames(7, 1);
    EXPECT_THAT(service.Asked(), IsEmpty());
    Frames(5, 1);
    EXPECT_THAT(service.Asked(), ElementsAre("show banner"));
    Skip(-86400);
    Frames(260, 1);
    EXPECT_THAT(service.Asked(), ElementsAre("hide banner", "show banner")) << "the clock was ahead";
    Register("purse");
    Frames(300, 1);
    EXPECT_THAT(service.Asked(), ElementsAre("hide banner"));
    EXPECT_EQ(room(), 900);
}

}
