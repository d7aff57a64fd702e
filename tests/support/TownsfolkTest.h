#pragma once

#include "entities/characters/EntityCitizen.h"
#include "quests/orders/Tasks.h"
#include "support/MapObjectTest.h"
#include "town/units/TownUnit.h"

// A map on which people walk, with bubbles and obstacles, and these kinds:
//   "hut", 2 × 2 with a door to the west, and "shed", 4 × 2 without one, both of the category "homes";
//   "rock", which nobody visits; "ann", a citizen. An order is 2 "plum" for 7 "pip", and 30 seconds lie between two.
class TownsfolkTest : public MapObjectTest {
protected:
    TownsfolkTest();
    // Before the start. A person whose behaviour has these members; it walks 3 cells a second.
    void Character(std::string_view name, std::string_view behaviour);
    void Citizen(std::string_view name, std::string_view behaviourClass = "EntityCitizen");
    void StartTown(std::string_view moreInScene = "");

    static EntityCitizen& Ann(Vector3 position = {}) { return Create<EntityCitizen>("ann", position); }
    // Without an order, and none is due.
    static EntityCitizen& IdleAnn(Vector3 position = {});
    static Tasks& Book() { return *Tasks::Current(); }
    // The picture in the bubble that is shown over it; none without one.
    static const Sprite* BubbleOver(const EntityBase& entity);
    static float Distance(const EntityBase& entity, Vector3 point) { return glm::distance(entity.Position(), point); }
};
