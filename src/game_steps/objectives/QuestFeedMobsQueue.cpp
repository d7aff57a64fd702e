/*
 * Brings customers to one position, one at a time, and counts completed orders until there are as
 * many as MobQueue has entries. Progress doubles as the index of the customer whose turn it is, so
 * a saved count is enough to find the place in the queue again. OnObjectiveStart calls the first
 * one; OnServed removes him, advances and calls the next.
 */
#include "game_steps/objectives/QuestFeedMobsQueue.h"

#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/characters/EntityCitizen.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "quests/orders/TaskDatabase.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestFeedMobsQueue, MobQueue, Position)
CONSTANTS(QuestFeedMobsQueue, Name, Description)

void QuestFeedMobsQueue::StartListening() {
    if (IsReached()) Complete();
    else heard.To<&QuestFeedMobsQueue::OnServed>(EntityNPC::OnGlobalQuestComplete);
}

void QuestFeedMobsQueue::OnObjectiveStart() { IsReached() ? Complete() : Call(); }

void QuestFeedMobsQueue::Call() {
    // Progress must be below the size of MobQueue here, so OnObjectiveStart asks IsReached()
    // first. A customer who is still around, or an empty entry, ends the call without creating
    // anybody.
    EntityData* kind = MobQueue[size_t(Progress)];
    if (customer || !kind) return;
    customer = EntityBase::Create(kind, Position, 0, PlayerEntities::Current());
    if (!customer) return;
    // After a load the queue calls him again.
    customer->SetTemporary(true);
    if (auto* citizen = dynamic_cast<EntityCitizen*>(customer.Get())) {
        citizen->ViewObjectCreate();
        citizen->GiveQuest(nullptr);
    }
}

void QuestFeedMobsQueue::OnServed(EntityNPC& npc, const SharedOrder&, bool completed) {
    if (!completed || IsReached() || !ObjectiveParts::IsLocal(npc)) return;
    // Townsfolk of the same kind stay, as long as he stands himself.
    EntityBase* served = customer ? customer.Get() : PlayerEntities::Current()->GetEntity(MobQueue[size_t(Progress)]);
    if (served) served->Destroy();
    if (!Advance()) Call();
}

std::optional<QuestActions::Objective> QuestFeedMobsQueue::GetObjectivesInfo() {
    constexpr int customers = 2;
    const TaskData* generator = TaskDatabase::Instance()[customers];
    return QuestActions::Objective(this, Language::Get("QuestFeedMobsQueue"),
                                   generator ? generator->icon.Get() : nullptr, Progress, Goal());
}

void QuestFeedMobsQueue::Show() {
    const PlayerEntities* farm = PlayerEntities::Current();
    // The first listed kind that has an entity on the farm is shown, and without one nothing
    // happens.
    for (const EntityData* kind : MobQueue)
        if (EntityBase* waiting = farm && kind ? farm->GetEntity(kind) : nullptr)
            return ExShow::ShowObject(OwnerActions(), waiting);
}
