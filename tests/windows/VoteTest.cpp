/*
 * Checks when the prompt for a vote appears and what it leaves in the save. The tests gain
 * experience, let time run and compare the open windows with the stored "vote" section, where "s"
 * marks a prompt shown in the current day and "v" a vote that ends the prompts. Experience adds up
 * across gains and restarts, so the gains in a test depend on the ones before.
 */
#include "core/language/Language.h"
#include "support/PlayerTest.h"
#include "support/TestInterface.h"
#include "ui_widgets/guide/UITutorialInterface.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr double hour = 3600;

class Vote : public PlayerTest {
protected:
    // The members text is placed inside the window's JSON object after its first member, so it has
    // to begin with a comma.
    void Start(int level = 6, std::string_view members = "") {
        StartPlayer(TestInterface::With(Format(R"({ "use": "windows/Vote"{0} }, { "use": "windows/Settings" },
            { "use": "windows/DeviceInfo" }, { "use": "windows/Dialog" }, { "use": "windows/Guide" })",
                                               members)));
        Me().SetLevel(level);
        TestInterface::Settle();
    }
    // Whether the prompt has come some seconds later.
    static bool ComesAfterGaining(double experience) {
        // Nothing may be open after four seconds and just the prompt after seven, so another
        // window left open makes this fail.
        Give("experience", experience);
        RunFor(4);
        EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty()) << "too early";
        RunFor(3);
        return TestInterface::OpenWindows() == std::vector<std::string>{"UIVoteInterface"};
    }
    static std::string Saved() { return SavedSection("cdt")["vote"].ToJson(); }
};

}

TEST_F(Vote, ItComesOnceADayUntilHeHasVoted) {
    Start();
    // 19 falls short, and one more point brings the 20 that are needed.
    EXPECT_FALSE(ComesAfterGaining(19));
    ASSERT_TRUE(ComesAfterGaining(1));
    EXPECT_EQ(TextOf("Vote/hint"), Language::Get("rate_hint", "Google Play"));
    TestInterface::PressBack();
    EXPECT_EQ(Saved(), R"({"cnt":0,"s":true})");
    EXPECT_FALSE(ComesAfterGaining(5));

    // At 4 it is still the same day for the prompt and an hour later a new one, so the day does
    // not turn at midnight.
    Restart(16 * hour);  // to 4 in the morning
    EXPECT_FALSE(ComesAfterGaining(5));
    Restart(hour);
    ASSERT_TRUE(ComesAfterGaining(5));
    TestInterface::TapBackground();
    Skip(24 * hour);
    EXPECT_EQ(Saved(), R"({"cnt":0,"s":false})") << "the day also turns at a save";
    EXPECT_THAT(device.openedLinks, IsEmpty());

    Restart(1);
    ASSERT_TRUE(ComesAfterGaining(5));
    TapWidget("Vote/vote");
    EXPECT_THAT(device.openedLinks, ElementsAre(testing::StartsWith("market://")));
    for (int day = 0; day < 2; ++day) {
        EXPECT_THAT(Saved(), testing::HasSubstr(R"("v":"1")"));
        Restart(24 * hour);
        EXPECT_FALSE(ComesAfterGaining(5));
    }
}

TEST_F(Vote, ATapOnItsStarsIsAVote) {
    Start();
    ASSERT_TRUE(ComesAfterGaining(20));
    TapWidget("Vote/stars");
    EXPECT_EQ(device.openedLinks.size(), 1u);
}

TEST_F(Vote, AReportAndTheGuideCloseItWithoutAVote) {
    Start(7);
    EXPECT_FALSE(ComesAfterGaining(19)) << "the experience counts at any level";
    ASSERT_TRUE(ComesAfterGaining(1));
    TapWidget("Vote/report");
    TestInterface::Settle();
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIDialog"));
    TestInterface::PressBack();

    Restart(24 * hour);
    ASSERT_TRUE(ComesAfterGaining(1));
    UITutorialInterface::Show("Hello");
    TestInterface::Settle();
    EXPECT_THAT(TestInterface::OpenWindows(), testing::Not(testing::Contains("UIVoteInterface")));
    EXPECT_EQ(Saved(), R"({"cnt":0,"s":true})");
    EXPECT_THAT(device.openedLinks, IsEmpty());
}

// What a friend has voted says nothing about the player, and no prompt comes on another's farm.
TEST_F(Vote, AVisitTakesNeitherTheVoteNorThePrompt) {
    Start();
    // Leaves a prompt due but goes off before it can come; 8 seconds abroad outlast the 7 in which
    // it would appear at home.
    Give("experience", 20);
    VisitFriend({{"cdt", R"({"vote":{"v":"yes","s":false}})"}});
    RunFor(8);
    Give("experience", 5);
    RunFor(8);
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    ReturnHome();
    ASSERT_TRUE(ComesAfterGaining(1));
}

TEST_F(Vote, AStoredStateOfAnyFormIsRead) {
    Start(6, R"(, "uIVoteInterface": { "maxShowCount": 3 })");
    // A count that has reached the limit of 3 becomes a vote, and so does a "v" that is null.
    // Values out of range or of the wrong type fall back to 0 and false, as does a section that is
    // no object.
    for (auto [stored, saved] : {std::pair{R"({"cnt":3})", R"({"v":"1","s":false})"},
                                 {R"({"cnt":2,"s":true})", R"({"cnt":2,"s":true})"},
                                 {R"({"v":null,"s":true})", R"({"v":"1","s":true})"},
                                 {R"({"cnt":-1e99,"s":"?"})", R"({"cnt":0,"s":false})"},
                                 {R"([7])", R"({"cnt":0,"s":false})"}}) {
        LoadWith({{"cdt", Format(R"({"vote":{0}})", stored)}});
        EXPECT_EQ(Saved(), saved) << stored;
    }
}
