/*
 * Builds a small town in test data and gives tests the means to run tourists through it. The
 * constructor writes the orders, the attractions and the two kinds of tourist; StartTrains, which
 * a test has to call itself, adds the station and starts the town from all of that. Whatever a
 * test wants to change must therefore be set before StartTrains. The helpers below it look up the
 * living objects afresh at each call and need a started town.
 */
#pragma once

#include "support/TestInterface.h"
#include "support/TownsfolkTest.h"
#include "tourists/tourists/EntityAttraction.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "tourists/tourists/Train.h"
#include "ui_widgets/messages/SoaringText.h"

// A town for tourists. The "station" has the game's own railway, but a fast train; two people may be in town, and two
// come at once. "slide" and "swing" are attractions with an order of one plum for 5 pips and a stay of 60 seconds.
// A present holds 3 plums.
class TouristsTest : public TownsfolkTest {
protected:
    // Read once, in StartTrains, so it must be filled before that call. While it is empty, the
    // object with EntityWindows is left out as well.
    std::string windows;  // of the interface, which taps then open

    // The ids of the orders come back as the generators of the attractions and, for 30003, as the
    // PresentGenerator in StartTrains, so they have to be changed together.
    TouristsTest() {
        Order(30001, "plum", 1, R"("Rewards": [{ "item": "pip", "count": 5 }])");
        Order(30002, "plum", 1, R"("Rewards": [{ "item": "pip", "count": 5 }])");
        Order(30003, "plum", 3, R"("Rewards": [])");
        HideData("tables/entities/attractions");
        HideData("tables/entities/tourists");
        Attraction("slide", 30001);
        Attraction("swing", 30002);
        Tourist("guest", 29000);
        Tourist("lady", 29001);
    }
    // Writes twenty quests that differ only in their ID, 0 to 19, so the choice among them makes
    // no difference to a test. The text in more goes in as it is, after a comma, and so must hold
    // whole JSON members.
    static void Order(int id, std::string_view asked, int count, std::string_view more) {
        std::string orders;
        for (int i = 0; i < 20; ++i)
            orders += Format(R"({ "ID": {0}, "Tasks": [{ "{1}": {2} }], {3} },)", i, asked, count, more);
        Data(Format("tables/orders/test{0}.json", id), Format(R"({ "id": {0}, "PremadeQuests": [{1}] })", id, orders));
    }
    // UpgradeCount matches the length of the list of upgrades. Only the first has Items, 2 plums;
    // the other two name no price.
    void Attraction(std::string_view name, int orders) {
        EntityKind(name, Format(R"({ "behaviour": { "is": "EntityAttraction", "generator": {0}, "taskCooldown": 60 },
            "prefab": { "use": "village/Building" }, "components": { "JOB": {}, "ANIM": {},
            "MAP": { "Size": [2, 2, 2], "SpecifyEntrance": true, "preEntrancePosition": [-1.5, 0, 0] },
            "SHOP": { "shopPacks": [{ "level": 3, "Item": { "item": "coins", "count": 1 } }] },
            "UPG": { "UpgradeCount": 3, "Upgrades": [
                { "Items": { "plum": 2 }, "Upgrade": { "is": "UpgradeRecipeIncome", "Multiplier": 2 } },
                { "Upgrade": { "is": "UpgradeRecipeIncome", "Multiplier": 3.9 } },
                { "Upgrade": { "is": "UpgradeMultiplyRecipeTime" } } ] } } })",
                                orders));
    }
    // The id is how the mobs of the station name a tourist: with the default members, 29000 is the
    // guest and 29001 the lady.
    void Tourist(std::string_view name, int id) {
        EntityKind(name, Format(R"({ "id": {0}, "behaviour": "EntityTourist", "prefab": { "use": "characters/Tourist",
            "townUnit": { "Speed": 5 } }, "components": { "JOB": {}, "MAP": { "Size": [0.6, 1, 0.6] } } })",
                                id));
    }
    // The centre's members beside the usual ones, and perhaps one more component.
    void StartTrains(std::string_view members = R"("mobs": [{ "Entity": 29000 }, { "Entity": 29001 }])",
                     std::string_view component = "") {
        // Both texts go in behind a comma, so an empty component leaves a comma before the closing
        // brace, which the reader of this data accepts.
        EntityKind("station", Format(R"({ "behaviour": { "is": "EntityTouristController", "PresentGenerator": 30003,
            "Capacity": { "maxLevel": 3, "valueBase": 2, "valueIncrement": 1 },
            "SpawnCount": { "maxLevel": 3, "valueBase": 2, "valueIncrement": 2 }, {0} },
            "prefab": { "use": "tourists/Station", "set": { "train/Train.SpeedNormal": 60, "train/Train.SpeedFast": 60 } },
            "components": { "JOB": {}, "MAP": { "Size": [4, 3, 3],
                "SpecifyEntrance": true, "preEntrancePosition": [-2.5, 0, 0] }, {1} } })",
                                     members, component));
        StartTown(TestInterface::With(windows, "", R"({ "use": "ui/FloatingMessage" })") +
                  (windows.empty() ? "" : R"(, { "use": "world/EntityWindows" })"));
        Me().SetLevel(5);
        // The attractions are placed first, so both already stand when the station is created.
        Create("slide", {-6, 0, -6});
        Create("swing", {6, 0, -6});
        Create("station", {0, 0, 4});
    }

    static EntityTouristController& Centre() { return *EntityTouristController::Current(); }
    static EntityAttraction& Slide() { return Find<EntityAttraction>("slide"); }
    static EntityAttraction& Swing() { return Find<EntityAttraction>("swing"); }
    // A Ref can be asked whether it holds anybody, which the references of Slide and Swing can't.
    static Ref<EntityTourist> Guest() { return Entities().GetEntity<EntityTourist>(); }
    static bool TrainStands() { return Centre().Vehicle() && Centre().Vehicle()->Available(); }
    static bool AwaitTrain() {
        return RunUntil([] { return TrainStands(); }, 15);
    }
    // A tourist on its way has a quest and a view, one inside has the quest but no view, and one
    // without a quest is never counted as inside.
    static bool IsInside(const EntityTourist& tourist) { return tourist.Quest() && !tourist.ViewObject(); }
    static EntityTourist& NewGuest(Vector3 position = {}) { return Create<EntityTourist>("guest", position); }
    // Gives the quest directly, without waiting for the tourist to choose, and returns false if it
    // isn't inside within 20 seconds.
    static bool SendTo(EntityTourist& tourist, EntityAttraction& attraction) {
        tourist.TakeQuest(&attraction);
        return RunUntil([&] { return IsInside(tourist); }, 20);
    }
    static bool Says(std::string_view key) { return SoaringText::Instance()->Shows(Language::Get(key)); }
};
