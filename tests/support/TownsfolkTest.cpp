/*
 * Lays out a small town whose orders and houses a test can predict. The constructor writes the
 * kinds, StartTown then opens the map with what walking and bubbles need, and IdleAnn and
 * BubbleOver serve the running game.
 */
#include "support/TownsfolkTest.h"

#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"

TownsfolkTest::TownsfolkTest() {
    ItemKind("plum", "goods", R"("icon": "apple", "BasicPrice": 5)");
    ItemKind("pip");
    Data("templates/sections/Tasks.json", R"({ "tasks": { "QuestWaitTime": "29.9 + L" } })");
    std::string orders;
    // All twenty orders ask and pay the same, so it doesn't matter which one a citizen gets.
    for (int id = 0; id < 20; ++id)
        orders += Format(R"({ "ID": {0}, "Tasks": [{ "plum": 2 }], "Rewards": [{ "item": "pip", "count": 7 }] },)", id);
    // The id is the one that Citizen names among its generators; without that match she would find
    // no orders here.
    Data("tables/orders/wishes.json", R"({ "id": 30000, "PremadeQuests": [)" + orders + "] }");

    Data("tables/entities/homes/_folder.json", "{}");
    Building("homes/hut", R"("Size": [2, 2, 2], "SpecifyEntrance": true,
        "preEntrancePosition": [-1.5, 0, 0], "entrancePosition": [-0.5, 0, 0])");
    // The middle number is the height: 4 by 2 on the ground, 3 high.
    Building("homes/shed", R"("Size": [4, 3, 2])");
    // Stands outside "homes", the one category that Citizen allows for visits.
    Building("rock", R"("Size": [1, 1, 1])");
    Citizen("ann");
}

void TownsfolkTest::Character(std::string_view name, std::string_view behaviour) {
    // The behaviour is put between braces here, so callers pass its members without any.
    EntityKind(name, Format(R"({ "behaviour": { {0} }, "components": { "MAP": { "Size": [1, 1, 1] } },
        "prefab": { "use": "characters/Citizen", "townUnit": { "Speed": 3 } } })",
                            behaviour));
}

void TownsfolkTest::Citizen(std::string_view name, std::string_view behaviourClass) {
    Character(name, Format(R"("is": "{0}", "generators": [30000], "possibleCategories": ["homes"])", behaviourClass));
}

void TownsfolkTest::StartTown(std::string_view moreInScene) {
    StartOnMap(Format(R"({ "use": "services/Bubbles" }, { "use": "services/Pricing" }, { "use": "village/Walking" },
        { "obstacleSettings": { "obstaclePrefab": "village/Obstacle", "ObstaclesCategories": ["homes"] } }, {0})",
                      moreInScene));
}

EntityCitizen& TownsfolkTest::IdleAnn(Vector3 position) {
    EntityCitizen& ann = Ann(position);
    ann.CancelQuest();
    ann.SetQuest(nullptr);
    // The list is shared by all citizens, so she is taken out of it as well as losing her order.
    std::erase(EntityCitizen::CurrentCustomers, &ann);
    return ann;
}

const Sprite* TownsfolkTest::BubbleOver(const EntityBase& entity) {
    BubbleNode* anchor = entity.GetBubbleNode();
    BubbleGroup* group = anchor ? anchor->GroupGetActive() : nullptr;
    BubbleIcon* bubble = group ? group->GetBubble<BubbleIcon>() : nullptr;
    // A missing node, group or bubble and a hidden bubble all give null, so a test can't tell them
    // apart by this.
    return bubble && bubble->IsActiveAndEnabled() ? bubble->GetSprite() : nullptr;
}
