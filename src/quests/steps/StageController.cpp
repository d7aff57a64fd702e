/*
 * Keeps a list of steps and the index of the current one for the runners and branches built on it.
 * LinkStages claims the steps and passes the call down into branches, Rewind moves the index and
 * clears completion from there on, and Release undoes what the run has set up, innermost branches
 * first.
 */
#include "quests/steps/StageController.h"

#include "camera/InputRestrictions.h"
#include "quests/steps/TutorialStage.h"

std::vector<ITutorialStage*> StageController::GetStages() const { return {Stages.begin(), Stages.end()}; }

TutorialStage* StageController::CurrentStage() const {
    return stageIndex >= 0 && stageIndex < std::ssize(Stages) ? Stages[size_t(stageIndex)].Get() : nullptr;
}

int StageController::IndexOf(const TutorialStage* stage) const {
    auto found = std::find(Stages.begin(), Stages.end(), stage);
    return stage && found != Stages.end() ? int(found - Stages.begin()) : -1;
}

int StageController::SumOfCosts() const {
    int sum = 0;
    for (TutorialStage* stage : Stages)
        if (stage) sum += stage->GetCost();
    return sum;
}

void StageController::AdoptChildren(const SceneObject& object) {
    if (!Stages.empty()) return;
    for (SceneObject* child : object.Children())
        if (auto* stage = child->GetComponent<TutorialStage>()) Stages.push_back(stage);
}

void StageController::LinkStages() {
    TutorialStage* current = CurrentStage();
    std::erase(Stages, nullptr);
    // Erasing missing steps shifts the rest: with one missing at 0, a current step at 2 is now at
    // 1.
    if (current) stageIndex = IndexOf(current);
    for (TutorialStage* stage : Stages) {
        stage->SetOwner(this);
        if (auto* branch = dynamic_cast<ITutorialStageController*>(stage)) branch->RefreshLinks();
    }
}

void StageController::ResetStages(int from) {
    for (size_t i = size_t(from); i < Stages.size(); ++i)
        if (Stages[i]) Stages[i]->ResetComplete();
}

void StageController::Rewind(const TutorialStage* to) {
    stageIndex = IndexOf(to);
    // A step that isn't in the list gives -1, which means idle, and then all steps are reset.
    ResetStages(std::max(0, stageIndex));
}

void StageController::Release() {
    // Walks a copy, so that an undo action may change Stages meanwhile.
    for (TutorialStage* stage : std::vector(Stages))
        if (auto* branch = dynamic_cast<StageController*>(stage)) branch->Release();
    const Object* key = dynamic_cast<const Object*>(this);
    InputRestrictions::Unblock(key);
    InputRestrictions::Disallow(key);
    undo.Run();
}
