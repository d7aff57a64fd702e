/*
 * Shows or hides a list of objects as the entity's job queue begins and finishes work.
 */
#include "tourists/tourists/ViewEnableOnJob.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(ViewEnableOnJob, ActivationList, DisableOnJob)

void ViewEnableOnJob::Init(EntityBase* entity, EntityData&) {
    target = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
    if (!target) return;
    target->OnProduceBegin.AddOnce<&ViewEnableOnJob::OnJobBegin>(this);
    target->OnProduceFinish.AddOnce<&ViewEnableOnJob::OnJobFinished>(this);
    // A job may already be running, and its beginning won't be heard again: with DisableOnJob set,
    // true != true hides the objects.
    SetEnabled(target->GotJob() != DisableOnJob);
}

void ViewEnableOnJob::SetEnabled(bool value) {
    for (SceneObject* object : ActivationList)
        if (object) object->SetActive(value);
}
