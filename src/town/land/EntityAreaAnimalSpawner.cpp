/*
 * Places animals on the areas that can be bought when the own farm has loaded, and moves them on
 * when an area's timer begins. Both paths choose from GetLockedAreas(), read afresh each time. The
 * animals are not kept here but looked up among the current player's entities whenever they have
 * to be moved or destroyed.
 */
#include "town/land/EntityAreaAnimalSpawner.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"
#include "town/land/EntityAreaAnimal.h"
#include "world/areas/AreaManager.h"

FIELDS(EntityAreaAnimalSpawner, AreaAnimal, Count)

static std::vector<EntityAreaAnimal*> AreaAnimals() {
    const PlayerEntities* farm = PlayerEntities::Current();
    return farm ? farm->GetEntities<EntityAreaAnimal>().ToVector() : std::vector<EntityAreaAnimal*>();
}

void EntityAreaAnimalSpawner::OnWake() {
    Player::OnAfterLoaded.AddOnce<&EntityAreaAnimalSpawner::OnAfterLoaded>(this);
    Area::OnTimerBegin.AddOnce<&EntityAreaAnimalSpawner::MoveAnimals>(this);
}

void EntityAreaAnimalSpawner::OnAfterLoaded(Player&, bool) {
    if (Player::IsAtHome()) StartAnimals();
}

std::vector<Area*> EntityAreaAnimalSpawner::GetLockedAreas() {
    std::vector<Area*> found;
    if (const AreaManager* manager = AreaManager::Instance())
        for (Area* area : manager->AllAreas())
            if (area && area->UnlockFinishTime() <= 0 && area->EnabledForOpen()) found.push_back(area);
    return found;
}

void EntityAreaAnimalSpawner::StartAnimals() {
    const std::vector<Area*> all = GetLockedAreas();
    std::vector<Area*> left;
    for (int i = 0; i < Count && !all.empty(); ++i) {
        // Refilled once each area has had its turn: with a Count of 3 and two areas, the first two
        // animals take one each and the third gets either.
        if (left.empty()) left = all;
        Area* area = ExList::GetRandom(left);
        std::erase(left, area);
        auto* animal = dynamic_cast<EntityAreaAnimal*>(EntityBase::Create(AreaAnimal, area->Center()));
        if (animal) animal->SetArea(area);
    }
}

void EntityAreaAnimalSpawner::MoveAnimals(Area& area) {
    if (!Player::IsAtHome()) return;
    const std::vector<Area*> free = GetLockedAreas();
    // The fallback for when no neighbour is free; without it the animals would vanish although
    // other land is left.
    Area* target = ExList::GetRandom(free);
    auto isFree = [&](const Ref<Area>& neighbour) { return ExList::Contains(free, neighbour.Get()); };
    if (auto near = std::ranges::find_if(area.Neighbours, isFree); near != area.Neighbours.end()) target = *near;
    // With nowhere left to go all the animals leave, not just those on this area.
    if (!target) return DestroyAnimals();
    for (EntityAreaAnimal* animal : AreaAnimals())
        if (animal->GetArea() == &area) animal->ChangeArea(*target);
}

void EntityAreaAnimalSpawner::DestroyAnimals() {
    for (EntityAreaAnimal* animal : AreaAnimals()) animal->Destroy();
}
