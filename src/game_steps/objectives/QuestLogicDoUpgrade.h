#pragma once

#include "game_steps/objectives/OnceObjective.h"

class ComponentUpgradesData;
class EntityData;

// Take an upgrade, at a building of that kind or at any. It is found done when all that the player has of the kind
// got the upgrade before.
class QuestLogicDoUpgrade : public OnceObjective {
    OBJECT(QuestLogicDoUpgrade, OnceObjective)
public:
    static constexpr std::string_view Name = "Quests/Upgrades/DoUpgrade";
    static constexpr std::string_view Description = "Take an upgrade";

    Ref<EntityData> EntityType;
    int UpgradeIndex = 0;

    QuestLogicDoUpgrade() : OnceObjective("c") {}
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;

protected:
    void OnObjectiveStart() override;

private:
    bool IsTakenEverywhere() const;
    void StartListening() override;
    void OnUpgrade(ComponentUpgradesData& upgrades, int index);
};
