#pragma once

#include "quests/lines/QuestLogic.h"

class EntityTourist;
class ITouristSpot;

// Send a tourist to an attraction.
class QuestLogicTouristSend : public QuestLogic {
    OBJECT(QuestLogicTouristSend, QuestLogic)
public:
    static constexpr std::string_view Name = "Quests/TouristSend";
    static constexpr std::string_view Description = "Send a tourist to an attraction";

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // A tourist on a visit, else the tourist centre.
    void Show() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnQuestBegin() override;
    void OnQuestEnd() override { StopListening(); }
    void OnObjectiveStart() override;
    void OnEnd() override;

private:
    void OnSpotBooked(EntityTourist& tourist, ITouristSpot& spot);
    void StopListening();

    bool isComplete = false;
};
