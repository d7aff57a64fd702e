#pragma once

#include "game_steps/objectives/OnceObjective.h"

class EntityTourist;
class ITouristSpot;

// Send a tourist to an attraction.
class QuestLogicTouristSend : public OnceObjective {
    OBJECT(QuestLogicTouristSend, OnceObjective)
public:
    static constexpr std::string_view Name = "Quests/TouristSend";
    static constexpr std::string_view Description = "Send a tourist to an attraction";

    QuestLogicTouristSend() : OnceObjective("c") {}
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // A tourist on a visit, else the tourist centre.
    void Show() override;

private:
    void StartListening() override;
    void OnSpotBooked(EntityTourist& tourist, ITouristSpot& spot);
};
