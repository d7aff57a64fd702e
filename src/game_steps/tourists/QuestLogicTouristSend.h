#pragma once

#include "game_steps/objectives/ListeningObjective.h"

class EntityTourist;
class ITouristSpot;

// Send a tourist to an attraction.
class QuestLogicTouristSend : public ListeningObjective {
    OBJECT(QuestLogicTouristSend, ListeningObjective)
public:
    static constexpr std::string_view Name = "Quests/TouristSend";
    static constexpr std::string_view Description = "Send a tourist to an attraction";

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // A tourist on a visit, else the tourist centre.
    void Show() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnObjectiveStart() override;

private:
    void StartListening() override;
    void StopListening() override;
    void OnSpotBooked(EntityTourist& tourist, ITouristSpot& spot);

    bool isComplete = false;
};
