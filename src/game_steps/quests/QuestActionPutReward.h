#pragma once

#include "engine/object/Listening.h"
#include "quests/lines/QuestActions.h"

class Player;

// Puts its quest's reward up for claiming, and holds the stage until that is claimed and its gains have been seen. The
// claim is the whole quest's, so a quest has one such step.
class QuestActionPutReward : public QuestActions::QuestRewardReciever {
    OBJECT(QuestActionPutReward, QuestActions::QuestRewardReciever)
public:
    static constexpr std::string_view Name = "Quests/Internal/Quest Collect Reward";

protected:
    void Begin() override;
    void End() override;

private:
    // Whether it went ahead.
    bool TryAutoClaim();
    void OnProgress(QuestActions* stage, QuestLogic&);
    void OnLoadFinished(Player& player, bool);
    void OnClaimed(QuestData& claimed, const ItemList&);
    void OnWindowClosed();
    void OnExperienceShown();

    void FinishSoon() { StartRoutine(finishing, Finish()); }
    Routine Finish();
    void OnAnyWindowClosed();

    Ref<QuestActions> quest;
    bool gotExp = false;
    Listening progress{this}, closing{this};  // its stage moves on, or the farm has loaded; the windows before him
    RoutineHandle finishing;
};
