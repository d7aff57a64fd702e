#pragma once

#include "entities/producers/EntityProducer.h"

// A producer that always runs its first recipe: from its load on, and again whenever it has been emptied.
class EntityHouse : public EntityProducer {
    OBJECT(EntityHouse, EntityProducer)
public:
    // No booster hastens the rent.
    int JobSeconds(const ItemCraftData& recipe) const override;

protected:
    void PlayerOnLoaded() override;

private:
    void OnDropClaimed() { StartJob(); }
};
