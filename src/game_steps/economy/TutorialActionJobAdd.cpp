/*
 * Puts the same product into the job queue of each entity target that has one, then finishes the
 * queues if InstantFinished is set. Sounds are muted meanwhile, and the step completes in the same
 * call, even when a queue refuses the job. A refusal is logged with the entity, the script and the
 * full list of targets.
 */
#include "game_steps/economy/TutorialActionJobAdd.h"

#include "camera/sound/SoundManager.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/economy/TutorialActionJobComplete.h"
#include "quests/steps/TutorialBase.h"
#include "state/items/ItemData.h"

FIELDS(TutorialActionJobAdd, Job, FreeOnly, InstantFinished)
CONSTANTS(TutorialActionJobAdd, Name)

static std::string NameOf(const Object* object) { return object ? object->LogName() : "None"; }

void TutorialActionJobAdd::Begin() {
    {
        SoundManager::ForceMute(true);
        // The inner block ends the mute before Complete, so that what follows the step is heard,
        // and also when AddJobs is left by an exception.
        Finally unmute([] { SoundManager::ForceMute(false); });
        if (Job) AddJobs();
    }
    Complete();
}

void TutorialActionJobAdd::AddJobs() {
    // A copy, since listeners to a job may change the targets during the loop.
    for (EntityBase* target : TargetList(Targets())) {
        Ref<ComponentJobQueueData> queue = target ? target->GetData<ComponentJobQueueData>() : nullptr;
        if (!queue) continue;
        const bool isFree = !queue->GotJob() && !queue->GotDrop();
        if (!dynamic_cast<EntityBuilder*>(target) && (isFree || !FreeOnly)) AddJob(*target, *queue);
        // This stands outside the condition, so a target that got no new job has its waiting ones
        // finished too.
        if (InstantFinished) TutorialActionJobComplete::FinishJobs(queue);
    }
}

void TutorialActionJobAdd::AddJob(EntityBase& entity, ComponentJobQueueData& queue) {
    if (queue.AddJob(Job.Get())) return;
    std::string all;
    for (const EntityBase* target : Targets())
        if (target) all += (all.empty() ? "" : ", ") + target->Name();
    Log::Error(Format("Error adding job for object {0} at {1}, {2}. Full list: {3}", entity.Name(),
                      NameOf(dynamic_cast<Object*>(Owner())), NameOf(Root()), all),
               this);
}
