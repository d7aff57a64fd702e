/*
 * Tests trading an order's tasks for its rewards through QuestHelper. The fixture holds one order,
 * 3 planks for 5 rye and 70 coins, and callbacks note "done" or "refused". The tests compare those
 * notes and the item counts afterwards, and press the buttons of the purchase dialog where planks
 * are short.
 */
#include "economy/pricing/GamePricing.h"
#include "quests/orders/QuestHelper.h"
#include "ui_widgets/DialogTest.h"

class OrderExchange : public DialogTest {
protected:
    OrderExchange() {
        ItemKind("rye", "crops");
        Start();
        Give("gems", 100);
        order.Tasks = {QuestTask(Stack("plank", 3))};
        // The null entry is a separator, which ToItems has to drop: three entries give two stacks.
        order.Rewards = {QuestReward(ItemId("rye"), 5), nullptr, QuestReward(ItemId("coins"), 70)};
    }
    void Exchange(Callback<> onSuccess) {
        QuestHelper::TryExchangeItems(order, onSuccess, nullptr, nullptr, ProcessMethod::Reject, Note("refused"));
        TestInterface::Settle();
    }
    static std::vector<double> PlanksRyeAndCoins() { return {Count("plank"), Count("rye"), Count("coins")}; }

    QuestInfo order;
};

TEST_F(OrderExchange, ItemsAreListedLastFirstWithoutSeparators) {
    ItemList items = QuestHelper::ToItems(order.Rewards);
    ASSERT_EQ(items.size(), 2u);
    EXPECT_TRUE(items[0].IsSameStack(order.Rewards[2]));
}

TEST_F(OrderExchange, WhatIsHeldIsExchangedOnlyWhenTheRewardsFit) {
    Give("plank", 6);
    Give("rye", 95);
    // The first exchange lifts rye from 95 to exactly 100, which still fits. For the second there
    // are planks enough, but 5 more rye don't fit, so nothing moves.
    Exchange(Note("done"));
    Exchange(Note("done"));
    EXPECT_EQ(TakeCalls(), (Calls{"done", "refused"}));
    EXPECT_THAT(PlanksRyeAndCoins(), testing::ElementsAre(3, 100, 70));
    EXPECT_EQ(order.State, QuestState::None);
}

TEST_F(OrderExchange, AShortageIsBoughtInTheDialogAndThenAFullStorageIsNoObstacle) {
    Give("plank", 1);
    Give("rye", 100);
    Exchange(Note("done"));
    EXPECT_EQ(TextOf("Items/list/label"), "2");
    Press("Dialog/close");
    EXPECT_EQ(TakeCalls(), Calls{"refused"});
    EXPECT_THAT(PlanksRyeAndCoins(), testing::ElementsAre(1, 100, 0));

    Exchange(Note("done"));
    Press("buttons/Button");
    EXPECT_EQ(TakeCalls(), Calls{"done"});
    EXPECT_THAT(PlanksRyeAndCoins(), testing::ElementsAre(0, 105, 70));
    EXPECT_EQ(Count("gems"), 100 - GamePricing::ItemPrice(Stack("plank", 2)));
}

TEST_F(OrderExchange, NothingIsChargedForASourceThatHasGoneMeanwhile) {
    Owned<Object> source = Make<Object>();
    Exchange({source.Get(), [] {}});
    // The callback's source goes while the dialog is open, so the press has to end in a refusal
    // before any gems are taken.
    source.Reset();
    Press("buttons/Button");
    EXPECT_EQ(TakeCalls(), Calls{"refused"});
    EXPECT_EQ(Count("gems"), 100);

    // An empty callback has no source to lose, so this purchase goes through.
    Exchange({});
    Press("buttons/Button");
    EXPECT_EQ(Count("coins"), 70);
}
