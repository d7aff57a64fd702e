/*
 * Checks the player's items: what fits into a storage, what is taken, what listeners hear, and
 * what survives a save. Wheat and corn share the silo, which holds 100 at first, while bread has
 * another storage. Listeners add a line to heard, and Heard empties it, so each check sees what
 * was told since the last. Adding changes the counts at once, whereas the display event can be
 * held back between EffectDelayBegin and EffectDelayEnd.
 */
#include "engine/object/Fields.h"
#include "state/Notebook.h"
#include "support/PlayerTest.h"

using enum ProcessMethod;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;

std::vector<std::string> Heard() { return std::exchange(heard, {}); }
std::string Told(int id, double count) { return Format("{0} {1}", count, Item(id, 0).Name()); }
std::vector<std::string> Told(const ItemList& items) {
    std::vector<std::string> texts;
    for (const Item& item : items) texts.push_back(Told(item.Id(), item.Count()));
    return texts;
}
void NoteChange(int id, double count) { heard.push_back("changed " + Told(id, count)); }
void NoteShown(Player&, int id, double count, SceneObject*, DisplayType, bool first) {
    heard.push_back((first ? "first " : "shown ") + Told(id, count));
}
void NoteStorage(ItemStorage& storage) { heard.push_back(storage.StorageName()); }
// Adds items from within an update. The gem it adds raises the event again but does not match the
// condition, so the nesting ends there.
void RewardExperience(int id, double, SceneObject*) {
    if (id == Item::ExperienceID()) PlayerItems::Current()->AddItem(Item::GemID(), 1, nullptr, NoCheck);
}

class Storages : public PlayerTest {
protected:
    // Initialised before SetUp starts the player, so the kinds are in the table by then.
    int wheat = ItemKind("wheat", "crops"), corn = ItemKind("corn", "crops"), bread = ItemKind("bread");
    void SetUp() override { StartPlayer(); }

    static ItemStorage& Silo() { return Items().GetStorage("silo"); }
    static Owned<UpgradeableValue> Definition(std::string_view json) {
        auto value = Make<UpgradeableValue>();
        DataReader().ReadObject(*value, JsonValue::FromAuthored(json, "test"));
        return value;
    }
};
using NewProfile = PlayerTest;

}

TEST_F(Storages, AnAdditionMeetsAFullStorageByItsMethod) {
    struct Case {
        double held, added;
        ProcessMethod method;
        bool fits, accepted;
        double after;
    };
    // A count is rounded half to even before it is added: 0.5 becomes 0, 2.5 becomes 2 and 3.5
    // becomes 4, so 98 + 2.5 just fits. Truncate fills what room there is (90 + 11 adds 10) but
    // refuses when there is none, and NoCheck goes past the limit.
    for (Case c : {Case{90, 10, Reject, true, true, 10},
                   {90, 11, Reject, false, false, 0},
                   {90, 11, Truncate, false, true, 10},
                   {100, 1, Truncate, false, false, 0},
                   {100, 11, NoCheck, true, true, 11},
                   {120, 0.5, Reject, true, true, 0},
                   {98, 2.5, Reject, true, true, 2},
                   {0, 3.5, Reject, true, true, 4}}) {
        SCOPED_TRACE(Format("{0} + {1}, {2}", c.held, c.added, c.method));
        Items().RemoveItems(Silo().GetItems());
        Give("corn", c.held);
        EXPECT_EQ(Items().CanAddItem(wheat, c.added, c.method), c.fits);
        EXPECT_EQ(Items().AddItem(wheat, c.added, nullptr, c.method), c.accepted);
        EXPECT_EQ(Count("wheat"), c.after);
    }
    // Coins have no storage limit, even for Reject.
    EXPECT_TRUE(Items().AddItem(Item::CoinID(), 1e12, nullptr, Reject));
}

TEST_F(Storages, NonsenseChangesNothing) {
    Give("wheat", 5);
    Items().ItemsUpdatedEvent.Add<&NoteChange>();
    EXPECT_FALSE(Items().AddItem(-1, 1, nullptr, NoCheck));
    EXPECT_TRUE(TookOneError("Item with ID -1 is out of bounds"));
    for (double count : {-1.0, double(NAN), double(INFINITY)}) {
        EXPECT_FALSE(Items().AddItem(wheat, count, nullptr, NoCheck));
        EXPECT_TRUE(TookOneError("Can't add"));
        // Removing a negative count reports success yet changes nothing; NaN and infinity are
        // refused.
        EXPECT_EQ(Items().RemoveItem(wheat, count), count < 0);
    }
    EXPECT_FALSE(Items().AddItem(nullptr, nullptr, NoCheck) || Items().RemoveItem(nullptr));
    EXPECT_FALSE(Items().RemoveItems({Item(wheat, -3), Item(wheat, 6)}));
    EXPECT_EQ(Count("wheat"), 5);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(Storages, ListsGoInAndOutWholeOrNotAtAll) {
    ItemStorage::OnUpgradeRequested.Clear();
    ItemStorage::OnUpgradeRequested.Add<&NoteStorage>();
    // 60 + 41 is 101, one more than the silo holds. The list is refused as a whole even with
    // Truncate, so the bread stays out as well.
    ItemList harvest{Item(bread, 5), Item(wheat, 60), nullptr, Item(corn, 41)};
    EXPECT_FALSE(Items().AddItems(harvest, nullptr, Truncate));
    EXPECT_EQ(Count("bread"), 0);
    Items().StorageRequestUpgrade(harvest);
    harvest.back().SetCount(40);
    // At 60 + 40 = 100 all fits, so the silo is not named a second time.
    Items().StorageRequestUpgrade(harvest);
    EXPECT_THAT(Heard(), ElementsAre("silo"));
    EXPECT_TRUE(Items().AddItems(harvest, nullptr, Reject));

    ItemList price{Item(wheat, 40), Item(bread, 5), Item(wheat, 30), Item(wheat, 2)};
    // The entries draw on the same 60 wheat in turn: 40 leaves 20, so 30 lacks 10, and the last 2
    // are lacking altogether.
    EXPECT_THAT(Told(Items().NotEnought(price)), ElementsAre("10 wheat", "2 wheat"));
    EXPECT_FALSE(Items().RemoveItems(price));
    EXPECT_EQ(Silo().CurrentAmount(), 100);
    // The two are added up to 5 first; rounded one by one they would be 2 and 4, more than there
    // is.
    EXPECT_TRUE(Items().RemoveItems({Item(bread, 1.5), Item(bread, 3.5)}));
    EXPECT_EQ(Count("bread"), 0);

    ItemList merged;
    EXPECT_THAT(Told(PlayerItems::AddItemsToListWithoutDuplicates(price, merged)), ElementsAre("72 wheat", "5 bread"));
    // Merging 40 + 30 + 2 into 72 must not change the stacks of the list it read.
    EXPECT_EQ(price[0].Count(), 40);
}

TEST_F(Storages, ANestedChangeIsToldFirstAndAKindIsNewOnlyOnce) {
    PlayerItems::OnGlobalItemsUpdate.Add<&RewardExperience>();
    Items().ItemsUpdatedEvent.Add<&NoteChange>();
    PlayerItems::ItemUpdatedEventEndGlobal.Add<&NoteShown>();
    Give("experience", 2);
    // The gem is added while the experience is still being announced, so both of its lines come
    // first.
    EXPECT_THAT(Heard(), ElementsAre("changed 1 gems", "first 1 gems", "changed 2 experience", "first 2 experience"));

    // Takes the last gem away, so that the kind can be known after the reload only by being
    // remembered.
    Items().RemoveItem(Item::GemID(), 1);
    SaveAndReload();
    Give("gems", 3);
    EXPECT_THAT(Heard(), ElementsAre("changed -1 gems", "shown -1 gems", "changed 3 gems", "shown 3 gems"));
}

TEST_F(Storages, BracketsHoldBackWhatIsShown) {
    PlayerItems::ItemUpdatedEventEndGlobal.Add<&NoteShown>();
    PlayerItems::EffectDelayBegin();
    Give("wheat", 1);
    PlayerItems::EffectDelayBegin();
    Give("corn", 2);
    // Ends the inner bracket and shows its corn after a second. The wheat belongs to the outer one
    // and stays hidden.
    PlayerItems::EffectDelayExecute(PlayerItems::EffectDelayEnd(), 1);
    EXPECT_EQ(Silo().CurrentAmount(), 3);
    RunFor(0.9);
    EXPECT_THAT(Heard(), IsEmpty());
    RunFor(2);
    EXPECT_THAT(Heard(), ElementsAre("first 2 corn"));

    PlayerItems::EffectDelayBegin();
    Give("bread", 3);
    RunFor(0.2);
    // The outer bracket has been open for 0.9 + 2 + 0.2 = 3.1 seconds and is released without an
    // end.
    EXPECT_THAT(Heard(), ElementsAre("first 1 wheat")) << "The outer one was forgotten";
    // The bread is handed back here and never passed to EffectDelayExecute, so it is not shown
    // later either.
    EXPECT_EQ(PlayerItems::EffectDelayEnd().size(), 1u);
    EXPECT_THAT(PlayerItems::EffectDelayEnd(), IsEmpty());
    RunFor(4);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(Storages, AnUpgradeCostsItsPriceUpToTheLastLevel) {
    Give("coins", 29);
    EXPECT_TRUE(Silo().TryUpgrade());
    // The first upgrade cost 10, and the 19 left do not pay for the second.
    EXPECT_FALSE(Silo().TryUpgrade());
    EXPECT_EQ(Count("coins"), 19);
    Give("coins", 1000);
    while (Silo().TryUpgrade()) {
    }
    Restart();
    EXPECT_EQ(Silo().MaxCapacity(), 250);
    // Of 19 + 1000 coins the remaining upgrades took 50.
    EXPECT_EQ(Count("coins"), 969);
    EXPECT_EQ(Items().GetStorage(bread).MaxCapacity(), 100);
}

TEST_F(Storages, AnotherSizeNeverShrinksItAndKeepsWhatWasPaid) {
    // This size gives 40, 80, 120 by level, and 120 is the first that is not below the present
    // 100.
    Silo().SetSize(Definition(R"({ "valueBase": 40, "valueIncrement": 40, "maxLevel": 9 })"));
    EXPECT_EQ(Silo().MaxCapacity(), 120);
    EXPECT_TRUE(Silo().TryUpgrade());
    EXPECT_EQ(Silo().MaxCapacity(), 160);
    // Back to its own size, where the one paid upgrade counts: 100 + 50.
    Silo().SetSize(nullptr);
    EXPECT_EQ(Silo().MaxCapacity(), 150);

    // Neither size ever reaches 150: the first does not grow, the second stays below 20 at each
    // level. The search for a level has to end all the same. The json delimiter is needed because
    // the formula contains a bracket followed by a quote.
    for (auto endless : {R"({ "valueBase": 10 })", R"json({ "formula": "20 - 1 / (LVL + 1)" })json"}) {
        Silo().SetSize(Definition(endless));
        SaveAndReload();
        EXPECT_EQ(Silo().MaxCapacity(), 150);
    }
}

TEST_F(Storages, WhatTheDataDoesNotKnowIsWrittenBack) {
    // Wheat lies in the wrong storage and in one that does not exist; both lots, 3 + 4, move to
    // the silo.
    LoadWith({{"it", Format(R"({"s":[{"n":"barn","i":[{"n":{0},"c":3}]},
        {"n":"cellar","l":4,"i":[{"n":{0},"c":4},{"n":99999,"c":8}]}]})",
                            wheat)}});
    EXPECT_EQ(Silo().CurrentAmount(), 7);
    EXPECT_EQ(Items().GetStorage("barn").CurrentAmount(), 0);
    Restart();
    // The unknown kind and the unknown storage with its level come back out as they were read.
    EXPECT_THAT(SavedSection("it").ToJson(), testing::AllOf(testing::HasSubstr(R"("i":[{"n":99999,"c":8.0}])"),
                                                            testing::HasSubstr(R"({"n":"cellar","l":4})")));
}

TEST_F(Storages, RequestsComeFromThePlayersSections) {
    Notebook::Current()->wanted = Item(wheat, 4);
    EXPECT_EQ(Items().GetItemRequested(wheat), 4);
    EXPECT_EQ(Items().GetItemRequested(corn), 0);
}

TEST_F(NewProfile, GetsItsStartItemsOnce) {
    // Has to be in place before the player starts, so this test uses a fixture that does not start
    // one in SetUp.
    Data("templates/sections/PlayerItems.json",
         R"({ "parts": [ { "is": "PlayerItems", "startItems": [ { "item": "coins", "count": 50 } ] } ] })");
    StartPlayer();
    // Spends everything, so a second gift after the restart would show.
    EXPECT_TRUE(Items().RemoveItem(Item::CoinID(), 50));
    Restart();
    EXPECT_EQ(Count("coins"), 0);
}
