/*
 * Narrows OrderObjective to the orders that come from Target, leaving the counting to the base. It
 * also listens to NPCs being given orders, so that the base looks again at which ones are open.
 * With IgnoreTimeouts, whoever was served gets a new order at once while more are needed.
 */
#include "game_steps/objectives/QuestLogicCompleteTasks.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "quests/orders/TaskDatabase.h"

FIELDS(QuestLogicCompleteTasks, Target, IgnoreTimeouts)
CONSTANTS(QuestLogicCompleteTasks, Name, Description)

bool QuestLogicCompleteTasks::Accepts(const TaskData* generator) const { return generator && generator == Target; }

void QuestLogicCompleteTasks::StartListening() {
    // A loaded objective may already be full; returning here leaves no listeners behind.
    if (Progress >= Count) return Complete();
    Base::StartListening();
    heard.To<&QuestLogicCompleteTasks::OnOrderGiven>(EntityNPC::OnGlobalQuestChanged);
    if (IgnoreTimeouts) heard.To<&QuestLogicCompleteTasks::OnServed>(EntityNPC::OnGlobalQuestComplete);
}

void QuestLogicCompleteTasks::OnServed(EntityNPC& npc, const SharedOrder& order, bool completed) {
    // Once Count is reached he is no longer hurried.
    if (completed && order && Accepts(order->Owner()) && Progress < Count && ObjectiveParts::IsLocal(npc))
        npc.GiveQuest(nullptr);
}

void QuestLogicCompleteTasks::OnOrderGiven(EntityNPC& npc, const SharedOrder& order) {
    // An empty order doesn't tell which kind went away, so it has to be looked into as well. An
    // order of another kind can't change the list and is skipped.
    if (ObjectiveParts::IsLocal(npc) && (!order || Accepts(order->Owner()))) LookAnew();
}

std::optional<QuestActions::Objective> QuestLogicCompleteTasks::GetObjectivesInfo() {
    const std::string name = Target ? Target->Name() : "";
    const std::string text = ObjectiveParts::KeyFor("QuestCompleteTasks", name);
    return QuestActions::Objective(this, Language::Get(text, ExLocalization::CapitalLocalize(name)),
                                   Target ? Target->icon.Get() : nullptr, Progress, Count);
}
