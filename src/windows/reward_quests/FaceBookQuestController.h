#pragma once

#include "engine/object/Event.h"
#include "engine/system/Json.h"
#include "state/items/Item.h"
#include "windows/reward_quests/UIQuestBox.h"

class Player;

// The quest to log in to the social network, to visit the game's page there and to gather ten friends. It is the local
// player's, and each of its three steps earns the reward once.
class FaceBookQuestController {
public:
    static constexpr int Steps = 3;
    static inline Event<> onUpdateData;

    static int QuestStage();
    static UIQuestBox::Modes Status();
    // The next tap earns the reward.
    static bool PendingReward();
    static void FBButtonPressed(const Item& reward);
    // For who is logged in already, the first step is passed over without a reward.
    static void LogIn(const Item& reward);
    static void GiveReward(const Item& reward);

    static JsonObject OnSerialize(const Player& player);
    static void OnDeserialize(const Player& player, const JsonObject& saved);

private:
    static void Init();
    static void Advance(const Item& reward);

    static inline int questStage = -1;  // until it is first asked for
    static inline int rewardStage = 0;  // 1 once the page was opened
};
