#pragma once

#include "quests/steps/TutorialStage.h"

class EntityBase;
class EntityBuilder;
class EntityData;

// Waits until the player has so many entities of a kind. Once it waits, the next one is enough.
class TutorialConditionEntityGot : public TutorialCondition {
    OBJECT(TutorialConditionEntityGot, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/EntityGot";

    Ref<EntityData> Entity;
    int Count = 1;
    bool IncludeNotComplete = false;  // whether construction sites count that are there already
    bool IncludePlaced = false;       // whether one is enough that is placed while it waits

protected:
    void Begin() override;

private:
    bool IsAwaited(const EntityBase& entity) const;
    void OnEntityCreate(EntityBase& entity);
    void OnBuilt(EntityBase& entity, bool built);
    void OnPlaced(EntityBuilder& site, bool confirmed);
};
