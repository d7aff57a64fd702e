#pragma once

#include "entities/producers/EntityProducer.h"

// A producer that takes jobs while its queue has a free place, and whose gains fly out of its bubble's icons.
class EntityBusiness : public EntityProducer {
    OBJECT(EntityBusiness, EntityProducer)
public:
    bool IsIdle() const override;
    bool DropIsFull() const override { return false; }

protected:
    void ShowGains(PlayerItems::EffectStack gains) override;

private:
    static Routine WaitAndDrop(Ref<EntityBusiness> business, PlayerItems::EffectStack gains);
};
