#pragma once

#include "engine/object/Routine.h"
#include "quests/steps/TutorialStage.h"

class Player;
class SocialWrapper;

// Waits until the network can be reached: an address answers, a login succeeds, or a friend's farm has come.
class TutorialConditionNetConnected : public TutorialCondition {
    OBJECT(TutorialConditionNetConnected, TutorialCondition)
public:
    static constexpr std::string_view Name = "Social/NetConnected";

protected:
    void Begin() override { StartRoutine(asking, Ask()); }
    void End() override { asking.Stop(); }

private:
    Routine Ask();
    void OnLogin(bool succeeded, SocialWrapper*);
    void OnPlayerLoaded(Player& player, bool isFirstLoad);

    RoutineHandle asking;
};
