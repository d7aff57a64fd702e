#pragma once

#include "engine/scene/Component.h"

class Area;
class EntityData;
class Player;

// Brings the animals that show which land can be bought next, after each load of the own farm.
class EntityAreaAnimalSpawner : public Component {
    OBJECT(EntityAreaAnimalSpawner, Component)
public:
    // One on each area, before any area gets a second.
    void StartAnimals();
    // Those that can be bought now.
    static std::vector<Area*> GetLockedAreas();
    // Those on an area that is being cleared go to another, best to a neighbour.
    void MoveAnimals(Area& area);
    void DestroyAnimals();

    void OnWake() override;
    void OnDestroy() override { DestroyAnimals(); }

private:
    void OnAfterLoaded(Player&, bool);

    Ref<EntityData> AreaAnimal;
    int32_t Count = 3;
};
