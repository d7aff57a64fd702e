#pragma once

#include "game_steps/objectives/ListeningObjective.h"

// The base of objectives that ask for something once: whether it was done is saved, and counts when their turn comes.
class OnceObjective : public ListeningObjective {
    OBJECT(OnceObjective, ListeningObjective)
public:
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    // The key stands in saves.
    explicit OnceObjective(std::string_view key) : key(key) {}

    void OnObjectiveStart() override;

    bool isComplete = false;

private:
    std::string_view key;
};
