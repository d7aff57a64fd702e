/*
 * Edits the list of steps under a branch and links them to it, while derived kinds decide how they
 * are played. Adding or removing a step also corrects stageIndex, so that a running branch keeps
 * its place. Private target lists are emptied when the branch is enabled and when the setting
 * changes.
 */
#include "quests/steps/TutorialBranch.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(TutorialBranch, Stages, privateTargetStorage)

TutorialStage& TutorialBranch::AddStage(const TypeInfo& type, int position) {
    if (!type.create || !type.IsA(TutorialStage::StaticType()))
        throw std::invalid_argument(Format("{0} is no kind of step", type.name));
    auto& stage = static_cast<TutorialStage&>(*GetObject().AddComponent(type));
    stage.SetOwner(this);
    // With stageIndex 2, inserting at 1 or 2 makes it 3, so the current step stays current. At the
    // end nothing shifts: an index already behind the last step then points to the new one.
    if (position < 0 || position >= std::ssize(Stages)) position = int(Stages.size());
    else if (position <= stageIndex) ++stageIndex;
    Stages.insert(Stages.begin() + position, &stage);
    return stage;
}

void TutorialBranch::RemoveStage(int position) {
    if (position < 0 || position >= std::ssize(Stages)) return;
    Ref<TutorialStage> stage = Stages[size_t(position)];
    Stages.erase(Stages.begin() + position);
    // When the current step itself is removed, the index stays and points to its successor.
    if (position < stageIndex) --stageIndex;
    if (stage && stage->IsPlaying()) stage->StageEnd();
    if (stage) stage->Destroy();
}

void TutorialBranch::SetPrivateTargetStorage(bool value) {
    if (std::exchange(privateTargetStorage, value) != value) ClearOwnTargets();
}

void TutorialBranch::ClearOwnTargets() {
    targets.clear();
    uiTargets.clear();
}

void TutorialBranch::RefreshLinks() {
    for (size_t i = Stages.size(); i-- > 0;)
        if (!Stages[i]) Log::Warning(Format("Removing NULL stage for {0} at position {1}", GetName(), i), this);
    LinkStages();
}

void TutorialBranch::ResetComplete() {
    TutorialAction::ResetComplete();
    ResetStages();
}

void TutorialBranch::SetIsWeak(bool value) {
    if (Owner()) Owner()->SetIsWeak(value);
}

void TutorialBranch::OnEnable() {
    RefreshLinks();
    ClearOwnTargets();
}

void TutorialBranch::OnDestroy() {
    TakeTurn();
    Release();
}
