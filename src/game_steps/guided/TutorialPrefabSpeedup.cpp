/*
 * Guides the player through speeding up a job, as a small state machine. The start picks a queue
 * among the targets and a first stage that depends on whether the speed-up button is there for its
 * entity. From then on the button's show and hide hooks and the queue's finish event set the
 * stage, and each change clears the guidance and draws it anew. It points at the entity, at the
 * button, or at a construction site to be opened; the step finishes when that site goes, or
 * without this wait for other producers.
 */
#include "game_steps/guided/TutorialPrefabSpeedup.h"

#include "camera/GameCamera.h"
#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/guided/Guidance.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityData.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/buttons/UISpeedUpButton.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialPrefabSpeedup, TextNoJobs, TextTap, TextSpeedup, UnblockOpenPart, UnblockSpeedUpPart, OpenTents,
       UseSecondarySpeedupButton, SpeakerObject)
CONSTANTS(TutorialPrefabSpeedup, Name)

using Position = UITutorialInterface::TutorialPosition;

void TutorialPrefabSpeedup::OnBegin() {
    job = nullptr;
    // The search ends at the first queue with a running job. When none has one, the last target's
    // result is kept, so a lone site whose job is over still starts, at the stage that opens it.
    for (const EntityBase* target : Targets()) {
        job = Guidance::QueueOf(target);
        if (job && job->GotJob()) break;
    }
    if (!job) {
        Log::Error("No targets or targets does not have Job component", this);
        return Complete();
    }

    Base::OnBegin();
    stage = IsButtonForJob() ? StageType::DoSpeedup : StageWithoutButton();

    Listen<&Self::OnFinish>(job->OnProduceFinish);
    if (dynamic_cast<EntityBuilder*>(JobEntity())) Listen<&Self::OnComplete>(JobEntity()->OnThisEntityDestroy);
    UISpeedUpButton::OnShow = {&ThisTurn(), [this] {
                                   if (IsButtonForJob()) SetStage(StageType::DoSpeedup);
                               }};
    UISpeedUpButton::OnHide = {&ThisTurn(), [this] { SetStage(StageWithoutButton()); }};

    AddPause();
    const uint32_t begun = Phase();
    UpdateStage();
    // Drawing the first stage may already have finished the step or dropped the job, so all of
    // that is tested before the job is done at once.
    if (InstantComplete && IsStillIn(begun) && !IsComplete() && job) job->DoCurrentJob();
}

EntityBase* TutorialPrefabSpeedup::JobEntity() const { return job ? job->Entity() : nullptr; }

bool TutorialPrefabSpeedup::IsButtonForJob() const {
    const Ref<EntityBase> entity = JobEntity();
    return UISpeedUpButton::GotTarget(!UseSecondarySpeedupButton, std::span(&entity, 1));
}

TutorialPrefabSpeedup::StageType TutorialPrefabSpeedup::StageWithoutButton() const {
    // Without the button, a running job means the producer has to be tapped to bring it up; no job
    // means there is nothing left to speed up.
    return job && job->GotJob() ? StageType::Select : StageType::OpenUp;
}

void TutorialPrefabSpeedup::SetStage(StageType value) {
    stage = value;
    UpdateStage();
}

void TutorialPrefabSpeedup::UpdateStage() {
    if (IsComplete()) return;
    const uint32_t begun = Phase();
    if (!JobEntity()) return Finish();
    Guidance::Clear(*this);
    // Clearing the guidance may have moved the step on or lost the entity, which the stages below
    // dereference.
    if (!IsStillIn(begun) || !JobEntity()) return;

    switch (stage) {
    case StageType::Select: {
        const auto* onMap = JobEntity()->GetData<ComponentMapObjectData>();
        // The pointer sits at the tent's height above the entity, or 1 up when it has no map data.
        PointAtEntity(*JobEntity(), AxisUp * (onMap ? onMap->TentHeight() : 1));
        if (UnblockOpenPart) GameCamera::Allow(this, GameCamera::Restrictions::Everything);
        return Guidance::Say(*this, TextTap, Position::OverHead, SpeakerObject);
    }
    case StageType::DoSpeedup: return PointAtButton();
    case StageType::OpenUp: return AwaitOpening();
    }
}

void TutorialPrefabSpeedup::PointAtButton() {
    const UISpeedUpButton* button = UISpeedUpButton::Current(!UseSecondarySpeedupButton);
    if (!button) return;
    if (UnblockSpeedUpPart) {
        GameCamera::Allow(this, GameCamera::Restrictions::Everything);
    } else {
        // The list must hold the button before the restriction is set, because the getter reads
        // UITargets when it is asked.
        UITargets() = {&button->GetObject()};
        GameCamera::Allow(this, GameCamera::Restrictions::None, [this] { return UITargets(); });
        GameCamera::UpdateRestrictions(TargetsKey());
    }
    FloatingGUI::ArrowShow(Root(), &button->GetObject(), arrowPosition, arrowRotation);
    Guidance::Say(*this, TextSpeedup, Position::TopRight, SpeakerObject);
}

void TutorialPrefabSpeedup::AwaitOpening() {
    // Only a construction site is waited for; a farm's job, for one, ends the step here.
    if (!OpenTents || !dynamic_cast<EntityBuilder*>(JobEntity())) return Finish();
    const uint32_t begun = Phase();
    // Closing the progress window hides its button, which comes back here.
    GUIManager::CloseAllWindows();
    // That nested pass may have finished the step or changed its phase, and the site may be gone,
    // so nothing is said or pointed at before this test.
    if (!IsStillIn(begun) || IsComplete() || !JobEntity()) return;
    Guidance::Say(*this, TextNoJobs, Position::TopLeft, SpeakerObject);
    PointAtEntity(*JobEntity(), AxisUp);
}

// A frame later the building that takes the site's place can be seen, and pointed at.
void TutorialPrefabSpeedup::OnComplete(bool isClearing) {
    // A site destroyed by clearing doesn't count as opened and leaves the step unfinished.
    if (!isClearing) Delay::Call({&ThisTurn(), [this] { Finish(); }});
}
