/*
 * Declares an objective that stores nothing about its progress: whether the player is logged in is
 * asked of the social manager when needed, and OnLogin only reacts to its event.
 */
#pragma once

#include "quests/lines/QuestLogic.h"

class SocialWrapper;

// Log in to the social network.
class QuestLogicFBConnect : public QuestLogic {
    OBJECT(QuestLogicFBConnect, QuestLogic)
public:
    static constexpr std::string_view Name = "Social/FacebookLogin";
    static constexpr std::string_view Description = "Log in to the social network";

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;

protected:
    void OnObjectiveStart() override;

private:
    void OnLogin(bool succeeded, SocialWrapper*);
};
