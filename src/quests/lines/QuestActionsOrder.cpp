/*
 * Plays the stages in Acts one after another, keeping the index stage and the pointer active in
 * step. Begin starts the next stage that isn't skipped; when that stops, OnStageStopped moves the
 * index on and calls Begin again, and once no stage is left Begin turns to Stop. Link prepares the
 * template, Instantiate makes the copy that runs, and Deserialize has to come before Begin, since
 * it sets the stage to go on from.
 */
#include "quests/lines/QuestActionsOrder.h"

#include "engine/object/Fields.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestLogic.h"

FIELDS(QuestActionsOrder, OwnerQuest, Acts)

// In the order of the stages.
static std::vector<QuestLogic*> ObjectivesOf(const QuestActionsOrder& order) {
    // Null stages and objectives are left out, so a place in this list isn't a place in Acts.
    std::vector<QuestLogic*> all;
    for (QuestActions* stage : order.Acts)
        if (stage)
            for (QuestLogic* objective : stage->logic)
                if (objective) all.push_back(objective);
    return all;
}

void QuestActionsOrder::Link(QuestData& quest) {
    // Links that are already set stay as they are; only empty ones are filled.
    if (!OwnerQuest) OwnerQuest = &quest;
    if (Acts.empty())
        for (SceneObject* child : GetObject().Children()) Acts.push_back(&child->GetOrAddComponent<QuestActions>());
    for (QuestActions* act : Acts) {
        if (!act) continue;
        if (!act->OwnerQuest) act->OwnerQuest = OwnerQuest;
        if (!act->Orders) act->Orders = this;
        act->OnLoaded();
        // A template is never enabled, and its objectives ask their stage for its level.
        act->RefreshLinks();
    }
}

void QuestActionsOrder::InitObjectives() {
    for (QuestLogic* objective : ObjectivesOf(*this)) objective->InitObjectives(true);
}

// Each objective chooses before it is tested, so after a false answer all of them hold a fresh
// choice, ready for Instantiate to copy.
bool QuestActionsOrder::ShouldAbandon() {
    return std::ranges::any_of(ObjectivesOf(*this), [](QuestLogic* objective) {
        objective->InitObjectives(true);
        return objective->ShouldAbandon();
    });
}

QuestActionsOrder& QuestActionsOrder::Instantiate(SceneObject* parent) const {
    QuestActionsOrder& copy = Engine::Instantiate(*this, parent);
    // The global events report the object's name, so for a running copy they give the quest's.
    if (OwnerQuest) copy.GetObject().SetName(OwnerQuest->Name());
    std::vector<QuestLogic*> originals = ObjectivesOf(*this), copies = ObjectivesOf(copy);
    // Objectives are paired by place, and the shorter list sets the limit. With three pairs i runs
    // 2, 1, 0; the test comes before the decrement because size_t can't go below zero.
    for (size_t i = std::min(originals.size(), copies.size()); i-- > 0;) {
        copies[i]->InitObjectives(true);
        originals[i]->CopyObjectiveTo(*copies[i]);
    }
    return copy;
}

QuestActions* QuestActionsOrder::Active() const { return active; }

QuestActions* QuestActionsOrder::GetStage(int index) const {
    return index >= 0 && index < std::ssize(Acts) ? Acts[size_t(index)].Get() : nullptr;
}

void QuestActionsOrder::Begin() {
    if (active) return;
    while (stage < std::ssize(Acts) && (!GetStage(stage) || GetStage(stage)->Skip)) ++stage;
    // With stage 1 null and stage 2 marked Skip, an index of 1 has become 3 here. Past the end
    // GetStage gives null, which ends the quest.
    QuestActions* next = active = GetStage(stage);
    if (!next) return Stop();

    // Any listener may end the quest.
    if (!std::exchange(isStarted, true)) OnQuestBegin(*this);
    if (active == next) onGlobalActionBegin(GetObject().Name(), stage, next->GetObject().Name());
    if (active != next) return;
    // Subscribed before the stage begins, because it may stop within its own Begin.
    next->OnStopEvent.AddOnce<&QuestActionsOrder::OnStageStopped>(this);
    next->Orders = this;
    next->Begin();
    OnStartEvent(*next);
}

void QuestActionsOrder::OnStageStopped() {
    // An earlier listener of the same stop may have ended the quest.
    QuestActions* ended = active;
    if (!ended) return;
    ended->OnStopEvent.Remove<&QuestActionsOrder::OnStageStopped>(this);
    onGlobalActionEnd(GetObject().Name(), stage, ended->GetObject().Name());
    // If a listener has called Stop, active is null by now, and the index it reset must not be
    // moved on.
    if (active != ended) return;
    // Begin returns at once while active is set, so it is cleared first.
    active = nullptr;
    ++stage;
    Begin();
}

void QuestActionsOrder::Stop() {
    if (std::exchange(isStopping, true)) return;
    Finally stopped([this] { isStopping = false; });
    if (QuestActions* running = active) {
        // Otherwise the stop of this stage would start the next one.
        running->OnStopEvent.Remove<&QuestActionsOrder::OnStageStopped>(this);
        running->Stop();
        onGlobalActionEnd(GetObject().Name(), stage, running->GetObject().Name());
    } else {
        onGlobalActionEnd(GetObject().Name(), 0, "");
    }
    stage = 0;
    IsLoaded = false;
    active = nullptr;
    OnStopEvent(*this);
    OnQuestComplete(*this);
}

void QuestActionsOrder::Destroy() {
    // Only this object's subscribers are dropped; Stop still raises the static OnQuestComplete.
    OnStopEvent.Clear();
    Engine::Destroy(&GetObject());  // first, so that it goes even if a step fails as it ends
    Stop();
}

JsonObject QuestActionsOrder::Serialize() {
    if (!active) return nullptr;
    // A weak stage counts as passed: if stage 2 is weak, 3 is saved and a load goes on after it.
    JsonObject json{{"s", stage + (active->IsWeak() ? 1 : 0)}};
    if (IsComplete) json.Set("cmp", true);
    JsonArray states;
    for (QuestActions* act : Acts) {
        JsonObject state = act ? act->Serialize() : nullptr;
        // A null stage still gets an entry, so that each state is found again by its place.
        states.Add(state ? JsonValue(state) : JsonValue());
    }
    json.Set("da", states);
    return json;
}

void QuestActionsOrder::Deserialize(const JsonObject& json) {
    IsLoaded = bool(json);
    // The limit handed over is the count of stages, not the last index: one past the end means
    // that nothing is left to play.
    stage = json.GetWithin("s", 0, 0, int(Acts.size()));
    IsComplete = json.Get("cmp", false);
    if (JsonObject state = json.GetObject("d"); state && GetStage(stage)) GetStage(stage)->Deserialize(state);
    JsonArray states = json.GetArray("da");
    for (size_t i = 0; i < std::min(states.Count(), Acts.size()); ++i)
        if (Acts[i]) Acts[i]->Deserialize(states[i].AsObject());
}
