#pragma once

#include "game_steps/objectives/ListeningObjective.h"
#include "state/items/Item.h"

class Area;

// Buy a piece of land: that one, or the cheapest that the player's level allows. Without any, its quest is dropped.
class QuestLogicBuyArea : public ListeningObjective {
    OBJECT(QuestLogicBuyArea, ListeningObjective)
public:
    static constexpr std::string_view Name = "Quests/BuyArea";
    static constexpr std::string_view Description = "Buy a piece of land";

    enum class Selection { Manual, Auto };

    Selection Kind = Selection::Manual;
    int AreaIndex = -1;
    ItemList RewardPerCoin;  // for each coin that the land is worth

    // None when there is no such area.
    Area* Target() const;
    void SetTarget(Area* value);

    void InitObjectives(bool forced) override;
    bool ShouldAbandon() override { return !Target(); }
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;
    ItemList GetBonusReward() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

private:
    void StartListening() override;

    void Select();
    bool IsDone() const;
    void OnUnlocked(Area& area, bool unlocked);
};
ENUM(QuestLogicBuyArea::Selection, Manual, Auto)
