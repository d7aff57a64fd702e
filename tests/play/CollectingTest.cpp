/*
 * Collects the things that appear on the map by themselves, which the code calls clickers, and
 * checks what they give, how they count for quests and when they come back. A test that needs a
 * quest writes its data before Launch, then taps objects of one group until a condition holds. The
 * last test plays nothing and checks the map data: the boxes in which objects appear must keep
 * clear of ground where a field could lie.
 */
#include "PlayTest.h"

#include "engine/system/Clock.h"
#include "engine/ui/Text.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "tourists/clickers/ClickerArea.h"
#include "tourists/clickers/ClickerManager.h"
#include "tourists/clickers/ClickerObject.h"
#include "tourists/clickers/ClickerSavedata.h"
#include "tourists/clickers/EntityClicker.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"

class Collecting : public PlayTest {
protected:
    // Indices for FindGroup. The quest data below names the same numbers in ClickerTypes.
    static constexpr int Mushrooms = 1, Guests = 2, Butterflies = 3;

    // Replaces the quest manager's data with a single group that holds this quest alone. Format
    // fills in {0} and must leave the other braces of the JSON as they are.
    static void SideLine(std::string_view quest) {
        Data("templates/sections/QuestManager.json", Format(R"({ "questManager": { "isEnabled": true,
            "QuestGroups": [{ "Key": "side", "UseQuestPending": false, "quests": ["{0}"] }] } })",
                                                            quest));
    }
    static PrefabGroup* Group(int index) { return ClickerManager::Instance()->FindGroup<PrefabGroup>(index); }
    // Counts what has been collected and hasn't come back yet, so it rises with taps and falls
    // with time.
    static int Outstanding(int index) { return ClickerSavedata::Current()->GetClicks(Group(index)); }
    static void Touch(const SceneObject& object) {
        WorldTouches::LookAt(object.Position());
        WorldTouches::Tap(object.Position() + Vector3(0, 0.5f, 0));
        // One that has flown on leaves the tap to whatever stands there.
        if (!TestInterface::OpenWindows().empty()) TestInterface::PressBack();
    }
    // Taps whatever of the group appears.
    static void CollectUntil(int index, const std::function<bool()>& done) {
        // Gives up after 110 seconds without failing, so the caller has to check the outcome. A
        // touch may fulfil the condition in the middle of a round, hence the second look at done()
        // before the next one.
        for (const double end = Clock::Now() + 110; !done() && Clock::Now() < end; Frames(2, 0.2))
            for (ClickerObject* object : ClickerManager::Instance()->GetGroupEntities(Group(index)))
                if (object->IsClickable() && !done()) Touch(object->GetObject());
    }
    static std::string Message() {
        return SoaringText::Instance()->IsActive()
                   ? SoaringText::Instance()->GetObject().GetComponentBelow<Text>()->GetText()
                   : "";
    }
};

TEST_F(Collecting, MushroomsRunOutAndComeBack) {
    // Asks for 50, more than the 20 that can be found in one go, so the quest is still running
    // when the mushrooms run out.
    Data("tables/quests/basket.json", R"({ "id": 1, "Level": 4, "stages": [{ "children": [
        { "questLogicUseClicker": { "ClickerTypes": [1], "Count": 50 } } ] }] })");
    SideLine("basket");
    Launch(4);
    const double coins = Count("coins");
    CollectUntil(Mushrooms, [] { return Outstanding(Mushrooms) == 20; });
    Frames(120, 0.1);
    // Twenty mushrooms at 2 coins each.
    EXPECT_EQ(Count("coins"), coins + 40);
    EXPECT_THAT(ClickerObject::Existing(), testing::IsEmpty());

    QuestLogic& task = *QuestManager::Current()->GetActive(QuestDatabase::Instance()["basket"])->GetStage(0)->logic[0];
    EXPECT_EQ(task.GetObjectivesInfo()->Progress, 20);
    // Works the remaining time out at each call, so the message has to keep up with the clock: 1.2
    // seconds later it must show a lower number.
    auto countdown = [] { return Language::Get("clickers_not_found", Language::SecToTime(180 - Clock::Now())); };
    task.Show();
    EXPECT_EQ(Message(), countdown());
    RunFor(1.2);
    EXPECT_EQ(Message(), countdown());
    // The countdown must not write over a message that has taken its place.
    SoaringText::Show("Something else", 5);
    RunFor(1.2);
    EXPECT_EQ(Message(), "Something else");

    LeaveFor(7 * 60);
    Frames(120, 0.1);
    // Seven minutes bring three back, 20 - 3 = 17, and those three stand on the map.
    EXPECT_EQ(Outstanding(Mushrooms), 17);
    EXPECT_EQ(ClickerObject::Existing().size(), 3u);
    LeaveFor(17 * 3600);
    EXPECT_EQ(Outstanding(Mushrooms), 0);
}

TEST_F(Collecting, TheLaterKindsTakeAFinger) {
    SideLine("butterfly_summer");
    Launch(10);
    auto isQuestDone = [] {
        return QuestManager::Current()->IsComplete(QuestDatabase::Instance()["butterfly_summer"]);
    };
    CollectUntil(Butterflies, isQuestDone);
    EXPECT_TRUE(isQuestDone());
    CollectUntil(Guests, [] { return Outstanding(Guests) >= 4; });
    EXPECT_GE(Outstanding(Guests), 4);

    Ref<EntityClicker> hedgehog = PlayerEntities::Current()->GetEntity<EntityClicker>();
    ASSERT_TRUE(hedgehog);
    // Repeated because the drop is drawn by chance. Coins may number from 20 to 35, which is 27.5
    // give or take 7.5, and anything else must come singly, with a tolerance of 0.
    for (int i = 0; i < 200; ++i) {
        const ItemList drop = hedgehog->GetDrop();
        ASSERT_EQ(drop.size(), 1u);
        ASSERT_NEAR(drop[0].Count(), drop[0].Data() == Item::Coin() ? 27.5 : 1,
                    drop[0].Data() == Item::Coin() ? 7.5 : 0);
    }
    // It may be behind a building, which then takes the tap.
    for (int tries = 0; hedgehog && tries < 10; ++tries) {
        Tidy();
        Frames(20, 0.1);
        Touch(*hedgehog->ViewGameObject());
    }
    // The Ref turns false when the hedgehog has been collected, which also ends the loop above
    // before its ten tries.
    EXPECT_FALSE(hedgehog);
}

TEST_F(Collecting, NoBoxLiesWhereItsObjectsWouldCoverAField) {
    Launch();
    // The ground that a collider hides: up the screen from its foot.
    const Vector3 reachNear(0.5f, 0, 0.5f), reachFar(1.5f, 0, 1.5f);
    for (ClickerArea* area : ClickerManager::Instance()->Areas())
        for (ClickerArea::ClickerGroup* served : area->Groups)
            for (const Bounds& box : served->Colliders) {
                SCOPED_TRACE(Format("The box at {0}, {1}", box.center.x, box.center.z));
                for (Node* cell : Map::Instance()->GetNodesInArea(box)) EXPECT_EQ(cell->Tags(), Node::Tag::Normal);
                // The box grows by 0.5 towards the lower coordinates and by 1.5 towards the higher
                // ones. One that reaches from 10 to 12 is checked from 9.5 to 13.5, and the cells
                // there must belong to areas that are blocked.
                for (Node* cell :
                     Map::Instance()->GetNodesInArea(Bounds::Between(box.Min() - reachNear, box.Max() + reachFar)))
                    EXPECT_EQ(AreaManager::GetArea(ExAreas::AreaIndex(cell))->Mode, Area::AreaMode::Blocker);
            }
}
