#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

class ComponentJobQueueData;

// Shows some objects of a view only while its entity works; or only while it doesn't.
class ViewEnableOnJob : public Component, public IEntityView {
    OBJECT(ViewEnableOnJob, Component)
public:
    // It follows the entity's queue. Without one, somebody else calls SetEnabled.
    void Init(EntityBase* entity, EntityData& kind) override;
    void SetEnabled(bool value);

private:
    void OnJobBegin() { SetEnabled(!DisableOnJob); }
    void OnJobFinished() { SetEnabled(DisableOnJob); }

    std::vector<Ref<SceneObject>> ActivationList;
    bool DisableOnJob = false;

    Ref<ComponentJobQueueData> target;
};
