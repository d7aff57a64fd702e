/*
 * Plays a list of steps that may grow during the run. Begin keeps a copy of the authored list,
 * lets OnBegin add to it and starts at index 0. TryContinue ends the current step, seeks the next
 * open one and begins it, or completes the branch when there is none. Hooks and steps may move the
 * branch themselves, so Holds is checked after them. End brings the authored list back.
 */
#include "quests/steps/TutorialPrefab.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialActionPause.h"
#include "quests/steps/TutorialBase.h"

FIELDS(TutorialPrefab)
CONSTANTS(TutorialPrefab, Name)

// Of a branch that makes its steps only when it runs.
static constexpr int GeneratedCost = 2;

TutorialStage& TutorialPrefab::AddPause() { return AddStage<TutorialActionPause>(); }

std::string TutorialPrefab::InstanceName() { return Root() ? Root()->InstancePrefix() + "_" + Autoname() : GetName(); }

int TutorialPrefab::GetCost() const {
    // Judged by the authored list even during a run, so what OnBegin adds to an empty branch
    // doesn't change its cost.
    return (sourceStages ? *sourceStages : Stages).empty() ? GeneratedCost : SumOfCosts();
}

void TutorialPrefab::Begin() {
    // As the child of a parallel branch, its last run may never have been ended.
    RestoreStages();
    // Copied before OnBegin, because steps missing from this copy are destroyed when the list is
    // restored.
    sourceStages = Stages;
    stageIndex = -1;
    paused = false;
    Turn turn = TakeTurn();
    OnStartEvent(*this);
    if (Holds(turn)) OnBegin();
    if (!Holds(turn) || IsComplete()) return;
    stageIndex = 0;
    if (TutorialStage* first = CurrentStage()) first->StageBegin();
    else if (!Stages.empty() || ContinueOnEmpty()) TryContinue();
}

void TutorialPrefab::TryContinue() {
    TutorialStage* current = CurrentStage();
    bool isUnderWay = current && current->IsPlaying();
    if (isEnding || (!IsPlaying() && !isUnderWay)) return;
    Turn turn = TakeTurn();
    if (isUnderWay) {
        if (!EndCurrent(turn)) return;
        // If OnStageChanged has removed the step, the index already points to its successor, and
        // raising it would skip one.
        if (CurrentStage() == current) ++stageIndex;
    }
    SeekOpenStage(turn, std::exchange(paused, false));
    if (Holds(turn) && !paused) BeginCurrentOrComplete();
}

// OnStageChangedLast is heard once for each end that is reached.
void TutorialPrefab::SeekOpenStage(Turn turn, bool askedHere) {
    // Say three steps are done and the index is 3. OnStageChangedLast is asked; if it adds an open
    // step, that is found at 3. If it adds nothing and answers Continue, the next pass finds
    // askedAt at 3 and returns, and the branch completes. After Stop, the next TryContinue starts
    // with askedAt at 3, so it isn't asked again there.
    int askedAt = askedHere ? stageIndex : -1;
    while (Holds(turn) && !paused && stageIndex >= 0) {
        if (stageIndex < std::ssize(Stages)) {
            if (CurrentStage() && !CurrentStage()->IsComplete()) return;
            ++stageIndex;
            continue;
        }
        if (std::exchange(askedAt, stageIndex) == stageIndex) return;
        StateRes answer = StateRes::Repeat;
        while (answer == StateRes::Repeat && Holds(turn)) answer = OnStageChangedLast();
        if (Holds(turn)) paused = answer == StateRes::Stop;
    }
}

void TutorialPrefab::StateChange(TutorialStage* stage) {
    if (isEnding || !EndCurrent(TakeTurn())) return;
    paused = false;
    Rewind(stage);
    BeginCurrentOrComplete();
}

// Whether it is still that turn.
bool TutorialPrefab::EndCurrent(Turn turn) {
    if (TutorialStage* stage = CurrentStage(); stage && stage->IsPlaying()) {
        stage->StageEnd();
        if (Holds(turn)) OnStageChanged(*stage);
    }
    return Holds(turn);
}

void TutorialPrefab::BeginCurrentOrComplete() {
    if (TutorialStage* stage = CurrentStage()) return stage->StageBegin();
    stageIndex = -1;
    Complete();
}

void TutorialPrefab::End() {
    TakeTurn();
    isEnding = true;
    // Runs last, so OnEnd and the subscribers of OnStopEvent still find the steps that were added
    // for this run.
    Finally ended([this] {
        isEnding = false;
        stageIndex = -1;
        RestoreStages();
    });
    if (TutorialStage* stage = CurrentStage()) stage->StageEnd();
    Release();
    OnEnd();
    OnStopEvent(*this);
}

void TutorialPrefab::RestoreStages() {
    if (!sourceStages) return;
    for (TutorialStage* stage : Stages)
        if (!std::count(sourceStages->begin(), sourceStages->end(), stage)) Engine::Destroy(stage);
    Stages = *std::exchange(sourceStages, std::nullopt);
    // An authored step that was destroyed during the run is null in the copy by now.
    std::erase(Stages, nullptr);
}
