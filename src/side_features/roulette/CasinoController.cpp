/*
 * Draws the prizes of a casino, picks the one that is won and hands it over. GenerateRewards fills
 * CurrentPrizes, SetReward copies one of them into CurrentReward, and TakeReward moves that to the
 * player's items, so they are called in this order. All state lives in the EntityCasino.
 */
#include "side_features/roulette/CasinoController.h"

#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "quests/orders/TaskData.h"
#include "side_features/roulette/EntityCasino.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

// What one order asks for. Its stacks may be those of an authored order, so these are new ones.
static ItemList GeneratePool(const EntityCasino& ent) {
    constexpr double consolation = 100;
    TaskData* generator = ent.RewardGenerator();
    const SharedOrder order = generator ? generator->Generate() : nullptr;
    ItemList pool;
    if (order)
        for (const Item& task : order->Tasks)
            if (task) pool.push_back(Item(task.Id(), task.Count()));
    if (!pool.empty()) return pool;
    Log::Error(Format("Empty tasks generated for {0}", generator ? generator->Name() : ""), &ent);
    return {Item(Item::CoinID(), consolation)};
}

void CasinoController::GenerateRewards(EntityCasino& ent, int count) {
    if (count <= 0) return;
    ent.CurrentPrizes.resize(size_t(count));
    ItemList pool;
    // A drawn stack leaves the pool, and a new order is asked for only when the pool is empty.
    // With 5 prizes and orders of 3 stacks, places 4, 3 and 2 share out the first order, and 1 and
    // 0 come from the second.
    for (Item& prize : ent.CurrentPrizes | std::views::reverse) {
        if (pool.empty()) pool = GeneratePool(ent);
        const auto drawn = pool.begin() + Random::Range(0, int(pool.size()));
        prize = *drawn;
        pool.erase(drawn);
    }
    OnGenerateRewards(ent);
}

void CasinoController::SetReward(EntityCasino& ent, int number) {
    const int last = int(ent.CurrentPrizes.size()) - 1;
    if (last >= 0) ent.CurrentReward = ent.CurrentPrizes[size_t(Clamp(number, 0, last))];
}

// The prize is gone before it is added: the level that it may bring takes whatever still waits.
bool CasinoController::TakeReward(EntityCasino& ent, int multiplier) {
    const Item won = std::exchange(ent.CurrentReward, nullptr);
    if (!won) return false;
    PlayerItems& items = *PlayerItems::Current();
    if (!items.AddItem(won.Id(), won.Count() * multiplier, ent.ViewGameObject(), ProcessMethod::NoCheck,
                       DisplayType::Popup)) {
        // Put back without the multiplier, so another try multiplies the count once, not twice.
        ent.CurrentReward = won;
        return false;
    }
    items.RemoveItem(ent.RollPrice(), nullptr, DisplayType::Hidden);
    OnTakeReward(ent, multiplier);
    return true;
}
