/*
 * Does the errands beside the farm work: quests and rewards, the daily chest, the wheel, the pet,
 * the tree, the market, the mine and clearing land. Each deed goes through Do with its length in
 * seconds and a callback that acts on the game's classes and says whether it worked. Trade reads
 * the tallies of Needs, so needs.Plan has to run before UseServices, while the other steps look
 * only at the farm and the stock.
 */
#include "play/simulated/Outings.h"

#include "entities/collectables/EntityPlant.h"
#include "entities/collectables/QuestLogicDestroyObject.h"
#include "game_economy/mine/EntityMine.h"
#include "game_economy/mine/ToolLogic.h"
#include "game_economy/trader/EntityTrader.h"
#include "game_steps/achievements/AchievementManager.h"
#include "game_steps/objectives/QuestLogicCollect.h"
#include "play/simulated/Knowledge.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestManager.h"
#include "seasonal/tree/EntityChristmasTree.h"
#include "side_features/daily/EntityDaily.h"
#include "side_features/pet/EntityTamagochi.h"
#include "side_features/roulette/CasinoController.h"
#include "side_features/roulette/EntityCasino.h"
#include "state/items/ItemDatabase.h"
#include "tourists/clickers/ClickerObject.h"

namespace Simulated {

void Outings::TakeRewards() {
    QuestManager& quests = *QuestManager::Current();
    // Goes on only while Do succeeds, so a quest that can't be begun doesn't keep the loop
    // running.
    while (quests.QuestPending() && Do("accept quests", 5, [&] { return quests.QuestPendingBegin(); })) {
    }
    for (QuestActionsOrder* quest : QuestList::Instances(quests.GetRewardsPending()))
        if (quest && quest->Active() && quest->Active()->IsComplete())
            Do("finish quests", 4, [&] { return quests.GetReward(quest); });
    // What GetReward returns is dropped: the deed counts as done if the achievement can't be
    // claimed any more.
    if (AchievementManager* achievements = AchievementManager::Current(); achievements->IsUnlocked())
        for (Achievement* achievement : achievements->Achivements())
            if (achievement->CanClaim())
                Do("achievements", 2, [&] { return achievement->GetReward(), !achievement->CanClaim(); });
    // Collecting may change the list of finds, so a copy is walked and each find is tested again
    // before the tap.
    for (ClickerObject* find : std::vector<Ref<ClickerObject>>(ClickerObject::Existing()))
        if (find && find->IsClickable()) Do("tap collectables", 1.5, [&] { return find->Collect(); });
}

void Outings::UseServices() {
    for (const Ref<EntityDaily>& chest : All<EntityDaily>())
        if (chest->Name() == "daily_chest" && !NeedsRepair(*chest) && !chest->IsCollected())
            Do("daily chest", 4, [&] { return chest->DoCollect(), chest->IsCollected(); });
    TurnWheel();
    for (const Ref<EntityTamagochi>& pet : All<EntityTamagochi>()) CareFor(*pet);
    DecorateTree();
    for (const Ref<EntityTrader>& market : All<EntityTrader>()) Trade(*market);
}

void Outings::TurnWheel() {
    for (const Ref<EntityCasino>& wheel : All<EntityCasino>())
        if (wheel->IsUsable() && Items().CanRemoveItem(wheel->RollPrice()))
            Do("wheel of fortune", 12, [&] {
                constexpr int sectors = 8;
                // Prizes that are already on the wheel are kept, and new ones are made only when
                // there are none.
                if (wheel->CurrentPrizes.empty()) CasinoController::GenerateRewards(*wheel, sectors);
                CasinoController::SetReward(*wheel, Random::Range(0, sectors));
                return CasinoController::TakeReward(*wheel, 2);
            });
}

void Outings::CareFor(EntityTamagochi& pet) {
    if (pet.RewardIsReady()) Do("the pet's presents", 3, [&] { return pet.RewardTake(); });
    // While a reward is being generated the pet gets neither food nor strokes.
    if (pet.RewardIsGenerating()) return;
    // Feeding goes on until this food or the whole need is full, the stock runs out, or Do fails.
    for (const MetricSettings* need : pet.Metrics())
        for (const MetricSettings::ItemSettings& food : need->items)
            while (!food.IsFull() && !need->IsFull() && Items().CanRemoveItem(food.ItemId(), 1) &&
                   Do("care for the pet", 2, [&] { return pet.AddItem(food.ItemId()); })) {
            }
    // All the strokes that are missing make one deed of 4 seconds. The loop inside ends only
    // because MakeSwipe fills the metric.
    if (const MetricSettings* strokes = pet.SwipeMetric(); strokes && !strokes->IsFull())
        Do("care for the pet", 4, [&] {
            while (!strokes->IsFull()) pet.MakeSwipe();
            return true;
        });
}

void Outings::DecorateTree() {
    for (const Ref<EntityChristmasTree>& tree : All<EntityChristmasTree>()) {
        if (tree->RewardReady()) Do("presents under the tree", 3, [&] { return tree->CollectRewards(); });
        // Kinds early in the list take the free slots first, for as long as he has them in stock.
        for (const EntityChristmasTree::PresentJob& present : tree->Presents)
            while (tree->GotAvailiableSlot() && Items().CanRemoveItem(present.PresentType, 1) &&
                   Do("decorate the tree", 3, [&] { return tree->UseDecoration(present.PresentType), true; })) {
            }
    }
}

void Outings::Trade(EntityTrader& market) {
    if (!market.IsRepaired() || !market.IsAvailable()) return;
    // Only what quests lack is bought, not what orders lack. The shortage is asked anew at each
    // offer, so it takes account of what was bought just before.
    for (const EntityTrader::ItemFlagged& offer : std::vector(market.Items()))
        if (!offer->IsBought && needs.LackingForQuests(offer.Id()) > 0 &&
            market.CanBuy(offer) == EntityTrader::Result::Success)
            Do("buy at the market", 5, [&] { return market.Buy(offer, false, nullptr); });
    if (market.IsPendingReward()) Do("sell at the market", 2, [&] { return market.GetReward(); });
    if (!market.IsSold()) return;
    // What a quest wants to be sold there, and what he has too much of.
    int slot = 0;
    // Goods for a quest take the first slots, never more than he has in stock.
    for (const QuestLogic* task : OpenTasks())
        if (auto* sale = dynamic_cast<const QuestLogicCollect*>(task); sale && sale->Task.tag == "quest_sell_at_market")
            if (const double count = std::min(Items().ItemCount(sale->Item.Id()), sale->Item.Count()); count > 0)
                market.SellingLoad(slot++, Item(sale->Item.Id(), count));
    for (const ItemStorage* storage : Items().Storages()) {
        // Surplus is sold only from limited storages that are nearly full: with a capacity of 100,
        // 30 free places still lead to a sale and 31 don't.
        if (storage->Unlimited() || storage->Room() > 0.3 * storage->MaxCapacity()) continue;
        for (const Item& held : storage->GetItems()) {
            const int most = market.GetMaxSellCount(held.Data());
            // Four are kept beyond what is wanted, and fewer than four aren't worth a slot. With
            // 20 held and 10 wanted, 6 are spare if the market takes that many; with 17 held only
            // 3 are, and they stay.
            const Item spare(held.Id(), std::min<double>(most, held.Count() - needs.Wanted(held.Id()) - 4));
            if (spare.Count() >= 4 && slot < market.MaxSellItems()) market.SellingLoad(slot++, spare);
        }
    }
    // The time grows with the load: three slots take 4 + 9 = 13 seconds. Without SellAsPack the
    // deed is done without a call to Sell.
    if (slot > 0) Do("sell at the market", 4 + 3 * slot, [&] { return !market.SellAsPack || market.Sell(false); });
}

void Outings::Dig() {
    for (const Ref<EntityMine>& mine : All<EntityMine>()) {
        if (!mine->IsRepaired()) continue;
        // Gathering may change Ores, so a copy is walked.
        for (const EntityMine::SharedOre& ore : std::vector(mine->Ores))
            Do("dig in the mine", 1, [&] { return mine->GatherOre(ore); });
        for (Tool* tool : mine->Settings().Tools)
            while (Items().CanRemoveItem(tool->ItemId(), 1)) {
                // An ore that he sees, else the deepest block that he can reach.
                EntityMine::SharedTile chosen;
                // A tile without ore doesn't replace one that has it. Among equals the last in the
                // order of the rows wins.
                for (const auto& row : mine->Tiles)
                    for (const EntityMine::SharedTile& tile : row)
                        if (tile->IsVisible && tool->Logic().IsUseable(*tile) && (tile->Ore || !chosen || !chosen->Ore))
                            chosen = tile;
                // The tile is chosen anew for each tool, since the last use may have changed the
                // tiles. The tool is removed only after Use has succeeded. A failure must end the
                // loop, or the same tile would be tried again and again.
                if (!chosen || !Do("dig in the mine", 1.2,
                                   [&] { return tool->Logic().Use(*chosen) && Items().RemoveItem(tool->ItemId(), 1); }))
                    break;
            }
    }
}

void Outings::Clear() {
    // Tools are few: first come the things that a quest names, then plants that have withered.
    std::vector<Ref<EntityCollectable>> things = All<EntityCollectable>();
    // The sort is stable, so things of the same rank stay in the farm's order. A plant that a
    // quest names ranks 0, not 1.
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
        const ItemData* tool = thing ? thing->ItemRequired() : nullptr;
        if (!tool || !thing->IsCollectable() || thing->GetEntityData().level > Level()) continue;
        auto clear = [&](bool forced) { return thing->Collect(forced) == CollectResult::Success; };
        // The proper tool goes first, then fertilizer for a plant, and the multitool last. If he
        // has the proper tool but CanCollect refuses, neither substitute is spent.
        if (Items().CanRemoveItem(tool->id, 1)) {
            if (thing->CanCollect()) Do("clear the land", 2.5, [&] { return clear(false); });
        } else if (dynamic_cast<EntityPlant*>(thing.Get()) && Items().CanRemoveItem(fertilizer->id, 1)) {
            // This clears nothing: the plant gets all its lives back for one fertilizer.
            Do("revive plants", 2.5, [&] {
                thing->SetLives(thing->LivesMax());
                return Items().RemoveItem(fertilizer->id, 1);
            });
        } else if (Items().CanRemoveItem(multitool->id, 1)) {
            // The multitool is removed only if the forced Collect has succeeded.
            Do("clear the land", 2.5, [&] { return clear(true) && Items().RemoveItem(multitool->id, 1); });
        }
    }
}

}
