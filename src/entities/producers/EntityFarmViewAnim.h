#pragma once

#include "entities/producers/EntityFarmView.h"

class ItemData;
namespace Engine {
class AnimatorController;
}

// A field's view with one animator, which gets a controller for each crop.
class EntityFarmViewAnim : public EntityFarmView {
    OBJECT(EntityFarmViewAnim, EntityFarmView)
public:
    struct JobAnimator {
        RECORD(JobAnimator)
        Ref<ItemData> Item;
        Ref<AnimatorController> Controller;
        // Of the animator's object.
        float scale = 1;
        Vector3 position;
    };

protected:
    void SelectAnimator(const EntityProduction* production, Callback<> onSelect) override;

private:
    void Apply(const JobAnimator& look);

    std::vector<JobAnimator> Animators;  // of two for one item, the later counts
};
