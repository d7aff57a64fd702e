/*
 * Begins its children in one loop and completes when their marks satisfy AnyIsFine. A child that
 * completes calls TryContinue, possibly while the loop still runs. End ends the children that are
 * still open.
 */
#include "quests/steps/TutorialParallel.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/steps/TutorialPrefab.h"

FIELDS(TutorialParallel, AnyIsFine)
CONSTANTS(TutorialParallel, Name)

// A plain step that is never ended would never take back what it has set up.
void TutorialParallel::OnLoaded() {
    TutorialBranch::OnLoaded();
    for (TutorialStage* child : Stages)
        if (child && !dynamic_cast<TutorialPrefab*>(child))
            Log::Error("A parallel branch holds only linear branches", child);
}

void TutorialParallel::Begin() {
    Turn turn = TakeTurn();
    OnStartEvent(*this);
    // Asked before each child: with AnyIsFine, a first child that completes inside StageBegin
    // completes the branch, and the others never begin.
    for (size_t i = 0; i < Stages.size() && Holds(turn) && !IsComplete(); ++i)
        if (Stages[i]) Stages[i]->StageBegin();
    // Without children, no call to TryContinue would come from below.
    if (Holds(turn) && Stages.empty()) Complete();
}

void TutorialParallel::TryContinue() {
    auto isComplete = [](TutorialStage* child) { return child && child->IsComplete(); };
    auto isOpen = [](TutorialStage* child) { return child && !child->IsComplete(); };
    if (AnyIsFine ? std::ranges::any_of(Stages, isComplete) : std::ranges::none_of(Stages, isOpen)) Complete();
}

void TutorialParallel::End() {
    TakeTurn();
    // A copy, since a child that ends may change the list.
    for (TutorialStage* child : std::vector(Stages))
        if (child && !child->IsComplete()) child->StageEnd();
    Release();
    OnStopEvent(*this);
}
