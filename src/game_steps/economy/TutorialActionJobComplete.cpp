/*
 * Runs the job queue of each entity target empty and, with CollectDrop, claims the products after
 * that, since finishing the jobs is what yields them.
 */
#include "game_steps/economy/TutorialActionJobComplete.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionJobComplete, CollectDrop)
CONSTANTS(TutorialActionJobComplete, Name)

void TutorialActionJobComplete::FinishJobs(Ref<ComponentJobQueueData> queue) {
    // With 3 jobs at the start, at most 3 are done. The queue is tested on each turn, because
    // finishing a job may end its owner.
    for (size_t left = queue ? queue->GetJobs().size() : 0; left > 0 && queue && queue->GotJob(); --left)
        queue->DoCurrentJob();
}

void TutorialActionJobComplete::Begin() {
    for (const EntityBase* target : TargetList(Targets())) {
        Ref<ComponentJobQueueData> queue = target ? target->GetData<ComponentJobQueueData>() : nullptr;
        FinishJobs(queue);
        if (queue && CollectDrop) queue->ClaimDropAll({});
    }
    Complete();
}
