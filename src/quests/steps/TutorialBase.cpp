/*
 * Drives one run at a time: Begin raises the start event and begins the first step, TryContinue
 * replaces a completed step by the next, and StateChange jumps. Steps and subscribers may call
 * back into the runner from inside these calls, so each takes a turn and gives up when Holds says
 * that it has passed to another. Stop and Break share EndRun, which ends the current step before
 * it clears the state of the run.
 */
#include "quests/steps/TutorialBase.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialStage.h"
#include "state/player/Player.h"
#include "ui/pointers/FloatingGUI.h"

FIELDS(TutorialBase, Stages)

TutorialBase::TutorialBase() {
    OnStartEvent.Add<&TutorialBase::JoinActive>(this);
    OnStopEvent.Add<&TutorialBase::LeaveActive>(this);
}

const std::vector<Ref<TutorialBase>>& TutorialBase::Active() { return active; }

void TutorialBase::JoinActive() {
    // After a break it is still listed.
    std::erase(active, this);
    active.push_back(this);
    OnGlobalStartEvent(*this);
}

void TutorialBase::LeaveActive() {
    std::erase(active, this);
    OnGlobalStopEvent(*this);
}

void TutorialBase::Begin() {
    if (Stages.empty() || IsPlaying()) return OnStopEvent(*this);
    Turn turn = TakeTurn();
    isPlaying = true;
    ++runs;
    isWeak = false;
    targets.clear();
    // Here and not in the steps, of which many kinds show pointers under their root.
    Undo().Add(FloatingGUI::StaticType(), [owner = FloatingGUI::Owner(this)] {
        FloatingGUI::Hide(owner);
        FloatingGUI::ClearVisible(owner);
    });
    OnBegin();
    // A subscriber of the start event may have stopped the run or jumped already.
    if (!Holds(turn)) return;
    stageIndex = 0;
    if (TutorialStage* first = CurrentStage()) OnGlobalStageBegin(*this, *first);
    if (Holds(turn)) BeginCurrentOrStop();
}

void TutorialBase::TryContinue() {
    TutorialStage* stage = CurrentStage();
    // Away from home the completed step stays current, and a later call has to move the run on.
    if (isEnding || !stage || !stage->IsComplete() || !Player::IsAtHome()) return;
    Turn turn = TakeTurn();
    EndCurrent(turn);
    if (!Holds(turn)) return;
    OnGlobalContinueEvent(*this, ++stageIndex);
    if (Holds(turn)) BeginCurrentOrStop();
}

void TutorialBase::StateChange(TutorialStage* stage) {
    if (isEnding) return;
    Turn turn = TakeTurn();
    EndCurrent(turn);
    if (!Holds(turn)) return;
    Rewind(stage);
    BeginCurrentOrStop();
}

void TutorialBase::BeginCurrentOrStop() {
    endWasTold = false;
    if (TutorialStage* stage = CurrentStage()) stage->StageBegin();
    else Stop();
}

void TutorialBase::EndCurrent(Turn turn) {
    TutorialStage* stage = CurrentStage();
    if (!stage || !stage->IsPlaying()) return;
    // A subscriber may move the run from inside this event, which leads here again for the same
    // step; the flag keeps the event from being raised twice.
    if (!std::exchange(endWasTold, true)) OnGlobalStageEnd(*this, *stage);
    if (Holds(turn)) stage->StageEnd();
}

void TutorialBase::Stop() {
    if (!IsPlaying() || isEnding) return;
    EndRun();
    OnStop();
}

void TutorialBase::Break() {
    if (!IsPlaying() || isEnding) return;
    SetIsWeak(true);
    EndRun();
}

void TutorialBase::EndRun() {
    {
        // While this is set, TryContinue, StateChange, Stop and Break return at once. If the step
        // throws, isPlaying stays true, so a second Stop can finish the cleanup, and EndCurrent
        // passes over the step because it no longer plays.
        isEnding = true;
        Finally ended([this] { isEnding = false; });
        EndCurrent(TakeTurn());
    }
    stageIndex = -1;
    SetIsWeak(false);
    isPlaying = false;
    Release();
}

void TutorialBase::OnStop() {
    FloatingGUI::SetActive();
    FloatingGUI::Hide(this);
    OnStopEvent(*this);
}

void TutorialBase::Destroy() {
    // This drops LeaveActive as well, so the list is cleaned by hand below.
    OnStopEvent.Clear();
    Stop();
    std::erase(active, this);
    Engine::Destroy(&GetObject());
}

// No step is ended and nobody told: at the end of a scene, what they would call may have gone already.
void TutorialBase::OnDestroy() {
    TakeTurn();
    stageIndex = -1;
    isPlaying = false;
    std::erase(active, this);
    Release();
}
