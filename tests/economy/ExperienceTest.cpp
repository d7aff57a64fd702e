/*
 * Checks how gathered experience turns into levels and rewards, and how other code asks about that
 * progress. A test writes a table of level blocks, starts a player, gives experience and compares
 * level, surplus and coins. Where events matter, plain functions subscribe to them and append to
 * one shared list, so the order across different events can be compared too.
 */
#include "core/Messages.h"
#include "core/language/Language.h"
#include "economy/experience/PlayerExperience.h"
#include "economy/experience/PlayerExperienceHelper.h"
#include "economy/experience/UnlockConditionLevel.h"
#include "engine/object/Fields.h"
#include "support/PlayerTest.h"

// A condition whose progress the test sets itself. Begin adds to running and End takes away, so a
// value of 1 means that every earlier round was closed.
class CountedByHand : public LevelUpCondition {
    OBJECT(CountedByHand, LevelUpCondition)
public:
    std::vector<Hint> GetHelp() const override { return {}; }
    int running = 0;

private:
    void Begin() override { ++running, SetProgress(0); }
    void End() override { --running; }
};
FIELDS(CountedByHand)

namespace {

std::vector<std::string> heard;

void HearShown(Player&, int id, double count, SceneObject* source, DisplayType display, bool) {
    if (display == DisplayType::Drop) heard.push_back(Format("{0} {1} {2}", count, Item(id, 0).Name(), bool(source)));
}
void HearAnimation(Player&, int level) { heard.push_back(Format("level {0}", level)); }
void HearReady(bool ready) { heard.push_back(ready ? "ready" : "waiting"); }
void HearMessage(const std::string& text, float) { heard.push_back(text); }
void HearUnlocked() { heard.push_back("unlocked"); }

using Texts = std::vector<std::string>;

class Experience : public PlayerTest {
protected:
    static constexpr std::string_view plain =
        R"({ "Level": 1, "RewardDynamicList": [ { "item": "coins", "count": "10 * L" } ] })";

    void Start(std::string_view blocks, std::string_view settings = "") {
        Data("settings/PlayerExperience.json", Format(R"({ "levels": [ {0} ], {1} })", blocks, settings));
        StartPlayer();
    }
};

TEST_F(Experience, OneGainRaisesSeveralLevelsWhoseRewardsAreShownTogetherLater) {
    Start(plain);
    PlayerItems::ItemUpdatedEventEndGlobal.Add<&HearShown>();
    Player::OnLevelUpAnimation.Add<&HearAnimation>();

    // A level costs 100 times its number here: 100 + 200 + 300 = 600 lead to level 4 and leave 50.
    // The coins, 10 + 20 + 30, are held at once, while their display waits for ApplyRewardEffects.
    Give("experience", 650);
    EXPECT_EQ(Me().Level(), 4);
    EXPECT_EQ(Count("experience"), 50);
    EXPECT_EQ(Count("coins"), 60);
    RunFor(5);
    EXPECT_EQ(heard, Texts{});

    PlayerExperience::ApplyRewardEffects(&Me().GetObject());
    // The rewards were used up by the call before, so this one adds nothing to the list, which
    // runs from the newest level to the oldest.
    PlayerExperience::ApplyRewardEffects(nullptr);
    EXPECT_EQ(heard, (Texts{"30 coins True", "20 coins True", "10 coins True"}));
}

TEST_F(Experience, TheSurplusMayBeCleared) {
    Start(plain, R"("ClearExtraExpOnLevelUp": true)");
    // The first rise takes 100 and drops the other 550, so nothing is left to pay for level 3.
    Give("experience", 650);
    EXPECT_EQ(Me().Level(), 2);
    EXPECT_EQ(Count("experience"), 0);
}

TEST_F(Experience, StopsAtTheHighestLevel) {
    Start(plain, R"("maxLevel": 3)");
    Give("experience", 5000);
    EXPECT_EQ(Me().Level(), 3);
    EXPECT_EQ(Count("experience"), 4700);
    EXPECT_FALSE(PlayerExperience::TryIncreaseLevel());
}

TEST_F(Experience, AnEmptyTableRaisesNobody) {
    Start("");
    Give("experience", 5000);
    EXPECT_EQ(Me().Level(), 1);
    EXPECT_EQ(PlayerExperience::MaxExp(), -1);
    EXPECT_EQ(PlayerExperienceHelper::LevelQuater(Me()), 3);
}

TEST_F(Experience, AskingAboutOneLevelDoesNotChangeAnother) {
    // The second block takes over from level 10, where LL starts again at 0: level 9 costs 9 * 100
    // = 900, level 10 costs 500 and level 11 costs 550.
    Start(Format(R"({0}, { "Level": 10, "experienceExpression": "500 + 50 * LL" })", plain));
    EXPECT_EQ(PlayerExperience::ExpBetweenLevels(9, 12), 900 + 500 + 550);
    EXPECT_EQ(PlayerExperience::RewardsAtLevel(7).at(0).Count(), 70);
    EXPECT_EQ(PlayerExperience::CurrentLevelUpRewards().at(0).Count(), 10);
}

TEST_F(Experience, ExperienceAmongTheRewardsCountsTowardTheNextLevel) {
    Start(R"({ "RewardDynamicList": [ { "item": "experience", "count": 200 }, { "item": "coins", "count": "L" } ] })");
    // 100 pays for level 2, whose reward of 200 pays for level 3. The next 200 fall short of the
    // 300 needed there, which ends the chain.
    Give("experience", 100);
    EXPECT_EQ(Me().Level(), 3);
    EXPECT_EQ(Count("experience"), 200);
    EXPECT_EQ(Count("coins"), 1 + 2);
}

TEST_F(Experience, ALoadAppliesWhatWasGatheredButNotAFriends) {
    Start(plain);
    // Setting the count directly raises no level; that is left to the next load of the player's
    // own profile, here the return home.
    Items().Experience().SetCount(120);
    VisitFriend();
    EXPECT_EQ(Me().Level(), 1);
    ReturnHome();
    EXPECT_EQ(Me().Level(), 2);
}

TEST_F(Experience, ALevelUpByHandWaitsForTheConditions) {
    Start(R"({ "Conditions": [ { "is": "CountedByHand", "required": "L + 1" } ] })", R"("AutomaticLevelUp": false)");
    PlayerExperience::OnLevelUpConditionUpdated.Add<&HearReady>();
    Player::OnLevelUpAnimation.Add<&HearAnimation>();
    // The reference is used again after the level-up, so the condition object has to outlive it.
    // Its "L + 1" asks for 2 at level 1 and for 3 at level 2.
    auto& condition = dynamic_cast<CountedByHand&>(*PlayerExperience::CurrentLevelUpConditions()[0]);

    Give("experience", 100);
    condition.SetProgress(1);
    EXPECT_FALSE(PlayerExperience::TryIncreaseLevel());
    condition.SetProgress(2);
    EXPECT_EQ(Me().Level(), 1);
    EXPECT_TRUE(PlayerExperience::TryIncreaseLevel());

    EXPECT_EQ(heard, (Texts{"waiting", "ready", "level 2", "waiting"}));
    EXPECT_EQ(condition.Required(), 3);
    EXPECT_EQ(condition.running, 1);
}

TEST_F(Experience, TellsHowFarAPlayerHasCome) {
    Start(plain);
    for (auto [held, quarter] : {std::pair{24, 0}, {25, 1}, {60, 2}, {75, 3}}) {
        Items().Experience().SetCount(held);
        EXPECT_EQ(PlayerExperienceHelper::LevelQuater(Me()), quarter);
    }
    // Levels 1 and 2 cost 100 + 200 = 300, and the 75 set in the last round are already held,
    // which leaves 225.
    EXPECT_EQ(PlayerExperienceHelper::ExpNeedToLevel(Me(), 3), 225);
    PlayerExperienceHelper::LevelUp(Me());
    EXPECT_EQ(Me().Level(), 2);
    EXPECT_EQ(Count("experience"), 0);
}

TEST_F(Experience, ALevelLockSaysWhatIsMissingAndOpensOnce) {
    Start(plain);
    Messages::OnMessageShowRequested.Add<&HearMessage>();
    UnlockConditionLevel lock, beyond;
    lock.RequiredLevel = 3;
    beyond.RequiredLevel = 1000;
    lock.OnUnlocked.Add<&HearUnlocked>();

    EXPECT_FALSE(lock.Init(&Me()));
    EXPECT_FALSE(lock.IsUnlocked(true));
    EXPECT_FALSE(beyond.IsUnlocked(true));
    // 1000 is exactly 100 + 200 + 300 + 400 and leads past level 3 to level 5, yet the lock
    // reports its opening once.
    Give("experience", 1000);
    EXPECT_EQ(heard, (Texts{Language::Get("Level_needed", 3), Language::Get("coming_soon"), "unlocked"}));
}

}
