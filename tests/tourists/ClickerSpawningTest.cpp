/*
 * Follows the spawning of clickers from the formula behind a number to the collect that frees a
 * place. A scene gives groups and areas, frames let the areas make their attempts, and the tests
 * look at how many objects wait, and when and where they appeared. Others ask what holds a group
 * back, such as its level, quest or land, and how a listener of OnClicked can refuse a collect.
 */
#include "ClickersTest.h"

#include "core/Messages.h"
#include "engine/system/Clock.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "world/areas/AreaManager.h"

namespace {

std::vector<double> spawnTimes;
void NoteSpawn(ClickerObject&) { spawnTimes.push_back(Clock::Now()); }

std::vector<std::string> heard;
// It removes itself while the event is being raised, so the event must bear a change of its
// listeners and still ask the next one.
bool RefuseOnce() {
    heard.push_back("refused");
    ClickerManager::OnClicked.Remove<&RefuseOnce>();
    return false;
}
bool Agree(ClickerGroup& group, Object* element, SceneObject* object) {
    heard.push_back(Format("asked of {0}", group.Index()));
    EXPECT_EQ(element, object->GetComponent<ClickerObject>()->Info.Get());
    return true;
}
void HearMessage(const std::string& text, float) { heard.push_back(text); }

using ClickerSpawning = ClickersTest;

TEST_F(ClickerSpawning, AFormulaIsATableOfLevels) {
    StartEngine();
    // Level -3 counts as 1, so 15 + 1 * 2 = 17, and 5000 gives 999. With the 4 from Refresh, (7 -
    // 4) / 2 = 1.5 becomes 1 and (3 - 4) / 2 = -0.5 becomes -1, which is also the answer to a
    // broken formula or a division by zero.
    const struct {
        const char* formula;
        int level, value;
    } cases[] = {{"15 + L * 2", 1, 17},  {"15 + L * 2", 10, 35}, {"15 + L * 2", -3, 17}, {"L", 5000, 999},
                 {"(L - U) / 2", 7, 1},  {"(L - U) / 2", 3, -1}, {"2 +", 1, -1},         {"", 1, -1},
                 {"1 / (L - 2)", 2, -1}, {"1 / (L - 2)", 3, 1}};
    ExpressionCache cache;
    EXPECT_EQ(cache.ValueFor(3), 0);
    for (const auto& [formula, level, value] : cases) {
        cache.Expression = formula;
        cache.Refresh(4);
        EXPECT_EQ(cache.ValueFor(level), value) << formula << " at " << level;
    }
}

TEST_F(ClickerSpawning, TheLeastOfThreeLimitsHolds) {
    // The limits are 5 from the first area, 3 from the MaxCount of group 2 though two areas ask
    // for it, and 2 from the CollectCount of group 3.
    Start({.temps = Icons(1) + Icons(2, R"("MaxCount": 3)") + Icons(3, R"("CollectCount": 2)"),
           .areas = Spawner(5, InBox(1)) + Spawner(5, InBox(2)) + Spawner(5, InBox(2) + InBox(3))});
    Play(40);
    EXPECT_EQ(Waiting(1).size(), 5u);
    EXPECT_EQ(Waiting(2).size(), 3u);
    EXPECT_EQ(Waiting(3).size(), 2u);

    // Groups 1 and 2 fill up again. Group 3 does not, because the collected one still takes one of
    // its two.
    for (int index : {1, 2, 3}) CollectOne(index);
    Play(4.5);
    EXPECT_EQ(Waiting(1).size(), 4u) << "a full area has stopped, and waits for the attempt after a collect";
    Play(6);
    EXPECT_EQ(Waiting(1).size(), 5u);
    EXPECT_EQ(Waiting(2).size(), 3u);
    EXPECT_EQ(Waiting(3).size(), 1u);
    EXPECT_EQ(Count("coins"), 3);

    Play(5);
    EXPECT_EQ(AllocationsIn([] { Play(5); }), 0u) << "while two areas ask in every frame";
}

TEST_F(ClickerSpawning, SpawnsAreSpacedInTimeAndOnTheGround) {
    // Added before Start so that the first spawn is noted too.
    ClickerObject::OnSpawn.Add<&NoteSpawn>();
    Start({.temps = Icons(1), .areas = Spawner(10, InBox(1))});
    const double began = Clock::Now();
    // By the bounds below, ten spawns take at most 2.15 + 9 * 5.11 = 48.14 seconds, so 55 are
    // enough.
    Play(55);
    ASSERT_EQ(spawnTimes.size(), 10u);
    EXPECT_NEAR(spawnTimes[0] - began, 1.25, 0.9);
    for (size_t i = 1; i < spawnTimes.size(); ++i) EXPECT_NEAR(spawnTimes[i] - spawnTimes[i - 1], 3.55, 1.56);
    for (ClickerObject* one : Waiting(1))
        for (ClickerObject* other : Waiting(1))
            EXPECT_TRUE(one == other || glm::distance(one->GetObject().Position(), other->GetObject().Position()) > 1);
}

TEST_F(ClickerSpawning, WithoutBoxesOnlyThePlayersOpenLandIsUsed) {
    Start({.temps = Icons(1) + Icons(2),
           .areas = Spawner(10, R"({ "groupIndex": 1, "SpawnOnVisiblePoint": true })") +
                    Spawner(10, R"({ "groupIndex": 2, "DisabledArea": 0 })")});
    Play(55);
    ASSERT_EQ(Waiting(1).size() + Waiting(2).size(), 20u);
    for (ClickerObject* object : Waiting(1)) {
        const Vector3 place = object->GetObject().Position();
        EXPECT_THAT(AreaManager::AreaGet(place), testing::AnyOf(0, 3));
        EXPECT_TRUE((Bounds{Map::Instance()->NodeAt(place)->WorldPosition(), Vector3(0.5f)}.Contains(place)));
    }
    // Lands 0 and 3 are open, and DisabledArea takes out 0.
    for (ClickerObject* object : Waiting(2)) EXPECT_EQ(AreaManager::AreaGet(object->GetObject().Position()), 3);
}

TEST_F(ClickerSpawning, WithoutAPlaceOrAMemberNothingLeavesThePool) {
    // Group 1 has no boxes and no open land, group 2 a box but no member, group 3 a member but no
    // land, and group 4 no member either.
    Start({.temps = Icons(1) + R"({ "index": 2 })",
           .areas = Spawner(5, R"({ "groupIndex": 1 }, { "groupIndex": 1, "SpawnOnVisiblePoint": true })") +
                    Spawner(5, InBox(2)),
           .groups = R"({ "index": 3, "Clickers": ["hedgehog"] }, { "index": 4 })",
           .landIsOpen = false});
    Manager().ActivateOne(*Manager().FindGroup<PrefabGroup>(2));
    Play(15);
    EXPECT_EQ(AllocationsIn([] { Play(5); }), 0u);
    EXPECT_THAT(ClickerObject::Existing(), testing::IsEmpty());
    EXPECT_TRUE(Entities().GetEntities().empty());
    for (int index : {1, 2, 3, 4}) EXPECT_EQ(Group(index).Usages, 0);
}

TEST_F(ClickerSpawning, AGroupWaitsForItsLevelAndThenForItsQuest) {
    // The length of the name serves as the id, 5 and 6, so the names must differ in length.
    for (const char* name : {"first", "second"})
        Data(Format("tables/quests/{0}.json", name),
             Format(R"({ "id": {0}, "Level": 50, "stages": [{ "children": [{ "tutorialActionPause": {} }] }] })",
                    std::strlen(name)));
    Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true,
        "QuestGroups": [{ "Key": "line", "MaxActive": 2, "quests": ["first", "second"] }] } })");
    auto begin = [](std::string_view name) { QuestManager::Current()->QuestBegin(QuestDatabase::Instance()[name]); };
    Start({.temps = Icons(1, R"("UnlockLevel": 2, "QuestRequired": "second")"), .areas = Spawner(1, InBox(1))});
    // Nobody listens for quests before the level is reached, nor further down once the required
    // quest has begun.
    EXPECT_TRUE(QuestManager::OnQuestBegin.IsEmpty());

    Me().SetLevel(2);
    begin("first");
    Play(5);
    EXPECT_THAT(Waiting(1), testing::IsEmpty());
    begin("second");
    Play(3);
    EXPECT_EQ(Waiting(1).size(), 1u);
    EXPECT_TRUE(QuestManager::OnQuestBegin.IsEmpty());

    // A completed quest must open the group just as a running one does.
    QuestManager::Current()->MarkComplete(QuestDatabase::Instance()["second"]);
    Restart();
    Play(3);
    EXPECT_EQ(Waiting(1).size(), 1u);
}

TEST_F(ClickerSpawning, ALoadLeavesNothingOfTheProfileBefore) {
    Start({.temps = Icons(1, R"("UnlockLevel": 5, "MaxCount": 2)"), .areas = Spawner(5, InBox(1))});
    Me().SetLevel(5);
    Play(10);
    ASSERT_EQ(Waiting(1).size(), 2u);
    // Level 1 is below the UnlockLevel of 5, so whatever is found afterwards would be left over
    // from the profile before.
    LoadWith({{ProfileKey::Level, "1"}});
    Play(10);
    EXPECT_THAT(ClickerObject::Existing(), testing::IsEmpty());
    EXPECT_EQ(Group(1).Usages, 0);
}

TEST_F(ClickerSpawning, EverybodyIsAskedAndOneRefusalChangesNothing) {
    Start({.temps = Icons(1), .areas = Spawner(1, InBox(1))});
    ClickerManager::OnClicked.Add<&RefuseOnce>();
    ClickerManager::OnClicked.Add<&Agree>();
    CollectOne(1);
    EXPECT_THAT(heard, testing::ElementsAre("refused", "asked of 1"));
    EXPECT_EQ(Waiting(1).size(), 1u);
    EXPECT_EQ(Count("coins") + Outstanding(1), 0);

    // RefuseOnce is gone by now, so the same object can be collected.
    CollectOne(1);
    EXPECT_EQ(Count("coins"), 1);
    EXPECT_EQ(Outstanding(1), 1);
    EXPECT_EQ(Group(1).Usages + Manager().Areas()[0]->Count(), 0);
}

TEST_F(ClickerSpawning, LockedLandKeepsWhatNeedsItOpen) {
    Start({.temps = Icons(1, R"("NeedUnlockArea": true)") + Icons(2)});
    auto collects = [&](int group, float x) {
        return Build<ClickerObject>(Format(R"({ "use": "clickers/Icon", "position": [{0}, 0, 0],
                                                "clickerObjectIcon": { "defaultGroupIndex": {1} } })",
                                           x, group))
            .Collect();
    };
    EXPECT_FALSE(collects(1, -4));
    EXPECT_TRUE(collects(2, -4));
    EXPECT_TRUE(collects(1, -12));
    // Land 1 ends at x = 0, so the object itself stands on the public land 2.
    EXPECT_TRUE(collects(1, 0.2f)) << "its box reaches over the border";
    EXPECT_EQ(Count("coins"), 3);
}

TEST_F(ClickerSpawning, ADropThatDoesNotFitIsLostAndCounted) {
    Start({.temps = R"({ "index": 1, "Drop": { "bolt": 1, "coins": 1 }, "Clickers": [{}] })",
           .areas = Spawner(1, InBox(1))});
    Give("bolt", 100);
    Messages::OnMessageShowRequested.Add<&HearMessage>();
    CollectOne(1);
    // A sum of 100 means that the coin is lost along with the bolt.
    EXPECT_EQ(Count("bolt") + Count("coins"), 100);
    EXPECT_EQ(Outstanding(1), 1);
    EXPECT_THAT(heard, testing::ElementsAre(testing::HasSubstr("Barn")));
}

}
