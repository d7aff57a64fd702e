/*
 * Does all its work within OnBegin, so the step adds no stages and completes at once, even when no
 * target had a job.
 */
#include "game_steps/guided/TutorialPrefabFinishAll.h"

#include "camera/InputRestrictions.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "game_steps/guided/Guidance.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialPrefabFinishAll, saveTargets)
CONSTANTS(TutorialPrefabFinishAll, Name)

void TutorialPrefabFinishAll::OnBegin() {
    const uint32_t begun = Phase();
    TargetList finished;
    // Goes through a copy, so the loop holds even if finishing a job changes the targets.
    for (EntityBase* target : TargetList(Targets())) {
        ComponentJobQueueData* queue = Guidance::QueueOf(target);
        if (!queue || !queue->GotJob()) continue;
        finished.push_back(target);
        queue->DoCurrentJob();
    }
    // Finishing a job may already have moved the step on; then its targets must stay untouched.
    if (!IsStillIn(begun)) return;
    if (saveTargets) {
        Targets() = std::move(finished);
        InputRestrictions::UpdateRestrictions(TargetsKey());
    }
    Complete();
}
