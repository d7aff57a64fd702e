/*
 * Turns the stacks of an order into plain item lists and carries out the exchange: check the
 * storages, take the payment, then deliver the rewards and tell the caller.
 */
#include "quests/orders/QuestHelper.h"

#include "economy/pricing/Payment.h"
#include "state/items/PlayerItems.h"

template <class Stack> static ItemList LastStackFirst(const std::vector<Stack>& stacks) {
    ItemList items;
    // Drops empty stacks, among them the separators between the rewards of separate tasks.
    std::copy_if(stacks.rbegin(), stacks.rend(), std::back_inserter(items),
                 [](const Item& item) { return bool(item); });
    return items;
}

ItemList QuestHelper::ToItems(const std::vector<QuestTask>& tasks) { return LastStackFirst(tasks); }
ItemList QuestHelper::ToItems(const std::vector<QuestReward>& rewards) { return LastStackFirst(rewards); }

void QuestHelper::TryExchangeItems(const QuestInfo& order, Callback<> onSuccess, Player* player, SceneObject* target,
                                   ProcessMethod method, Callback<> onReject) {
    Ref<PlayerItems> storages = PlayerItems::Get(player ? player : Player::Current());
    const ItemList paid = ToItems(order.Tasks), rewards = ToItems(order.Rewards);
    // Two cases end here: no storages, or a player who can pay but has no room for the rewards.
    // One who can't pay yet goes on to Payment without a test of the room.
    if (!storages || (storages->CanRemoveItems(paid) && !storages->CanAddItems(rewards, method))) return onReject();

    // Under the caller's owner: should that go while the dialog is open, nobody could complete the order any more,
    // and the payment is declined.
    Callback<> deliver = onSuccess.WithSameOwner([=, target = Ref<SceneObject>(target)] {
        // The payment has been taken by now, so a refusal for lack of room would leave the player
        // with neither; hence NoCheck.
        if (storages) storages->AddItems(rewards, target, ProcessMethod::NoCheck, DisplayType::Normal);
        onSuccess();
    });
    Payment::Pay(paid, std::move(deliver), std::move(onReject), target);
}
