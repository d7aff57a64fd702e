/*
 * Gathers the targets' job queues, listens to the events that bear on what is asked, and checks at
 * the start and after each such event. GotJob and GotDrop must both fit on the same queue; Any
 * leaves its question out.
 */
#include "game_steps/watching/TutorialConditionJobCheck.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialConditionJobCheck, GotJob, GotDrop, OneIsEnough)
CONSTANTS(TutorialConditionJobCheck, Name)

void TutorialConditionJobCheck::Begin() {
    targetedJobs.clear();
    for (const EntityBase* target : Targets())
        if (auto* queue = target ? target->GetData<ComponentJobQueueData>() : nullptr) targetedJobs.push_back(queue);
    for (ComponentJobQueueData* queue : targetedJobs) {
        if (GotJob != CheckType::Any) {
            Listen<&Self::Check>(queue->OnProduceBegin);
            Listen<&Self::Check>(queue->OnProduceFinish);
        }
        if (GotDrop != CheckType::Any) Listen<&Self::Check>(queue->OnDropUpdate);
    }
    Check();
}

void TutorialConditionJobCheck::Check() {
    auto fits = [](CheckType asked, bool got) { return asked == CheckType::Any || got == (asked == CheckType::Yes); };
    // References that have become null go first, because matches reads each queue without a check.
    std::erase(targetedJobs, nullptr);
    auto matches = [&](const ComponentJobQueueData* queue) {
        return fits(GotJob, queue->GotJob()) && fits(GotDrop, queue->GotDrop());
    };
    // With no queue in the list, any_of is false and it waits on, while all_of is true and it
    // completes.
    if (OneIsEnough ? std::ranges::any_of(targetedJobs, matches) : std::ranges::all_of(targetedJobs, matches))
        Complete();
}
