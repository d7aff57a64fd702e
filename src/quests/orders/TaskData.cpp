/*
 * Checks the premade orders of a kind on loading, hands generation to OrderGeneration, and
 * evaluates formulas over lists of arguments. The functions that take a group or an item build
 * these lists in one order: group, item, then the further ones. Weights without custom arguments
 * are cached by formula and item kind. Install subscribes the functions that drop them when an
 * item count changes or a profile loads, so without it CalculateWeight would go on returning old
 * values.
 */
#include "quests/orders/TaskData.h"

#include "economy/pricing/GamePricing.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/orders/OrderGeneration.h"
#include "state/items/PlayerItems.h"

FIELDS(TaskData, RequestList, RewardList, Arguments, PremadeQuests)

static double EvaluateForGroup(const Expression& formula, const WeightedItems* group, Expression::Args item,
                               TaskData::ArgLists further) {
    // A later list wins for a name that both have: with C as 2 in the group and 5 in the item, the
    // formula sees 5. Without a group an empty list takes its place.
    std::vector<Expression::Args> lists{group ? Expression::Args(group->Arguments) : Expression::Args(), item};
    lists.insert(lists.end(), further);
    return formula.EvaluateLists(lists);
}

void TaskData::Install() {
    PlayerItems::ItemsUpdatedEventGlobal.AddOnce<&TaskData::ForgetWeightsOf>();
    // At both ends of a load: a source may ask for an order while only a part of the profile has been read.
    Player::OnBeforeLoad.AddOnce<&TaskData::ForgetProfile>();
    Player::OnLoaded.AddOnce<&TaskData::ForgetProfile>();
}

void TaskData::OnLoaded() {
    std::set<int> taken;
    for (PremadeQuest& premade : PremadeQuests) {
        premade.SetOwner(this);
        // NewPremade counts on from the highest ID: with 0, 4 and 2 in the file, it gives 5 next.
        premadeQuestMaxID = std::max<int>(premadeQuestMaxID, premade.ID);
        // The insertion fails for an ID that was seen before, which catches duplicates. The error
        // is only logged, and the order stays in the list.
        if (premade.ID < 0 || !taken.insert(premade.ID).second)
            Log::Error(Format("Each premade order of {0} needs an \"ID\" of its own, 0 or more", Name()));
    }
    // This needs a pass of its own, because an order may name one that comes after it in the list.
    for (const PremadeQuest& premade : PremadeQuests)
        for (int previous : premade.PreviousQuests)
            if (!taken.contains(previous)) Log::Error(Format("{0} has no premade order {1}", Name(), previous));
    // A complex ID keeps the owner plus 1 in its upper 16 bits. An id of 32767 would put 32768
    // there, which makes the number negative.
    if (!PremadeQuests.empty() && id >= INT16_MAX)
        Log::Error(Format("The id of {0} is too large for saves to keep its premade orders", Name()));
}

SharedOrder TaskData::Generate(const ItemData* target, bool separateTasks, Args custom) {
    return OrderGeneration(*this, custom).Run(target, separateTasks);
}

std::vector<SharedOrder> TaskData::GenerateMulti(const ItemData* target, Args custom) {
    std::vector<SharedOrder> orders;
    SharedOrder combined = Generate(target, true, custom);
    if (!combined) return orders;

    // The tasks get their orders first, so that the rewards below can be dealt out by position.
    for (const QuestTask& task : combined->Tasks) {
        QuestInfo& order = *orders.emplace_back(std::make_shared<QuestInfo>());
        order.State = combined->State;
        order.SetOwner(this);
        order.Tasks = {task};
    }
    // Each empty reward moves on to the next order. With tasks A and B and the rewards 10, empty,
    // 20, 30, A gets 10 and B gets 20 and 30. No reward may follow as many separators as there are
    // tasks, or the iterator would be at the end when it is used.
    auto order = orders.begin();
    for (const QuestReward& reward : combined->Rewards) {
        if (reward) (*order)->Rewards.push_back(reward);
        else ++order;
    }
    return orders;
}

PremadeQuest TaskData::NewPremade() {
    PremadeQuest premade;
    // The counter moves on at once, so two calls give different IDs even when neither order gets
    // listed.
    premade.ID = int16_t(++premadeQuestMaxID);
    premade.SetOwner(this);
    return premade;
}

int TaskData::ReferenceLevel() { return Player::Current() ? Player::Current()->Level() : 0; }

TaskData::ArgList TaskData::GetItemInfo(const ItemData& kind) {
    PlayerItems* items = PlayerItems::Current();
    // Without local storages both the held and the requested count are 0.
    ArgList info{{"C", items ? items->ItemCount(kind.id) : 0},
                 {"l", kind.Level},
                 {"L", ReferenceLevel()},
                 {"P", GamePricing::GetFinalPrice(&kind)},
                 {"E", GamePricing::GetFinalExp(&kind)},
                 {"A", items ? items->GetItemRequested(kind.id) : 0},
                 {"RA", kind.Rarity}};
    ProcessArguments(kind, info);
    return info;
}

TaskData::ArgList TaskData::GetItemInfo(const Item& stack) {
    // A kind without data has no level, price or rarity to tell, so C is the only argument.
    if (!stack.Data()) return {{"C", stack.Count()}};
    ArgList info = GetItemInfo(*stack.Data());
    // The stack's count replaces the held one: for a stack of 3 with 20 in the storages, formulas
    // see 3. C is looked up by name, since subscribers of ProcessArguments may have moved or
    // removed it.
    if (auto count = std::ranges::find(info, "C", &Expression::Arg::Key); count != info.end())
        count->Value = stack.Count();
    return info;
}

double TaskData::CalculateForItem(const Expression& formula, const Item& stack, const WeightedItems* group,
                                  ArgLists further) {
    return EvaluateForGroup(formula, group, GetItemInfo(stack), further);
}

double TaskData::CalculateForItem(const Expression& formula, const ItemData& kind, const WeightedItems* group,
                                  ArgLists further) {
    return EvaluateForGroup(formula, group, GetItemInfo(kind), further);
}

double TaskData::Calculate(const Expression& formula, const WeightedItems* group, ArgLists further) {
    return EvaluateForGroup(formula, group, {}, further);
}

double TaskData::CalculateWeightWithArguments(const Expression& formula, const ItemData& kind,
                                              const WeightedItems& group, Args custom) {
    // W stands after the group's and the item's arguments and before the custom ones, so only the
    // latter can replace it.
    const Expression::Arg weight[] = {{"W", group.Weight}};
    return CalculateForItem(formula, kind, &group, {weight, custom});
}

double TaskData::CalculateWeight(const Expression& formula, const ItemData& kind, const WeightedItems& group) {
    // A value of -1 marks a weight that is not known yet; try_emplace leaves an existing one
    // alone. The key is the formula's address, so callers must pass the same lasting object each
    // time. A formula with a negative result is evaluated again at every call.
    double& weight = weightCaches[&formula].try_emplace(kind.id, -1).first->second;
    if (weight < 0) weight = CalculateWeightWithArguments(formula, kind, group, {});
    return weight;
}

void TaskData::ForgetWeightsOf(Player&, int kindId, double) {
    // The entry is marked as unknown and not erased, so references into the map stay valid.
    for (auto& [formula, weights] : weightCaches)
        if (auto known = weights.find(kindId); known != weights.end()) known->second = -1;
}

void TaskData::ForgetProfile(Player&, bool) {
    // Weights can depend on the player's counts and level, so none may carry over into another
    // profile.
    weightCaches.clear();
    WeightedList::DropDefaultLists();
}
