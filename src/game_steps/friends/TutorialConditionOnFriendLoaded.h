#pragma once

#include "quests/steps/TutorialStage.h"

class Player;

// Waits until a farm has been loaded, or is shown already.
class TutorialConditionOnFriendLoaded : public TutorialCondition {
    OBJECT(TutorialConditionOnFriendLoaded, TutorialCondition)
public:
    static constexpr std::string_view Name = "Social/Profile Loaded";

    std::string FBID;  // whose: "Player" is the own one, "Friend" any other, empty is anybody's

protected:
    void Begin() override;

private:
    bool IsMeant(const Player* player) const;
    void OnLoadFinished(Player& player, bool isFirstLoad);
};
