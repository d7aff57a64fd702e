#pragma once

#include "quests/lines/QuestLogic.h"

class EntityData;

// The base of the objectives that wait for a repair. Their quest is dropped when the map has nothing to repair.
class QuestLogicRepair : public QuestLogic {
    OBJECT(QuestLogicRepair, QuestLogic)
public:
    Ref<EntityData> Target;

    std::string Autoname() const override;
    void InitObjectives(bool forced) override;
    bool ShouldAbandon() override { return !ent; }
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;
    std::string GetObjectivesCorrect() override;

protected:
    // The local player's one to repair, as things stand now: the first of the kind.
    virtual EntityBase* FindTarget() const;
    // Whether that is repaired in the way that this objective waits for.
    virtual bool Fits(const EntityData& kind) const = 0;
    virtual bool Fits(const EntityBase& entity) const = 0;
    virtual bool IsTargetRepaired() const = 0;

    Ref<EntityBase> ent;  // none unless it fits
};
