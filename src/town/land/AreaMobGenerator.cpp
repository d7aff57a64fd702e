/*
 * Puts a cleaner entity on a random free node of an area while its timer runs, and removes it when
 * the timer ends. Areas whose timers were already running are served once the entities have
 * loaded. The cleaners map, keyed by area index, ties the two ends together.
 */
#include "town/land/AreaMobGenerator.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "presentation/effects/Effects.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "town/land/EntityLandDweller.h"
#include "world/areas/AreaManager.h"
#include "world/map/Node.h"

FIELDS(AreaMobGenerator, cleanerData)

void AreaMobGenerator::OnWake() {
    Area::OnTimerBegin.AddOnce<&AreaMobGenerator::OnTimerBegin>(this);
    Area::OnTimerEnd.AddOnce<&AreaMobGenerator::OnTimerEnd>(this);
    PlayerEntities::OnLoaded.AddOnce<&AreaMobGenerator::OnEntitiesLoaded>(this);
}

// Before the saved entities are there, it could take the id of one of them.
void AreaMobGenerator::OnTimerBegin(Area& area) {
    const PlayerEntities* farm = PlayerEntities::Active();
    if (farm && !farm->IsLoading()) MakeCleaner(area);
}

void AreaMobGenerator::OnEntitiesLoaded() {
    for (Area* area : AreaManager::AreasInProgress())
        if (area->IsTimerRunning()) MakeCleaner(*area);
}

void AreaMobGenerator::MakeCleaner(Area& area) {
    Ref<EntityBase>& cleaner = cleaners[area.Index()];
    // A cleaner already there for the active player is kept, so a repeated call adds no second
    // one; one belonging to another player is replaced in the map.
    if (cleaner && cleaner->GetPlayer() == Player::Active()) return;
    const Node* place = ExList::GetRandom(EntityLandDweller::FreeNodes(area));
    if (!place) return;
    cleaner = EntityBase::Create(cleanerData, place->WorldPosition());
    Effects::Play(place->WorldPosition(), "Puff");
}

void AreaMobGenerator::OnTimerEnd(Area& area) {
    auto found = cleaners.find(area.Index());
    if (found == cleaners.end()) return;
    // Copied out first, since erasing the entry invalidates found.
    Ref<EntityBase> cleaner = found->second;
    cleaners.erase(found);
    if (!cleaner) return;
    Effects::Play(cleaner->Position(), "Puff");
    cleaner->Destroy();
}
