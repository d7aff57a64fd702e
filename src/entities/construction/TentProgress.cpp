/*
 * Keeps a bubble in step with the entity's current job: each queue event leads to Refresh, which
 * adds, fills or removes it.
 */
#include "entities/construction/TentProgress.h"

#include "camera/bubbles/BubbleFill.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TentProgress, bubblePrefab)

// Whatever else the entity has to say comes first.
static constexpr int BubblePriority = -1;

void TentProgress::Init(EntityBase* entity, EntityData&) {
    auto* queue = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
    if (!queue) return;
    for (auto* event : {&queue->OnProduceBegin, &queue->OnProduceUpdate, &queue->OnProduceFinish})
        event->AddOnce<&TentProgress::OnJobChanged>(this);
    // A job may be running already when the view is made.
    Refresh(*queue);
}

void TentProgress::Refresh(ComponentJobQueueData& queue) {
    const EntityJob* job = queue.GetCurrentJob();
    if (!job || job->IsDone()) {
        // The pointer is cleared as the bubble leaves, so the next job gets a new one.
        if (BubbleFill* leaving = std::exchange(bubble, nullptr)) leaving->Remove();
        return;
    }
    if (BubbleNode* node = bubble ? nullptr : queue.Entity()->GetBubbleNode())
        bubble = node->GroupAdd(this, BubblePriority)->AddPrefab(bubblePrefab.Get());
    // With length 60 and 15 left it is 0.75 full. A timer above the length gives 0, not a negative
    // fill.
    if (bubble) bubble->Set(1 - float(job->Timer()) / float(std::max(job->Length(), job->Timer())));
}
