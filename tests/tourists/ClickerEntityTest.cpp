/*
 * Plays through clickers that are map entities: they wander, survive a restart, and pay both the
 * drop of their group and an order of their own kind. The fixture writes the items, an order table
 * and two kinds, and most scenes then define the group that keeps toads on the map. Further tests
 * cover the manager's lookups, the camera or message that tells where an item comes from, and the
 * boxes of a kind.
 */
#include "ClickersTest.h"

#include "camera/GameCamera.h"
#include "core/Messages.h"
#include "state/items/ItemData.h"
#include "tourists/clickers/BuyableClickersManager.h"
#include "tourists/clickers/EntityClicker.h"
#include "ui_widgets/hints/ExItems.h"
#include "world/areas/AreaManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> messages;
void HearMessage(const std::string& text, float) { messages.push_back(text); }
bool Refuse() { return false; }
int secondStages = 0;
void CountSecondStage() { ++secondStages; }

// A "toad" drops 7 nails of its own; a "newt" has no order kind.
class ClickerEntities : public ClickersTest {
protected:
    // The one order table has id 1, which the toad's taskGenerator names and the newt's 2 does
    // not. Nails are its single source, so a count of 7 in one position comes to 7 nails.
    ClickerEntities() {
        ItemKind("nails", "goods", R"("BasicPrice": 1)");
        ItemKind("pearl", "unique");
        Data("tables/orders/finds/_folder.json", R"({ "TaskItemCount": 7, "TaskPositionsMax": 1 })");
        Data("tables/orders/finds/finds.json", R"({ "id": 1, "RequestList": { "CheckItemLevels": false,
            "SourceList": [{ "Items": [{ "Item": "nails" }] }] } })");
        for (const auto& [name, generator] : {std::pair{"toad", 1}, {"newt", 2}})
            EntityKind(name, Format(R"({ "behaviour": { "is": "EntityClicker", "taskGenerator": {0} },
                "prefab": "clickers/Hedgehog", "components": { "MAP": { "Size": [1, 1, 1] } } })",
                                    generator));
    }
    static std::string Toads(std::string_view members) {
        return Format(R"({ "index": 9, "Drop": { "pearl": 1 }, "Clickers": ["toad"], {0} },)", members);
    }
    static int ToadCount() { return PlayerEntities::Current()->CountOf(&Kind("toad")); }
};

TEST_F(ClickerEntities, OneWandersSurvivesARestartAndPaysBothDropsOnce) {
    Start({.groups = Toads(R"("MaxCount": 1)")});
    ASSERT_EQ(ToadCount(), 1);
    const Vector3 born = Find("toad").Position();
    const EntityID id = Find("toad").ID();
    EXPECT_THAT(AreaManager::AreaGet(born), testing::AnyOf(0, 3));
    EXPECT_FALSE(StandingAt(born));
    Play(5);
    const Vector3 left = Find("toad").Position();
    EXPECT_GT(glm::distance(born, left), 0.3f);

    Restart();
    ASSERT_EQ(ToadCount(), 1);
    EXPECT_EQ(Find("toad").ID(), id);
    EXPECT_LT(glm::distance(Find("toad").Position(), left), 0.2f);

    // A refused collect passes the tap on to the second stage of selection. The tap that collects
    // later does not, so the counter stays at 1.
    MapOf(Find("toad")).OnSelectSecond.Add<&CountSecondStage>();
    ClickerManager::OnClicked.Add<&Refuse>();
    TapOn(*Find("toad").ViewGameObject());
    EXPECT_EQ(secondStages, 1);
    ClickerManager::OnClicked.Clear();

    // The place is noted first because the toad is gone after the tap. The second tap there must
    // find nothing left to pay.
    const Vector3 caught = Find("toad").Position();
    TapOn(*Find("toad").ViewGameObject());
    WorldTouches::Tap(caught);
    EXPECT_EQ(ToadCount(), 0);
    EXPECT_EQ(Count("pearl"), 1);
    EXPECT_EQ(Count("nails"), 7);
    EXPECT_EQ(Outstanding(9), 1);
    EXPECT_EQ(secondStages, 1);
}

TEST_F(ClickerEntities, AGroupFillsUpToWhatIsAvailableAndOnlyAtHome) {
    Start({.groups = Toads(R"("MaxCount": 3)")});
    // Lowering the limit to 2 takes none of the three toads away, and raising it to 5 adds two.
    for (const auto& [available, count] : {std::pair{2, 3}, {5, 5}}) {
        Group(9).MaxCount = available;
        SaveAndReload();
        EXPECT_EQ(ToadCount(), count);
    }
    // There is room for three more, but the visit shows just the five from the saved entities, and
    // selecting one pays nothing.
    Group(9).MaxCount = 8;
    VisitFriend({{"en", SavedSection("en").ToJson()}});
    EXPECT_EQ(ToadCount(), 5);
    MapOf(Find("toad")).OnObjectSelect();
    EXPECT_EQ(Count("pearl"), 0);
}

TEST_F(ClickerEntities, AnotherComesAsSoonAsItsCountIsBackThoughOneIsStillThere) {
    Start({.groups = Toads(R"("MaxCount": 2, "CollectCount": 2, "RestoreSpeed": 1)")});
    auto catchOne = [] {
        ASSERT_TRUE(Find<EntityClicker>("toad").OnTap(true));
        Frames();
        EXPECT_EQ(ToadCount(), 1);
    };
    // After a catch, one toad and one outstanding count use up the CollectCount of 2, so the next
    // toad has to wait for the count. The new level gives it back at once, without a frame in
    // between.
    catchOne();
    EXPECT_TRUE(RunUntil([] { return ToadCount() == 2; }, 125));
    catchOne();
    Me().SetLevel(2);
    EXPECT_EQ(ToadCount(), 2);
}

TEST_F(ClickerEntities, WithoutAGroupItStaysAndWithoutAnOrderItGivesOneExperience) {
    Start({.landIsOpen = false});
    auto& newt = Create<EntityClicker>("newt", {1, 0, 1});
    Play(3);
    EXPECT_EQ(newt.Position(), Vector3(1, 0, 1));
    EXPECT_FALSE(newt.OnTap(true));
    newt.Collect();
    EXPECT_TRUE(TookOneError("Empty tasks generated for newt"));
    EXPECT_EQ(Count("experience"), 1);
}

TEST_F(ClickerEntities, LookUpsTellGroupsOfBothKindsApart) {
    Start({.temps = Icons(1) + R"({ "index": 2, "Drop": ["pearl", "pearl"], "Clickers": [{}] })",
           .areas = Spawner(1, InBox(1)) + Spawner(3, InBox(2)),
           .groups = Toads(R"("MaxCount": 2)")});
    Play(15);
    const ItemData* pearl = Stack("pearl", 1).Data();
    EXPECT_FALSE(Manager().FindGroup<PrefabGroup>(9));
    EXPECT_EQ(Manager().FindGroup(&Kind("toad")), &Group(9));
    EXPECT_EQ(Group(9).Name(), "toad");
    EXPECT_EQ(Manager().GetMaxCount(&Kind("toad")), 2);
    EXPECT_EQ(Manager().GetMaxCount(&Kind("newt")), 0);
    EXPECT_THAT(*Manager().GetSpawner(2), ElementsAre(Manager().Areas()[1]));
    EXPECT_FALSE(Manager().GetSpawner(9));
    EXPECT_THAT(Manager().GetProducer(pearl->id), ElementsAre(9, 2));
    EXPECT_THAT(Manager().GetProducer(-5), IsEmpty());

    // By now there are one icon of group 1, three objects of group 2 and two toads. Groups 1 and 9
    // give 1 + 2 = 3, the pearl's groups 3 + 2 = 5, and passing true leaves out the toads.
    EXPECT_EQ(Manager().GetGroupEntities(&Kind("toad")).size(), 2u);
    EXPECT_THAT(Manager().GetGroupEntities(&Kind("newt")), IsEmpty());
    EXPECT_THAT(Manager().GetGroupEntities(9, true), IsEmpty());
    EXPECT_THAT(Manager().GetGroupEntities(77, false), IsEmpty());
    EXPECT_EQ(Manager().GetGroupEntities(std::array{1, 9}, false).size(), 3u);
    EXPECT_EQ(Manager().GetGroupEntities(pearl, true).size(), 3u);
    EXPECT_EQ(Manager().GetGroupEntities(pearl, false).size(), 5u);
}

TEST_F(ClickerEntities, WhereFromShowsOneOrTellsWhyThereIsNone) {
    Start({.temps = R"({ "index": 1, "Drop": ["nails"] })",
           .groups = Toads(R"("MaxCount": 1, "NotFoundMessage": "hedgehog_not_found")")});
    Messages::OnMessageShowRequested.Add<&HearMessage>();
    WorldTouches::LookAt({});
    ExItems::ShowProducerDefault(Stack("pearl", 1).Data());
    Play(3);
    EXPECT_LT(glm::distance(GameCamera::PointCamera(), Find("toad").Position()), 2);

    Find("toad").Destroy();
    // Group 9 has a message of its own for a pearl that no toad carries; group 1 names none for
    // its nails.
    for (const char* item : {"pearl", "nails"}) ExItems::ShowProducerDefault(Stack(item, 1).Data());
    EXPECT_THAT(messages, ElementsAre(Language::Get("hedgehog_not_found"), Language::Get("item_not_found")));
}

TEST_F(ClickerEntities, AKindHasItsOwnBoxesOrTheOpenLand) {
    Start({.beside = R"({ "buyableClickersManager": { "clickerSettings": [
            { "Clicker": "toad", "Areas": ["#wide", "#small"] }, { "Clicker": "toad", "Areas": ["#small"] } ] },
        "children": [
            { "name": "wide", "position": [1, 0, 0], "boxCollider": { "center": [3, 0, 0], "size": [8, 1, 2] } },
            { "name": "small", "position": [7, 0, 0], "boxCollider": { "size": [2, 1, 2] } } ] })"});
    const BuyableClickersManager& boxes = *BuyableClickersManager::Instance();
    // The 20 nodes are 8 x 2 of the wide box and 2 x 2 of the small one; naming the small box
    // again adds none.
    EXPECT_EQ(boxes.GetClickerNodes(&Kind("toad"))->size(), 20u);
    EXPECT_FALSE(boxes.GetClickerNodes(&Kind("newt")));
    // At 7 the toad is inside both boxes and gets the wide one. At 10 and -3 it is outside, and
    // the nearer centre wins: 3 away against 6, and 7 against 10. The newt has no boxes and gets
    // the nearer open land, 12 rather than -12, though the public ground at 4 is closer.
    for (const auto& [kind, x, centre] :
         {std::tuple{"toad", 7.f, 4}, {"toad", 10.f, 7}, {"toad", -3.f, 4}, {"newt", 2.f, 12}})
        EXPECT_EQ(boxes.GetNearestArea(*EntityBase::Create(&Kind(kind), {x, 0, 0})).center.x, centre) << kind << x;

    // The reference is taken before the load, so the list must be updated in place: land 1 joins 0
    // and 3.
    const std::vector<Bounds>& open = boxes.GetClickerAreas(nullptr);
    LoadWith({{"zn", R"({ "o": [{ "i": 1 }] })"}});
    EXPECT_EQ(open.size(), 3u);
    for (Area* area : AreaManager::Instance()->Areas()) area->UnlockedByDefault = false;
    LoadWith({{"zn", ""}});
    EXPECT_EQ(boxes.GetClickerArea(nullptr).size, Vector3());
    EXPECT_EQ(boxes.GetNearestArea(Find("newt")).size, Vector3());
}

}
