#pragma once

#include "quests/lines/QuestLogicOf.h"
#include "state/entities/FoundEntities.h"

class EntityProducer;

struct ObjectiveMoney : Objective {
    RECORD(ObjectiveMoney, Objective)
    float Koef = 1;  // how often each producer's product is asked for

    double Required = 0;
    int ClickCount = 0;  // as many producers, times Koef
    double Progress = 0;

    JsonObject Serialize() const override;
    void Deserialize(const JsonObject& json) override;
};

// Earn a sum of a currency, counted from its turn on. The sum grows with the producers that the player has; without
// any, its quest is dropped.
class QuestLogicCollectMoney : public QuestLogicOf<ObjectiveMoney> {
    OBJECT(QuestLogicCollectMoney, QuestLogicOf<ObjectiveMoney>)
public:
    static constexpr std::string_view Name = "Quests/CollectByRecipe";
    static constexpr std::string_view Description = "Earn a sum that fits the player's producers";

    Ref<ItemData> ItemType;
    ItemList RewardPerClick;

    int GetCost() const override;
    bool ShouldAbandon() override { return Obj() && Obj()->ClickCount < 1; }
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;
    ItemList GetBonusReward() override;

protected:
    void OnGenerate() override;
    void OnObjectiveStart() override;

private:
    FoundEntities<EntityProducer> Producers() const;
    void OnItemChanged(int itemId, double change);
};
