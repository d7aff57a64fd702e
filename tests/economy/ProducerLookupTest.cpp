/*
 * Checks how ComponentJobQueue tells who makes an item, what a kind makes, who uses an item up,
 * and whether the local player can have it made right now. The first answers come from the recipes
 * of the kinds or from an authored table, the last one from the entities the player has. Kinds and
 * tables are written before StartPlayer; entities are then created, changed or destroyed to move
 * the answer between Unavailable and Available. The last test turns to the recipes themselves,
 * which entities and copies must not share with their kind.
 */
#include "economy/production/ComponentJobQueueData.h"
#include "economy/production/ExComponentJobQueue.h"
#include "engine/object/Fields.h"
#include "state/entities/IUnlockable.h"
#include "state/items/ItemData.h"
#include "state/items/ItemDescription.h"
#include "support/EntityTest.h"

using testing::ElementsAre;
using testing::IsEmpty;
using enum ComponentJobQueue::ProduceableResult;

namespace lookup {

// A producer that does not count as repaired until its state is IDLE, which lets a test switch
// oldOven from Unavailable to Available.
class Ruin : public EntityBase, public IUnlockable {
    OBJECT(Ruin, EntityBase)
public:
    int GetUnlockLevel() const override { return 1; }
    bool IsRepaired() const override { return CurrentEntityState() == EntityState::IDLE; }
    ItemList GetPrice() const override { return {}; }
};
FIELDS(Ruin)

}

namespace {

class ProducerLookup : public EntityTest {
protected:
    ProducerLookup() {
        loaf = ItemKind("loaf");
        crumb = ItemKind("crumb");
        EntityKind("stone", "{}");
        // Loaf is listed twice, yet the lookups must name it and its oven once. The crumb recipe
        // with time -1 must not make the oven a producer of crumb.
        EntityKind("oldOven", R"({ "behaviour": "lookup::Ruin", "components": { "JOB": { "RecipeList": [
            { "Item": "loaf", "Time": 5, "Components": { "crumb": 2 } }, { "Item": "crumb", "Time": -1 },
            { "Item": "loaf", "Time": 9 } ] } } })");
        EntityKind("newOven", R"({ "components": { "JOB": { "RecipeList": [ { "Item": "loaf" } ] } } })");
    }

    static ComponentJobQueue& Registry() { return ComponentJobQueue::Instance(); }
    // A count of 0 is enough to reach the item's data, and the tests compare the pointer itself.
    static ItemData* Goods(int id) { return Item(id, 0).Data(); }
    static auto Produceable(int id) { return Registry().IsProduceable(Goods(id)); }

    int loaf, crumb;
};

// Asks from inside an event, while the creation or destruction is still under way, and keeps the
// answers in order.
class Asker : public Object {
public:
    void Ask() { answers.push_back(ComponentJobQueue::Instance().IsProduceable(item)); }
    ItemData* item = nullptr;
    std::vector<ComponentJobQueue::ProduceableResult> answers;
};

}

TEST_F(ProducerLookup, KnowsWhoMakesWhatButForRecipesWithANegativeTime) {
    StartPlayer();
    EXPECT_THAT(Registry().GetProducers(loaf), ElementsAre(&Kind("oldOven"), &Kind("newOven")));
    EXPECT_THAT(Registry().GetProduced(Kind("oldOven").id), ElementsAre(Goods(loaf)));
    EXPECT_THAT(Registry().GetProduced(Kind("stone").id), IsEmpty());
    EXPECT_THAT(Registry().GetProduced(-1), IsEmpty());
    EXPECT_EQ(Registry().GetProducer(crumb), nullptr);
    // Crumb is still an ingredient of the loaf, so it has a user without having a producer.
    EXPECT_THAT(Registry().GetUsers(crumb), ElementsAre(&Kind("oldOven")));
    EXPECT_EQ(Produceable(crumb), Unknown);
    EXPECT_EQ(Produceable(-1), Unknown);

    const DatabaseEntry* named = nullptr;
    // Two kinds make loaf; the one named as its parent is the first of them.
    ItemDescription::GetParentEntry.ForEach([&](const DatabaseEntry* entry) { named = entry; }, loaf);
    EXPECT_EQ(named, &Kind("oldOven"));
}

TEST_F(ProducerLookup, WhatIsAuthoredHoldsEvenWhenEmpty) {
    // An authored entry replaces what the recipes would give: the empty list hides both ovens, and
    // stone becomes a producer although it has no recipe.
    Data("components/ComponentJobQueue.json", R"({ "producers": { "loaf": [], "crumb": ["stone"] } })");
    StartPlayer();
    EXPECT_THAT(Registry().GetProducers(loaf), IsEmpty());
    EXPECT_EQ(Registry().GetProducer(crumb), &Kind("stone"));
}

TEST_F(ProducerLookup, OnlyWorkingProducersOfTheLocalPlayerCount) {
    StartPlayer();
    EntityBase& ruin = Create("oldOven");
    EXPECT_EQ(Produceable(loaf), Unavailable);
    ruin.StateChange(EntityState::IDLE);
    EXPECT_EQ(Produceable(loaf), Available);
    SaveAndReload();
    EXPECT_EQ(Produceable(loaf), Available);
    // Looked up again, because ruin refers to the entity from before the reload.
    Find("oldOven").Destroy();
    EXPECT_EQ(Produceable(loaf), Unavailable);

    VisitFriend();
    // This oven needs no repair and would count at once at home, but it stands at the friend's.
    Create("newOven");
    EXPECT_EQ(Produceable(loaf), Unavailable);
}

TEST_F(ProducerLookup, InsideTheirEventsANewEntityCountsAndADestroyedOneDoesNot) {
    StartPlayer();
    Asker asker;
    // Set before subscribing, since Ask passes it on at the very first event.
    asker.item = Goods(loaf);
    EntityBase::OnEntityCreate.Add<&Asker::Ask>(&asker);
    EntityBase::OnEntityDestroy.Add<&Asker::Ask>(&asker);
    Create("newOven").Destroy();
    asker.Ask();
    EXPECT_THAT(asker.answers, ElementsAre(Available, Unavailable, Unavailable));
}

TEST_F(ProducerLookup, AnEntityAndACopyHaveRecipesOfTheirOwn) {
    StartPlayer();
    const ItemCraftData& authored = *ExComponentJobQueue::GetRecipe(&Kind("oldOven"), Goods(loaf));
    ItemCraftData copy(authored);
    // GetRecipe picks the first loaf recipe, the one with time 5 and not 9. If the copy or the
    // entity shared its Item or Components with the kind, the authored counts of 1 and 2 checked
    // below would turn into 8.
    for (ItemCraftData* recipe : {&copy, ExComponentJobQueue::GetRecipe(&Create("oldOven"), Goods(loaf))}) {
        EXPECT_EQ(recipe->Time, 5);
        recipe->Item.SetCount(8);
        recipe->Components.at(0).SetCount(8);
    }
    EXPECT_EQ(authored.Item.Count(), 1);
    EXPECT_EQ(authored.Components[0].Count(), 2);
    EXPECT_EQ(ExComponentJobQueue::GetRecipe(&Kind("stone"), Goods(loaf)), nullptr);
}
