#pragma once

#include "entities/collectables/EntityCollectable.h"

// Lies in the way until it is cleared, and can't be moved.
class EntityGarbage : public EntityCollectable {
    OBJECT(EntityGarbage, EntityCollectable)
public:
    // However it goes, but not with the whole farm before a load.
    static inline Event<EntityGarbage&> OnRemoved;

    // Of what the scene has placed, only lost lives are worth a record.
    JsonObject Serialize() override;

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    std::optional<Routine> CollectAnimation() override;

private:
    // For a scene without tool animations: the view's own plays nearly to its end.
    Routine DefaultCollectAnimation();
};
