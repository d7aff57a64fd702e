#pragma once

#include "engine/object/Listening.h"
#include "game_steps/objectives/ListeningObjective.h"
#include "state/items/Item.h"

class EntityProducer;

// Hold a number of an item, of which every collect at any producer may bring one.
class QuestLogicGetRandomDrop : public QuestLogic {
    OBJECT(QuestLogicGetRandomDrop, QuestLogic)
public:
    static constexpr std::string_view Name = "Quests/GetRandomDrop";
    static constexpr std::string_view Description = "Find an item at the player's producers";

    Item ItemToGet;
    float DropChance = 0.01f;

    double GetProgress() const;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // A producer, best one with something to collect.
    void Show() override;

protected:
    void OnQuestBegin() override;
    void OnQuestEnd() override { heard.Stop(); }
    void OnObjectiveStart() override;

private:
    void OnCollect(EntityProducer& producer);
    void OnItemChanged(int itemId, double);

    Listening heard{this};
};
