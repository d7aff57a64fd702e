/*
 * Does the work of the farm: gathers what is ready, sows, feeds, fills the queues of the makers
 * and spends magic on long jobs. Sow and StartJobs give each possible recipe a worth and start the
 * best one, with goods owed to quests far above all others. A worth of 0 is never chosen. After
 * each start needs is told what to expect.
 */
#include "play/simulated/FarmWork.h"

#include "economy/pricing/GamePricing.h"
#include "economy/production/ComponentJobQueueData.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/producers/EntityFarm.h"
#include "entities/producers/EntityMovingProducer.h"
#include "entities/producers/EntityYard.h"
#include "play/simulated/Knowledge.h"
#include "state/items/ItemDatabase.h"

namespace Simulated {

// Serves twice in Sow: as the surplus up to which a crop is still sown, and as the room that must
// be free in its storage.
static constexpr double SmallStore = 12;

static bool IsField(const EntityBase& entity) { return dynamic_cast<const EntityFarm*>(&entity); }

void FarmWork::Collect() {
    for (const Ref<EntityProducer>& producer : All<EntityProducer>()) {
        if (!producer || !producer->IsReady()) continue;
        // A first recipe without components marks what yields by itself, such as rent. A field is
        // recognised first, so its own recipes don't matter here.
        const bool isField = IsField(*producer), isHouse = producer->Jobs()->RecipeList[0]->Components.empty();
        Do(isField   ? "harvest"
           : isHouse ? "collect rent and fruit"
                     : "collect goods",
           isField ? 0.5 : 1.5, [&] { return producer->TryCollect(); });
    }
    for (const Ref<EntityAnimal>& animal : All<EntityAnimal>())
        if (animal && animal->Jobs()->GotDrop())
            Do("gather from animals", 0.6, [&] { return animal->Jobs()->ClaimDropAll({.onlyAll = true}); });
    for (const Ref<EntityPlant>& plant : All<EntityPlant>())
        if (plant && plant->GotDrop())
            Do("pick from fruit plants", 1, [&] { return plant->Jobs()->ClaimDropAll({.onlyAll = true}); });
}

void FarmWork::Sow() {
    for (const Ref<EntityFarm>& field : All<EntityFarm>()) {
        if (!field->IsIdle()) continue;
        const ItemCraftData* chosen = nullptr;
        double urgency = 0;
        for (const ItemCraftData* recipe : field->Jobs()->RecipeList) {
            if (recipe->Level > Level() || !field->CanStart(recipe)) continue;
            // Without a need he sows the slowest, up to a small store of each.
            const double lacking = needs.Lacking(recipe->Item.Id());
            const bool isForStore = lacking > -SmallStore && Items().GetStorage(recipe->Item.Id()).Room() > SmallStore;
            // A crop that no quest waits for may be sown only if its seeds can be spared from the
            // quests.
            const double owed = needs.LackingForQuests(recipe->Item.Id());
            // The seeds are of the same kind.
            if (owed <= 0 && !needs.CanSpareFromQuests(recipe->Components)) continue;
            // The large numbers keep the tiers apart: a crop with 2 owed to quests gets
            // 1000000002, one lacking 50 gets 1000050, and one merely for the store gets its time,
            // say 600. So a need always beats a long growing time.
            const double worth = owed > 0 ? 1e9 + owed : lacking > 0 ? 1e6 + lacking : isForStore ? recipe->Time : 0;
            if (worth <= urgency) continue;
            chosen = recipe;
            urgency = worth;
        }
        if (chosen && Do("sow", 0.5, [&] { return field->StartJob(chosen); })) needs.Expect(chosen->Item);
    }
}

void FarmWork::FeedAnimals() {
    for (const Ref<EntityAnimal>& animal : All<EntityAnimal>()) {
        if (!animal || animal->Jobs()->GotJob() || animal->Jobs()->GotDrop()) continue;
        const ItemCraftData& recipe = *animal->Jobs()->RecipeList[0];
        // The feed is taken first, and the job is added only if all of it was there.
        Do("feed animals", 0.6,
           [&] { return Items().RemoveItems(recipe.Components) && animal->Jobs()->AddJob(recipe); });
    }
}

void FarmWork::StartJobs() {
    for (const Ref<EntityProducer>& maker : All<EntityProducer>()) {
        if (!maker || IsField(*maker)) continue;
        auto isOwed = [this](const ItemCraftData* recipe) {
            return recipe->Level <= Level() && needs.LackingForQuests(recipe->Item.Id()) > 0;
        };
        // Goes on filling the queue until it is full or nothing worth starting is left. The maker
        // is checked again each time, as a deed may have removed it.
        while (maker && !maker->Jobs()->IsFull()) {
            const ItemCraftData* chosen = nullptr;
            double best = 0;
            // What a quest waits for finds a free place as soon as its parts are there.
            const bool keepsPlace = maker->Jobs()->GotJob() && std::ranges::any_of(maker->Jobs()->RecipeList, isOwed);
            for (const ItemCraftData* recipe : maker->Jobs()->RecipeList) {
                if (recipe->Level > Level() || recipe->Components.empty() || !maker->CanStart(recipe)) continue;
                // A shop's goods must not be those that somebody has ordered.
                const bool isSale = recipe->Item.Id() == Item::CoinID();
                // A building that an open task asks to work may sell even what is not to spare.
                if (isSale && !needs.CanSpare(recipe->Components) && !IsAskedToWork(*maker)) continue;
                // A busy maker with some owed recipe takes no other goods, so that its free places
                // wait for the owed ones. An idle maker may take them, provided that their parts
                // are not meant for quests.
                if (!isSale && !isOwed(recipe) && (keepsPlace || !needs.CanSpareFromQuests(recipe->Components)))
                    continue;
                const double price = recipe->Item.Data()->BasicPrice;
                // Goods that are not lacking get 0 and are left out. A lacking one counts by its
                // price, say 30, and an owed one of price 5 gets 1000005. A sale gets 1, so it
                // mostly fills places for which nothing is needed.
                const double worth = isSale                                  ? 1
                                     : needs.Lacking(recipe->Item.Id()) <= 0 ? 0
                                     : isOwed(recipe)                        ? 1e6 + price
                                                                             : price;
                if (worth <= best) continue;
                chosen = recipe;
                best = worth;
            }
            const bool isSale = chosen && chosen->Item.Id() == Item::CoinID();
            auto start = [&] { return maker->StartJob(chosen); };
            // Leaving the loop on a failed start matters, as the same recipe would otherwise be
            // chosen again without end.
            if (!chosen || !Do(isSale ? "sell in shops" : "make goods", 2, start)) break;
            needs.Expect(chosen->Item);
            // Takes one job per visit, however many places are free.
            if (dynamic_cast<EntityMovingProducer*>(maker.Get())) break;
        }
    }
}

void FarmWork::Hurry() {
    const ItemData* magic = ItemDatabase::Instance()["tap_magic"];
    // The longest job is sought anew for each tap, since the last tap may have made another one
    // the longest. It ends when the magic is used up or no job is running.
    while (Items().CanRemoveItem(magic->id, 1)) {
        EntityJob* longest = nullptr;
        ComponentJobQueueData* busiest = nullptr;
        for (ComponentJobQueueData* queue : Queues())
            if (EntityJob* job = queue->GetCurrentJob(); job && (!longest || job->Timer() > longest->Timer()))
                longest = job, busiest = queue;
        if (!longest || !Do("hurry with magic", 0.3, [&] {
                busiest->SpeedUpSeconds(GamePricing::TapSpeedUpTime(std::max(longest->Length(), longest->Timer()),
                                                                    &busiest->Entity()->GetEntityData()));
                return Items().RemoveItem(magic->id, 1);
            }))
            return;
    }
}

}
