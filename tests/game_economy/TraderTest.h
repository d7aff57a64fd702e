#pragma once

#include "entities/repair/ComponentRepairableData.h"
#include "game_economy/trader/EntityTrader.h"
#include "quests/orders/Tasks.h"
#include "state/items/ItemData.h"
#include "support/EntityTest.h"
#include "town/vehicles/Vehicle.h"

// Two repaired traders, "market", which sells as a pack, and "stall", which sells each slot by itself. Both offer 2 to
// 4 "fig" or "nut" for their basic price. These kinds have a MaxSellCount of 7, or 9 with the subscription:
//   fig 10 coins;  nut 25;  air 0.
class TraderTest : public EntityTest {
protected:
    using Texts = std::vector<std::string>;

    TraderTest() {
        for (const char* folder : {"tables/orders", "tables/quests"}) HideData(folder);
        HideData("templates/sections/QuestManager.json");
        ItemKind("fig", "goods", R"("BasicPrice": 10, "TagMask": "Product")");
        ItemKind("nut", "goods", R"("BasicPrice": 25, "TagMask": "Product")");
        ItemKind("air", "goods", R"("TagMask": "Product")");
        ItemKind("map");
        Data("tables/orders/wares.json", R"({ "id": 7,
            "Settings": { "TaskPositionsMax": 1, "TaskItemCount": 2 },
            "RequestList": { "SourceList": [{ "Items": [{ "Item": "fig" }, { "Item": "nut" }] }] } })");
    }

    // Before the start, with further members of its behaviour.
    void Trader(std::string_view name, std::string_view members = "", std::string_view view = "{}") {
        EntityKind(name, Format(R"({ "prefab": {0}, "components": { "Repairable": { "isRepairable": true,
            "repairingDataPacks": [{ "StartPrice": { "coins": 1 } }] } }, "behaviour": { "is": "EntityTrader", "StockGenerator": 7, "buyKoef": [1, 1],
            "MaxSellCount": [{ "TagMask": "Product", "value": [7, 9] }], {1} } })",
                                view, members));
    }
    void Start(std::string_view moreInScene = "") {
        StartPlayer(Format(R"({ "parts": ["GamePricing"] }, {0})", moreInScene));
        Give("coins", 1000);
        Give("gems", 100);
    }
    static EntityTrader& Opened(std::string_view kind) { return Repair(Create<EntityTrader>(kind)); }
    static EntityTrader& Repair(EntityTrader& trader) {
        ComponentRepairable::StartTimer(trader, *trader.GetData<ComponentRepairableData>());
        return trader;
    }
    static void Take(std::string_view kind, double count) { PlayerTest::Items().RemoveItem(ItemId(kind), count); }

    // "2 fig"; an empty slot is "-".
    template <class Stack> static Texts Listed(const std::vector<Stack>& stacks) {
        Texts texts;
        for (const Item& stack : stacks) texts.push_back(stack ? Format("{0} {1}", stack.Count(), stack.Name()) : "-");
        return texts;
    }
    static Texts Slots(const EntityTrader& trader) {
        EntityTrader::SellingSlots slots;
        for (int i = 0; i < trader.MaxSellItems(); ++i) slots.push_back(trader.SellingGetItem(i));
        return Listed(slots);
    }
};
