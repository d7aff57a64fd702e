#pragma once

#include "quests/lines/QuestLogic.h"

// The base of objectives that listen to the game from their quest's beginning until their own turn is over.
class ListeningObjective : public QuestLogic {
    OBJECT(ListeningObjective, QuestLogic)
protected:
    void OnQuestBegin() override;
    void OnQuestEnd() override { StopListening(); }
    void OnEnd() override;

private:
    virtual void StartListening() = 0;
    // Also comes when it doesn't listen.
    virtual void StopListening() = 0;
};
