/*
 * Works out how many of each item the player wants, by adding up quests, orders, seeds, feed,
 * tools and goods for sale. Plan clears the tallies, counts what is already on its way and then
 * calls Want, which goes on to the ingredients of whatever has to be made. Each call sees the sums
 * left by those before it, so the order of the steps in Plan affects the result. Questions such as
 * Lacking or MayFill are answered from these tallies and the stock of the moment.
 */
#include "play/simulated/Needs.h"

#include "economy/production/ComponentJobQueueData.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/producers/EntityFarm.h"
#include "entities/producers/EntityMovingProducer.h"
#include "entities/producers/EntityYard.h"
#include "game_economy/mine/EntityMine.h"
#include "game_economy/mine/ToolLogic.h"
#include "game_steps/objectives/QuestLogicCollect.h"
#include "game_steps/objectives/QuestLogicCompleteTasks.h"
#include "game_steps/objectives/QuestLogicQuestsComplete.h"
#include "game_steps/objectives/QuestLogicUseRecipe.h"
#include "game_steps/tourists/QuestLogicTouristSend.h"
#include "play/simulated/Knowledge.h"
#include "quests/ITaskUser.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/TaskDatabase.h"
#include "side_features/roulette/EntityCasino.h"
#include "state/items/ItemDatabase.h"
#include "tourists/tourists/EntityTourist.h"

namespace Simulated {

namespace {

// One entity of the kind is enough, as long as it needs no repair and isn't a dead plant.
bool HasWorking(const EntityData& kind) {
    return std::ranges::any_of(Farm().GetEntities(&kind), [](const EntityBase* entity) {
        const auto* plant = dynamic_cast<const EntityPlant*>(entity);
        return !NeedsRepair(*entity) && !(plant && plant->IsDead());
    });
}

// An entity that still needs repair offers no orders, whatever its list holds.
std::vector<SharedOrder> OpenOrders() {
    std::vector<SharedOrder> open;
    for (EntityBase* entity : Farm().GetEntities())
        if (auto* source = dynamic_cast<ITaskUser*>(entity); source && !NeedsRepair(*entity))
            for (const SharedOrder& order : source->GetTasks())
                if (order && !order->IsComplete()) open.push_back(order);
    return open;
}

// A task fits an order in one of three ways: it wants tourists sent and a tourist on the farm
// holds this very order, it names the order's owner, or it names the owner's category.
bool IsFor(const QuestLogic* task, const QuestInfo& order) {
    auto* kind = dynamic_cast<const QuestLogicCompleteTasks*>(task);
    auto* category = dynamic_cast<const QuestLogicQuestsComplete*>(task);
    // Only who has been served makes room for the next.
    const bool isGuest = dynamic_cast<const QuestLogicTouristSend*>(task) &&
                         std::ranges::any_of(All<EntityTourist>(), [&](const EntityTourist* tourist) {
                             return tourist->Quest().get() == &order;
                         });
    return isGuest || (kind && kind->Target == order.Owner()) ||
           (category && category->Type == order.Owner()->Category());
}

bool IsForQuest(const QuestInfo& order) {
    return std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) { return IsFor(task, order); });
}

// An order for which NotEnought returns nothing is worth 0, and so comes first among its like when
// Plan sorts.
double WorthOfMissing(const SharedOrder& order) {
    double worth = 0;
    for (const Item& item : Items().NotEnought(QuestHelper::ToItems(order->Tasks)))
        worth += item.Data()->BasicPrice * item.Count();
    return worth;
}

}

static double CountIn(const std::map<int, double>& items, int id) {
    const auto found = items.find(id);
    return found == items.end() ? 0 : found->second;
}

double Needs::Wanted(int id) const { return CountIn(wanted, id); }
// Falls below zero when there is more than enough: with 10 wanted, 4 coming and 8 in stock it
// gives -2.
double Needs::Lacking(int id) const { return Wanted(id) - CountIn(coming, id) - Items().ItemCount(id); }
double Needs::LackingForQuests(int id) const {
    return CountIn(promised, id) - CountIn(coming, id) - Items().ItemCount(id);
}

// Goods may go if the rest still covers what is reserved: with 10 in stock and 6 reserved, 4 may
// go but 5 may not. An item with nothing reserved passes whatever the stock, so this doesn't tell
// whether he has the goods at all.
bool Needs::IsLeft(const Counts& reserved, const ItemList& goods) {
    return std::ranges::all_of(goods, [&](const Item& item) {
        const double kept = CountIn(reserved, item.Id());
        return kept <= 0 || Items().ItemCount(item.Id()) - item.Count() >= kept;
    });
}

// What a quest asks for is not for others.
bool Needs::MayFill(const QuestInfo& order) const {
    return IsForQuest(order) || CanSpareFromQuests(QuestHelper::ToItems(order.Tasks));
}

void Needs::Want(const Item& item, Purpose purpose) {
    // Only the growth of the shortage is passed on to the ingredients. With 3 in stock and nothing
    // wanted or coming, asking for 5 makes more 2, and asking for 5 again makes it 5.
    const double lackedBefore = std::max(Lacking(item.Id()), 0.0);
    wanted[item.Id()] += item.Count();
    if (purpose == Purpose::Quest) promised[item.Id()] += item.Count();
    const double more = std::max(Lacking(item.Id()), 0.0) - lackedBefore;
    // Without a new shortage there is no maker and thus no recipe, which ends the recursion.
    EntityData* maker = more > 0 ? ComponentJobQueue::Instance().GetProducer(item.Id()) : nullptr;
    // Spending tries to buy each kind in this list, so a maker that is missing only for the store
    // isn't noted.
    if (maker && purpose != Purpose::Store && !HasWorking(*maker) && std::ranges::count(missingMakers, maker) == 0)
        missingMakers.push_back(maker);
    const auto* queue = maker ? maker->GetData<ComponentJobQueueData>() : nullptr;
    const ItemCraftData* recipe = queue ? queue->GetRecipe(item.Id()) : nullptr;
    if (!recipe || EntityFarm::IsSeedCraft(recipe)) return;
    // One meal is enough for many finds.
    const double jobs = maker->BehavesAs<EntityMovingProducer>() ? 1 : std::ceil(more / recipe->Item.Count());
    // Jobs are whole: 5 more of an item made 2 at a time take 3 jobs, and so 3 times each
    // component. The purpose is handed down, so that the components of a quest's item are promised
    // to the quest as well.
    for (const Item& part : recipe->Components)
        if (part.Id() != Item::CoinID()) Want(Item(part.Id(), part.Count() * jobs), purpose);
}

void Needs::WantFor(const QuestLogic& task) {
    if (auto* collect = dynamic_cast<const QuestLogicCollect*>(&task)) {
        // What was gained before doesn't count.
        const bool isGain = collect->QuestKind == QuestLogicCollect::Kind::Collect;
        const Item& item = collect->Item;
        // Lacking subtracts the stock, so it is added here first: to gain 5 with 7 in stock, 12
        // must be wanted.
        Want(Item(item.Id(), item.Count() + (isGain ? Items().ItemCount(item.Id()) : 0)), Purpose::Quest);
    } else if (auto* recipe = dynamic_cast<const QuestLogicUseRecipe*>(&task)) {
        Want(Item(recipe->Item->id, recipe->Count + Items().ItemCount(recipe->Item->id)), Purpose::Quest);
    }
}

// Needs at least one EntityFarm, since at(0) throws without one.
void Needs::Plan(const ItemList& savingFor) {
    wanted.clear();
    promised.clear();
    coming.clear();
    missingMakers.clear();
    // This must be known before the first Want, which would else ask for the ingredients of goods
    // that are already being made.
    for (const ComponentJobQueueData* queue : Queues()) {
        for (const EntityJob* job : queue->GetJobs()) coming[job->ID()] += job->GetCount();
        for (const EntityDrop* drop : queue->GetDrop()) coming[drop->ID()] += drop->GetCount();
    }
    // Seeds, and feed for a round.
    for (const ItemCraftData* recipe : All<EntityFarm>().at(0)->Jobs()->RecipeList)
        if (recipe->Level <= Level()) Want(Item(recipe->Item.Id(), 4));
    for (const Ref<EntityAnimal>& animal : All<EntityAnimal>())
        for (const Item& feed : animal->Jobs()->RecipeList[0]->Components) Want(feed);

    // Quests come before orders, so that the stock is counted for them first and the shortage
    // falls to the later wants.
    for (const QuestLogic* task : OpenTasks()) WantFor(*task);
    // The orders that he is nearest to filling.
    constexpr size_t inMind = 8;
    std::vector<SharedOrder> orders = OpenOrders();
    // False sorts before true, so orders for a quest lead, and within each group the one with the
    // least worth missing.
    std::ranges::stable_sort(
        orders, {}, [](const SharedOrder& order) { return std::pair(!IsForQuest(*order), WorthOfMissing(order)); });
    if (orders.size() > inMind) orders.resize(inMind);
    std::vector<Ref<QuestLogic>> unserved = OpenTasks();
    // A task is struck off by the first order that fits it. Of two orders for the same task the
    // nearer gets Quest and the other only Order.
    for (const SharedOrder& order : orders) {
        // Of those that a quest counts, the nearest comes before everything else.
        const bool isNext = std::erase_if(unserved, [&](const QuestLogic* task) { return IsFor(task, *order); }) > 0;
        const Purpose purpose = isNext ? Purpose::Quest : IsForQuest(*order) ? Purpose::Order : Purpose::Store;
        for (const QuestTask& item : order->Tasks) Want(item, purpose);
    }

    for (const Ref<EntityMine>& mine : All<EntityMine>())
        for (Tool* tool : mine->Settings().Tools)
            if (mine->IsRepaired()) Want(Item(tool->ItemId(), 5));
    // Chips are made of gold, of which a quest asks for all that he has.
    for (const Ref<EntityCasino>& wheel : All<EntityCasino>())
        if (wheel->IsUsable() && !promised.contains(ItemDatabase::Instance()["gold"]->id)) Want(wheel->RollPrice());
    for (const Item& part : savingFor)
        if (part.Id() != Item::CoinID()) Want(part);
    for (const Ref<EntityProducer>& shop : All<EntityProducer>())
        if (IsAskedToWork(*shop) && shop->Jobs()->GotRecipe(Item::CoinID()))
            for (const Item& part : shop->Jobs()->GetRecipe(Item::CoinID())->Components) Want(part, Purpose::Quest);
    // Copied before the goods for sale are added, so that CanSpare doesn't hold anything back for
    // them.
    ordered = wanted;
    // What his shops sell.
    for (const Ref<EntityProducer>& shop : All<EntityProducer>())
        for (const ItemCraftData* recipe : shop->Jobs()->RecipeList)
            if (recipe->Item.Id() == Item::CoinID() && recipe->Level <= Level() && !shop->Jobs()->GotJob())
                for (const Item& part : recipe->Components) Want(part);
}

}
