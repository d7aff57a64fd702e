/*
 * Builds small, known order data for the tests of orders. The constructor hides the regular tables
 * and writes six items with fixed prices, levels and tags, so that expected numbers can be worked
 * out by hand. Group, Requests and Rewards nest fragments of JSON, which OrderKind wraps into a
 * file. After Start, Kind, Thing and Book reach the loaded objects, and Listed turns stacks into
 * text for comparison.
 */
#pragma once

#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "support/PlayerTest.h"

// A player, order kinds of the test's own under the built-in formulas, and these items:
//   ant 10 coins, Seeds;  bee 25, Seeds;  cod 5, Product;  doe 40, Product, from level 5;  air 0;  nut 60, Material.
class OrdersTest : public PlayerTest {
protected:
    using Texts = std::vector<std::string>;

    OrdersTest() {
        HideData("tables/orders");
        HideData("tables/quests");
        HideData("templates/sections/QuestManager.json");
        for (const char* folder : {"tables/items/crops", "tables/items/goods", "tables/entities"}) HideData(folder);
        // Written after the hiding, so that the two item folders exist again but hold only what
        // the tests put there.
        Data("tables/items/crops/_folder.json", "{}");
        Data("tables/items/goods/_folder.json", "{}");
        ItemKind("ant", "goods", R"("BasicPrice": 10, "ExpOnUse": 2, "Level": 1, "Rarity": 7, "TagMask": "Seeds")");
        ItemKind("bee", "goods", R"("BasicPrice": 25, "TagMask": "Seeds")");
        ItemKind("cod", "goods", R"("BasicPrice": 5, "TagMask": "Product")");
        ItemKind("doe", "goods", R"("BasicPrice": 40, "Level": 5, "TagMask": "Product")");
        // Without a BasicPrice the price is 0, a case that formulas dividing by P have to survive.
        ItemKind("air");
        ItemKind("nut", "goods", R"("BasicPrice": 60, "TagMask": "Material")");
    }

    // Before the start. Ids count from 5.
    void OrderKind(std::string_view name, std::string_view members, std::string_view settings = "") {
        // The members come last because the fragments end in a comma, which the reader has to
        // accept before a closing brace.
        Data(Format("tables/orders/{0}.json", name),
             "{" + Format(R"("id": {0}, "Settings": {1}, {2})", nextKindId++, Braced(settings), members) + "}");
    }
    static std::string Braced(std::string_view members) { return "{" + std::string(members) + "}"; }
    // A group of the named items, with further members.
    static std::string Group(std::initializer_list<const char*> items, std::string_view members = "") {
        std::string named;
        for (const char* item : items) named += Braced(Format(R"("Item": "{0}")", item)) + ",";
        return Braced(Format(R"("Items": [{0}], {1})", named, members)) + ",";
    }
    static std::string Requests(std::string_view groups, std::string_view members = "") {
        return R"("RequestList": )" + Braced(Format(R"("SourceList": [{0}], {1})", groups, members)) + ",";
    }
    static std::string Rewards(std::string_view groups) {
        return R"("RewardList": )" + Braced(Format(R"("SourceList": [{0}])", groups)) + ",";
    }

    void Start() { StartPlayer(R"({ "parts": ["GamePricing"] })"); }

    // The lookup is dereferenced unchecked, so the name must be one that OrderKind wrote.
    static TaskData& Kind(std::string_view name) { return *TaskDatabase::Instance()[name]; }
    // The stack of 0 serves only to reach the item's data.
    static ItemData* Thing(std::string_view name) { return Stack(name, 0).Data(); }
    static Tasks& Book() { return *Tasks::Current(); }
    // "3 ant"; a separator is "|".
    template <class List> static Texts Listed(const List& stacks) {
        Texts texts;
        for (const Item& stack : stacks) texts.push_back(stack ? Format("{0} {1}", stack.Count(), stack.Name()) : "|");
        return texts;
    }

private:
    int nextKindId = 5;
};
