/*
 * Turns the events of a production queue into animator states. Init subscribes to the queue and
 * shows the state it is already in; after that a begun job, its progress, a finish and a claim
 * each end in SetVisualState, which puts the state's name into the form the controller expects. A
 * begun job and a finish first go through Select, because a subclass may then change the animator,
 * and only the callback shows anything. indexPrevious is shared by these paths and keeps Refresh
 * from sending the same stage twice.
 */
#include "entities/producers/EntityFarmView.h"

#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "entities/producers/JobStages.h"
#include "state/entities/EntityBase.h"

FIELDS(EntityFarmView, Anim, growPhaseCount, controlMode)

void EntityFarmView::Init(EntityBase* entity, EntityData&) {
    // Without a queue nothing is subscribed and targetJob stays null, which the other methods test
    // for.
    targetJob = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
    if (!targetJob) return;
    targetJob->OnProduceBegin.AddOnce<&EntityFarmView::OnJobBegin>(this);
    targetJob->OnProduceUpdate.AddOnce<&EntityFarmView::Refresh>(this);
    targetJob->OnProduceFinish.AddOnce<&EntityFarmView::OnFinish>(this);
    targetJob->OnDropClaimed.AddOnce<&EntityFarmView::OnCollect>(this);

    // The events tell only of changes, so what the queue already holds is shown here. A running
    // job goes before a waiting product.
    if (targetJob->GotJob()) OnJobBegin(*targetJob, *targetJob->GetCurrentJob());
    else if (targetJob->GotDrop()) OnFinish();
    else SetVisualState(IsBroken() ? "dead" : "empty");
}

// Reads targetJob unchecked, so a caller has to test it first, as Init and OnAfterCollect do.
bool EntityFarmView::IsBroken() const { return targetJob->Entity()->CurrentEntityState() == EntityState::BROKEN; }
EntityProduction* EntityFarmView::FirstProduct() const { return targetJob ? targetJob->FirstDrop() : nullptr; }

void EntityFarmView::Select(const EntityProduction* production, void (EntityFarmView::*show)()) {
    // The callback may run later and on another animator, which knows nothing of the stage. No
    // stage equals -1, so Refresh then sends it even if the number has not changed.
    SelectAnimator(production, {this, [this, show] {
                                    indexPrevious = -1;
                                    (this->*show)();
                                }});
}

void EntityFarmView::OnJobBegin(ComponentJobQueueData&, EntityJob& job) { Select(&job, &EntityFarmView::Refresh); }
void EntityFarmView::OnFinish() { Select(FirstProduct(), &EntityFarmView::ShowReady); }

void EntityFarmView::Refresh() {
    EntityJob* job = targetJob ? targetJob->GetCurrentJob() : nullptr;
    if (!job) return;
    int stage = JobStages::Reached(*job, growPhaseCount);
    // The stage is stored even while there is no animator; the reset in Select makes up for that
    // once one arrives. Stages 0, 0, 1 reach the animator as 0 and 1.
    if (std::exchange(indexPrevious, stage) == stage || !Anim) return;
    Anim->SetInteger("stage", stage);
    Anim->SetInteger("drop", 0);
    SetVisualState("grow");
}

// Its animator may have taken so long to come that the product is gone.
void EntityFarmView::ShowReady() {
    if (FirstProduct()) ShowProduct("ready");
    else SetVisualState("empty");
}

void EntityFarmView::OnCollect() {
    ShowProduct("get");
    // The next state waits for a delayed call. Set at once, it would replace "get" before that
    // could be seen.
    Delay::Call({this, [this] { OnAfterCollect(); }});
}

void EntityFarmView::OnAfterCollect() {
    // Without this, a job that stands at the stage last shown would make Refresh return early, and
    // "get" would stay.
    indexPrevious = -1;
    if (!targetJob) return;
    if (IsBroken()) SetVisualState("dead");
    else if (targetJob->GotDrop()) OnFinish();
    else if (targetJob->GotJob()) Refresh();
    else SetVisualState("empty");
}

void EntityFarmView::ShowProduct(std::string_view state) {
    if (!Anim) return;
    Anim->SetInteger("drop", FirstProduct() ? TruncateTo<int>(FirstProduct()->Count) : 0);
    SetVisualState(state);
}

void EntityFarmView::SetVisualState(std::string_view state) {
    // Leaves before lastAnim changes, so that it names the last state a controller was really
    // given.
    if (!Anim || !Anim->Controller()) return;
    // A state played by name leaves no flag behind, so lastAnim is not needed here.
    if (controlMode == ControlModeType::name) return void(Anim->Play(state));

    std::string_view former = std::exchange(lastAnim, state);
    if (controlMode == ControlModeType::boolean) {
        // Cleared before the new one is set, because both may be the same: from stage 0 to stage 1
        // the state is "grow" twice, and the other order would leave it false.
        if (!former.empty()) Anim->SetBool(former, false);
        Anim->SetBool(state, true);
    } else {
        // A trigger that no transition has used yet would otherwise still be pending beside the
        // new one.
        if (!former.empty()) Anim->ResetTrigger(former);
        Anim->SetTrigger(state);
    }
}
