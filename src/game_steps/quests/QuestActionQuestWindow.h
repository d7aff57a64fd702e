#pragma once

#include "quests/steps/TutorialStage.h"

class QuestActions;
class QuestsInterface;

// Shows its quest's window, and waits until the player closes that.
class QuestActionQuestWindow : public TutorialAction {
    OBJECT(QuestActionQuestWindow, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/ShowQuestWindow";

protected:
    void Begin() override;
    void End() override;

private:
    void OpenWindow();
    void OnWindowClosed();

    Ref<QuestActions> quest;
    Ref<QuestsInterface> UI;
};
