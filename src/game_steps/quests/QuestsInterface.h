#pragma once

#include "game_steps/IQuestWindow.h"
#include "ui/windows/GUIManager.h"

namespace Engine {
class Button;
class Text;
}
class GUIList;
class MobPrefabPool;

// The window of a running quest: who asks for it, what is to be done, and what it pays.
class QuestsInterface : public WindowBase, public IQuestWindow {
    OBJECT(QuestsInterface, WindowBase)
public:
    // As soon as no other window is in the way. With the flag, the reward is claimed there once all is done.
    static void Show(QuestActionsOrder* order, bool isSkip);

    using WindowBase::Open;
    void Open(QuestActionsOrder* order, bool skip) override;
    void GetReward();
    // The one that it showed last.
    QuestActionsOrder* Order() const { return questActionsOrder; }

protected:
    void OnOpen() override;
    void OnClose() override;
    // With the flag, a tap on the quest's button has asked for it.
    bool ComesUnasked() const override { return !isSkip; }

private:
    void LoadData(QuestActionsOrder& order);
    Routine Fill(Ref<QuestActionsOrder> order);
    void OnTakeClicked();

    static inline Ref<QuestsInterface> wnd;

    Ref<Text> titleText, descText, rewardText;
    Ref<GUIList> questItem, rewardsItem;
    Ref<Button> takeRewardButton, closeButton;
    Ref<MobPrefabPool> mob;

    Ref<QuestActionsOrder> questActionsOrder;
    bool isSkip = true, allDone = false;
    RoutineHandle loading;
};
