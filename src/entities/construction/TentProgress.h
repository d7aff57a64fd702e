#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

class BubbleFill;
class ComponentJobQueueData;
class EntityJob;

// On the root of a tent's view: while the entity's job runs, a bubble above it fills with the time that has passed.
class TentProgress : public Component, public IEntityView {
    OBJECT(TentProgress, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

private:
    void Refresh(ComponentJobQueueData& queue);
    void OnJobChanged(ComponentJobQueueData& queue, const EntityJob&) { Refresh(queue); }

    Ref<BubbleFill> bubblePrefab;
    Ref<BubbleFill> bubble;
};
