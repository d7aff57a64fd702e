#include "app/Holdings.h"
#include "app/NewFarm.h"
#include "app/StoredProfileTest.h"
#include "app/Vandal.h"
#include "engine/object/Task.h"
#include "engine/system/Clock.h"
#include "online/friends/UIFriendsInterface.h"
#include "online/profiles/Players.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/remote/RemoteAPI.h"
#include "online/social/SocialManager.h"
#include "support/TestInterface.h"
#include "support/TestServer.h"

using testing::ContainerEq;

namespace {

// The farm as it is shipped, whose servers say what they like.
class SlowDamagedAnswers : public StoredProfileTest {
protected:
    static constexpr int Rounds = 20;
    static constexpr std::string_view Nonsense = "|-|+|0|::|99999999999999999999:1:5|-1:-1:-1|null|{}|[]|<html>\xFF{\"";

    // In long frames: each one waits a moment for the network.
    static bool Await(const std::function<bool()>& condition, int frames) {
        while (!condition() && frames-- > 0) Frames(1, 0.25);
        return condition();
    }
    static void Pass(int frames) {
        Await([] { return false; }, frames);
    }

    // What the game asks in the first minutes of a player who has friends.
    void MeetEveryService() {
        Restart();
        Pass(30);
        for (const auto& person : SocialManager::friends) SocialManager::DownLoadProfile(*person);
        UIFriendsInterface::Show();
        Pass(16);
        LookAround();
        // The profile service has one path for everything: by now its other answers are used up.
        if (list) Spoil(*list);
        UIProfilesMenu::Show();
        Pass(12);
        LookAround();
        if (!SocialManager::friends.empty()) CallOn(*dice.OneOf(Friends()));
        FrameLoop::Pause(true);
        Clock::Skip(400);  // time enough for the next upload
        FrameLoop::Pause(false);
        Pass(24);
        LookAround();
    }

    // From the loading screen on, where the statistics begin.
    static void Restart() {
        FrameLoop::Quit();
        Scenes::UnloadAll();
        TaskLoop::EndAll();
        Preferences::Reload();
        CoreServices::Start();
        Scenes::Load(Startup::FirstScene);
        AwaitFarm();
    }

    std::vector<SocialData*> Friends() { return {SocialManager::friends.begin(), SocialManager::friends.end()}; }

    void CallOn(SocialData& person) {
        Players::LoadFriend(person);
        ASSERT_TRUE(Await([] { return !Players::IsLoading(); }, 800)) << "He never arrives";
        Pass(4);
        visits += Player::Active() != &Me();
        LookAround();
        Players::ReturnHome();
        ASSERT_TRUE(Await([] { return !Players::IsLoading(); }, 800)) << "He never comes home";
        Pass(4);
    }

    // Closes what is open, as a player does who refuses everything.
    void LookAround() {
        for (int tries = 0; tries < 12 && !TestInterface::OpenWindows().empty(); ++tries) TestInterface::PressBack();
    }

    // Those who walk about come and go.
    static Holdings::Lines Buildings() {
        Holdings::Lines standing = Holdings::Buildings();
        std::erase_if(standing, [](const std::string& line) { return line.find(" at ") == line.npos; });
        return standing;
    }

    // The next request to that path meets this in place of the honest answer.
    void Spoil(const TestServer::Request& honest) {
        const std::string& path = honest.path;
        switch (dice.OneOf<int>({0, 0, 0, 0, 0, 1, 2, 3, 4, 5})) {
        case 0: return server.Answer(200, Damaged(honest.answer), 1, path);
        case 1: return server.Answer(dice.OneOf<int>({203, 204, 206, 302, 401, 404, 429, 503}), honest.answer, 1, path);
        case 2: return server.BreakOff(honest.answer.substr(0, honest.answer.size() / 2), path);
        case 3: return server.Answer(200, dice.OneOf(Split(Nonsense, '|')), 1, path);
        case 4: return server.Drop(1, path);
        case 5: return server.Hang(1, path);
        }
    }

    std::string Damaged(std::string answer) {
        const JsonValue document = JsonValue::FromJson(answer).value_or(JsonValue());
        if (!document.IsObject()) {
            for (int changes = dice.OneOf<int>({1, 1, 3, 20}); changes > 0 && !answer.empty(); --changes)
                answer[size_t(dice.Between(0, 0.999f) * float(answer.size()))] = char(int(dice.Between(0, 255)));
            return answer;
        }
        if (!document["code"].IsText()) return vandal.Damaged(document).ToJson();
        // The profile service signs whatever it makes of its own faults.
        const std::string result = vandal.Damaged(JsonObject::FromJson(document["result"].AsText())).ToJson();
        return JsonObject{{"result", result}, {"code", RemoteAPI::Sign(result, ModeName::None)}}.ToJson();
    }

    const int seed = std::getenv("VANDAL_SEED") ? std::stoi(std::getenv("VANDAL_SEED")) : 1;
    Dice dice{uint32_t(seed)};
    Vandal vandal{dice};
    std::optional<TestServer::Request> list;  // of the profiles, as it honestly is
    int visits = 0;
    TestServer server;
};

}

TEST_F(SlowDamagedAnswers, NeitherStopTheGameNorTouchTheFarm) {
    StartEngine();
    NewFarm::BeginAt(12);
    Start();
    SocialManager::FacebookLogin();
    RunFor(1);
    TapWidget("TestNetwork/first");
    ASSERT_TRUE(RunUntil([] { return Player::Current()->UserId() == "1001" && SocialManager::friends.size() > 5; }));
    LookAround();
    MeetEveryService();
    const std::vector<TestServer::Request> honest = server.Take();
    const auto lists = [](const TestServer::Request& request) { return request.fields["mode"].AsText() == "12"; };
    list = *std::ranges::find_if(honest, lists);
    const Holdings::Lines goods = Holdings::Goods(), buildings = Buildings();
    TakeErrors();

    for (int round = 1; round <= Rounds && !HasFailure(); ++round) {
        SCOPED_TRACE(Format("Seed {0}, round {1}", seed, round));
        const float share = dice.OneOf<float>({0.1f, 0.4f, 1});
        for (const TestServer::Request& request : honest)
            if (dice.Chance(share)) Spoil(request);
        MeetEveryService();
        server.Behave();
        ASSERT_TRUE(Me().Loaded());
        EXPECT_EQ(Player::Active(), Player::Current());
        EXPECT_THAT(Holdings::Goods(), ContainerEq(goods));
        EXPECT_THAT(Buildings(), ContainerEq(buildings));
        EXPECT_TRUE(Me().Save(true));
        TakeErrors();  // the game may well complain
    }
    EXPECT_GT(visits, 0);
}
