/*
 * Draws a target for the quest, counts jobs towards it and shows how far it is. OnGenerate fills
 * the tier with a number and, if the quest goes by type, a kind; ShouldAbandon turns down a tier
 * that got no usable target. From OnQuestBegin on, one of two global job events leads to Count,
 * which raises Progress and completes the objective. All that changes is kept in the tier, which
 * saves the kind, the number and the progress together.
 */
#include "game_steps/objectives/QuestLogicDoJob.h"

#include "core/collections/ExList.h"
#include "core/language/ExLocalization.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/system/Log.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "quests/lines/QuestData.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "windows/shop/ShopWindow.h"

FIELDS(QuestLogicDoJob_Objective, Koef, MinAdd, MaxAdd)
FIELDS(QuestLogicDoJob, QuestKind, Category, EntityList, Job, RequireBonusActive, RewardPerAction)
CONSTANTS(QuestLogicDoJob, Name, Description)

// The tier

JsonObject QuestLogicDoJob_Objective::Serialize() const {
    JsonObject json = Objective::Serialize();
    json.Set("c", Count);
    json.Set("p", Progress);
    // Written only when there is a kind. Deserialize goes by the presence of this key and leaves
    // EntityType alone without it.
    if (EntityType) json.Set("e", EntityType->id);
    return json;
}

void QuestLogicDoJob_Objective::Deserialize(const JsonObject& json) {
    Objective::Deserialize(json);
    Count = json.GetWithin("c", Count, 0, ObjectiveParts::MostProgress);
    Progress = json.GetWithin("p", Progress, 0, ObjectiveParts::MostProgress);
    // A quest that asked for something else when it was saved keeps the kind that was drawn anew.
    if (json.Has("e")) EntityType = EntityDatabase::Instance()[json.Get("e", -1)];
}

// The target

EntityData* QuestLogicDoJob::DrawKind() const {
    const PlayerEntities* farm = PlayerEntities::Current();
    std::vector<EntityData*> candidates;
    for (size_t i = EntityList.size(); i-- > 0;) {
        EntityData* kind = EntityList[i];
        if (!kind) Log::Error("Entity for DoJob Quest is not specified! " + GetName(), this);
        else if (farm && (Player::Current()->Level() >= kind->level || farm->GetEntity(kind)))
            candidates.push_back(kind);
    }
    return ExList::GetRandom(candidates);
}

void QuestLogicDoJob::OnGenerate() {
    QuestLogicDoJob_Objective* tier = Obj();
    if (!tier) return Log::Error("Objective in DoJob is Null for " + GetName(), this);
    // The template's tier may still hold what it drew for another offer.
    tier->Count = 0;
    tier->EntityType = QuestKind == SelectionKind::ByType ? DrawKind() : nullptr;
    const PlayerEntities* farm = PlayerEntities::Current();
    // Count is still 0 on this way out, and ShouldAbandon takes that as a quest to drop.
    if (!farm || (QuestKind == SelectionKind::ByType && !tier->EntityType)) return;

    const size_t owned = QuestKind == SelectionKind::ByType ? size_t(farm->CountOf(tier->EntityType))
                                                            : farm->GetEntities(Category).size();
    // The share is rounded up before the random part is added. With Koef 0.5 and five buildings,
    // 2.5 becomes 3, and the default MinAdd 1 and MaxAdd 3 make the target 4 to 6. The upper bound
    // is passed as MaxAdd + 1 so that MaxAdd itself can be drawn. The floor of 1 matters when
    // nothing is owned and MinAdd is 0 or less, because a target below 1 would get the quest
    // dropped.
    const int share = tier->Koef > 0 ? CeilTo(tier->Koef * float(owned)) : 0;
    tier->Count = std::max(1, share + Random::Range(tier->MinAdd, tier->MaxAdd + 1));
}

// A saved kind may be gone from the game.
bool QuestLogicDoJob::ShouldAbandon() {
    const QuestLogicDoJob_Objective* tier = Obj();
    // A lost kind matters only while work is left: at 3 of 5 nothing could be counted any more and
    // the quest goes, at 5 of 5 it stays and can be completed.
    const bool isGone = tier && QuestKind == SelectionKind::ByType && !tier->EntityType;
    return tier && (tier->Count < 1 || (isGone && tier->Progress < tier->Count));
}

// Counting

void QuestLogicDoJob::OnQuestBegin() {
    // Listening begins here and not in OnObjectiveStart, so Progress may have reached Count before
    // the objective starts. That is why OnObjectiveStart compares the two itself instead of
    // waiting for another job.
    Base::OnQuestBegin();
    if (Job == JobKind::CollectDrop)
        heard.To<&QuestLogicDoJob::OnDropsClaimed>(ComponentJobQueueData::OnGlobalDropsClaimed);
    else heard.To<&QuestLogicDoJob::OnEnqueue>(ComponentJobQueueData::OnGlobalProduceEnqueue);
}

void QuestLogicDoJob::OnObjectiveStart() {
    if (Obj()->Progress >= Obj()->Count) Complete();
}

void QuestLogicDoJob::OnEnd() {
    Base::OnEnd();
    heard.Stop();
}

void QuestLogicDoJob::OnDropsClaimed(ComponentJobQueueData& queue) {
    // The bonus is a condition for collects alone; started jobs go from OnEnqueue straight to
    // Count, whatever RequireBonusActive says.
    if (!RequireBonusActive || queue.BonusActive()) Count(queue);
}

void QuestLogicDoJob::Count(const ComponentJobQueueData& queue) {
    const EntityBase* entity = queue.Entity();
    if (!Obj() || !entity || !ObjectiveParts::IsLocal(*entity)) return;
    const EntityData& kind = entity->GetEntityData();
    // By category, the building's category has to match. By type, its data must be the very object
    // that was drawn, as addresses are compared.
    if (QuestKind == SelectionKind::ByCategory ? kind.Category() != Category : &kind != Obj()->EntityType) return;
    ++Obj()->Progress;
    OnProgressUpdate();
    // Compared with >= because Progress isn't held at Count: further jobs can carry it past the
    // target while the events are heard.
    if (Obj()->Progress >= Obj()->Count) Complete();
}

ItemList QuestLogicDoJob::GetBonusReward() {
    return Obj() ? ObjectiveParts::Scaled(RewardPerAction, Obj()->Count) : ItemList();
}

// What the player sees

std::optional<QuestActions::Objective> QuestLogicDoJob::GetObjectivesInfo() {
    const EntityData* kind = Obj() ? Obj()->EntityType.Get() : nullptr;
    const EntityDatabase& table = EntityDatabase::Instance();
    std::string name = kind ? kind->Name() : "null", hint = kind ? Language::Get(name + "_info") : "";
    // A category has no drawn kind. The first entity of that category in the table lends its icon,
    // while name and hint come from the category itself; if the category has no entity, there is
    // no icon.
    if (QuestKind == SelectionKind::ByCategory) {
        const auto first = std::ranges::find(table, Category, &EntityData::Category);
        kind = first != table.end() ? *first : nullptr;
        name = table.GetCategoryName(Category);
        hint = Language::Get(name + "_hint");
    }
    const std::string text = ObjectiveParts::KeyFor("QuestDoJob_" + ToText(Job), name);
    return QuestActions::Objective(this, Language::Get(text, ExLocalization::CapitalLocalize(name)), hint,
                                   kind ? kind->icon.Get() : nullptr, Obj() ? Obj()->Progress : 0,
                                   Obj() ? Obj()->Count : 1);
}

void QuestLogicDoJob::Show() {
    const PlayerEntities* farm = PlayerEntities::Current();
    EntityData* kind = Obj() ? Obj()->EntityType.Get() : nullptr;
    if (!farm) return;
    const bool byCategory = QuestKind == SelectionKind::ByCategory;
    // The result of PointAt decides: only when it could point at none of the player's buildings
    // does the shop open, at the category or at the kind.
    if (ObjectiveParts::PointAt(*this, byCategory ? farm->GetEntities(Category) : farm->GetEntities(kind))) return;
    if (byCategory) ShopWindow::Show(Category);
    else ShopWindow::Show(kind);
}

std::string QuestLogicDoJob::GetObjectivesCorrect() {
    const QuestActions* stage = OwnerActions();
    if (!stage || !stage->OwnerQuest || QuestKind != SelectionKind::ByType) return {};
    // From here on each bad entry adds a line, and an empty result means that nothing was found. A
    // kind of level 12 in a quest of level 10 is reported. The list is walked from its end, so the
    // highest position comes first.
    if (EntityList.empty()) return "Entities are not specified!";
    const int questLevel = stage->OwnerQuest->Level;
    std::string problems;
    for (size_t i = EntityList.size(); i-- > 0;) {
        const EntityData* kind = EntityList[i];
        if (!kind) problems += Format("Entity at position {0} is not specified!\n", i);
        else if (kind->level > questLevel)
            problems +=
                Format("Entity {0} got level {1} while quest got level {2}\n", kind->Name(), kind->level, questLevel);
    }
    return problems;
}
