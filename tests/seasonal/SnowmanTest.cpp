/*
 * Tests a snowman that is dressed as another character's orders are filled, and that asks for
 * things himself once he is finished. The fixture writes two order tables and the characters, and
 * Start lays out a town where customers walk from a gate to a counter and puts the snowman in the
 * state in which he collects. Entity states steer the rest: UPGRADE while he is built, IDLE once
 * he is done, ATTACK to have him draw an order. Santa has to walk up first, so the tests wait for
 * him with RunUntil before they fill his order.
 */
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "entities/repair/ComponentRepairableData.h"
#include "game_economy/customers/CustomerSpawner.h"
#include "seasonal/winter/EntitySanta.h"
#include "seasonal/winter/EntitySnowman.h"
#include "state/items/PlayerItems.h"
#include "support/TestInterface.h"
#include "support/TownsfolkTest.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/customers/UIMobsInterface.h"

namespace {

using enum EntityState;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// "santa" asks for two plums at once and then for a pip, at the counter around x = 0. "frosty" wears both, and once he
// is finished he asks for a plum himself.
class Snowman : public TownsfolkTest {
protected:
    Snowman() {
        // The first order names plum in two tasks, yet the list of what the snowman has acquired
        // is to hold it once.
        Data("tables/orders/gifts.json", R"({ "id": 31000, "PremadeQuests": [
            { "ID": 0, "IsSkipable": false, "Tasks": [{ "plum": 1 }, { "plum": 1 }], "Rewards": [{ "item": "coins", "count": 5 }] },
            { "ID": 1, "IsSkipable": false, "Tasks": [{ "pip": 1 }], "Rewards": [{ "item": "coins", "count": 5 }] } ] })");
        // Level 2 keeps this order back until a test raises the player's level.
        Data("tables/orders/snacks.json", R"({ "id": 31001, "PremadeQuests": [
            { "ID": 0, "Level": 2, "Tasks": [{ "plum": 1 }], "Rewards": [] } ] })");
        Data("animators/Frosty.json",
             R"({ "states": { "stay": { "clip": { "loop": true } }, "birth_1": { "clip": { "loop": true } } } })");
        Person("santa", R"("is": "EntitySanta", "generator": 31000)");
        Person("bob", R"("is": "EntityCustomer", "generator": 30000)");
        EntityKind("stand",
                   R"({ "prefab": { "use": "world/Standing" }, "components": { "MAP": { "Size": [1, 1, 1] } } })");
        // The pictures tell three stages apart: nothing shown, the piece an order brought (plum
        // puts a carrot on the nose, pip an egg on the hat), and the prefab's own wheat and bread
        // once he is finished.
        EntityKind("frosty",
                   Format(R"({ "behaviour": { "is": "EntitySnowman", "generators": [31001], "orderBoard": "stand" },
            "components": { "MAP": { "Size": [1, 1, 1] } },
            "prefab": { "use": "world/Standing", "set": { "picture/SpriteRenderer.sprite": "snowman_ground" },
                "children": [ { "name": "nose", "spriteRenderer": { "sprite": "wheat" } }, { "name": "hat", "spriteRenderer": { "sprite": "bread" } } ],
                "animator": { "controller": "Frosty" },
                "entitySnowmanView": { "mods": [
                    { "ItemID": {0}, "Links": [{ "Renderer": "#nose", "Sprite": "carrot" }] },
                    { "ItemID": {1}, "Links": [{ "Renderer": "#hat", "Sprite": "egg" }] } ] } } })",
                          ItemId("plum"), ItemId("pip")));
    }
    void Person(std::string_view name, std::string_view behaviour) {
        EntityKind(name, Format(R"({ "behaviour": { {0} }, "components": { "ANIM": {}, "MAP": { "Size": [1, 1, 1] } },
            "prefab": { "use": "characters/Citizen", "townUnit": { "Speed": 3 } } })",
                                behaviour));
    }
    // Whatever more holds goes on inside a JSON list, so it has to begin with a comma.
    void Start(std::string_view more = "") {
        StartTown(Format(
            R"({ "parts": [{ "is": "CustomerSpawner", "PlayerBase": { "WalkPath": [{ "Start": "#counter", "End": "#counter" }] },
                "Pathes": [ { "Unit": "santa", "Path": { "WalkPath": [{ "Start": "#gate", "End": "#gate" }] } },
                            { "Unit": "bob", "Path": { "WalkPath": [{ "Start": "#gate", "End": "#gate" }] } } ] }],
            "children": [ { "name": "counter", "unitPathPosition": {} }, { "name": "gate", "position": [9, 0, 0], "unitPathPosition": {} } ] },
            { "use": "world/EntityWindows" }, {0})",
            TestInterface::Alone(R"({ "use": "windows/Customer" })", "", R"({ "use": "ui/FloatingMessage" })") +
                std::string(more)));
        Create("frosty", {-6, 0, -6}).StateChange(UPGRADE);
    }

    static EntitySnowman& Frosty() { return Find<EntitySnowman>("frosty"); }
    static EntitySanta& Santa() { return Find<EntitySanta>("santa"); }
    // The pictures that he shows.
    static std::vector<std::string> Worn() {
        // Switched-off pieces are left out, and the nose comes before the hat whatever order they
        // were put on in.
        std::vector<std::string> worn;
        for (const char* piece : {"nose", "hat"})
            if (auto* part = Frosty().ViewGameObject()->FindChild(piece)->GetComponent<SpriteRenderer>();
                part->IsEnabled())
                worn.push_back(part->GetSprite()->Name());
        return worn;
    }
    static bool IsIn(std::string_view state) {
        return Frosty().GetViewComponent<Animator>()->CurrentState().IsName(state);
    }
    static int Asked(const EntityNPC& npc) { return npc.Quest() ? npc.Quest()->Tasks.at(0).Id() : Item::NoKind; }
};

TEST_F(Snowman, SantasOrdersDressHimAndWhatHeWearsOutlastsARestart) {
    Start();
    ASSERT_TRUE(RunUntil([] { return Santa().IsWaitingForQuest(); }));
    EXPECT_THAT(Worn(), IsEmpty());
    EXPECT_TRUE(IsIn("birth_1"));

    // The order is Santa's, but it is reported for bob, so nothing may be added.
    Frosty().Sold(Find<EntityNPC>("bob"), Santa().Quest(), true);
    EXPECT_THAT(Frosty().ItemsAcquired, IsEmpty());
    EXPECT_TRUE(Santa().TryCompleteQuest());
    EXPECT_THAT(Frosty().ItemsAcquired, ElementsAre(ItemId("plum")));
    EXPECT_THAT(Worn(), ElementsAre("carrot"));

    Restart();
    EXPECT_THAT(Frosty().ItemsAcquired, ElementsAre(ItemId("plum")));
    EXPECT_THAT(Worn(), ElementsAre("carrot"));

    Frosty().StateChange(IDLE);
    EXPECT_THAT(Worn(), ElementsAre("wheat", "bread"));
    EXPECT_TRUE(IsIn("stay"));
    Restart();
    EXPECT_THAT(Frosty().ItemsAcquired, IsEmpty()) << "only one who is being built has a list";
    EXPECT_THAT(Worn(), ElementsAre("wheat", "bread"));
    Frosty().Sold(Santa(), Tasks::Current()->GetPremade(Santa().Generator()), true);
    EXPECT_THAT(Frosty().ItemsAcquired, IsEmpty());
}

TEST_F(Snowman, SantaStaysAndTakesHisOrderAnewAfterALoadButNoneThatIsMadeUp) {
    Start();
    ASSERT_TRUE(RunUntil([] { return Santa().IsWaitingForQuest(); }));
    Restart();
    ASSERT_TRUE(RunUntil([] { return Santa().IsWaitingForQuest(); }));
    EXPECT_EQ(Asked(Santa()), ItemId("plum"));
    // The restart came while he was waiting, so the saved order and the one he takes on arrival
    // must not both be in the book.
    EXPECT_EQ(std::ranges::count(Book().ActiveQuests(), Santa().Quest()), 1);

    EXPECT_TRUE(Santa().TryCompleteQuest());
    EXPECT_EQ(Santa().CurrentEntityState(), IDLE);
    EXPECT_FALSE(CustomerSpawner::IsActive(Santa()));
    RunFor(100);
    EXPECT_FALSE(Santa().Quest()) << "only a script gives him the next";
    // Without a given order he draws the next from his own table, which is the pip.
    Santa().GiveQuest(nullptr);
    EXPECT_EQ(Asked(Santa()), ItemId("pip"));
    // He already has an order, so this state must neither change it nor enter a second one in the
    // book.
    Santa().StateChange(ATTACK);
    EXPECT_EQ(Asked(Santa()), ItemId("pip"));
    EXPECT_EQ(std::ranges::count(Book().ActiveQuests(), Santa().Quest()), 1);
    EXPECT_FALSE(Santa().TryRejectQuest() && Santa().Quest()) << "a script may still take it away";

    Santa().GiveQuest(nullptr);
    Book().QuestComplete(Santa().Quest());
    Santa().CompleteQuest(false);
    // Both orders are spent, and he must go without instead of getting a generated one. The second
    // pass shows that this outlasts a restart.
    for (int i = 0; i < 2; ++i) {
        Santa().GiveQuest(nullptr);
        EXPECT_FALSE(Santa().Quest());
        EXPECT_EQ(Santa().CurrentEntityState(), IDLE);
        Restart();
    }
    EXPECT_TRUE(Santa().ViewObject());
}

TEST_F(Snowman, SantasLoadingBringsNoTokenForTheOthers) {
    Start();
    ASSERT_TRUE(RunUntil([] { return Santa().IsWaitingForQuest() && Find<EntityNPC>("bob").IsWaitingForQuest(); }));
    EXPECT_TRUE(Santa().TryCompleteQuest());
    EXPECT_TRUE(Find<EntityNPC>("bob").TryCompleteQuest());
    // From zero, a token added by his loading or his arrival would show at once.
    CustomerSpawner::SetCurrentQuestPool(0);
    Restart();
    EXPECT_EQ(CustomerSpawner::CurrentQuestPool(), 0);
    ASSERT_TRUE(RunUntil([] { return Santa().IsWaitingForQuest(); })) << "he comes all the same";
    EXPECT_EQ(CustomerSpawner::CurrentQuestPool(), 0);
}

TEST_F(Snowman, ATapLeadsToSantaAndLaterToHisOwnOrder) {
    Start();
    ASSERT_TRUE(RunUntil([] { return Santa().IsWaitingForQuest(); }));
    Create("stand", {6, 0, 6});
    EXPECT_TRUE(Frosty().OnTap(true));
    TestInterface::Settle();
    EXPECT_THAT(TextOf("Customer/title/label"), HasSubstr("santa"));
    WidgetAt<UIMobsInterface>("Customer").Close();
    TestInterface::Settle();

    EXPECT_TRUE(Santa().TryCompleteQuest());
    // With the order filled and Santa out of sight there is nobody to lead to, so a tap brings a
    // floating text and no window.
    Santa().ViewObjectDestroy();
    EXPECT_TRUE(Frosty().OnTap(true));
    RunFor(0.5);
    EXPECT_TRUE(SoaringText::Instance()->IsActive());
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());

    // His table's one order needs level 2, so he finds none. The state has to be entered again
    // after the level has risen for him to draw it.
    Frosty().StateChange(ATTACK);
    EXPECT_FALSE(Frosty().OnTap(true)) << "the tap goes on while he wants nothing, and nobody else does";
    Me().SetLevel(2);
    Frosty().StateChange(ATTACK);
    EXPECT_EQ(Asked(Frosty()), ItemId("plum"));
    EXPECT_TRUE(Frosty().OnTap(true));
    TestInterface::Settle();
    EXPECT_THAT(TextOf("Customer/title/label"), HasSubstr("frosty"));
}

TEST_F(Snowman, OlderSavesLoseHimOnceTheDailyBuildingIsRepaired) {
    EntityKind("chest", R"({ "prefab": { "use": "world/Standing" }, "components": { "MAP": { "Size": [1, 1, 1] },
        "Repairable": { "isRepairable": true, "repairingDataPacks": [{}] } } })");
    Start(
        R"(, { "parts": [{ "is": "VCResetSnowman", "Packs": [{ "UpdateTo": "0.2" }], "daily": "chest", "snowman": "frosty" }] })");
    auto update = [](std::string_view from) {
        Player::OnVersionChanged(Me(), GameVersion::Parse(from), GameVersion::Parse("0.3"));
    };
    // He goes when three things hold: the save is older than 0.2, the daily building is repaired,
    // and its view exists. Each call here lacks one: first there is no chest, then it is broken,
    // then the save is 0.2, then the view is missing.
    update("0.1");
    EntityBase& chest = Create("chest", {6, 0, 6});
    chest.GetData<ComponentRepairableData>()->SetIsRepaired(false);
    update("0.1");
    chest.GetData<ComponentRepairableData>()->SetIsRepaired(true);
    update("0.2");
    chest.ViewObjectDestroy();
    update("0.1");
    EXPECT_TRUE(Entities().GetEntity("frosty"));
    // The last update still waits for the chest, so its view alone, without another update,
    // removes him.
    chest.ViewObjectCreate();
    EXPECT_FALSE(Entities().GetEntity("frosty"));
}

}
