/*
 * Tests how an order kind becomes orders: weighted draws choose the tasks, formulas set prices and
 * counts, and rewards are attached to the tasks. The tests around Generate write order kinds as
 * JSON before Start and compare the resulting stacks as text. InTurn fixes the order of the draws
 * where the expected numbers depend on it. The later tests work on WeightedList itself: drawing by
 * weight, removing used entries from a parsed line, and when a kept line is built anew.
 */
#include "quests/OrdersTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

class OrderGenerator : public OrdersTest {
protected:
    static constexpr const char* Coins =
        R"("CurrencyRewards": [ { "Type": "coins" }, { "Type": "gems", "PriceFormula": 0.2 } ],)";
    // Weights so far apart that the groups are drawn in the order of their places.
    static std::string InTurn(int place, const char* item, std::string_view members = "") {
        // Places 0, 1 and 2 weigh 1e10, 1e5 and 1, so a group has about one chance in 100,000 of
        // being drawn before its predecessor.
        return Group({item}, Format(R"("Weight": 1e{0}, {1})", 10 - 5 * place, members));
    }
    static std::string Argument(std::string_view key, double value) {
        return R"("Arguments": [)" + Braced(Format(R"("Key": "{0}", "Value": {1})", key, value)) + "],";
    }
    static Texts Line(const WeightedList::ParsedList& parsed) {
        Texts kinds;
        double end = 0;
        for (const WeightedItem& entry : parsed.List) {
            kinds.push_back(entry.Item->Name());
            // An entry must start where the one before it ended; the next check moves end on while
            // comparing. Weights 1, 3 and 4 lie at 0 to 1, 1 to 4 and 4 to 8, with a MaxWeight of
            // 8.
            EXPECT_EQ(entry.WeightLeft, end);
            EXPECT_EQ(entry.WeightRight, end += entry.Weight);
        }
        EXPECT_EQ(parsed.MaxWeight, end);
        return kinds;
    }
};

TEST_F(OrderGenerator, TheBuiltInFormulasGiveTheirNumbers) {
    TaskCategorySettings settings;
    EXPECT_EQ(settings.TaskPrice.Evaluate({{"L", 1}, {"R", 0}}), 75);
    EXPECT_EQ(settings.TaskSize.Evaluate({{"L", 1}}), 3.5);
    EXPECT_EQ(settings.TaskPrice.EvaluateToInt({{"L", 16}, {"R", 1}}), 1044);
    EXPECT_EQ(settings.TaskSize.Evaluate({{"L", 16}}), 5);
}

TEST_F(OrderGenerator, PositionsAndCountsFollowTheBudgets) {
    struct Case {
        std::string groups, settings;
        Texts tasks;
    };
    const std::string three = InTurn(0, "ant") + InTurn(1, "cod") + InTurn(2, "bee");
    // At level 1 the size budget is 3.5, and a group's size is 1 unless given. A price of 150 over
    // three equal sizes leaves 50 each: 5 ants at 10, 2 bees at 25, 10 cods at 5. Sizes 2 and 1.5
    // split 175 into 100 and 75, hence 10 ants and 3 bees. With P + RA + 3 an ant costs 10 + 7 + 3
    // = 20, so 60 buys 3. A price of 0 still gives one of each item drawn.
    const Case cases[] = {
        {three, R"("TaskPrice": 150)", {"5 ant", "2 bee", "10 cod"}},
        {three, R"("TaskPrice": 0)", {"1 ant", "1 bee", "1 cod"}},
        {three + InTurn(3, "nut"), R"("TaskPrice": 0)", {"1 ant", "1 bee", "1 cod"}},
        {three, R"("TaskPrice": 0, "TaskPositionsMax": 2.5)", {"1 ant", "1 cod"}},
        {three, R"("TaskSize": 0.9)", {}},
        // The second doesn't fit and is used up; the third fills the budget exactly.
        {InTurn(0, "ant", R"("Size": 2)") + InTurn(1, "cod", R"("Size": 2)") + InTurn(2, "bee", R"("Size": 1.5)"),
         R"("TaskPrice": 175)",
         {"10 ant", "3 bee"}},
        // 2.5 against an expected 2 makes the total 1.25, but the position keeps its count, and that rounds to even.
        {InTurn(0, "ant"), R"("TaskPrice": 25)", {"2 ant"}},
        // The bee takes 1 of its 4: the total falls from 2 to 1.25, and the ant's 10 become 16.
        {InTurn(0, "ant", Argument("M", 99)) + InTurn(1, "bee", Argument("M", 1)),
         R"j("TaskPrice": 200, "TaskItemCount": "min(M, PF * S / (SF * P))")j",
         {"16 ant", "1 bee"}},
        {InTurn(0, "ant"), R"("TaskPrice": 60, "TaskPositionPrice": "P + RA + 3")", {"3 ant"}},
        // Neither a price of 0 nor a total of 0 spoils the other counts.
        {InTurn(0, "air") + InTurn(1, "ant"),
         R"("TaskPrice": 40, "TaskItemCount": "3 + SF - P / 10 * 3")",
         {"5 air", "2 ant"}},
        {InTurn(0, "ant", R"("Size": 0)") + InTurn(1, "bee", R"("Size": 0)"),
         R"("TaskItemCount": "3 + SF")",
         {"3 ant", "3 bee"}},
    };
    // The kinds are all written before the single Start and named after their index, by which the
    // second loop finds them.
    for (size_t i = 0; i < std::size(cases); ++i) OrderKind(ToText(i), Requests(cases[i].groups), cases[i].settings);
    Start();
    for (size_t i = 0; i < std::size(cases); ++i)
        EXPECT_THAT(Listed(Kind(ToText(i)).Generate()->Tasks), testing::UnorderedElementsAreArray(cases[i].tasks)) << i;
}

TEST_F(OrderGenerator, EachFormulaSeesItsOwnArgumentsAndTheLaterOnesWin) {
    // The count formula packs its variables into one number: 2013246 reads as P 20, L 1, X 3, K 2,
    // G 4, C 6. So the order's K of 2 beats the group's 8, the caller's X of 3 beats the order's
    // 1, and the real level and stock beat the L and C given as arguments. P is 10 + 10, because K
    // and G count as 0 in TaskPositionPrice.
    OrderKind("kind",
              R"("Arguments": [ { "Key": "K", "Value": 2 }, { "Key": "X", "Value": 1 }, { "Key": "L", "Value": 9 } ],
                 "RequestList": { "SourceList": [ { "Items": [ { "Item": "ant" } ], "Arguments": [
                     { "Key": "G", "Value": 4 }, { "Key": "K", "Value": 8 }, { "Key": "C", "Value": 8 } ] } ] },)" +
                  Rewards(Group({"doe"}, R"("Size": 2, "Visibility": "Mystery")")),
              R"j("TaskPrice": "10 * X + G + C", "TaskPositionPrice": "P + K + G + 10",
                  "TaskItemCount": "C + 10 * (G + 10 * (K + 10 * (X + 10 * (L + 10 * P))))",
                  "CurrencyRewards": [ { "Type": "coins", "PriceFormula": "C + PF" },
                      { "Type": "experience", "PriceFormula": "G + 10 * (E + 10 * (A + 10 * (l + 10 * RA)))" } ],
                  "ItemDropProbability": "(P - 2013245) * (PF - 29)", "RewardPositionPrice": "P / 8",
                  "RewardItemCount": "P + 10 * (SF + 10 * (l + 10 * PF)) + r + 0.5")j");
    Start();
    Give("ant", 6);
    Book().AddQuest(JsonObject::FromJson(R"({"task":[{"n":30000,"c":5}]})"));

    SharedOrder order = Kind("kind").Generate({{"X", 3}});
    EXPECT_THAT(Listed(order->Tasks), ElementsAre("2013246 ant"));
    // In 71524 the group's G of 4 shows, and the ant's ExpOnUse 2, Level 1 and Rarity 7. PF is 10
    // * 3 = 30, as TaskPrice sees neither G nor C. The doe's count is 40 / 8 + 10 * 2 + 100 * 5 +
    // 1000 * 30 = 30525, plus r and 0.5, which rounds to 30526 for any r from 0 to 1.
    EXPECT_THAT(Listed(order->Rewards), ElementsAre("2013246 coins", "71524 experience", "30526 doe"));
    EXPECT_EQ(order->Rewards.at(0)->Visibility, QuestRewardVisibility::Normal);
    EXPECT_EQ(order->Rewards.at(2)->Visibility, QuestRewardVisibility::Mystery);
    EXPECT_EQ(order->State, QuestState::Active);
    EXPECT_EQ(order->Owner(), &Kind("kind"));
}

TEST_F(OrderGenerator, RewardsStayWithTheirTasksThroughTheShuffle) {
    // The tasks are worth 30, 0 and 50 coins. For these (P - 40) / 10 gives -1, -4 and 1, so of
    // the three only the bees bring a nut on their own.
    OrderKind("kind",
              Requests(InTurn(0, "ant", Argument("N", 3)) + InTurn(1, "air", Argument("N", 1)) +
                       InTurn(2, "bee", Argument("N", 2))) +
                  Rewards(Group({"nut"})),
              Coins + std::string(R"("TaskItemCount": "N", "ItemDropProbability": "(P - 40) / 10")"));
    Start();
    // In one order the gems are summed before rounding: 3 * 0.2 = 0.6 gives 1, while the 0.2 of a
    // single task gives none below.
    EXPECT_THAT(Listed(Kind("kind").Generate()->Rewards), ElementsAre("80 coins", "1 gems", "1 nut"));

    std::map<std::string, Texts> rewardsOf{{"3 ant", {"30 coins"}}, {"1 air", {}}, {"2 bee", {"50 coins", "1 nut"}}};
    std::set<Texts> arrangements;
    // With an even shuffle, 60 draws miss one of the 3! = 6 arrangements only about once in 10,000
    // runs.
    for (int i = 0; i < 60; ++i) {
        SharedOrder combined = Book().AddQuestMultipleTask(&Kind("kind"));
        Texts expected;
        // The insertion yields the stored arrangement whether it is new or known, so the loop
        // walks the tasks in the order they came.
        for (const std::string& task : *arrangements.insert(Listed(combined->Tasks)).first) {
            std::ranges::copy(rewardsOf.at(task), std::back_inserter(expected));
            // A task without rewards keeps its separator: air, bee, ant gives "|", "50 coins", "1
            // nut", "|", "30 coins".
            expected.push_back("|");
        }
        expected.pop_back();
        EXPECT_EQ(Listed(combined->Rewards), expected);

        std::vector<SharedOrder> several = Kind("kind").GenerateMulti();
        EXPECT_EQ(several.size(), 3u);
        for (const SharedOrder& order : several)
            EXPECT_EQ(Listed(order->Rewards), rewardsOf.at(Listed(order->Tasks).at(0)));
    }
    EXPECT_EQ(arrangements.size(), 6u);
}

TEST_F(OrderGenerator, ATargetIsTheOnlyTaskOrThereIsNoOrder) {
    // Size 9 exceeds the budget of 3.5, yet a target is taken all the same and gets the whole
    // price: 100 / 25 = 4 bees.
    OrderKind("kind", Requests(Group({"ant", "bee", "doe"}, R"("Size": 9)") + Group({"cod"}, R"("minLevel": 2)")),
              R"("TaskPrice": 100)");
    Start();
    EXPECT_THAT(Listed(Kind("kind").Generate(Thing("bee"))->Tasks), ElementsAre("4 bee"));
    // At level 1 the doe is closed until level 5 and the cod's group until level 2, and nut is in
    // no group.
    for (const char* absent : {"doe", "cod", "nut"}) {
        EXPECT_FALSE(Kind("kind").Generate(Thing(absent))) << absent;
        EXPECT_THAT(Kind("kind").GenerateMulti(Thing(absent)), IsEmpty());
    }
}

TEST_F(OrderGenerator, DrawsFollowTheWeights) {
    OrderKind("kind", Requests(Group({"ant"}) + Group({"bee"}, R"("Weight": 3)") + Group({"cod"}, R"("Weight": 4)")));
    Start();
    WeightedList& list = Kind("kind").RequestList;
    std::map<std::string, int> drawn;
    for (int i = 0; i < 8000; ++i) ++drawn[list.FindRandom(nullptr)->Name()];
    // Out of a total weight of 8, ant has 1 and bee 3. The tolerances are a little over three
    // standard deviations, which are about 30 and 43.
    EXPECT_NEAR(drawn["ant"], 1000, 100);
    EXPECT_NEAR(drawn["bee"], 3000, 150);

    WeightedList::ParsedList gaps = list.ParseList(nullptr);
    // Shrinks the entries to points at 0.5, 3.5 and 7.5 while MaxWeight stays 8. A draw then falls
    // between them, and FindRandom must still return an entry.
    for (WeightedItem& entry : gaps.List) entry.WeightLeft = entry.WeightRight -= 0.5;
    for (int i = 0; i < 100; ++i) EXPECT_TRUE(WeightedList::FindRandom(gaps));
}

TEST_F(OrderGenerator, GroupsAndLimitsRemoveEntriesFromAGaplessLine) {
    struct Case {
        std::string list;
        std::vector<std::pair<const char*, Texts>> steps;  // what is drawn, and what is left
    };
    const std::string twice = R"("MaxCount": 2, "Weight": 3,)";
    // A group leaves the line once MaxCount of its items are drawn, and a drawn item leaves at
    // once unless duplicates are allowed. In the second case bee goes alone; ant is then the
    // second draw and takes cod along. The same item in another group is a separate entry and
    // stays. A limitation counts by tag across groups: L + 0.5 is 1.5 at level 1 and lets two
    // seeds be drawn, after which the other ant goes too.
    const Case cases[] = {
        {Requests(Group({"ant"}, twice + R"("AllowDuplicates": true)")), {{"ant", {"ant"}}, {"ant", {}}}},
        {Requests(Group({"ant", "bee", "cod"}, twice) + Group({"nut"})),
         {{"bee", {"ant", "cod", "nut"}}, {"ant", {"nut"}}}},
        {Requests(Group({"ant", "bee"}) + Group({"ant", "cod"})), {{"ant", {"ant", "cod"}}}},
        {Requests(Group({"ant", "cod"}, twice) + Group({"bee", "nut"}), R"("Limitations": [ { "TagMask": "Seeds" } ])"),
         {{"ant", {"cod", "nut"}}}},
        {Requests(Group({"ant"}) + Group({"bee"}) + Group({"ant"}) + Group({"cod"}),
                  R"("Limitations": [ { "TagMask": "Seeds", "MaxCount": "L + 0.5" } ])"),
         {{"ant", {"bee", "ant", "cod"}}, {"bee", {"cod"}}}},
        {Requests(Group({"cod"}) + Group({"ant"}), R"("Limitations": [ { "TagMask": "Seeds", "MaxCount": "" } ])"),
         {{"cod", {}}}},
    };
    for (size_t i = 0; i < std::size(cases); ++i) OrderKind(ToText(i), cases[i].list);
    Start();
    for (size_t i = 0; i < std::size(cases); ++i)
        for (const char* pass : {"first", "from the kept line"}) {
            // Use must not reach the line that the list keeps, or the second pass would start from
            // a shortened one.
            WeightedList::ParsedList line = Kind(ToText(i)).RequestList.ParseList(nullptr);
            for (const auto& [drawn, left] : cases[i].steps) {
                line.Use(*WeightedList::Find(line, Thing(drawn)));
                EXPECT_EQ(Line(line), left) << i << ", " << pass;
            }
        }
}

static bool AnythingButBees(const Player&, const ItemData& kind) { return kind.Name() != "bee"; }

TEST_F(OrderGenerator, KeptLinesAndWeightsGoWithWhatTheyWereMadeFor) {
    OrderKind("kind", Requests(R"({ "Weight": 2, "Items": [ { "TagMask": "Seeds" }, { "TagMask": "Product" } ] },)" +
                               Group({"nut"}, R"("minLevel": 5)")));
    Start();
    WeightedList& list = Kind("kind").RequestList;
    Me().SetLevel(4);
    EXPECT_THAT(Line(list.ParseList(nullptr)), ElementsAre("ant", "bee", "cod"));
    // GetItems passes over a group's minLevel, so nut is listed at level 4; doe, whose own level
    // is 5, is not.
    EXPECT_THAT(list.GetItems(), ElementsAre(Thing("ant"), Thing("bee"), Thing("cod"), Thing("nut")));
    Me().SetLevel(5);
    ItemData::OnCanBeProduced.Add<&AnythingButBees>();
    EXPECT_THAT(Line(list.ParseList(nullptr)), ElementsAre("ant", "cod", "doe", "nut"));
    ItemData::OnCanBeProduced.Remove<&AnythingButBees>();
    // Removing the filter doesn't rebuild the line made at level 5, so bee stays out until the
    // reload.
    EXPECT_FALSE(list.Find(Thing("bee"), nullptr));
    SaveAndReload();
    EXPECT_TRUE(list.Find(Thing("bee"), nullptr));

    const Expression byStock = "W * (C + X)";
    // X is 0 without an argument and nothing is in stock, so the total weight is 0 and there is
    // nothing to draw.
    EXPECT_FALSE(list.FindRandom(&byStock));
    // Four items of weight 2 and the nut with 1 make 9.
    EXPECT_EQ(list.GetTotalWeight(&byStock, Expression::Args{{"X", 1}}), 9);
    Give("cod", 3);
    EXPECT_EQ(list.GetTotalWeight(&byStock), 6);
    Items().GetItem(ItemId("cod")).SetCount(4);  // unannounced
    // The kept weights still hold 2 * 3 = 6; only the reload makes it 2 * 4 = 8.
    EXPECT_EQ(list.GetTotalWeight(&byStock), 6);
    SaveAndReload();
    EXPECT_EQ(list.GetTotalWeight(&byStock), 8);
}
