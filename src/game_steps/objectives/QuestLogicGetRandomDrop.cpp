/*
 * Gives the player one of the item by chance when he collects at a local producer, and completes
 * when he holds enough. OnCollect only adds the item; the item update that follows reports
 * progress and completes. Progress is simply the stock, so nothing is counted or saved here, and
 * spending lowers it.
 */
#include "game_steps/objectives/QuestLogicGetRandomDrop.h"

#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "entities/producers/EntityProducer.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestLogicGetRandomDrop, ItemToGet, DropChance)
CONSTANTS(QuestLogicGetRandomDrop, Name, Description)

double QuestLogicGetRandomDrop::GetProgress() const {
    return PlayerItems::Current() ? PlayerItems::Current()->ItemCount(ItemToGet.Id()) : 0;
}

// Both events are heard from the quest's beginning, so the stock may be full before the objective
// starts; OnObjectiveStart therefore compares it at once.
void QuestLogicGetRandomDrop::OnQuestBegin() {
    Base::OnQuestBegin();
    heard.To<&QuestLogicGetRandomDrop::OnCollect>(EntityProducer::OnCollect);
    if (PlayerItems* items = PlayerItems::Current())
        heard.To<&QuestLogicGetRandomDrop::OnItemChanged>(items->ItemsUpdatedEvent);
}

void QuestLogicGetRandomDrop::OnObjectiveStart() {
    if (GetProgress() >= ItemToGet.Count()) Complete();
}

void QuestLogicGetRandomDrop::OnCollect(EntityProducer& producer) {
    // With enough in stock a collect brings nothing more. If he spends some while the events are
    // heard, collects can bring it again.
    if (!ObjectiveParts::IsLocal(producer) || GetProgress() >= ItemToGet.Count()) return;
    // At the default DropChance of 0.01, about one collect in a hundred brings the item.
    if (Random::Value() <= DropChance)
        PlayerItems::Current()->AddItem(ItemToGet.Id(), 1, nullptr, ProcessMethod::NoCheck);
}

// However it came. Otherwise the last one, had from elsewhere, would keep him waiting until the next start.
void QuestLogicGetRandomDrop::OnItemChanged(int itemId, double) {
    if (itemId != ItemToGet.Id()) return;
    OnProgressUpdate();
    if (GetProgress() >= ItemToGet.Count()) Complete();
}

// With 5 asked for and 2 left after completion, 5 of 5 is shown; before completion it would be 2
// of 5.
std::optional<QuestActions::Objective> QuestLogicGetRandomDrop::GetObjectivesInfo() {
    // What he spends afterwards is his own affair.
    const double progress = IsComplete() ? std::max(GetProgress(), ItemToGet.Count()) : GetProgress();
    return QuestActions::Objective(this, Language::Get("QuestGetRandomDrop") + ": " + Language::Get(ItemToGet.Name()),
                                   Language::Get("QuestGetRandomDrop_hint"), ItemToGet.Icon(), progress,
                                   ItemToGet.Count());
}

void QuestLogicGetRandomDrop::Show() {
    const PlayerEntities* farm = PlayerEntities::Current();
    // Ready producers are tried first. Only when PointAt could point at none of them does the
    // second call try them all.
    if (!farm || ObjectiveParts::PointAt(*this, farm->GetEntities<EntityProducer>(&EntityProducer::IsReady))) return;
    ObjectiveParts::PointAt(*this, farm->GetEntities<EntityProducer>());
}
