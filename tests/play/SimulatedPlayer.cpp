/*
 * Plays the farm by itself through calls to the game's own objects and notes how long each level
 * takes. PlayUntil repeats PlayRound, and a round tries the kinds of deeds in a fixed order. A
 * deed goes through Do, which books its gains and lets its time pass in Pass, where the frames run
 * and new items, quests and levels are noted. PlanNeeds fills wanted, coming, urgent and ordered,
 * by which he later sows, makes, sells and serves. Spend leaves in savingFor what he can't pay
 * yet, and Table prints the result.
 */
#include "play/SimulatedPlayer.h"

#include "economy/experience/PlayerExperience.h"
#include "economy/pricing/GamePricing.h"
#include "economy/producers/EntityFarm.h"
#include "economy/producers/EntityYard.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ComponentShopData.h"
#include "economy/shop/EntityBuildData.h"
#include "economy/shop/ExShop.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Clock.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/collectables/QuestLogicDestroyObject.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/EntityRepairable.h"
#include "game_economy/board/EntityBoard.h"
#include "game_economy/mine/EntityMine.h"
#include "game_economy/mine/ToolLogic.h"
#include "game_economy/trader/EntityTrader.h"
#include "game_steps/achievements/AchievementManager.h"
#include "game_steps/objectives/QuestLogicBuild.h"
#include "game_steps/objectives/QuestLogicBuyArea.h"
#include "game_steps/objectives/QuestLogicCollect.h"
#include "game_steps/objectives/QuestLogicCompleteTasks.h"
#include "game_steps/objectives/QuestLogicDoJob.h"
#include "game_steps/objectives/QuestLogicExtendStorage.h"
#include "game_steps/objectives/QuestLogicQuestsComplete.h"
#include "game_steps/objectives/QuestLogicUseRecipe.h"
#include "game_steps/repair/QuestLogicRepair.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/TaskDatabase.h"
#include "seasonal/entities/EntityMovingProducer.h"
#include "seasonal/tree/EntityChristmasTree.h"
#include "seasonal/winter/EntityGrot.h"
#include "side_features/daily/EntityDaily.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "side_features/interiors/InteriorController.h"
#include "side_features/pet/EntityTamagochi.h"
#include "side_features/roulette/CasinoController.h"
#include "side_features/roulette/EntityCasino.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "tourists/clickers/ClickerObject.h"
#include "tourists/tourists/EntityAttraction.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "town/roads/Path.h"
#include "ui/windows/GUIManager.h"
#include "world/areas/AreaManager.h"
#include "world/objects/VCRepositionEntities.h"

namespace {

// Times are in seconds, while SmallStore is a number of items.
constexpr double Minute = 60, Hour = 3600, SmallStore = 12;
// Seconds to look for the next thing. The first sowing of 0.5 takes 1.1, further ones right after
// it take 0.5 each. A deed of a second or more has the glance added even when it is repeated.
constexpr double Glance = 0.6;

PlayerItems& Items() { return *PlayerItems::Current(); }
PlayerEntities& Farm() { return *PlayerEntities::Current(); }
int Level() { return Player::Current()->Level(); }
double Coins() { return Items().ItemCount(Item::CoinID()); }
double Gems() { return Items().ItemCount(Item::GemID()); }

// Also what he has gathered in the levels that are behind him.
double AllExperience() {
    // Without the levels behind him, a deed that lifts him to the next level would seem to cost
    // experience.
    return PlayerExperience::ExpBetweenLevels(1, Level()) + Items().ItemCount(Item::ExperienceID());
}

double CountIn(const ItemList& items, int id) {
    // The same item may stand in a list more than once, so the counts are added up.
    double count = 0;
    for (const Item& item : items)
        if (item.Id() == id) count += item.Count();
    return count;
}

// A copy: what he does changes the farm.
template <class T, class... Test> std::vector<Ref<T>> All(Test... test) {
    // Refs rather than plain pointers, since a deed runs frames in which an entity further on may
    // vanish. Loops where this can happen check for null.
    std::vector<Ref<T>> found;
    for (T* each : Farm().GetEntities<T>(test...)) found.push_back(each);
    return found;
}

std::string CategoryOf(const EntityData& kind) { return EntityDatabase::Instance().GetCategoryName(kind.Category()); }

// Of what is only to be looked at, he has one of each kind. Roads are laid elsewhere.
bool HasEnough(const EntityData& kind) {
    const std::string category = CategoryOf(kind);
    return category == "roads" || (category == "decorations" && Farm().CountOf(&kind) > 0);
}

bool NeedsRepair(const EntityBase& entity) {
    // There are two ways to be broken, by a component or by the IUnlockable interface, and either
    // is enough.
    const auto* repair = entity.GetData<ComponentRepairableData>();
    if (repair && repair->NeedsRepair()) return true;
    const auto* unlockable = dynamic_cast<const IUnlockable*>(&entity);
    return unlockable && !unlockable->IsRepaired();
}

bool HasWorking(const EntityData& kind) {
    // Also false when he has none. A ruin or a withered plant makes nothing, so it doesn't count
    // as a maker.
    return std::ranges::any_of(Farm().GetEntities(&kind), [](const EntityBase* entity) {
        const auto* plant = dynamic_cast<const EntityPlant*>(entity);
        return !NeedsRepair(*entity) && !(plant && plant->IsDead());
    });
}

bool IsField(const EntityBase& entity) { return dynamic_cast<const EntityFarm*>(&entity); }

// All queues that make goods.
std::vector<ComponentJobQueueData*> Queues() {
    // A building site has a queue too, but it makes no goods and is left out.
    std::vector<ComponentJobQueueData*> queues;
    for (EntityBase* entity : Farm().GetEntities())
        if (auto* queue = entity->GetData<ComponentJobQueueData>(); queue && !dynamic_cast<EntityBuilder*>(entity))
            queues.push_back(queue);
    return queues;
}

// From any entity that hands out tasks, unless it is in ruins. Empty slots and finished orders are
// passed over.
std::vector<SharedOrder> OpenOrders() {
    std::vector<SharedOrder> open;
    for (EntityBase* entity : Farm().GetEntities())
        if (auto* source = dynamic_cast<ITaskUser*>(entity); source && !NeedsRepair(*entity))
            for (const SharedOrder& order : source->GetTasks())
                if (order && !order->IsComplete()) open.push_back(order);
    return open;
}

// Of the quests that run.
std::vector<Ref<QuestLogic>> OpenTasks() {
    // Just the active stage of a quest has tasks that can be worked on. The list holds Refs,
    // because a deed may end a quest while the caller still goes through it.
    std::vector<Ref<QuestLogic>> open;
    for (const QuestActionsOrder* quest : QuestManager::Current()->ActiveQuests())
        if (const QuestActions* stage = quest->Active())
            std::ranges::copy_if(stage->logic, std::back_inserter(open),
                                 [](const QuestLogic* task) { return !task->IsComplete(); });
    return open;
}

// Compares the kind and not the single building, so if a quest names the kind, each building of it
// is meant.
bool IsAskedToWork(const EntityBase& building) {
    return std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) {
        auto* work = dynamic_cast<const QuestLogicDoJob*>(task);
        return work && work->Obj() && work->Obj()->EntityType == &building.GetEntityData();
    });
}

bool IsForQuest(const QuestInfo& order) {
    // A quest can ask for orders of one kind of customer or of a whole category, so the owner is
    // compared in both ways.
    return std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) {
        auto* kind = dynamic_cast<const QuestLogicCompleteTasks*>(task);
        auto* category = dynamic_cast<const QuestLogicQuestsComplete*>(task);
        return (kind && kind->Target == order.Owner()) || (category && category->Type == order.Owner()->Category());
    });
}

// The basic price of what he hasn't got yet: two missing at 10 and one at 30 make 50. An order
// that he can fill is worth 0 and so sorts first.
double WorthOfMissing(const SharedOrder& order) {
    double worth = 0;
    for (const Item& item : Items().NotEnought(QuestHelper::ToItems(order->Tasks)))
        worth += item.Data()->BasicPrice * item.Count();
    return worth;
}

}

// Time

void SimulatedPlayer::Pass(double seconds) {
    // Time at the game. The pauses between sessions are added to passed alone, in PlayUntil. What
    // is too short for a frame waits in unspent.
    played += seconds;
    passed += seconds;
    unspent += seconds;
    // Frames last from one to two seconds: 5 runs as 2, 2 and 1, while of 2.5 the last half second
    // is kept for the next call.
    for (; unspent >= 1; unspent -= std::min(unspent, 2.0)) FrameLoop::Run(std::min(unspent, 2.0));
    // Closing one window can bring up the next, so this goes on until none is open. These frames
    // are not booked as played.
    while (GUIManager::AnyWindowsOpened(false)) {
        GUIManager::CloseAllWindows(true);
        FrameLoop::Run(0.3);
    }
    // No quest runs and none waits to be accepted, so he has nothing to aim for.
    if (QuestManager::Current()->ActiveQuests().empty() && !QuestManager::Current()->QuestPending())
        aimlessInLevel += seconds;
    // After the frames, so that what they brought is noted as well.
    NoteItems();
    NoteQuests();
    NoteLevels();
}

bool SimulatedPlayer::Do(std::string_view what, double seconds, const std::function<bool()>& deed) {
    // Taken right around the deed: what the following frames bring is not put to its account. What
    // a deed costs is booked as a negative gain. A deed that fails takes no time and is not
    // booked, so a caller can use Do as the condition of a loop.
    const double experience = AllExperience(), coins = Coins(), gems = Gems();
    if (!deed()) return false;
    Gains& gains = deeds[std::string(what)];
    // A deed done for the first time is listed with the next level that is reported.
    if (gains.Times++ == 0) firsts.emplace_back(what);
    gains.Seconds += seconds;
    gains.Experience += AllExperience() - experience;
    gains.Coins += Coins() - coins;
    gains.Gems += Gems() - gems;
    // A value below 0 means that he is not idle.
    idleSince = -1;
    // By this PlayUntil sees whether a round has achieved anything.
    ++deedsDone;
    // He looks for what comes next, but not within a sweep.
    Pass(seconds + (std::exchange(lastDeed, what) == what && seconds < 1 ? 0 : Glance));
    return true;
}

void SimulatedPlayer::Rest() {
    // Until the next thing is ready, but he looks around now and then.
    double glance = 15;
    // The next job to finish sets the length, between 4 and 15: a timer of 7 gives 7, one of 2
    // gives 4, and without jobs it is 15.
    for (const ComponentJobQueueData* queue : Queues())
        if (queue->GotJob()) glance = std::min<double>(glance, queue->Timer());
    glance = std::max(glance, 4.0);
    // Set at the first rest of a row and kept through the following ones, so the longest idle time
    // spans them all.
    if (idleSince < 0) idleSince = played;
    Pass(glance);
    idleInLevel += glance;
    if (idleSince >= 0) longestIdle = std::max(longestIdle, played - idleSince);
}

void SimulatedPlayer::NoteItems() {
    // Compares with the count at the last call. A kind not seen before starts from 0, so what he
    // has at the beginning is noted as gained. A rise and a fall between two calls cancel out.
    for (const ItemData* kind : ItemDatabase::Instance()) {
        const double now = Items().ItemCount(kind->id), before = std::exchange(held[kind->id], now);
        if (now > before) gained.insert(kind->Name());
        if (now < before) used.insert(kind->Name());
    }
}

void SimulatedPlayer::NoteQuests() {
    const auto& running = QuestManager::Current()->ActiveQuests();
    // emplace keeps the first entry, so the time is that of the quest's beginning, however often
    // this runs.
    for (const QuestActionsOrder* quest : running) questsBegun.emplace(quest->OwnerQuest, played);
    // A quest that no longer runs is taken as done: it is reported with the level he has now and
    // the time since it began, and then forgotten.
    std::erase_if(questsBegun, [&](const auto& entry) {
        const auto& [quest, begun] = entry;
        if (std::ranges::any_of(running, [&](const QuestActionsOrder* each) { return each->OwnerQuest == quest; }))
            return false;
        quests.push_back({quest->Name(), quest->Level, Level(), played - begun});
        return true;
    });
}

void SimulatedPlayer::NoteLevels() {
    // The first report is for level 2, so the number of reports plus one is the last level
    // reported. A jump from 3 to 5 writes two reports, and a start at a higher level fills in
    // those below it.
    while (std::ssize(levels) + 1 < Level()) {
        // The deeds are copied as sums since the beginning, and Table takes the differences.
        // Firsts and aimless time are handed over and start again from nothing.
        levels.emplace_back(int(levels.size()) + 2, played, passed, Coins(), Gems(), idleInLevel, longestIdle,
                            std::exchange(aimlessInLevel, 0), std::exchange(firsts, {}), deeds);
        idleInLevel = longestIdle = 0;
    }
}

// May come back below the level, namely when PlayUntil gives up.
void SimulatedPlayer::PlayTo(int level) {
    PlayUntil([level] { return Level() >= level; });
}

bool SimulatedPlayer::PlayUntil(const std::function<bool()>& condition) {
    // Hours at the game without a single deed, after which there is no use in going on.
    constexpr double stuck = 3 * Hour;
    while (!condition()) {
        const int before = deedsDone;
        PlayRound();
        // Rests just when the whole round found nothing to do, for otherwise a deed may have made
        // the next one possible.
        if (deedsDone == before) Rest();
        if (idleSince >= 0 && played - idleSince > stuck) return false;
        // A session of 0 means that he plays on without pauses. The pause moves the game's clock
        // and adds to passed but not to played, and idle time is counted anew after it.
        if (habit.Session > 0 && played - sessionBegan >= habit.Session) {
            sessionBegan = played;
            idleSince = -1;
            passed += habit.Pause;
            Clock::Skip(habit.Pause);
            // A few frames let the farm catch up with the time that was skipped.
            for (int frame = 0; frame < 10; ++frame) FrameLoop::Run(0.5);
        }
    }
    return true;
}

void SimulatedPlayer::PlayRound() {
    // Collecting comes first: it empties fields and queues for the new jobs, and it brings the
    // goods that the orders below ask for.
    CollectProducts();
    TakeRewards();
    FillOrders();
    FeedCreature();
    SendTourists();
    // After the orders, so that the plan starts from what is left, and before sowing and making,
    // which go by it. The orders above therefore still use what was urgent in the round before.
    PlanNeeds();
    Sow();
    FeedAnimals();
    StartJobs();
    Hurry();
    UseTownsServices();
    Dig();
    Clear();
    // Clears savingFor and fills it again, so MakeRoom has to come after it, and the next round's
    // plan counts in what it leaves.
    Spend();
    MakeRoom();
}

// Farming

void SimulatedPlayer::CollectProducts() {
    for (const Ref<EntityProducer>& producer : All<EntityProducer>()) {
        // The frames of an earlier deed may have removed the producer.
        if (!producer || !producer->IsReady()) continue;
        // A first recipe that needs nothing marks a house or the like, which works without him. It
        // decides just under which name the deed is booked.
        const bool isField = IsField(*producer), isHouse = producer->Jobs()->RecipeList[0]->Components.empty();
        Do(isField   ? "harvest"
           : isHouse ? "collect rent and fruit"
                     : "collect goods",
           isField ? 0.5 : 1.5, [&] { return producer->TryCollect(); });
    }
    for (const Ref<EntityAnimal>& animal : All<EntityAnimal>())
        if (animal && animal->Jobs()->GotDrop())
            Do("gather from animals", 0.6,
               [&] { return animal->Jobs()->ClaimDropAll(true, nullptr, DisplayType::Normal, ProcessMethod::Reject); });
    for (const Ref<EntityPlant>& plant : All<EntityPlant>())
        if (plant && plant->GotDrop())
            Do("pick from fruit plants", 1,
               [&] { return plant->Jobs()->ClaimDropAll(true, nullptr, DisplayType::Normal, ProcessMethod::Reject); });
}

void SimulatedPlayer::FeedAnimals() {
    for (const Ref<EntityAnimal>& animal : All<EntityAnimal>()) {
        // An animal that still eats or waits to be gathered from gets no new feed.
        if (!animal || animal->Jobs()->GotJob() || animal->Jobs()->GotDrop()) continue;
        const ItemCraftData& recipe = *animal->Jobs()->RecipeList[0];
        // The feed goes first, and without it no job is added.
        Do("feed animals", 0.6,
           [&] { return Items().RemoveItems(recipe.Components) && animal->Jobs()->AddJob(recipe); });
    }
}

void SimulatedPlayer::Sow() {
    for (const Ref<EntityFarm>& field : All<EntityFarm>()) {
        // A field takes one crop at a time, so one that isn't idle is passed over.
        if (!field->IsIdle()) continue;
        const ItemCraftData* chosen = nullptr;
        double urgency = 0;
        for (const ItemCraftData* recipe : field->Jobs()->RecipeList) {
            if (recipe->Level > Level() || !field->CanStart(recipe)) continue;
            // Without a need he sows the slowest, up to a small store of each.
            const double lacking = Lacking(recipe->Item.Id());
            // For the store he sows while fewer than 12 are to spare and more than 12 still fit
            // in.
            const bool isForStore = lacking > -SmallStore && Items().GetStorage(recipe->Item.Id()).Room() > SmallStore;
            // Any real need is above 1e6 and so beats any growing time. Lacking 3 goes before
            // lacking 2, and without needs a crop of 600 seconds goes before one of 120. A worth
            // of 0 is never chosen.
            const double worth = lacking > 0 ? 1e6 + lacking : isForStore ? recipe->Time : 0;
            if (worth <= urgency) continue;
            chosen = recipe;
            urgency = worth;
        }
        // The harvest to come is booked at once, so the next field sees a smaller need and may
        // choose another crop.
        if (chosen && Do("sow", 0.5, [&] { return field->StartJob(chosen); }))
            coming[chosen->Item.Id()] += chosen->Item.Count();
    }
}

void SimulatedPlayer::StartJobs() {
    for (const Ref<EntityProducer>& maker : All<EntityProducer>()) {
        if (!maker || IsField(*maker)) continue;
        // Fills the queue, but chooses anew for each job, as the one before has changed stock and
        // needs. The maker is checked again because Do runs frames.
        while (maker && !maker->Jobs()->IsFull()) {
            const ItemCraftData* chosen = nullptr;
            double best = 0;
            for (const ItemCraftData* recipe : maker->Jobs()->RecipeList) {
                // Recipes without components belong to houses, and he doesn't start those.
                if (recipe->Level > Level() || recipe->Components.empty() || !maker->CanStart(recipe)) continue;
                // A shop's goods must not be those that somebody has ordered.
                const bool isSale = recipe->Item.Id() == Item::CoinID();
                // If a quest asks this shop to work, it may sell even what others have ordered.
                if (isSale && !CanSpare(recipe->Components) && !IsAskedToWork(*maker)) continue;
                // What a quest needs comes first, then the dearest goods that are lacking. A sale
                // counts 1, so it is chosen when hardly anything else is needed. Goods that he
                // doesn't lack count 0 and are not made.
                const double worth = isSale                               ? 1
                                     : Lacking(recipe->Item.Id()) <= 0    ? 0
                                     : urgent.contains(recipe->Item.Id()) ? 1e6
                                                                          : recipe->Item.Data()->BasicPrice;
                if (worth <= best) continue;
                chosen = recipe;
                best = worth;
            }
            const bool isSale = chosen && chosen->Item.Id() == Item::CoinID();
            auto start = [&] { return maker->StartJob(chosen); };
            // Without a recipe worth making, or when the start fails, he goes on to the next
            // maker.
            if (!chosen || !Do(isSale ? "sell in shops" : "make goods", 2, start)) break;
            coming[chosen->Item.Id()] += chosen->Item.Count();
            // Such a maker gets one job a round, even if its queue has room for more.
            if (dynamic_cast<EntityMovingProducer*>(maker.Get())) break;
        }
    }
}

// What he needs

double SimulatedPlayer::Lacking(int id) const {
    // Below 0 it is what he has to spare. Wanting 10 with 4 coming and 3 in store lacks 3; with 8
    // in store it gives -2. An item that nobody wants counts as 0 wanted.
    const auto want = wanted.find(id), come = coming.find(id);
    return (want == wanted.end() ? 0 : want->second) - (come == coming.end() ? 0 : come->second) -
           Items().ItemCount(id);
}

bool SimulatedPlayer::CanSpare(const ItemList& goods) const {
    // What stays behind must still cover the orders: of 5 in store he can give 2 when 3 are
    // ordered, but not 3.
    return std::ranges::all_of(goods, [&](const Item& item) {
        const auto order = ordered.find(item.Id());
        return Items().ItemCount(item.Id()) - item.Count() >= (order == ordered.end() ? 0 : order->second);
    });
}

// With what it is made of.
void SimulatedPlayer::Want(const Item& item) {
    // Just the part that adds to the need is passed on to the ingredients. With 4 to spare,
    // wanting 6 makes him lack 2, and ingredients are wanted for 2.
    const double lackedBefore = std::max(Lacking(item.Id()), 0.0);
    wanted[item.Id()] += item.Count();
    const double more = std::max(Lacking(item.Id()), 0.0) - lackedBefore;
    // A maker is looked for only when something is lacking, so the descent ends where the stock is
    // enough.
    EntityData* maker = more > 0 ? ComponentJobQueue::Instance().GetProducer(item.Id()) : nullptr;
    // Spend builds what is noted here. The flag is set by PlanNeeds before it calls, and without a
    // quest behind the want no building is noted.
    if (maker && isForQuest && !HasWorking(*maker) && std::ranges::count(missingMakers, maker) == 0)
        missingMakers.push_back(maker);
    const auto* queue = maker ? maker->GetData<ComponentJobQueueData>() : nullptr;
    const ItemCraftData* recipe = queue ? queue->GetRecipe(item.Id()) : nullptr;
    // Here the descent ends: nothing makes the item, or it is sown.
    if (!recipe || EntityFarm::IsSeedCraft(recipe)) return;
    // One meal is enough for many finds.
    const double jobs = maker->BehavesAs<EntityMovingProducer>() ? 1 : std::ceil(more / recipe->Item.Count());
    // Whole jobs are counted: lacking 5 of what comes in twos takes 3 jobs, and each ingredient is
    // wanted three times. Coins are left out, as no recipe here should be run to earn them.
    for (const Item& part : recipe->Components)
        if (part.Id() != Item::CoinID()) Want(Item(part.Id(), part.Count() * jobs));
}

void SimulatedPlayer::WantFor(const QuestLogic& task) {
    if (auto* collect = dynamic_cast<const QuestLogicCollect*>(&task)) {
        // What was gained before doesn't count.
        const bool isGain = collect->QuestKind == QuestLogicCollect::Kind::Collect;
        // If 5 are to be gained and he holds 3, he has to want 8, or the 3 in store would be taken
        // for a part of it. For other kinds of the task the 5 alone are wanted.
        Want(Item(collect->Item.Id(), collect->Item.Count() + (isGain ? Items().ItemCount(collect->Item.Id()) : 0)));
        urgent.insert(collect->Item.Id());
    } else if (auto* recipe = dynamic_cast<const QuestLogicUseRecipe*>(&task)) {
        // Here too the stock is added, for the recipe has to be used anew and what lies in store
        // doesn't help.
        Want(Item(recipe->Item->id, recipe->Count + Items().ItemCount(recipe->Item->id)));
        urgent.insert(recipe->Item->id);
    }
}

void SimulatedPlayer::PlanNeeds() {
    // Everything is planned from nothing in each round. At least one field must exist, since at(0)
    // throws without it.
    wanted.clear();
    urgent.clear();
    coming.clear();
    // Both the jobs in a queue and the finished goods that still lie in the building are on their
    // way, and neither is in his items yet.
    for (const ComponentJobQueueData* queue : Queues()) {
        for (const EntityJob* job : queue->GetJobs()) coming[job->ID()] += job->GetCount();
        for (const EntityDrop* drop : queue->GetDrop()) coming[drop->ID()] += drop->GetCount();
    }
    // Seeds, and feed for a round.
    for (const ItemCraftData* recipe : All<EntityFarm>().at(0)->Jobs()->RecipeList)
        if (recipe->Level <= Level()) Want(Item(recipe->Item.Id(), 4));
    for (const Ref<EntityAnimal>& animal : All<EntityAnimal>())
        for (const Item& feed : animal->Jobs()->RecipeList[0]->Components) Want(feed);

    // Goes together with the flag: Want notes missing makers just while isForQuest is set, so the
    // flag has to be right before each group of wants.
    missingMakers.clear();
    isForQuest = true;
    for (const QuestLogic* task : OpenTasks()) WantFor(*task);
    // The orders that he is nearest to filling.
    constexpr size_t inMind = 8;
    // Orders that serve a quest sort first, then those with the least missing: a quest's order
    // lacking 90 goes before another lacking 20. The eight at the front are planned for.
    std::vector<SharedOrder> orders = OpenOrders();
    std::ranges::stable_sort(
        orders, {}, [](const SharedOrder& order) { return std::pair(!IsForQuest(*order), WorthOfMissing(order)); });
    if (orders.size() > inMind) orders.resize(inMind);
    for (const SharedOrder& order : orders) {
        isForQuest = IsForQuest(*order);
        for (const QuestTask& task : order->Tasks) Want(task);
    }
    // From here on the wants are his own and are no reason to put up a building.
    isForQuest = false;
    for (const Ref<EntityMine>& mine : All<EntityMine>())
        for (Tool* tool : mine->Settings().Tools)
            if (mine->IsRepaired()) Want(Item(tool->ItemId(), 5));
    // What the last round's Spend could not pay, for it is cleared only after this.
    for (const Item& part : savingFor)
        if (part.Id() != Item::CoinID()) Want(part);
    // The quest counts the shop's work, so what the shop sells is as urgent as goods that are
    // asked for directly.
    for (const Ref<EntityProducer>& shop : All<EntityProducer>())
        if (IsAskedToWork(*shop) && shop->Jobs()->GotRecipe(Item::CoinID()))
            for (const Item& part : shop->Jobs()->GetRecipe(Item::CoinID())->Components) {
                Want(part);
                urgent.insert(part.Id());
            }
    // Has to be copied before the shops' wants are added. CanSpare compares with it, and would
    // otherwise hold goods back from the very shops that want them.
    ordered = wanted;
    // What his shops sell.
    for (const Ref<EntityProducer>& shop : All<EntityProducer>())
        for (const ItemCraftData* recipe : shop->Jobs()->RecipeList)
            if (recipe->Item.Id() == Item::CoinID() && recipe->Level <= Level() && !shop->Jobs()->GotJob())
                for (const Item& part : recipe->Components) Want(part);
}

// Taps on whatever takes longest, while there is magic.
void SimulatedPlayer::Hurry() {
    // Each turn picks the longest job again: the time just passed may have ended the one before or
    // put another in front.
    const ItemData* magic = ItemDatabase::Instance()["tap_magic"];
    while (Items().CanRemoveItem(magic->id, 1)) {
        EntityJob* longest = nullptr;
        ComponentJobQueueData* busiest = nullptr;
        for (ComponentJobQueueData* queue : Queues())
            if (EntityJob* job = queue->GetCurrentJob(); job && (!longest || job->Timer() > longest->Timer()))
                longest = job, busiest = queue;
        if (!longest || !Do("hurry with magic", 0.3, [&] {
                // The tap's worth is reckoned from the longer of the job's full length and the
                // time that remains.
                busiest->SpeedUpSeconds(GamePricing::TapSpeedUpTime(std::max(longest->Length(), longest->Timer()),
                                                                    &busiest->Entity()->GetEntityData()));
                return Items().RemoveItem(magic->id, 1);
            }))
            return;
    }
}

// Customers

// What a quest asks for is not for others.
bool SimulatedPlayer::MayFill(const QuestInfo& order) const {
    // Urgent is what the last PlanNeeds left, and in the first round it is empty.
    return IsForQuest(order) ||
           std::ranges::none_of(order.Tasks, [this](const Item& item) { return urgent.contains(item.Id()); });
}

void SimulatedPlayer::FillOrders() {
    for (const Ref<EntityNPC>& customer : All<EntityNPC>()) {
        // Tourists are served in SendTourists, since they go by other rules.
        if (!customer || dynamic_cast<EntityTourist*>(customer.Get()) || !customer->IsWaitingForQuest()) continue;
        const SharedOrder order = customer->Quest();
        if (!order->Ready() || !MayFill(*order)) continue;
        // The goods are taken here, before the customer is asked to complete the order, and if
        // they are short nothing happens.
        Do("serve people in town", 4,
           [&] { return Items().RemoveItems(QuestHelper::ToItems(order->Tasks)) && customer->TryCompleteQuest(); });
    }
    for (const Ref<EntityBoard>& board : All<EntityBoard>()) {
        if (NeedsRepair(*board)) continue;
        if (board->GotRewards() && board->IsAvailable())
            Do("take the wagon's pay", 1.5, [&] { return board->TakeRewards(); });
        // A copy, as completing an order changes the board's own list.
        for (const SharedOrder& order : std::vector(board->Tasks)) {
            // Asked again for each order, because the one before may have sent the wagon off or
            // left pay to be taken first.
            if (!board->IsAvailable() || board->GotRewards()) break;
            if (order && !order->IsComplete() && board->CanCompleteQuest(order) && MayFill(*order))
                Do(board->Name() == "order_board" ? "orders of the board" : "orders by helicopter", 5, [&] {
                    // Success is read from the order itself afterwards and not from the call.
                    board->TryCompleteQuest(order);
                    return order->IsComplete();
                });
        }
    }
    for (const Ref<EntityMultiDelivery>& yard : All<EntityMultiDelivery>()) {
        if (NeedsRepair(*yard)) continue;
        const bool isDesk = yard->Name() == "post_desk";
        const std::string name = isDesk ? "orders of the sky post" : "boxes of the delivery yard";
        // The yard has to have its timer finished. The desk also counts as back when no timer runs
        // at all.
        const bool isBack = yard->IsTimerFinished() || (isDesk && !yard->IsTimerInProgress());
        // Goes by slot and not by element, as rewards and new requests change the list on the way.
        for (size_t slot = 0; slot < yard->Requests.size(); ++slot) {
            const SharedOrder order = yard->Requests[slot];
            if (!order) continue;
            if (order->IsComplete() && isBack) {
                Do(name, 1.5, [&] {
                    MultiDeliveryController::GetReward(*yard, order, nullptr);
                    // If the desk's slot is empty after the reward, it gets its next request at
                    // once.
                    if (isDesk && !yard->Requests[slot]) MultiDeliveryController::GenerateRequests(*yard, int(slot));
                    // Done when the slot no longer holds this order, whether it is empty or filled
                    // anew.
                    return yard->Requests[slot] != order;
                });
            } else if (!order->IsComplete() && order->Ready() && MayFill(*order) &&
                       (!isDesk || yard->IsWaitAnyRequests())) {
                // The desk takes goods only while it waits for requests; the yard has no such
                // condition.
                Do(name, 3, [&] {
                    MultiDeliveryController::CompleteRequest(*yard, order, nullptr);
                    return order->IsComplete();
                });
            }
        }
    }
}

void SimulatedPlayer::FeedCreature() {
    for (const Ref<EntityGrot>& creature : All<EntityGrot>())
        if (const SharedOrder meal = creature->Quest(); meal && creature->IsAwake() && meal->Ready())
            Do("feed the creature", 4, [&] {
                // Must come before PlayComplete, as the meal is paid from his items here. Ready
                // was checked above, so the goods are there.
                Items().RemoveItems(QuestHelper::ToItems(meal->Tasks));
                creature->PlayComplete();
                return meal->IsComplete();
            });
}

void SimulatedPlayer::SendTourists() {
    EntityTouristController* station = EntityTouristController::Current();
    if (!station || NeedsRepair(*station)) return;
    // The release is judged by its effect: it counts when nobody is left waiting at the station.
    if (station->GotArrived())
        Do("let tourists in", 2, [&] { return station->ReleaseTourists(true), !station->GotArrived(); });
    for (const Ref<EntityTourist>& tourist : All<EntityTourist>()) {
        if (!tourist) continue;
        // A tourist is in one of three states: he has a present ready, he has an order, or he has
        // yet to be sent somewhere.
        if (tourist->IsPresentReady() && !tourist->Quest()) {
            const bool isIn = tourist->CurrentEntityState() == EntityState::NONE;
            if (isIn) Do("tourists' presents", 2, [&] { return tourist->TakePresent(), true; });
        } else if (const SharedOrder order = tourist->Quest()) {
            // Nothing can be served while he is still to be seen in the town, while his visit
            // runs, or while goods are missing.
            if (tourist->ViewObject() || tourist->Job()->GotJob() || !order->Ready()) continue;
            Do("serve tourists", 3,
               [&] { return Items().RemoveItems(QuestHelper::ToItems(order->Tasks)) && (tourist->StartJob(), true); });
        } else {
            for (const EntityTourist::Request& request : tourist->Requests()) {
                // Null when the attraction isn't in the farm, and the request is then passed over.
                auto* attraction = dynamic_cast<EntityAttraction*>(Farm().GetEntity(request.Target));
                if (request.IsComplete || !attraction || station->IsSpotFull(*attraction)) continue;
                // One place at a time: once he has taken a quest, his other requests wait for
                // later rounds.
                if (Do("send tourists", 3, [&] { return tourist->TakeQuest(attraction), bool(tourist->Quest()); }))
                    break;
            }
        }
    }
}

// What is his already

void SimulatedPlayer::TakeRewards() {
    QuestManager& quests = *QuestManager::Current();
    // Goes on until nothing is pending or a quest can't begin, for beginning one may bring the
    // next.
    while (quests.QuestPending() && Do("accept quests", 5, [&] { return quests.QuestPendingBegin(); })) {
    }
    for (QuestActionsOrder* quest : QuestList::Instances(quests.GetRewardsPending()))
        if (quest && quest->Active() && quest->Active()->IsComplete())
            Do("finish quests", 4, [&] { return quests.GetReward(quest); });
    if (AchievementManager* achievements = AchievementManager::Current(); achievements->IsUnlocked())
        for (Achievement* achievement : achievements->Achivements())
            if (achievement->CanClaim())
                Do("achievements", 2, [&] { return achievement->GetReward(), !achievement->CanClaim(); });
    // A copy, since collecting takes the object out of the list of existing ones.
    for (ClickerObject* find : std::vector<Ref<ClickerObject>>(ClickerObject::Existing()))
        if (find && find->IsClickable()) Do("tap collectables", 1.5, [&] { return find->Collect(); });
}

void SimulatedPlayer::UseTownsServices() {
    // The entity type covers more than the chest, so the name is checked as well.
    for (const Ref<EntityDaily>& chest : All<EntityDaily>())
        if (chest->Name() == "daily_chest" && !NeedsRepair(*chest) && !chest->IsCollected())
            Do("daily chest", 4, [&] { return chest->DoCollect(), chest->IsCollected(); });

    for (const Ref<EntityCasino>& wheel : All<EntityCasino>())
        if (wheel->IsUsable() && Items().CanRemoveItem(wheel->RollPrice()))
            Do("wheel of fortune", 12, [&] {
                constexpr int sectors = 8;
                // Prizes are drawn only when the wheel has none yet, so those already on it are
                // kept.
                if (wheel->CurrentPrizes.empty()) CasinoController::GenerateRewards(*wheel, sectors);
                CasinoController::SetReward(*wheel, Random::Range(0, sectors));
                // The 2 is the plain take, the same doubling that the roulette test expects
                // without a video.
                return CasinoController::TakeReward(*wheel, 2);
            });

    for (const Ref<EntityTamagochi>& pet : All<EntityTamagochi>()) {
        if (pet->RewardIsReady()) Do("the pet's presents", 3, [&] { return pet->RewardTake(); });
        // While the pet prepares its present, care is left for later.
        if (pet->RewardIsGenerating()) continue;
        // Gives a food until it or the need is full, he has none left, or the pet refuses it.
        for (const MetricSettings* need : pet->Metrics())
            for (const MetricSettings::ItemSettings& food : need->items)
                while (!food.IsFull() && !need->IsFull() && Items().CanRemoveItem(food.ItemId(), 1) &&
                       Do("care for the pet", 2, [&] { return pet->AddItem(food.ItemId()); })) {
                }
        // All strokes are one deed of 4 seconds. The loop inside relies on each swipe filling the
        // need a little further.
        if (const MetricSettings* strokes = pet->SwipeMetric(); strokes && !strokes->IsFull())
            Do("care for the pet", 4, [&] {
                while (!strokes->IsFull()) pet->MakeSwipe();
                return true;
            });
    }

    for (const Ref<EntityChristmasTree>& tree : All<EntityChristmasTree>()) {
        if (tree->RewardReady()) Do("presents under the tree", 3, [&] { return tree->CollectRewards(); });
        // Tries each kind of decoration in turn until the tree has no free place or he has none of
        // that kind.
        for (const EntityChristmasTree::PresentJob& present : tree->Presents)
            while (tree->GotAvailiableSlot() && Items().CanRemoveItem(present.PresentType, 1) &&
                   Do("decorate the tree", 3, [&] { return tree->UseDecoration(present.PresentType), true; })) {
            }
    }

    for (const Ref<EntityTrader>& market : All<EntityTrader>()) {
        if (!market->IsRepaired() || !market->IsAvailable()) continue;
        // He buys just what a quest needs and he still lacks, and asks again for each offer, since
        // an earlier purchase may have met the need. The list is copied because buying changes it.
        for (const EntityTrader::ItemFlagged& offer : std::vector(market->Items()))
            if (!offer->IsBought && urgent.contains(offer.Id()) && Lacking(offer.Id()) > 0 &&
                market->CanBuy(offer) == EntityTrader::Result::Success)
                Do("buy at the market", 5, [&] { return market->Buy(offer, false, nullptr); });
        if (market->IsPendingReward()) Do("sell at the market", 2, [&] { return market->GetReward(); });
        // New goods can be laid out only once the last ones are sold and paid for.
        if (!market->IsSold()) continue;
        // What he has too much of.
        int slot = 0;
        for (const ItemStorage* storage : Items().Storages()) {
            // Only nearly full storages are cleared out: of 100 places, 30 or fewer must be free.
            if (storage->Unlimited() || storage->Room() > 0.3 * storage->MaxCapacity()) continue;
            for (const Item& held : storage->GetItems()) {
                const int most = market->GetMaxSellCount(held.Data());
                // Keeps what is wanted and 4 more: of 20 with 6 wanted, 10 are to spare, or 8 if
                // the market takes no more than that. Fewer than 4 are not worth a slot.
                const Item spare(held.Id(), std::min<double>(most, held.Count() - wanted[held.Id()] - 4));
                if (spare.Count() >= 4 && slot < market->MaxSellItems()) market->SellingLoad(slot++, spare);
            }
        }
        // Laying out takes 3 for each slot on top of 4, so two slots take 10. Where goods aren't
        // sold as a pack, loading them is already enough.
        if (slot > 0)
            Do("sell at the market", 4 + 3 * slot, [&] { return !market->SellAsPack || market->Sell(false); });
    }
}

void SimulatedPlayer::Dig() {
    for (const Ref<EntityMine>& mine : All<EntityMine>()) {
        if (!mine->IsRepaired()) continue;
        // Ores that lie open need no tool, so they are gathered first, from a copy, as gathering
        // changes the list.
        for (const EntityMine::SharedOre& ore : std::vector(mine->Ores))
            Do("dig in the mine", 1, [&] { return mine->GatherOre(ore); });
        for (Tool* tool : mine->Settings().Tools)
            while (Items().CanRemoveItem(tool->ItemId(), 1)) {
                // An ore that he sees, else the deepest block that he can reach.
                EntityMine::SharedTile chosen;
                // A tile with ore always replaces the choice, and one without ore does so until an
                // ore is found. The last ore in the grid is taken, else the last block that can be
                // used. Invisible tiles are never chosen.
                for (const auto& row : mine->Tiles)
                    for (const EntityMine::SharedTile& tile : row)
                        if (tile->IsVisible && tool->Logic().IsUseable(*tile) && (tile->Ore || !chosen || !chosen->Ore))
                            chosen = tile;
                // Without a tile, or when the tool does nothing, he stops; otherwise the loop
                // would go on for ever with the same tool in hand.
                if (!chosen || !Do("dig in the mine", 1.2,
                                   [&] { return tool->Logic().Use(*chosen) && Items().RemoveItem(tool->ItemId(), 1); }))
                    break;
            }
    }
}

void SimulatedPlayer::Clear() {
    // Tools are few: first come the things that a quest names, then plants that have withered.
    std::vector<Ref<EntityCollectable>> things = All<EntityCollectable>();
    // What a quest names gets 0, plants 1 and the rest 2. The sort is stable, so within a group
    // the farm's order stays.
    std::ranges::stable_sort(things, {}, [](const EntityCollectable* thing) {
        const bool isAskedFor = std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) {
            auto* removal = dynamic_cast<const QuestLogicDestroyObject*>(task);
            return removal && removal->Obj() &&
                   std::ranges::any_of(removal->Obj()->targets,
                                       [&](const EntityData* kind) { return kind == &thing->GetEntityData(); });
        });
        return isAskedFor ? 0 : dynamic_cast<const EntityPlant*>(thing) ? 1 : 2;
    });
    const ItemData *fertilizer = ItemDatabase::Instance()["fertilizer"],
                   *multitool = ItemDatabase::Instance()["multitool"];
    for (const Ref<EntityCollectable>& thing : things) {
        // Null also when the thing has vanished during an earlier deed, or when it needs no tool.
        const ItemData* tool = thing ? thing->ItemRequired() : nullptr;
        if (!tool || !thing->IsCollectable() || thing->GetEntityData().level > Level()) continue;
        auto clear = [&](bool forced) { return thing->Collect(forced) == CollectResult::Success; };
        // The fitting tool is tried first, then fertilizer for a plant, then the multitool. If he
        // has the tool but can't collect now, the others are not spent instead.
        if (Items().CanRemoveItem(tool->id, 1)) {
            if (thing->CanCollect()) Do("clear the land", 2.5, [&] { return clear(false); });
        } else if (dynamic_cast<EntityPlant*>(thing.Get()) && Items().CanRemoveItem(fertilizer->id, 1)) {
            Do("revive plants", 2.5, [&] {
                // A revived plant gets all its lives back and stays, while the other branches
                // remove the thing.
                thing->SetLives(thing->LivesMax());
                return Items().RemoveItem(fertilizer->id, 1);
            });
        } else if (Items().CanRemoveItem(multitool->id, 1)) {
            // Forced, since the tool that the thing asks for is missing. The multitool is
            // therefore taken from his items here.
            Do("clear the land", 2.5, [&] { return clear(true) && Items().RemoveItem(multitool->id, 1); });
        }
    }
}

// Spending

void SimulatedPlayer::Build() {
    // Backwards, so that erasing a site doesn't shift those still to come.
    for (size_t i = sites.size(); i-- > 0;) {
        // Measured against passed and not played, so a site also gets ready while he is away.
        if (sites[i].due > passed) continue;
        EntityData& kind = *sites[i].kind;
        const EntityBuildData* pack = ExShop::GetPack(&kind);
        // The site stays in the list until he has the parts. They are wanted at once and saved
        // for, and the next round tries again.
        if (pack && !Items().CanRemoveItems(pack->FinalizePrice)) {
            for (const Item& part : pack->FinalizePrice) Want(part);
            savingFor = pack->FinalizePrice;
            continue;
        }
        // Erased before the building is put up. From then on the same kind can be bought again.
        sites.erase(sites.begin() + ptrdiff_t(i));
        Do("build", 2, [&] {
            if (pack) Items().RemoveItems(pack->FinalizePrice);
            const EntityData* yardKind = ExShop::GetParent(&kind);
            // A starting spot for what stands by itself. An animal goes to a yard of its parent
            // kind that still takes it.
            Vector3 place(8, 0, -13);
            if (yardKind)
                for (EntityYard* yard : Farm().GetEntities<EntityYard>(yardKind))
                    if (yard->Takes(&kind)) place = yard->Position();
            const int before = Farm().CountOf(&kind);
            EntityBuilder* site = EntityBuilder::CreateStatic(kind, place, !yardKind);
            if (site) site->Build();
            // Counts on the newest entity of the kind being the last in the list.
            EntityBase* built = Farm().GetEntities(&kind).ToVector().back();
            // Moved off the starting spot, where the next building will begin too. What lives in a
            // yard stays there.
            if (!yardKind && built) VCRepositionEntities::MoveToFreePlace(*built);
            return Farm().CountOf(&kind) > before;
        });
    }
}

bool SimulatedPlayer::Buy(EntityData& kind) {
    // One site of a kind at a time, and not what the shop refuses. What costs gems is left out as
    // well, so that he never spends them here.
    if (std::ranges::any_of(sites, [&](const Site& site) { return site.kind == &kind; }) ||
        !ExShop::CanBuy(&kind).IsSuccess())
        return false;
    const EntityBuildData* pack = ExShop::GetPack(&kind);
    if (!pack || pack->Item.Id() == Item::GemID() || !Items().CanRemoveItem(pack->Item)) return false;
    return Do("buy " + CategoryOf(kind), 6, [&] {
        // Only the purchase. The building itself is put up by Build once the pack's time is over,
        // in some later round.
        sites.push_back({&kind, passed + pack->time});
        return Items().RemoveItem(pack->Item);
    });
}

// The next thing in the manor's rooms, in its simplest form.
void SimulatedPlayer::Decorate() {
    InteriorController& rooms = *InteriorController::Current();
    if (!rooms.Availiable()) return;
    // Goes to the first unfinished room, does at most one step there and returns. A step he can't
    // pay yet ends it too, and Affords may then make it what he saves for.
    for (const std::string& name : rooms.Rooms()) {
        const RoomData& room = *InteriorData::GetRoom(name);
        if (rooms.IsFinished(room)) continue;
        const std::vector<const BuildStep*> steps = rooms.GetNextSteps(room);
        if (steps.empty() || !Affords(steps[0]->price)) return;
        Do("decorate rooms", 8, [&] {
            Items().RemoveItems(steps[0]->price);
            // In build mode the item gets its minor upgrade, else the variant's name is empty.
            auto change = [&](const BuildAction& action) {
                rooms.PickVariant(room, action.item, action.buildMode ? room.GetMinorUpgrade(action.item) : "");
            };
            change(steps[0]->majorAction);
            std::ranges::for_each(steps[0]->minorActions, change);
            // Checked after the changes, so the count already includes this step. The reward is
            // given once for each count.
            if (!rooms.RewardCollected(name, rooms.GetFinishedCount(room))) rooms.GiveReward(name, {});
            return true;
        });
        return;
    }
}

// A footpath along the edge of each plot.
void SimulatedPlayer::LayRoads() {
    constexpr double length = 6;
    Path& footpath = *Path::Instance();
    if (!ExShop::CanBuy(footpath.roadEntity).IsSuccess()) return;
    for (Area* area : AreaManager::Instance()->Areas()) {
        // The insert stands last, so an area that is still locked isn't marked and gets its path
        // later. A marked area is not tried again, even if laying failed.
        if (!area->Unlocked() || area->UnlockedByDefault || area->Mode != Area::AreaMode::Normal ||
            !paved.insert(area).second)
            continue;
        Do("lay roads", 8, [&] {
            const size_t before = footpath.Points().size();
            // The position is the middle of the area, and half its size leads to the corner.
            const Vector3 corner = area->GetObject().Position() - area->Size * 0.5f;
            // Six points, from 0.5 to 5.5 along the edge, each in the middle of a square.
            for (float step = 0.5f; step < length; ++step) footpath.TryCreatePoint(corner + Vector3(step, 0, 0.5f));
            footpath.ConfirmChanges(false);
            return footpath.Points().size() > before;
        });
    }
}

// Or save for it, or for the yard that it lives in.
void SimulatedPlayer::Get(EntityData& kind) {
    const CanBuyInfo answer = ExShop::CanBuy(&kind);
    // Affords is called for its effect alone: a price he can't pay becomes what he saves for, if
    // nothing else is yet.
    if (answer.IsSuccess() && !Buy(kind)) Affords({ExShop::Price(&kind)});
    const bool isHomeless = answer.Type == CanBuyResult::FailNeedParent;
    // Calls itself for the yard, unless that is already being built; the animal is bought in a
    // later round.
    if (isHomeless && !kind.GetData<ComponentShopData>()->IsParentInWork()) Get(*ExShop::GetParent(&kind));
}

void SimulatedPlayer::MakeRoom() {
    auto isAskedFor = [](const ItemStorage& storage) {
        return std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) {
            auto* extend = dynamic_cast<const QuestLogicExtendStorage*>(task);
            return extend && extend->StorageTag == storage.StorageName();
        });
    };
    for (ItemStorage* storage : Items().Storages()) {
        if (!storage->Size().CanUpgrade()) continue;
        // More than a fifth free is enough: with 50 places, 11 free ones are left alone. A quest
        // that asks for the storage overrides this.
        if (storage->Room() > 0.2 * storage->MaxCapacity() && !isAskedFor(*storage)) continue;
        // If the upgrade can't be paid, it is saved for, but never in place of something that
        // Spend has already chosen.
        if (!Do("enlarge storages", 4, [&] { return storage->TryUpgrade(); }) && savingFor.empty())
            savingFor = storage->UpgradePrice();
    }
}

// What he can't pay yet, he saves for.
bool SimulatedPlayer::Affords(const ItemList& price, bool isForQuest) {
    // True if paying would eat into the savings. With 500 coins and 400 saved for, a price of 150
    // leaves 350 and is put off, while one of 100 is not. Items that aren't saved for don't
    // matter.
    const bool putsOff = std::ranges::any_of(savingFor, [&](const Item& saved) {
        const double cost = CountIn(price, saved.Id());
        return cost > 0 && Items().ItemCount(saved.Id()) - cost < saved.Count();
    });
    // What a quest asks for may be paid from the savings, other things may not.
    if (Items().CanRemoveItems(price) && (isForQuest || !putsOff)) return true;
    // The first price that he can't pay stays the goal, so the order of the calls in Spend decides
    // what he saves for.
    if (savingFor.empty()) savingFor = price;
    return false;
}

void SimulatedPlayer::Spend() {
    // Has to be empty before the first price is tried, or last round's goal would stand in the way
    // of a more important one.
    savingFor.clear();
    Build();

    // First what his quests ask for, and nothing else that would put it off,
    auto isAskedFor = [](const EntityBase& ruin) {
        return std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) {
            auto* repair = dynamic_cast<const QuestLogicRepair*>(task);
            return repair && repair->Target == &ruin.GetEntityData();
        });
    };
    auto buyArea = [&](Area& area, bool isForQuest = false) {
        if (!area.EnabledForOpen()) return;
        // An area may have no price, and it is then left alone.
        if (auto price = area.Price(); price && Affords(*price, isForQuest))
            Do("buy land", 6, [&] { return area.TryUnlock(); });
    };
    for (const Ref<QuestLogic>& task : OpenTasks()) {
        if (auto* build = dynamic_cast<QuestLogicBuild*>(task.Get()); build && build->Data) {
            Get(*build->Data);
        } else if (auto* land = dynamic_cast<QuestLogicBuyArea*>(task.Get()); land && land->Target()) {
            buyArea(*land->Target(), true);
        }
    }
    // The makers that PlanNeeds found lacking for a quest in this same round.
    for (EntityData* maker : missingMakers) Get(*maker);
    // then repairs and land that is ready to be opened,
    for (Area* area : AreaManager::Instance()->Areas())
        if (!area->Unlocked() && area->UnlockFinishTime() > 0 && !area->IsTimerRunning())
            Do("buy land", 2, [&] { return area->TryUnlock(); });
    std::vector<Ref<EntityBase>> ruins = All<EntityBase>();
    std::erase_if(ruins, [](const EntityBase* entity) { return !NeedsRepair(*entity); });
    // Ruins that a quest names move to the front, so their price is the first to be tried and
    // saved for.
    std::ranges::stable_partition(ruins, [&](const EntityBase* ruin) { return isAskedFor(*ruin); });
    for (const Ref<EntityBase>& ruin : ruins) {
        if (!ruin) continue;
        if (auto* repair = ruin->GetData<ComponentRepairableData>()) {
            // The time of the repair is over, and it just has to be finished.
            if (repair->IsRepairTimeout()) {
                Do("repair", 2, [&] { return ComponentRepairable::RepairComplete(*ruin), repair->IsRepaired(); });
            } else if (const BuildPrice* terms = repair->RepairingData(); terms && !repair->IsRepairing()) {
                // Affords comes last in the condition, because it may set what he saves for. That
                // must not happen for a ruin he isn't allowed to mend yet.
                if (!terms->StartPrice.empty() && repair->RepairedRequired()->IsUnlocked(false, "", "") &&
                    Affords(terms->StartPrice, isAskedFor(*ruin)))
                    Do("repair", 6, [&] {
                        ComponentRepairable::TryRepairStart(*ruin, terms->StartPrice, *repair);
                        return repair->IsRepairing() || repair->IsRepaired();
                    });
            }
        } else if (auto* old = dynamic_cast<EntityRepairable*>(ruin.Get())) {
            if (old->IsRepairing()) {
                if (old->GetData<ComponentJobQueueData>()->GotDrop())
                    Do("repair", 2, [&] { return old->RepairTap(true); });
            } else if (old->Level() <= Level() && old->GetUnlockLevel() <= Level() &&
                       Affords(old->GetPrice(), isAskedFor(*ruin))) {
                Do("repair", 6, [&] { return old->TryRepair(false); });
            }
        }
    }
    // then what is new, dear before cheap, and more of what he has. For what he saves for he keeps his coins.
    const double saved = savingFor.empty() ? 0 : CountIn(savingFor, Item::CoinID());
    std::vector<EntityData*> offers;
    for (EntityData* kind : EntityDatabase::Instance())
        if (ExShop::CanBuy(kind).IsSuccess() && !HasEnough(*kind)) offers.push_back(kind);
    // Kinds he hasn't got come before those he has, and within each group the dearer first. So a
    // new one for 50 goes before a second one for 500.
    std::ranges::stable_sort(offers, [](EntityData* a, EntityData* b) {
        const bool hasA = Farm().CountOf(a) > 0, hasB = Farm().CountOf(b) > 0;
        return hasA != hasB ? hasB : ExShop::Price(a).Count() > ExShop::Price(b).Count();
    });
    // The savings stay untouched, except for trifles: with 1000 coins and 950 saved for, a price
    // of 99 is still paid, one of 100 is not.
    for (EntityData* kind : offers)
        if (Coins() - ExShop::Price(kind).Count() >= saved || ExShop::Price(kind).Count() < 0.1 * Coins()) Buy(*kind);
    // Land that no quest asks for needs plenty: with 200 saved for and a price of 300 he must have
    // more than 900.
    for (Area* area : AreaManager::Instance()->Areas())
        if (area->EnabledForOpen() && Coins() > 1.5 * saved + 2 * CountIn(*area->Price(), Item::CoinID()))
            buyArea(*area);
    // Attractions are enlarged just when Affords lets the price through, so the savings made above
    // are respected.
    for (const Ref<EntityAttraction>& attraction : All<EntityAttraction>())
        if (auto* upgrades = attraction->GetData<ComponentUpgradesData>(); upgrades && upgrades->NextUpgrade())
            if (Affords(upgrades->NextUpgrade()->Items))
                Do("enlarge attractions", 4, [&] {
                    return upgrades->TakeUpgrade(upgrades->NextUpgrade(), false) ==
                           ComponentUpgradesData::CanTakeUpgradeResult::Success;
                });
    Decorate();
    LayRoads();
}

// What came of it

std::string SimulatedPlayer::Table() const {
    std::string text = "level | played min | passed h | coins | gems | idle min | longest | aimless | new\n";
    // snprintf cuts off what doesn't fit, so a long name can't run over the end.
    char line[200];
    // Played and passed are sums since the start, while idle and aimless time belong to the level
    // alone.
    for (const LevelReport& level : levels) {
        std::snprintf(line, sizeof line, "%5d | %10.1f | %8.1f | %5.0f | %4.0f | %8.1f | %7.1f | %7.1f | ", level.Level,
                      level.Played / Minute, level.Passed / Hour, level.Coins, level.Gems, level.Idle / Minute,
                      level.LongestIdle / Minute, level.Aimless / Minute);
        text += line;
        for (const std::string& first : level.Firsts) text += first + ", ";
        text += "\n";
    }
    text += "\ndeed | times | min | experience | coins | gems\n";
    // A deed that costs more than it brings shows negative coins here.
    for (const auto& [name, gains] : deeds) {
        std::snprintf(line, sizeof line, "%-26s | %5d | %6.1f | %6.0f | %7.0f | %4.0f\n", name.c_str(), gains.Times,
                      gains.Seconds / Minute, gains.Experience, gains.Coins, gains.Gems);
        text += line;
    }
    text += "\nexperience within each level\n";
    for (const auto& [name, gains] : deeds) {
        // The reports hold sums, so the last one is subtracted: 40 and then 100 are printed as 40
        // and 60. The columns follow the reports in order, and what was earned after the last
        // report doesn't appear.
        double before = 0;
        std::snprintf(line, sizeof line, "%-26s", name.c_str());
        text += line;
        for (const LevelReport& level : levels) {
            // A deed not yet done by that level has no entry and counts as 0.
            const auto then = level.Deeds.find(name);
            const double now = then == level.Deeds.end() ? 0 : then->second.Experience;
            std::snprintf(line, sizeof line, " %5.0f", now - std::exchange(before, now));
            text += line;
        }
        text += "\n";
    }
    text += "\nstill to be bought\n";
    // By the same test as in Spend, so these are the offers that he still had open at the end.
    for (const EntityData* kind : EntityDatabase::Instance())
        if (ExShop::CanBuy(kind).IsSuccess() && !HasEnough(*kind)) {
            std::snprintf(line, sizeof line, "%-26s | %6.0f\n", kind->Name().c_str(), ExShop::Price(kind).Count());
            text += line;
        }
    text += "\nquest | of level | done at | min\n";
    // In the order in which they were finished. Those that still run are not listed.
    for (const QuestReport& quest : quests) {
        std::snprintf(line, sizeof line, "%-26s | %2d | %2d | %6.1f\n", quest.Name.c_str(), quest.Level, quest.DoneAt,
                      quest.Seconds / Minute);
        text += line;
    }
    return text;
}
