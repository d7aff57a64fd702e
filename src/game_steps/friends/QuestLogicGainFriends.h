/*
 * Declares an objective measured by the length of the friend list, checked at its start and on
 * later loads.
 */
#pragma once

#include "quests/lines/QuestLogic.h"

// Have so many friends on the social network.
class QuestLogicGainFriends : public QuestLogic {
    OBJECT(QuestLogicGainFriends, QuestLogic)
public:
    static constexpr std::string_view Name = "Social/GainFriends";
    static constexpr std::string_view Description = "Have a number of friends";

    // At 0 or below the objective completes as it starts.
    int FriendsRequired = 1;

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;

protected:
    void OnObjectiveStart() override;

private:
    void OnFriendsLoaded();
};
