#pragma once

#include "economy/boosters/BonusAbility.h"

class EntityBase;
class EntityData;
class Player;

// Puts an entity on the local player's map, and shows it to him.
class BonusEntity : public BonusAbility {
    OBJECT(BonusEntity, BonusAbility)
public:
    // Unless he has one of that kind.
    void CreateEntity();
    static void ShowEntity(const EntityBase& entity);

protected:
    void OnActivate(const JsonObject&) override;
    void OnDeactivate() override;

private:
    void OnAfterLoaded(Player& player, bool first);

    Ref<EntityData> entityData;
    Vector3 position;
    bool destroyAfterDeactivation = false;
    bool autoSpawn = true;  // otherwise it appears only with the next load
};
