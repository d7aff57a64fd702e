/*
 * Answers questions about the current state of the farm, for the work rounds and the diary to base
 * their choices on. Nothing is kept between calls: level, coins, queues and open tasks are read
 * from the game each time. The lists hold what was true at the call, so they have to be fetched
 * again after a deed.
 */
#include "play/simulated/Knowledge.h"

#include "economy/production/ComponentJobQueueData.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/EntityRepairable.h"
#include "game_steps/objectives/QuestLogicCollect.h"
#include "game_steps/objectives/QuestLogicDoJob.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/EntityDatabase.h"

namespace Simulated {

int Level() { return Player::Current()->Level(); }
double Coins() { return Items().ItemCount(Item::CoinID()); }

// Building sites are left out, so Hurry spends no magic on them and Rest does not wait for them.
std::vector<ComponentJobQueueData*> Queues() {
    std::vector<ComponentJobQueueData*> queues;
    for (EntityBase* entity : Farm().GetEntities())
        if (auto* queue = entity->GetData<ComponentJobQueueData>(); queue && !dynamic_cast<EntityBuilder*>(entity))
            queues.push_back(queue);
    return queues;
}

// What he is to bring has to be there still when all the rest is done.
static bool IsOpen(const QuestLogic* task) {
    auto* collect = dynamic_cast<const QuestLogicCollect*>(task);
    return !task->IsComplete() || (collect && collect->QuestKind == QuestLogicCollect::Kind::Bring);
}

// Only the active stage of each quest counts, and a quest without one adds nothing.
std::vector<Ref<QuestLogic>> OpenTasks() {
    std::vector<Ref<QuestLogic>> open;
    for (const QuestActionsOrder* quest : QuestManager::Current()->ActiveQuests())
        if (const QuestActions* stage = quest->Active())
            std::ranges::copy_if(stage->logic, std::back_inserter(open), &IsOpen);
    return open;
}

// Two kinds of repair are asked for, by component and by interface. An entity with neither needs
// none.
bool NeedsRepair(const EntityBase& entity) {
    const auto* repair = entity.GetData<ComponentRepairableData>();
    if (repair && repair->NeedsRepair()) return true;
    const auto* unlockable = dynamic_cast<const IUnlockable*>(&entity);
    return unlockable && !unlockable->IsRepaired();
}

// Compares the kind, so a task for one bakery holds for every bakery.
bool IsAskedToWork(const EntityBase& building) {
    return std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) {
        auto* work = dynamic_cast<const QuestLogicDoJob*>(task);
        return work && work->Obj() && work->Obj()->EntityType == &building.GetEntityData();
    });
}

std::string CategoryOf(const EntityData& kind) { return EntityDatabase::Instance().GetCategoryName(kind.Category()); }

// Roads count as enough even when there are none, a decoration as soon as one stands, and other
// kinds never.
bool HasEnough(const EntityData& kind) {
    const std::string category = CategoryOf(kind);
    return category == "roads" || (category == "decorations" && Farm().CountOf(&kind) > 0);
}

}
