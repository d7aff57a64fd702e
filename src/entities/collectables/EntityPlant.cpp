/*
 * Runs a cycle between lives and the job queue: StartGrow spends a life and queues the fruit, the
 * claim events call it again, and with neither life nor fruit left the plant turns BROKEN. Init
 * has to find the queue and the fruit before Start begins the first round.
 */
#include "entities/collectables/EntityPlant.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/items/ItemData.h"

FIELDS(EntityPlant)

void EntityPlant::Init() {
    EntityCollectable::Init();
    jobs = GetData<ComponentJobQueueData>();
    if (jobs) {
        jobs->OnDropClaimed.AddOnce<&EntityPlant::OnHarvest>(this);
        jobs->OnDropsClaimed.AddOnce<&EntityPlant::OnAllHarvested>(this);
        if (!jobs->RecipeList.empty()) fruit = jobs->RecipeList.front()->Item.Data();
    }
    if (!fruit) Log::Error(Format("Fruit for {0} is not specified!", Name()), this);
}

void EntityPlant::Start() {
    EntityCollectable::Start();
    StartGrow();
}

ItemData* EntityPlant::Fruit() const { return fruit; }
bool EntityPlant::GotDrop() const { return jobs && jobs->GotDrop(); }
bool EntityPlant::IsBearing() const { return jobs && (jobs->GotJob() || jobs->GotDrop()); }
bool EntityPlant::IsDead() const { return Lives() == 0 && !IsBearing(); }

void EntityPlant::StartGrow() {
    if (IsDead()) return StateChange(EntityState::BROKEN);
    if (IsBearing() || !fruit) return StateReset();
    // The base's version, because the plant's own would call StartGrow again. A life is left to
    // spend here: without one the plant is either dead or bearing, and both have returned above.
    // The queue exists too, as the fruit was taken from it.
    EntityCollectable::SetLives(uint8_t(Lives() - 1));
    jobs->AddJob(fruit.Get());
}

// A claim of everything at once tells of each product while the queue still holds it.
void EntityPlant::OnAllHarvested() {
    if (!IsBearing() && CurrentEntityState() != EntityState::BROKEN) StartGrow();
}

CollectResult EntityPlant::Collect(bool forced, const ItemData* tool) {
    return IsDead() ? EntityCollectable::Collect(forced, tool) : CollectResult::UnknownError;
}

void EntityPlant::SetLives(uint8_t liveCount) {
    if (CurrentAnimation() || IsDestroyed()) return;
    EntityCollectable::SetLives(liveCount);
    if (liveCount == 0 && jobs) {
        // Both must be empty before StartGrow, or the plant would still count as bearing and not
        // turn BROKEN.
        jobs->ClearJobs();
        jobs->ClearDrop();
    }
    // A dead plant given 3 lives is left with 2, since the new fruit takes one at once.
    StartGrow();
    if (liveCount == 0 || !ViewObject()) return;
    ViewObjectDestroy();
    ViewObjectCreate();
}
