#pragma once

#include "core/text/StringHashed.h"
#include "engine/scene/Component.h"
#include "entities/producers/ITableItem.h"
#include "state/entities/IEntityView.h"

class ComponentJobQueueData;
namespace Engine {
class Animator;
}

// An item table without icons: it plays a state for the stage of the running job, or for the count that waits.
class ItemTableAnimated : public Component, public ITableItem, public IEntityView {
    OBJECT(ItemTableAnimated, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

    // The first product, and one piece of it.
    EntityProduction* Drop() const override;
    bool TryClaim() override;

private:
    void Refresh();
    void RefreshFull();
    void ResetIndex() { indexPrevious = -1; }

    Ref<Animator> Anims;
    std::vector<StringHashed> StageAnimations;      // from the job's start to its end
    std::vector<StringHashed> DropCountAnimations;  // from 0; the last serves all larger counts

    Ref<ComponentJobQueueData> owner;
    int indexPrevious = -1;
};
