/*
 * Runs the statistics hub against a test server and checks the requests that reach it, what
 * survives in the preferences, and the errors the atlas counter logs. The server is told which
 * requests to fail, hang or answer oddly; Start brings up the engine and the hub, and Await runs
 * frames until the expected requests have come. Quit followed by Start plays a restart, after
 * which pending events must come back from the preferences. The suites for events, for the system
 * log and for the atlas counter all build on the one fixture.
 */
#include "core/CoreServices.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Templates.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Image.h"
#include "online/network/ServerAddresses.h"
#include "services/statistics/GDC.h"
#include "services/statistics/Statistics.h"
#include "services/statistics/StatisticsHandleVostek.h"
#include "support/GameTest.h"
#include "support/TestServer.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Texts = std::vector<std::string>;

// The server is a member of the fixture, so it outlives Quit and Start within a test and what it
// has accepted adds up over restarts. The hub belongs to one run and is replaced by the next
// Start.
class StatisticsServer : public GameTest {
protected:
    void Start() {
        StartEngine();
        hub = Templates::Instantiate("services/Statistics");
    }
    // The order matters: the hub must still exist when the loop quits, because that is when its
    // pending events are stored. The reload comes after that, so the next Start sees what was
    // written and not what was merely in memory.
    void Quit() {
        FrameLoop::Quit();
        Scenes::UnloadAll();
        TaskLoop::EndAll();
        Preferences::Reload();
        CoreServices::Start();
    }
    // The range is half open, as in Numbers: Send(2, 4) sends "2" and "3".
    static void Send(int from, int to) {
        for (int i = from; i < to; ++i) Statistics::SetEvent(ToText(i));
    }
    static Texts Numbers(int from, int to) {
        Texts numbers;
        for (int i = from; i < to; ++i) numbers.push_back(ToText(i));
        return numbers;
    }
    static Texts NamesOf(const JsonObject& fields) {
        Texts names;
        for (const JsonMember& field : fields) names.push_back(field.key);
        return names;
    }
    // Runs until so many requests have come below the path.
    std::vector<TestServer::Request> Await(std::string_view path, size_t count = 1, double seconds = 10) {
        // Take hands requests over for good, so they are gathered here across frames, and a later
        // Await or Take does not see them again. More than count can come back if several arrive
        // together.
        std::vector<TestServer::Request> all;
        auto enough = [&] {
            return std::ranges::move(server.Take(path), std::back_inserter(all)), all.size() >= count;
        };
        if (!RunUntil(enough, seconds)) throw std::runtime_error(Format("Only {0} requests came", all.size()));
        return all;
    }
    // The first text of each event that the server has accepted.
    Texts Accepted() {
        Texts names;
        const JsonArray events = server.Tell("statistics")["events"].AsArray();
        for (const JsonValue& kept : events) names.emplace_back(kept["event"].AsArray()[0].AsText());
        return names;
    }
    // The handle serializes to a null object when it has nothing left to deliver. A batch still in
    // flight counts as pending.
    bool NothingIsPending() { return !hub->GetComponent<StatisticsHandleVostek>()->Serialize(); }
    void WantTheLog() { server.Tell("statistics", {{"wanted", JsonArray({"*"})}}); }

    TestServer server;
    Ref<SceneObject> hub;
};

using StatisticsEndpoint = StatisticsServer;

TEST_F(StatisticsEndpoint, GetsItsFormWithEveryValueWhole) {
    device.facts.installer = "a.store";
    Start();
    Statistics::SetPlayerLevel(7);
    Statistics::SetEvent(StatEvent::AD, {"a\"],[\"b\\", "ёж\n\x01/"});
    // The form below still carries level 7, so a level of 0 does not replace a known one.
    Statistics::SetPlayerLevel(0);
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "USD", 0.99f);
    // LOGIN flushes at once, which is why the three events arrive in one batch without a call to
    // SendEvents.
    Statistics::SetEvent(StatEvent::LOGIN);

    TestServer::Request request = Await("/content/")[0];
    EXPECT_EQ(request.path, "/content/ANDROID/com.vostek.farmandtown/stat.php");
    // The fallback of -1 lies outside the range, so a missing r fails too.
    EXPECT_THAT(request.query.Get("r", -1.0), testing::AllOf(testing::Ge(0), testing::Le(1)));
    // Quotes, backslashes and control characters are escaped, while the Cyrillic letters and the
    // slash stay as they are. The float 0.99f must arrive as the text 0.99.
    const std::string batch = R"([["AD","a\"],[\"b\\","ёж\n\u0001/"],["inapp_valid","USD","0.99"],["LOGIN"]])";
    // The 99 spaces after the batch are part of the expected form.
    const JsonObject form{{"udid", device.Id()}, {"events", batch + std::string(99, ' ')},
                          {"ver", "1.0"},        {"ins", "a.store"},
                          {"rev", "1"},          {"lev", "7"}};
    EXPECT_EQ(request.fields.ToJson(), form.ToJson());
    EXPECT_THAT(Accepted(), ElementsAre("AD", "inapp_valid", "LOGIN"));
    // A byte that is not valid UTF-8 passes through unchanged.
    EXPECT_EQ(StatisticsHandleVostek::EncodeEvent(Texts{"\xFF"}), "[\"\xFF\"]");

    hub->GetComponent<StatisticsHandleVostek>()->SetEvent("", 1, {});
    EXPECT_TRUE(TookOneError("Empty event!"));
}

TEST_F(StatisticsEndpoint, GetsBatchesOfTwentyOneAfterTheOtherWhileTheyArrive) {
    Start();
    server.Fail(1, "/content/");
    Send(0, 45);
    Statistics::SendEvents();
    Await("/content/");
    // After a refusal nothing is tried again by itself within two seconds; the events wait for the
    // next flush.
    RunFor(2);
    EXPECT_THAT(Accepted(), IsEmpty());

    Statistics::SendEvents();
    // The second call finds a flush already at work and must neither start another beside it nor
    // send events twice: 45 events make 20 + 20 + 5.
    Statistics::SendEvents();
    Texts sizes;
    for (const auto& request : Await("/content/", 3))
        sizes.push_back(ToText(JsonValue::FromJson(request.fields.Get("events", ""))->AsArray().Count()));
    EXPECT_THAT(sizes, ElementsAre("20", "20", "5"));
    EXPECT_EQ(Accepted().size(), 45u);
    EXPECT_TRUE(RunUntil([&] { return NothingIsPending(); }));
}

TEST_F(StatisticsEndpoint, OfTooManyThatWaitTheLatestAreKept) {
    Start();
    Send(0, 1500);
    const JsonArray waiting = hub->GetComponent<StatisticsHandleVostek>()->Serialize().GetArray("p");
    // Of 1500 events the oldest 500 are dropped, so 500 to 1499 remain and index 999 holds the
    // last.
    EXPECT_EQ(waiting.Count(), 1000u);
    EXPECT_EQ(waiting[999].AsText(), R"(["1499"])");
}

TEST_F(StatisticsEndpoint, AFailedBatchGoesBehindNewerEventsAndOutlastsARestart) {
    Start();
    server.Hang(1, "/content/");
    Send(2, 4);
    Statistics::SendEvents();
    Await("/content/");
    Send(0, 2);
    // These long frames outlast the hanging request. Its events 2 and 3 then queue up behind 0 and
    // 1, which were sent meanwhile.
    Frames(3, 31);

    server.Fail(1, "/content/");
    Statistics::SendEvents();
    Await("/content/");
    RunFor(1);
    EXPECT_THAT(Accepted(), IsEmpty());

    Quit();
    Start();
    // No flush is asked for here: the hub sends what it has restored when it starts.
    ASSERT_TRUE(RunUntil([&] { return NothingIsPending(); }));
    EXPECT_EQ(Accepted(), Numbers(0, 4));
    Quit();
    // A handle with nothing pending leaves no entry at all.
    EXPECT_EQ(Preferences::GetText("stat"), R"({"h":[]})");
}

TEST_F(StatisticsEndpoint, ABatchInFlightOutlastsQuittingAndARunWithoutAnAddress) {
    Start();
    server.Hang(1, "/content/");
    Send(0, 2);
    Statistics::SendEvents();
    Await("/content/");
    Send(2, 3);
    Quit();
    // The batch in flight is stored ahead of the event that was still waiting, so the order 0, 1,
    // 2 is kept.
    EXPECT_EQ(Preferences::GetText("stat"), R"({"h":[{"p":["[\"0\"]","[\"1\"]","[\"2\"]"],"__k":"vsk"}]})");

    ServerAddresses::PointAllAt("");
    Start();
    // This event belongs to the run in between and is not among those accepted at the end, while
    // the three stored earlier are.
    Statistics::SetEvent(StatEvent::LOGIN);
    RunFor(1);
    Quit();

    ServerAddresses::PointAllAt(server.Address());
    Start();
    ASSERT_TRUE(RunUntil([&] { return NothingIsPending(); }));
    EXPECT_EQ(Accepted(), Numbers(0, 3));
}

TEST_F(StatisticsEndpoint, DamagedStoredEventsCostNoOthers) {
    // Only the first and the last entry are texts that hold a JSON list of texts; each of the
    // others must be skipped by itself without ending the restore.
    Preferences::SetText("stat", R"({"h":[{"__k":"vsk","p":["[\"0\"]","",5,null,"[\"a\"b\"]","{}","[\"1\"]"]}]})");
    Start();
    ASSERT_TRUE(RunUntil([&] { return NothingIsPending(); }));
    EXPECT_EQ(Accepted(), Numbers(0, 2));
}

using SystemLog = StatisticsServer;

TEST_F(SystemLog, TheFirstLinesArriveInOrderAndLaterOnesAtOnce) {
    WantTheLog();
    Start();
    for (int i = 0; i < 300; ++i) Log::Info(ToText(i));
    EXPECT_THAT(NamesOf(Await("/syslog/index.php")[0].fields),
                ElementsAre("imei", "udid", "bundle", "platform", "version", "revision"));

    // Of the 300 lines the first wave carries 255, numbered 0 to 254. The other 45 never arrive,
    // or they would show up in the exact list of later uploads below.
    auto uploads = Await("/syslog/upload.php", 255, 120);
    EXPECT_TRUE(Statistics::IsFirstWaveLog());
    EXPECT_THAT(NamesOf(uploads[0].fields),
                ElementsAre("imei", "udid", "bundle", "platform", "version", "revision", "data"));
    for (int i = 0; i < 255; ++i)
        ASSERT_EQ(uploads[i].fields.Get("data", ""), Format("level: Log\r\nMessage: {0}\r\nTrace: \r\n", i));

    // Statistics events are themselves written to the log, so they are uploaded as lines too. Each
    // parameter is followed by a semicolon and a space, even an empty one.
    Statistics::SetEvent(StatEvent::SHARE);
    Statistics::SetEvent(StatEvent::AD, {"casino", ""});
    Log::Warning("here", hub);
    Texts later;
    for (const auto& upload : Await("/syslog/upload.php", 3)) later.push_back(upload.fields.Get("data", ""));
    EXPECT_THAT(later,
                ElementsAre("level: Log\r\nMessage: Statistics Event [SHARE] \r\nTrace: \r\n",
                            "level: Log\r\nMessage: Statistics Event [AD] with params: casino; ; \r\nTrace: \r\n",
                            Format("level: Warning\r\nMessage: here\r\nTrace: {0}\r\n", hub->LogName())));
}

TEST_F(SystemLog, ALineIsTriedFiveTimesAndItsFailureIsNotUploaded) {
    WantTheLog();
    Start();
    ASSERT_TRUE(RunUntil(Statistics::IsFirstWaveLog));
    // Five refusals use up the attempts of "lost", and the sixth hits "kept", which gets through
    // on its second try: 5 + 2 = 7 requests.
    server.Fail(6, "/syslog/upload.php");
    Log::Info("lost");
    Log::Info("kept");
    Await("/syslog/upload.php", 7, 20);
    RunFor(3);
    // An eighth upload would mean that giving up on a line had itself been logged and sent.
    EXPECT_THAT(server.Take("/syslog/upload.php"), IsEmpty());
    const JsonArray log = server.Tell("statistics")["log"].AsArray();
    ASSERT_EQ(log.Count(), 1u);
    EXPECT_THAT(log[0]["data"].AsText(), testing::HasSubstr("kept"));

    // The hub leaves with lines on their way.
    server.Hang(1, "/syslog/upload.php");
    Log::Info("hangs");
    Log::Info("waits");
    Await("/syslog/upload.php");
    // One line is in flight and one is queued behind it; neither may be sent once the hub is gone,
    // even after the hanging request has had time to end.
    DestroyNow(hub.Get());
    Frames(10, 31);
    EXPECT_FALSE(Statistics::IsFirstWaveLog());
    EXPECT_THAT(server.Take("/syslog/upload.php"), IsEmpty());
}

class UnwantedLog : public StatisticsServer, public testing::WithParamInterface<std::string_view> {};

TEST_P(UnwantedLog, IsNotUploaded) {
    const std::string upload = server.Address("/syslog/upload.php");
    // The body is a usable upload address, so it is the status alone that must make the hub refuse
    // it.
    if (GetParam() == "error") server.Answer(500, upload, 1, "/syslog/");
    if (GetParam() == "empty") server.Answer(200, "", 1, "/syslog/");
    if (GetParam() == "garbage") server.AnswerGarbage(1, "/syslog/");
    if (GetParam() == "silence") server.Hang(1, "/syslog/");
    if (GetParam() != "no") WantTheLog();
    Start();
    // Logged before the answer is in, so this line may have been captured and must then be
    // dropped.
    Log::Info("before");
    Await("/syslog/index.php");
    RunFor(1);
    // Long enough for the silent request to run out as well.
    Frames(3, 31);
    Log::Info("after");
    RunFor(1);
    EXPECT_FALSE(Statistics::IsFirstWaveLog());
    EXPECT_THAT(server.Take("/syslog/"), IsEmpty());
    // Capturing a line means copying its text, so a log call that allocates nothing shows that no
    // capture is listening.
    EXPECT_EQ(AllocationsIn([] { Log::OnLine({LogType::Log}); }), 0u) << "The capture is still on";
}
INSTANTIATE_TEST_SUITE_P(Answers, UnwantedLog, testing::Values("no", "error", "empty", "garbage", "silence"),
                         [](const auto& row) { return std::string(row.param); });

class AtlasCounter : public StatisticsServer {
protected:
    Sprite* Picture(std::string_view textureName, int side) {
        // The reference is to the texture itself and not to its place in the vector, so it holds
        // when the vector grows.
        Texture& texture = *textures.emplace_back(Make<Texture>(Vector2Int(side)));
        texture.SetName(textureName);
        return sprites.emplace_back(Make<Sprite>(texture, Rect{0, 0, 1, 1}));
    }
    // One step of just over half a second brings on one check, whose report is read from the
    // logged errors.
    Texts NextCheck() { return Frames(1, 0.51), TakeErrors(); }

    std::vector<Owned<Texture>> textures;
    // Declared after the textures and therefore destroyed before them, since sprites refer to
    // textures.
    std::vector<Owned<Sprite>> sprites;
};

TEST_F(AtlasCounter, LeavesAfterTenSecondsUnlessTheLogIsWanted) {
    Start();
    GDC::CreateCheckObject();
    // The second call must not add a second counter.
    GDC::CreateCheckObject();
    RunFor(9.9);
    EXPECT_EQ(Scenes::FindAll<GDC>().size(), 1u);
    // 9.9 + 0.2 seconds passes the limit of ten.
    RunFor(0.2);
    EXPECT_FALSE(Scenes::FindInAnyScene("Atlas Counter"));
}

TEST_F(AtlasCounter, ReportsLooseTexturesAndSplitAtlases) {
    WantTheLog();
    Start();
    ASSERT_TRUE(RunUntil(Statistics::IsFirstWaveLog));
    GDC::CreateCheckObject();
    SceneObject& root = SceneObject::Create("root");
    auto show = [&](Sprite* sprite) {
        SceneObject::Create("sprite", &root).AddComponent<SpriteRenderer>().SetSprite(sprite);
    };
    show(&Sprite::White());
    show(Picture("atlas-0-farm-a", 64));
    // Passes the ten seconds after which the counter would leave if the log were not wanted.
    Frames(1, 10);
    EXPECT_THAT(NextCheck(), IsEmpty());

    // A second texture of the farm atlas is what triggers the report; with one it stayed silent.
    // Both names, atlas-0-farm-a and atlas-1-farm-b, count towards the group farm.
    show(Picture("atlas-1-farm-b", 64));
    EXPECT_THAT(NextCheck(),
                ElementsAre("textures: 3 .. Sheet; atlas-0-farm-a; atlas-1-farm-b; \r\nAtlas farm: 2\r\n"));

    // Hides the three sprites, so the next report counts the photo as the only texture.
    root.SetActive(false);
    SceneObject& panel = SceneObject::Create("panel");
    Sprite* loose = Picture("photo", 256);
    for (std::string_view name : {"left", "right", "off"}) {
        Image& image = SceneObject::Create(name, &panel).AddComponent<Image>();
        image.SetSprite(loose);
        // A disabled image does not use its texture as far as the counter is concerned, so
        // panel.off is missing from the list.
        image.SetEnabled(name != "off");
    }
    EXPECT_THAT(NextCheck(), ElementsAre("textures: 1 .. photo; \r\nphoto: \r\npanel.left\r\npanel.right\r\n"));

    Data("scenes/Loading.json", R"({ "children": [] })");
    Scenes::Load("Loading", Scenes::Mode::Additive);
    // The panel is still there, but no report is made while Loading is the active scene.
    Scenes::SetActive("Loading");
    EXPECT_THAT(NextCheck(), IsEmpty());
}

}
