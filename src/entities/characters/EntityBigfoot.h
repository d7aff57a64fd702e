#pragma once

#include "entities/characters/EntityCitizen.h"

// He strolls from door to door, greets at each, and never has an order: his tap opens the wheel of fortune. Other than
// a citizen he is saved.
class EntityBigfoot : public EntityCitizen {
    OBJECT(EntityBigfoot, EntityCitizen)
public:
    bool CanTakeQuest() const override { return false; }
    bool OnTap(bool isCurrentPlayer);

protected:
    void Init() override;
    bool GoesInside() const override { return false; }
};
