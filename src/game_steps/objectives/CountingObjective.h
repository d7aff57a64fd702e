#pragma once

#include "game_steps/objectives/ListeningObjective.h"

// The base of objectives that ask for something so many times: how often it was done is saved.
class CountingObjective : public ListeningObjective {
    OBJECT(CountingObjective, ListeningObjective)
public:
    int Progress = 0;

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    virtual int Goal() const = 0;
    bool IsReached() const { return Progress >= Goal(); }
    // It was done once more. True when that was the last time, which completes the objective.
    bool Advance();

    void OnObjectiveStart() override;
};
