/*
 * Makes up a random order from a task kind's settings: which items it asks for, how many of each,
 * and what it pays. The constructor gathers the formula arguments and works out the order's worth.
 * Run then draws the positions within a size budget, or takes the one asked for, balances their
 * counts, and derives the rewards from those counts. Rewards are worked out for the whole order or
 * for each task apart.
 */
#include "quests/orders/OrderGeneration.h"

#include "core/collections/ExList.h"
#include "engine/system/Math.h"

static double WholeCount(double count) { return double(RoundTo<int64_t>(count)); }

OrderGeneration::TempItem::TempItem(const WeightedItem& source, const TaskCategorySettings& settings)
    : Item(source.Item, 0), Source(source), CalculatedPriceTask(source.Item->BasicPrice),
      CalculatedPriceReward(source.Item->BasicPrice) {
    const Expression &asTask = settings.TaskPositionPrice, &asReward = settings.RewardPositionPrice;
    // Without either formula both prices stay at BasicPrice, and the item's arguments needn't be
    // gathered.
    if (!asTask.IsDefined() && !asReward.IsDefined()) return;
    const TaskData::ArgList info = TaskData::GetItemInfo(*source.Item);
    if (asTask.IsDefined()) CalculatedPriceTask = float(asTask.Evaluate(info));
    if (asReward.IsDefined()) CalculatedPriceReward = float(asReward.Evaluate(info));
}

OrderGeneration::OrderGeneration(TaskData& kind, Expression::Args custom)
    : kind(kind), settings(kind.Settings()), arguments(kind.Arguments) {
    arguments.insert(arguments.end(), custom.begin(), custom.end());
    // R is drawn once and shared by all formulas of this order, unlike r, which EvaluateTaskCount
    // draws anew for each count.
    arguments.emplace_back("R", Random::Value());
    arguments.emplace_back("L", TaskData::ReferenceLevel());
    // Evaluated last, so that the formula can use the custom arguments, R and L.
    taskPrice = settings.TaskPrice.Evaluate(arguments);
}

SharedOrder OrderGeneration::Run(const ItemData* target, bool separateTasks) {
    const float sizeBudget = float(settings.TaskSize.Evaluate(arguments));
    const int mostPositions = settings.TaskPositionsMax.EvaluateToInt(arguments);
    WeightedList::ParsedList line = kind.RequestList.ParseList(&settings.TaskWeightFormula, arguments);

    Choice tasks;
    // A requested item skips the draw, and with it the size budget and the limit on positions. If
    // the list doesn't hold it, there is no order.
    if (!target) tasks = Draw(std::move(line), sizeBudget, mostPositions);
    else if (auto* entry = WeightedList::Find(line, target)) tasks = {{{*entry, settings}}, entry->SourceList->Size};
    else return nullptr;
    // Has to come before RewardsFor, which prices the positions by their final counts.
    SizeCounts(tasks);

    auto order = std::make_shared<QuestInfo>();
    order->SetOwner(&kind);
    order->State = QuestState::Active;
    if (!separateTasks) order->Rewards = RewardsFor(tasks.positions);

    std::vector<std::pair<QuestTask, RewardGroup>> rows;
    for (const TempItem& position : tasks.positions)
        rows.emplace_back(QuestTask(position.Item), separateTasks ? RewardsFor({&position, 1}) : RewardGroup());
    // Each task is shuffled together with its own rewards, so the groups still match the tasks
    // afterwards.
    for (const auto& [task, rewards] : ExList::Shuffle(rows)) {
        // A null entry parts the reward groups. Two tasks paying A and B, and C, give A, B, null,
        // C.
        if (separateTasks && !order->Tasks.empty()) order->Rewards.emplace_back(nullptr);
        order->Tasks.push_back(task);
        order->Rewards.insert(order->Rewards.end(), rewards.begin(), rewards.end());
    }
    return order;
}

OrderGeneration::Choice OrderGeneration::Draw(WeightedList::ParsedList line, float sizeBudget,
                                              int mostPositions) const {
    Choice choice;
    while (std::ssize(choice.positions) < mostPositions) {
        const WeightedItem* drawn = WeightedList::FindRandom(line);
        if (!drawn) break;
        // With a budget of 5 and 3 already taken, an item of size 2 fits exactly, while one of
        // size 3 is passed over and the drawing goes on.
        if (float size = choice.sizeTotal + drawn->SourceList->Size; size <= sizeBudget) {
            choice.positions.emplace_back(*drawn, settings);
            choice.sizeTotal = size;
        }
        line.Use(*drawn);  // also one that doesn't fit
    }
    return choice;
}

// Each position should carry its size's share of the order's worth. Where one takes more or less than that, the size
// total is corrected, so that the others make up for it.
void OrderGeneration::SizeCounts(Choice& tasks) const {
    constexpr double tolerance = 0.2;
    auto& [positions, sizeTotal] = tasks;
    for (size_t i = 0; i < positions.size(); ++i) {
        TempItem& position = positions[i];
        EvaluateTaskCount(position, sizeTotal);

        const float size = position.Group().Size;
        const double divisor = sizeTotal * position.CalculatedPriceTask;
        if (divisor == 0) continue;  // it has no share to go by
        // For a taskPrice of 100, size 1, a size total of 2 and a price of 10, the expected count
        // is 100 * 1 / 20 = 5.
        const double expected = std::max(WholeCount(taskPrice * size / divisor), 1.0);
        const double excess = position.Item.Count() - expected;
        if (std::abs(excess) <= tolerance) continue;

        // If that position came to 6 instead of 5, the excess is 1 and the total grows by 1 * 1 /
        // 5, from 2 to 2.2.
        sizeTotal += size * float(excess / expected);
        // The earlier positions were counted with the old total, so they are counted again. The
        // current one keeps its count, and later ones start from the new total.
        for (size_t earlier = i; earlier-- > 0;) EvaluateTaskCount(positions[earlier], sizeTotal);
    }
    // Rounded only here, so that the loop above compares the exact counts.
    for (TempItem& position : positions) position.Item.SetCount(WholeCount(position.Item.Count()));
}

void OrderGeneration::EvaluateTaskCount(TempItem& position, float sizeTotal) const {
    position.Item.SetCount(
        Count(settings.TaskItemCount, position, sizeTotal, position.CalculatedPriceTask, {{"r", Random::Value()}}));
}

double OrderGeneration::Count(const Expression& formula, const TempItem& position, float sizeTotal, double price,
                              Expression::Args more) const {
    const WeightedItems& group = position.Group();
    const Expression::Arg share[] = {{"PF", taskPrice}, {"S", group.Size}, {"SF", sizeTotal}, {"P", price}};
    // Raised to at least 1, so that a chosen position never ends up with a count of zero.
    return std::max(TaskData::CalculateForItem(formula, *position.Source.Item, &group, {arguments, share, more}), 1.0);
}

OrderGeneration::RewardGroup OrderGeneration::RewardsFor(std::span<const TempItem> positions) const {
    const auto& currencies = settings.CurrencyRewards;
    // Amounts are summed over the positions before rounding: three positions worth 0.4 each pay 1,
    // where rounding each first would pay nothing.
    std::vector<double> totals(currencies.size());
    for (const TempItem& position : positions)
        for (size_t i = currencies.size(); i-- > 0;)
            totals[i] +=
                TaskData::CalculateForItem(currencies[i].PriceFormula, position.Item, &position.Group(), {arguments});

    RewardGroup rewards;
    double coins = 0;
    for (size_t i = 0; i < currencies.size(); ++i) {
        const ItemData* currency = currencies[i].Type;
        if (!currency) continue;
        const double total = WholeCount(totals[i]);
        // Kept even when it is zero, because the drop probability below takes the coins as P.
        if (currency == Item::Coin()) coins = total;
        if (total > 0) rewards.emplace_back(currency, total, currencies[i].Visibility);
    }

    const float chance = float(settings.ItemDropProbability.Evaluate(arguments, {{"P", coins}, {"PF", taskPrice}}));
    // Rolled once per call, so an order with separate tasks rolls for extra items once for each
    // task.
    if (Random::Value() <= chance) AddRewardItems(rewards);
    return rewards;
}

void OrderGeneration::AddRewardItems(RewardGroup& rewards) const {
    const float sizeBudget = float(settings.RewardSize.Evaluate(arguments));
    const int mostPositions = settings.RewardPositionsMax.EvaluateToInt(arguments);
    // Uses the same draw as the tasks, but with the reward list and its own limits. The size total
    // isn't corrected afterwards, as SizeCounts does for tasks.
    const auto [positions, sizeTotal] =
        Draw(kind.RewardList.ParseList(&settings.RewardWeightFormula, arguments), sizeBudget, mostPositions);
    for (const TempItem& position : positions) {
        // Priced by CalculatedPriceReward, and without the r that task counts get.
        double count = Count(settings.RewardItemCount, position, sizeTotal, position.CalculatedPriceReward);
        rewards.emplace_back(position.Source.Item, WholeCount(count), position.Group().Visibility);
    }
}
