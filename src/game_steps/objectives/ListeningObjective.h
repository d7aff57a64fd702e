#pragma once

#include "engine/object/Listening.h"
#include "quests/lines/QuestLogic.h"

// The base of objectives that listen to the game from their quest's beginning until their own turn is over.
class ListeningObjective : public QuestLogic {
    OBJECT(ListeningObjective, QuestLogic)
public:
    // A hook would take its silence for a refusal.
    void OnDestroy() override {
        heard.Stop();
        Base::OnDestroy();
    }

protected:
    void OnQuestBegin() override;
    void OnQuestEnd() override { heard.Stop(); }
    void OnEnd() override;

    Listening heard{this};

private:
    // Adds to what is heard.
    virtual void StartListening() = 0;
};
