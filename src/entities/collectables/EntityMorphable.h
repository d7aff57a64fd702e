#pragma once

#include "entities/collectables/EntityCollectable.h"

// Becomes an entity of another kind with its last life. One whose view has a SwipeCleanTarget does so at its first
// collect and at once: nobody is asked, nothing is played, and OnCollected is not raised.
class EntityMorphable : public EntityCollectable {
    OBJECT(EntityMorphable, EntityCollectable)
public:
    EntityData* Target() const;

    CollectResult Collect(bool forced, const ItemData* tool = nullptr) override;
    void DestroySelf() override;

protected:
    // A save from the middle of its last animation has it without lives.
    void Start() override;
    bool IsSavedWhenSpent() const override { return true; }

private:
    Ref<EntityData> target;
};
