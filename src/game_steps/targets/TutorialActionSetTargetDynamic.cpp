/*
 * Looks up the dynamic targets of one name, sorts them into entity and interface targets, and can
 * point at the first. Begin empties both lists, starts watching and checks at once; if nothing is
 * found and WaitToAppear is set, the step stays open until a target is enabled. With AutoUpdate
 * the watching outlasts the step and ends through the root's undo list.
 */
#include "game_steps/targets/TutorialActionSetTargetDynamic.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityBase.h"
#include "ui/pointers/FloatingGUI.h"

FIELDS(TutorialActionSetTargetDynamic, TargetName, WaitToAppear, ApplyArrow, Side, ArrowRotation, UseFrame, AutoUpdate)
CONSTANTS(TutorialActionSetTargetDynamic, Name)

void TutorialActionSetTargetDynamic::Begin() {
    found.clear();
    Targets().clear();
    UITargets().clear();
    InputRestrictions::UpdateRestrictions(TargetsKey());
    // Watching starts before the check, because a check that completes the step can lead to End,
    // which then has to find it running to stop it.
    Watch();
    // A check that finds something completes the step itself.
    if (!TargetName.IsDefined() || (!Check() && !WaitToAppear)) Complete();
}

void TutorialActionSetTargetDynamic::End() {
    if (!AutoUpdate) StopWatching();
}

void TutorialActionSetTargetDynamic::Watch() {
    heard.To<&Self::OnTargetEnabled>(DynamicTarget::OnEnabled);
    heard.To<&Self::OnTargetDisabled>(DynamicTarget::OnDisabled);
    // The runner takes its pointer away itself.
    if (Root())
        Root()->Undo().Add(this, [step = Ref<Self>(this)] {
            // The step may be gone by the time the undo runs, hence the reference that is tested.
            if (step) step->StopWatching();
        });
}

void TutorialActionSetTargetDynamic::StopWatching() {
    heard.Stop();
    if (Root()) Root()->Undo().Remove(this);
}

void TutorialActionSetTargetDynamic::OnTargetDisabled(DynamicTarget& target) {
    // Only the loss of a target found last time calls for a new lookup.
    if (std::count(found.begin(), found.end(), &target)) Check();
}

bool TutorialActionSetTargetDynamic::Check() {
    const DynamicTarget::List* shown = DynamicTarget::Find(TargetName);
    found = shown ? *shown : DynamicTarget::List();
    FloatingGUI::Hide(Root());
    // The old pointer is hidden by now, but the target lists keep their entries.
    if (found.empty()) return false;
    if (ApplyArrow) PointAt(found.front()->GetObject());

    Targets().clear();
    UITargets().clear();
    for (const DynamicTarget* target : found) {
        auto* view = target->GetComponent<EntityView>();
        // A view that has no entity at the moment adds to neither list.
        if (!view) UITargets().push_back(&target->GetObject());
        else if (view->Entity()) Targets().push_back(view->Entity());
    }
    InputRestrictions::UpdateRestrictions(TargetsKey());
    // After a jump back it is open again, though its turn hasn't come.
    if (IsPlaying()) Complete();
    return true;
}

void TutorialActionSetTargetDynamic::PointAt(SceneObject& target) {
    if (UseFrame) FloatingGUI::FrameShow(Root(), &target, Side, Vector4(1), ArrowRotation);
    else FloatingGUI::ArrowShow(Root(), &target, Side, ArrowRotation);
}
