#pragma once

#include "quests/lines/QuestLogic.h"

class FriendReward;

// Take so many friends' presents in one day. Coming home loads the quest anew, so it looks only when its turn begins.
class QuestLogicGetFriendReward : public QuestLogic {
    OBJECT(QuestLogicGetFriendReward, QuestLogic)
public:
    static constexpr std::string_view Name = "Quests/GetFriendRewards";
    static constexpr std::string_view Description = "Take presents on friends' farms";

    int Count = 1;

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // The friends; and when none of them has a present left today, why.
    void Show() override;

protected:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

private:
    int Taken() const;

    Ref<FriendReward> rewards;
};
