#pragma once

#include "game_economy/customers/EntityCustomer.h"

// A customer who takes only premade orders, and stays at the counter when they are filled.
class EntitySanta : public EntityCustomer {
    OBJECT(EntitySanta, EntityCustomer)
public:
    bool IsWaitingForQuest() const override { return bool(Quest()); }
    bool CanTakeQuest() const override;
    void CompleteQuest(bool isCanceled) override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    EntityState OnStateChanged(EntityState asked) override;

private:
    bool isCompleting = false;
};
