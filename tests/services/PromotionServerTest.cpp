/*
 * Runs the promotion router against a test server and checks what it asks for, at what intervals,
 * and how it takes good, bad and missing replies. A test prepares the replies, starts the router,
 * raises the player's level where pictures are wanted and collects the requests while frames run.
 * Handlers added by the fixture note the loaded files and the initializations beside that.
 */
#include "PromotionTest.h"
#include "engine/system/Clock.h"
#include "online/network/ServerAddresses.h"
#include "support/TestServer.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr std::string_view List = "/content/ANDROID/com.vostek.farmandtown/art3.json";

// The handlers are plain functions given as template arguments, with no fixture at hand, so they
// note into variables outside it.
int timesInitialized = 0;
std::vector<std::string> loaded;
void NoteInitialized() { ++timesInitialized; }
void NoteLoaded(LoadedBase& file) { loaded.push_back(file.RemoteName()); }

class PromotionServer : public PromotionTest {
protected:
    PromotionServer() {
        BannerRouter::OnInitialized.Add<&NoteInitialized>();
        BannerRouter::OnFileLoaded.Add<&NoteLoaded>();
    }
    // Their paths, and in how many seconds each came after the one before.
    std::vector<std::string> Requests(double seconds) {
        std::vector<std::string> requests;
        // The end goes by the real clock, but since grows by 0.1 with each frame and returns to 0
        // after a request. One found after ten frames reads "+1"; a second one in the same frame
        // reads "+0".
        for (double since = 0, end = Clock::RealNow() + seconds; Clock::RealNow() < end; Frames(1, 0.1), since += 0.1)
            for (const TestServer::Request& request : server.Take("/content/")) {
                if (request.path.ends_with("stat.php")) continue;
                requests.push_back(
                    Format("{0} +{1}", request.path.substr(request.path.rfind('/') + 1), std::round(since)));
                since = 0;
            }
        return requests;
    }
    // What is given as more goes before "data", so it has to bring its own comma at the end.
    static std::string ListOf(std::string_view files, std::string_view more = "") {
        return Format(R"({ {0} "data": [{ "game_id": 1, "percent": 1, "files": [{1}] }] })", more, files);
    }

    TestServer server;
};

}

TEST_F(PromotionServer, PicturesAreFetchedOnceFromTheLevelOn) {
    Start();
    EXPECT_THAT(Requests(6), ElementsAre("art3.json +1"));
    EXPECT_FALSE(BannerRouter::Initialized());
    EXPECT_EQ(Router().Games().size(), 3u);

    // Three level changes in a row still lead to one round of six pictures and one initialization.
    for (int level : {4, 5, 6}) Me().SetLevel(level);
    EXPECT_EQ(Requests(15).size(), 6u);
    EXPECT_EQ(loaded.size(), 6u);
    EXPECT_EQ(timesInitialized, 1);
    EXPECT_TRUE(BannerRouter::GetRandomIcon().promo && BannerRouter::GetRandomBanner().promo);

    FrameLoop::Pause(false);
    EXPECT_THAT(Requests(6), ElementsAre("art3.json +1"));
    Restart();
    EXPECT_THAT(Requests(6), ElementsAre("art3.json +1"));
    EXPECT_EQ(timesInitialized, 1);
}

TEST_F(PromotionServer, TheListIsAskedForUntilItComes) {
    // Each reply serves one request, so the fourth brings the list, after about 1 + 10 + 10 + 10 =
    // 31 of the 40 seconds.
    server.Fail(1, List);
    server.AnswerGarbage(1, List);
    server.Drop(1, List);
    server.Answer(200, ListOf(R"({ "filecode": "gem_mole_icon", "percent": 1 })"), 1, List);
    Start();
    Me().SetLevel(5);
    FrameLoop::Pause(false);  // it is under way already
    EXPECT_THAT(Requests(40),
                ElementsAre("art3.json +1", "art3.json +10", "art3.json +10", "art3.json +10", "gem_mole_icon.jpg +0"))
        << "the pictures have waited behind it";
}

TEST_F(PromotionServer, APictureThatDoesNotComeIsSkippedAfterFourTries) {
    server.Answer(200,
                  ListOf(R"({ "filecode": "short", "percent": 1 }, { "filecode": "garbage", "percent": 1 },
        { "filecode": "space_sheep_icon", "format": "gif", "percent": 1 })",
                         R"("store": "/elsewhere/content/{0}",)"),
                  1, List);
    server.Answer(200, std::string(99, 'x'), 4, "/elsewhere/content/short.jpg");
    server.Answer(200, std::string(100, 'x'), 4, "/elsewhere/content/garbage.jpg");
    server.Answer(200, Disk::Read(Disk::GameFolder() / "tools/server/pictures/games/space_sheep_icon.gif").value(), 1,
                  "/elsewhere/content/space_sheep_icon.gif");
    Start();
    RunFor(3);
    Me().SetLevel(5);
    RunFor(20);
    std::string asked;
    // "/elsewhere/content/" has 19 characters, so index 19 is the first letter of the file name:
    // four tries for short, four for garbage, one for space_sheep_icon.
    for (const TestServer::Request& request : server.Take("/elsewhere")) asked += request.path[19];
    EXPECT_EQ(asked, "ssssggggs");
    EXPECT_THAT(loaded, ElementsAre("space_sheep_icon.gif"));
    EXPECT_TRUE(Finish(dynamic_cast<LoadedGif&>(File(1, 2)).GetTexturesAsync()));
}

TEST_F(PromotionServer, ARouterThatLeavesMakesWayForTheNext) {
    server.Hang(1, List);
    Start();
    SceneObject& copy = Instantiate(Router().GetObject());
    EXPECT_TRUE(copy.IsDestroyed()) << "one at a time";
    EXPECT_EQ(Requests(3).size(), 1u);

    const Ref<SceneObject> first = &Router().GetObject();
    // The copy stays inactive while the first router is there, since an active one would be
    // destroyed at once like the one above.
    SceneObject& next = InstantiateInactive(*first);
    DestroyNow(first.Get());
    next.SetActive(true);
    EXPECT_THAT(Requests(5), ElementsAre("art3.json +1"));
    EXPECT_EQ(Router().Games().size(), 3u);
}

TEST_F(PromotionServer, WithoutAnAddressNothingIsAskedOrShown) {
    ServerAddresses::PointAllAt("");
    Start();
    Merge(ListOf(R"({ "filecode": "a", "percent": 1 })"));
    Cache("a.ra2");
    Me().SetLevel(5);
    FrameLoop::Pause(false);
    EXPECT_THAT(Requests(15), IsEmpty());
    EXPECT_FALSE(BannerRouter::Initialized());
}
