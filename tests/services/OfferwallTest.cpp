#include "services/offerwall/Offerwall.h"
#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "engine/scene/Scenes.h"
#include "online/legacy/ProfileTransfer.h"
#include "services/offerwall/TapjoyVostek.h"
#include "services/offerwall/UITapJoyButton.h"
#include "state/profile/PlayerProfile.h"
#include "support/PlayerTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ScriptedOfferwall : public Object, public Offerwall {
public:
    ScriptedOfferwall() { Current = this; }
    void Earn(int amount) { Tell(OnEarned, "points", amount); }
    void AnswerBalance(int amount) { Tell(OnBalance, "points", amount); }
    void Fail() { Tell(OnConnectFailed); }

    std::vector<std::string> asked;
    std::vector<std::string> Asked() { return std::exchange(asked, {}); }
    bool needsKey = false, hasContent = false;

private:
    bool NeedsKey() const override { return needsKey; }
    void Connect(const std::string&) override { asked.push_back("connect"), Tell(OnConnected); }
    void RequestBalance() override { asked.push_back("balance"); }
    void Spend(int amount) override { asked.push_back(Format("spend {0}", amount)); }
    void SetUserLevel(int level) override { asked.push_back(Format("level {0}", level)); }
    void RequestContent(const std::string& placement) override { asked.push_back("load " + placement); }
    bool IsContentReady(const std::string&) const override { return hasContent; }
    void ShowContent(const std::string& placement) override { asked.push_back("show " + placement); }
};

static std::string BlockSaving(bool& allowed) { return allowed = false, "lesson"; }

class OfferwallTest : public PlayerTest {
protected:
    void Start() {
        StartPlayer(R"({ "parts": ["PluginManager"], "children": [ { "parts": ["TapjoyVostek"] } ] },
                       { "use": "services/ProfilePreviews" },
                       { "name": "button", "parts": ["UITapJoyButton"] })");
        Messages::OnDialogRequested.Add<&NoteDialog>();
        Messages::OnMessageShowRequested.Add<&NoteToast>();
        Frames(3);
    }
    static void NoteDialog(const DialogRequest& dialog) { heard.push_back(dialog.icons.at(0)->Label()); }
    static void NoteToast(const std::string& text, float) { heard.push_back(text); }
    static inline std::vector<std::string> heard;

    ScriptedOfferwall service;
};

TEST_F(OfferwallTest, ACreditIsGrantedOnceAndSaved) {
    Start();
    service.Asked();
    service.Earn(30);
    Frames(2);
    EXPECT_EQ(Count("gems"), 30);
    EXPECT_THAT(service.Asked(), ElementsAre("spend 30"));
    EXPECT_EQ(heard.size(), 1u);
    Skip(1);
    service.AnswerBalance(30);
    service.AnswerBalance(-5);
    Frames(2);
    EXPECT_EQ(Count("gems"), 30);
    RunFor(5.2);
    EXPECT_THAT(service.Asked(), ElementsAre("balance"));
    std::thread([this] { service.AnswerBalance(4); }).join();
    Frames(3);
    EXPECT_EQ(Count("gems"), 34);

    // Not even a crash loses them now.
    auto load = Me().Load();
    service.Earn(7);
    Frames(2);
    Await(load);
    EXPECT_EQ(Count("gems"), 34);
    service.Asked();
    RunFor(5.2);
    EXPECT_THAT(service.Asked(), ElementsAre("balance")) << "what came during a load waits at the service";
}

TEST_F(OfferwallTest, WhatIsEarnedDuringAPreviewWaitsForTheFarmThatHeKeeps) {
    Start();
    auto& transfer = *Scenes::Find<ProfileTransfer>();
    transfer.DoLoad(PlayerProfile::ToStoredText({{"lvl", "9"}}), {});
    ASSERT_TRUE(RunUntil([] { return Me().Loaded() && Me().Level() == 9; }));
    service.Asked();
    service.Earn(7);
    RunFor(1);
    EXPECT_THAT(service.Asked(), IsEmpty());

    transfer.DoRevert();
    RunFor(5);
    EXPECT_THAT(service.Asked(), ElementsAre("balance"));
    service.AnswerBalance(7);
    RunFor(1);
    EXPECT_EQ(Count("gems"), 7);
}

// Its forced save would end the lesson for good.
TEST_F(OfferwallTest, WhatIsEarnedDuringALessonWaitsForItsEnd) {
    Start();
    Player::CanSave.Add<&BlockSaving>();
    service.Asked();
    service.Earn(7);
    RunFor(5.5);
    EXPECT_THAT(service.Asked(), ElementsAre("balance"));
    Player::CanSave.Remove<&BlockSaving>();
    service.AnswerBalance(7);
    RunFor(1);
    EXPECT_EQ(Count("gems"), 7);
}

TEST_F(OfferwallTest, AreShownFromTheirLevelOnAndOnlyWithContent) {
    service.hasContent = true;
    Start();
    EXPECT_FALSE(TapjoyVostek::OffersCached());
    Me().SetLevel(5);
    Player::OnLevelUp(Me());
    EXPECT_TRUE(TapjoyVostek::OffersCached());
    EXPECT_TRUE(Scenes::Find<UITapJoyButton>());
    Await(Me().Load(ProfileDictionary()));
    EXPECT_FALSE(Scenes::Find<UITapJoyButton>()) << "another profile, below that level";
    Me().SetLevel(5);
    service.Asked();

    TapjoyVostek::ShowOffers();
    EXPECT_THAT(service.Asked(), ElementsAre("show Default"));
    service.hasContent = false;
    Skip(3);
    TapjoyVostek::ShowOffers();
    EXPECT_THAT(service.Asked(), IsEmpty());
    RunFor(10.5);
    EXPECT_THAT(service.Asked(), ElementsAre("load Default"));

    service.Fail();
    RunFor(1.2);
    EXPECT_EQ(service.Asked().at(0), "connect");
}

TEST_F(OfferwallTest, WithoutAKeyTheyAreOffAndSaySo) {
    service.needsKey = true;
    Start();
    EXPECT_TRUE(TookOneError("key of the offerwall"));
    EXPECT_THAT(service.Asked(), IsEmpty());
    TapjoyVostek::ShowOffers();
    EXPECT_THAT(heard, ElementsAre(Language::Get("no_internet")));
}

}
