/*
 * Keeps the life cycle of a step. StageBegin marks it as playing and calls Begin; Complete marks
 * it as done and lets the owner go on, which usually leads back to StageEnd and End. The phase is
 * raised at each beginning and at each end of a playing step, so that delayed or nested calls can
 * tell whether their turn is over. Root and targets are looked up through the chain of owners.
 */
#include "quests/steps/TutorialStage.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/steps/TutorialBase.h"
#include "quests/steps/Tutorials.h"

FIELDS(TutorialStage, customName)
FIELDS(TutorialAction)
FIELDS(TutorialCondition)

template <class List> static List& NobodysList() {
    // Shared by all steps without an owner and emptied at each request, so nothing put in here
    // lasts.
    static List list;
    list.clear();
    return list;
}

std::string TutorialStage::Autoname() const {
    std::string_view path = DynamicType().FindConstant("Name");
    // "Misc/GoTo" gives "GoTo". Without a slash, npos + 1 wraps to 0 and the whole path is kept.
    return std::string(path.substr(path.rfind('/') + 1));
}

TutorialBase* TutorialStage::Root() { return owner ? owner->Root() : nullptr; }
const Object* TutorialStage::TargetsKey() const { return owner ? owner->TargetsKey() : nullptr; }
TargetList& TutorialStage::Targets() { return owner ? owner->Targets() : NobodysList<TargetList>(); }
UITargetList& TutorialStage::UITargets() { return owner ? owner->UITargets() : NobodysList<UITargetList>(); }

void TutorialStage::StageBegin() {
    isComplete = false;
    isPlaying = true;
    StopListening();
    uint32_t begun = ++phase;
    OnStageBegin(*this);
    // A subscriber may have ended or restarted the step; Begin must not run for a turn that is
    // over.
    if (phase == begun && !IsDestroyed()) Begin();
}

void TutorialStage::StageEnd() {
    // Marked first, so a Complete from inside End does nothing. A nested StageEnd finds isPlaying
    // false and doesn't call End again.
    isComplete = true;
    if (!std::exchange(isPlaying, false)) return;
    ++phase;
    StopListening();
    Tutorials::OnUpdate.Remove<&TutorialStage::Update>(this);
    End();
}

bool TutorialStage::IsStillIn(uint32_t begun) {
    return isPlaying && phase == begun && !IsDestroyed() && owner && (!Root() || Root()->RunNumber());
}

void TutorialStage::EnableUpdate() { Tutorials::OnUpdate.AddOnce<&TutorialStage::Update>(this); }

// An earlier step's update may have ended this one in the same raise.
void TutorialStage::Update() {
    if (isPlaying) StageUpdate();
}

void TutorialStage::Complete() {
    // What was handed over for this turn may still come when its scene has just gone.
    if (IsDestroyed() || std::exchange(isComplete, true)) return;
    if (owner || RecoverOwner()) ContinueOwner();
}

bool TutorialStage::RecoverOwner() {
    Log::Error("Owner is not assigned: " + GetName(), this);
    for (auto* candidate : GetObject().GetComponents<ITutorialStageController>())
        if (std::ranges::count(candidate->GetStages(), static_cast<ITutorialStage*>(this))) {
            owner = candidate;
            return true;
        }
    Log::Error("Owner not found in components!", this);
    return false;
}

void TutorialStage::ContinueOwner() {
    // While another step is current, this one may not move the owner.
    if (TutorialStage* current = owner->CurrentStage(); !current || current == this) owner->TryContinue();
}

void TutorialStage::CompleteDelayed(float seconds) {
    Player* player = Player::Current();
    if (isComplete || !player || !player->IsActiveAndEnabled()) return;
    // From here Complete returns at once, so it can't cut the delay short. Without an active
    // player the step isn't even marked.
    isComplete = true;
    player->StartRoutine(ContinueLater(this, seconds));
}

Routine TutorialStage::ContinueLater(Ref<TutorialStage> stage, float seconds) {
    uint32_t completedIn = stage->phase;
    co_await Seconds(seconds);
    // If the step was ended or begun again during the delay, its phase has changed and the owner
    // is left alone.
    if (stage && stage->phase == completedIn && stage->owner) stage->ContinueOwner();
}
