/*
 * Leads one objective through its turn and ties it to its stage and quest. OnEnable subscribes to
 * their events, and OnQuestBegin follows once the quest runs, which can be long before the turn.
 * When the turn comes, Begin completes what is skipped or claimed, and otherwise OnBegin prepares
 * the objective and starts it or abandons the quest.
 */
#include "quests/lines/QuestLogic.h"

#include "engine/object/Fields.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"

FIELDS(QuestLogic, useCustomDescription, customDescription)

QuestLogic::QuestLogic() {
    OnProgressUpdate.Add<&QuestLogic::TellProgress>(this);
    OnProgressReady.Add<&QuestLogic::TellReady>(this);
}

// The cast gives null when the root is no stage, which is how the other methods know an objective
// outside a quest.
QuestActions* QuestLogic::OwnerActions() { return dynamic_cast<QuestActions*>(Root()); }

bool QuestLogic::IsClaimed() {
    const QuestActions* stage = OwnerActions();
    return stage && stage->Orders && stage->Orders->IsComplete;
}

void QuestLogic::SetIsProgressReady(bool value) {
    // Setting the same value again raises nothing.
    if (std::exchange(isProgressReady, value) != value) OnProgressReady(value);
}

std::string QuestLogic::ObjectiveText() {
    auto line = GetObjectivesInfo();
    return line ? line->Text : "";
}

void QuestLogic::Skip() {
    // The mark stays, so an objective skipped before its turn completes as soon as Begin is
    // called.
    if (!std::exchange(IsSkipped, true)) Complete();
}

void QuestLogic::Abandon() {
    if (QuestActions* stage = OwnerActions()) stage->Abandon();
    Complete();
}

// A step's mark is cleared when its turn comes, and isn't saved. So the game may have been left between the claim and
// the quest's end, which must still come.
void QuestLogic::Begin() { IsSkipped || IsClaimed() ? Complete() : TutorialPrefab::Begin(); }

void QuestLogic::OnBegin() {
    InitObjectives(false);
    StartOrAbandon();
}

void QuestLogic::StartOrAbandon() { ShouldAbandon() ? Abandon() : OnObjectiveStart(); }

JsonObject QuestLogic::Serialize() {
    JsonObject json;
    if (IsSkipped) json.Set("skp", true);
    return json;
}

void QuestLogic::Deserialize(const JsonObject& json) {
    // True only when a state was given; without one the objective also counts as not skipped.
    IsLoaded = bool(json);
    IsSkipped = json.Get("skp", false);
}

void QuestLogic::OnEnable() {
    TutorialPrefab::OnEnable();
    heardRoot = Root();
    if (heardRoot) heardRoot->OnStopEvent.AddOnce<&QuestLogic::OnOwnerEnd>(this);
    QuestActions* stage = OwnerActions();
    isInQuest = stage;
    if (stage) {
        QuestActionsOrder::OnQuestBegin.AddOnce<&QuestLogic::OnAnyQuestBegin>(this);
        QuestActionsOrder::OnQuestComplete.AddOnce<&QuestLogic::OnAnyQuestEnd>(this);
        QuestManager* quests = QuestManager::Current();
        // Not running yet: OnAnyQuestBegin will call OnQuestBegin later. An objective enabled
        // while its quest already runs has missed that event and gets the call below.
        if (!quests || !quests->IsPlaying(stage->OwnerQuest)) return;
        // Another line runs the same quest; this copy's beginning is still to come.
        if (stage->Orders && !stage->Orders->IsStarted()) return;
    }
    OnQuestBegin();
}

void QuestLogic::OnDisable() {
    if (heardRoot) heardRoot->OnStopEvent.Remove<&QuestLogic::OnOwnerEnd>(this);
    // Outside a quest, disabling is the end. Within one OnQuestEnd comes from OnAnyQuestEnd, so
    // here only the subscriptions go.
    if (!isInQuest) return OnQuestEnd();
    QuestActionsOrder::OnQuestBegin.Remove<&QuestLogic::OnAnyQuestBegin>(this);
    QuestActionsOrder::OnQuestComplete.Remove<&QuestLogic::OnAnyQuestEnd>(this);
}

bool QuestLogic::BelongsTo(const QuestActionsOrder& order) {
    // The quest events are static and reach the objectives of other quests and of other copies
    // too, so the sequence itself is compared.
    return OwnerActions() && OwnerActions()->Orders == &order;
}

void QuestLogic::OnAnyQuestBegin(QuestActionsOrder& order) {
    if (BelongsTo(order)) OnQuestBegin();
}

void QuestLogic::OnAnyQuestEnd(QuestActionsOrder& order) {
    if (BelongsTo(order)) OnQuestEnd();
}
