#include "app/Startup.h"
#include "core/platform/BundleManager.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Preferences.h"
#include "services/analytics/StandInAnalytics.h"
#include "services/plugins/AppsFlyerVostek.h"
#include "services/plugins/BundleDataAppsFLyer.h"
#include "services/plugins/IAPReview.h"
#include "services/plugins/RemoteConfigData.h"
#include "services/statistics/Statistics.h"
#include "state/profile/Secrets.h"
#include "support/PlayerTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Slow and demanding, as real services are.
class ScriptedServices : public StandInAnalytics {
public:
    void CheckAndFixDependencies(std::function<void(DependencyStatus)> answer) override { checks.push_back(answer); }
    bool IsInitialized() const override { return ready; }
    bool NeedsKey() const override { return true; }
    void InitializeWith(const std::string& devKey, Ref<Receiver> to) override {
        key = devKey, receiver = to;
        StandInAnalytics::InitializeWith(devKey, to);
    }

    std::vector<std::function<void(DependencyStatus)>> checks;
    bool ready = false;
    std::string key;
    Ref<Receiver> receiver;
};

class Analytics : public PlayerTest {
protected:
    static Disk::Path File() { return Disk::SaveFolder() / StandInAnalytics::FileName; }
    // Since the last time of asking, those that begin so.
    static std::vector<std::string> Calls(std::string_view start = "") {
        const std::string text = Disk::Read(File()).value_or("");
        std::filesystem::remove(File());
        std::vector<std::string> calls;
        for (std::string_view line : Split(text, '\n'))
            if (std::string_view call = line.substr(line.find(' ') + 1); !call.empty() && call.starts_with(start))
                calls.emplace_back(call.substr(start.size()));
        return calls;
    }
    void Hub(std::string_view handle) {
        Build(Format(R"({ "parts": ["Statistics", {0}, "StandInAnalytics"] })", handle));
        Statistics::SetPlayerLevel(12);
    }
    ScriptedServices& Scripted() {
        StartEngine();
        return SceneObject::Create("Services").AddComponent<ScriptedServices>();
    }
    void Run(std::string_view part) {
        Build(Format(R"({ "parts": [{0}] })", part));
        Frames();
    }
};

TEST_F(Analytics, TheShippedGameTellsOnlyItsFile) {
    StartEngine();
    Scenes::Load(Startup::FirstScene);
    Startup::AfterFirstScene();
    ASSERT_TRUE(RunUntil([] { return Player::Current() && Me().Loaded(); }));
    RunFor(1);
    Me().SetLevel(2);
    EXPECT_THAT(Calls(), testing::IsSupersetOf(
                             {R"(analytics.LogEvent "PRELOAD_STARTED" {})", R"(analytics.LogEvent "FIRST" {})",
                              R"(analytics.LogEvent "LEVEL" {"level_value":"2","level_level":"2"})",
                              R"(attribution.SendEvent "FIRST" {"af_level":"1"})",
                              "analytics.SetCollectionEnabled true", "appEvents.Initialize", "attribution.Start"}));
    FrameLoop::Quit();
    EXPECT_EQ(Preferences::GetText("stat"), R"({"h":[]})");
}

TEST_F(Analytics, ParametersAreNamedAfterTheirEvent) {
    Hub(R"({ "is": "StatisticsHandleFirebase", "separateLevelEvents": true, "logLevelsTill": 12 })");
    Statistics::SetEvent(StatEvent::AD, {"casino", "max", "c", "d"});
    Statistics::SetEvent(StatEvent::EVENT, "buy_item");
    Statistics::SetEvent(StatEvent::EVENT, {"buy_item", "axe"});
    Statistics::SetEvent(StatEvent::EVENT);
    EXPECT_TRUE(TookOneError("It requires atleast one parameter!"));
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "USD", 0.99f);
    Statistics::SetEventPayment(StatPurchaseEvent::ad_reward, "EUR", 0.5f);
    Statistics::SetEventPayment("gift", "cake", 3);
    Statistics::SetEvent(StatEvent::LEVEL);
    Statistics::SetPlayerLevel(13);
    Statistics::SetEvent(StatEvent::LEVEL);
    EXPECT_THAT(
        Calls("analytics.LogEvent "),
        ElementsAre(
            R"("AD" {"ad_value":"casino","ad_source":"max","ad_parameter_0":"c","ad_parameter_1":"d","ad_level":"12"})",
            R"("buy_item" {})", R"("buy_item" {"buy_item_value":"axe","buy_item_level":"12"})",
            R"("purchase" {"currency":"USD","value":0.99,"level":12})",
            R"("ad_reward" {"currency":"EUR","value":0.5,"level":12})", R"("gift" {"content_type":"cake","price":3.0})",
            R"("LEVEL" {})", R"("level_got_12" {})", R"("LEVEL" {})"));
}

class BuildVariant : public Analytics, public testing::WithParamInterface<std::pair<int, std::string>> {};

TEST_P(BuildVariant, IsToldAfterFifteenSeconds) {
    const auto& [revision, variant] = GetParam();
    Data("settings/BuildSettings.json", Format(R"({ "Revision": {0} })", revision));
    Hub(R"("StatisticsHandleFirebase")");
    RunFor(14.9);
    EXPECT_THAT(Calls(), IsEmpty());
    RunFor(0.2);
    EXPECT_EQ(Calls(R"(analytics.SetUserProperty "build_variant" )"),
              std::vector(variant.empty() ? 0 : 1, '"' + variant + '"'));
}
INSTANTIATE_TEST_SUITE_P(Revisions, BuildVariant,
                         testing::ValuesIn(std::vector<std::pair<int, std::string>>{
                             {1, ""}, {120, "Cut"}, {21, "Low"}, {12, "High"}, {13, "Unknown"}}),
                         [](const auto& row) { return ToText(row.param.first); });

TEST_F(Analytics, TheSocialNetworkHearsOfPaymentsOnceItIsReady) {
    ScriptedServices& services = Scripted();
    Hub(R"("StatisticsHandleFacebook")");
    Frames();
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "EUR", 5);
    services.ready = true;
    Statistics::SetEvent(StatEvent::LOGIN);
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "USD", 0.99f);
    Run(R"("StatisticsHandleFacebook")");
    EXPECT_THAT(Calls("appEvents."), ElementsAre("Initialize", R"(LogPurchase 0.99 "USD")"));
}

TEST_F(Analytics, AttributionGetsItsMaps) {
    Hub(R"("StatisticsHandleAppsflyer")");
    Statistics::SetEvent(StatEvent::AD, {"5", "two\nlines"});
    Statistics::SetEvent(StatEvent::SHARE);
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "USD", 0.99f);
    EXPECT_THAT(
        Calls("attribution."),
        ElementsAre(
            R"(SendEvent "AD" {"PARAM0":"5","PARAM1":"two\nlines","af_level":"12"})",
            R"(SendEvent "SHARE" {"af_level":"12"})", R"(SetCurrencyCode "USD")",
            R"(SendEvent "af_add_payment_info" {"af_level":"12","af_param_1":"inapp_valid","af_price":"0.99"})"));
}

TEST_F(Analytics, AttributionStartsOnlyWithItsKeyAndNeverShowsIt) {
    ScriptedServices& services = Scripted();
    Secrets::Put("attributionDevKey", "");
    Run(R"({ "is": "AppsFlyerVostek", "isDebug": true })");
    EXPECT_TRUE(TookOneError("DevKey not set for appsFlyer "));
    EXPECT_THAT(Calls("attribution."), ElementsAre("SetDebug true"));

    Secrets::Put("attributionDevKey", "sesame");
    Run(R"("AppsFlyerVostek")");
    EXPECT_EQ(services.key, "sesame");
    EXPECT_THAT(Calls("attribution."), ElementsAre("SetDebug false", R"(Initialize "without a receiver")", "Start"));

    Run(R"({ "is": "AppsFlyerVostek", "getConversionData": true })");
    Calls();
    ASSERT_TRUE(services.receiver);
    services.receiver->OnConversionData(R"({"n":1})");
    services.receiver->OnAppOpenAttribution("<html>");
    EXPECT_EQ(AppsFlyerVostek::Instance()->ConversionData().Get("n", 0), 1);
    EXPECT_THAT(Calls("attribution.WriteLog "),
                ElementsAre(R"("didReceiveConversionData" "{\"n\":1}")", R"("onAppOpenAttribution" "<html>")"));

    BundleManager::GetData<BundleDataAppsFLyer>()->appID = "";
    Run(R"("AppsFlyerVostek")");
    EXPECT_TRUE(TookOneError("AppID not set for appsFlyer "));
    EXPECT_THAT(Calls("attribution."), ElementsAre("SetDebug false"));
}

TEST_F(Analytics, StartsOnceAndOnTheMainThread) {
    ScriptedServices& services = Scripted();
    Run(R"("FirebaseInit")");
    Run(R"("FirebaseInit")");
    ASSERT_EQ(services.checks.size(), 1u);

    services.checks[0](DependencyStatus::Outdated);
    Frames();
    EXPECT_TRUE(TookOneError("Could not resolve all Firebase dependencies: Outdated"));
    std::thread(services.checks[0], DependencyStatus::Available).join();
    EXPECT_THAT(Calls(), IsEmpty());
    Frames();
    EXPECT_THAT(Calls("analytics."),
                ElementsAre("SetCollectionEnabled true", R"(SetUserProperty "sign_up_method" "Google")"));
}

TEST_F(Analytics, TheFileStopsGrowing) {
    Hub(R"("StatisticsHandleFirebase")");
    for (int i = 0; i < 100; ++i) Statistics::SetEvent(StatEvent::SHARE, std::string(10'000, 'x'));
    Statistics::SetEvent("last");
    for (Disk::Path file : {File(), File() += ".old"})
        EXPECT_LT(std::filesystem::file_size(file), StandInLog::FullBytes + 11'000);
    EXPECT_EQ(Calls().back(), R"(analytics.LogEvent "last" {})");
}

using Plugins = PlayerTest;

TEST_F(Plugins, SleepUntilTheFirstLoadAndOnlyThoseOfThisStoreStay) {
    SceneObject& manager = Build(R"({ "parts": ["PluginManager"], "children": [
        { "name": "ours", "parts": [{ "is": "Plugin", "platforms": ["IOS", "ANDROID"] }] },
        { "name": "foreign", "parts": [{ "is": "Plugin", "platforms": ["AMAZON"] }, "AppsFlyerVostek"] },
        { "name": "review", "active": false, "parts": ["IAPReview"] } ] })");
    Scenes::KeepAcrossScenes(manager);
    Frames(5);
    EXPECT_EQ(manager.Children().size(), 3u);
    EXPECT_FALSE(manager.FindChild("ours")->IsActive());

    StartPlayer();
    Frames();
    EXPECT_TRUE(manager.FindChild("ours")->IsActive());
    EXPECT_TRUE(IAPReview::Instance());
    EXPECT_FALSE(manager.FindChild("foreign"));

    manager.FindChild("ours")->SetActive(false);
    SaveAndReload();
    EXPECT_FALSE(manager.FindChild("ours")->IsActive());
}

TEST(RemoteValues, OnlyTheExactWordsCount) {
    RemoteConfigData::RemoteValues = {{"on", "true"}, {"off", "false"}, {"odd", "True"}};
    for (bool fallback : {false, true}) {
        EXPECT_TRUE(RemoteConfigData::GetRemoteBool("on", fallback));
        EXPECT_FALSE(RemoteConfigData::GetRemoteBool("off", fallback));
        EXPECT_EQ(RemoteConfigData::GetRemoteBool("odd", fallback), fallback);
        EXPECT_EQ(RemoteConfigData::GetRemoteBool("missing", fallback), fallback);
    }
}

}
