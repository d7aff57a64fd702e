#pragma once

#include "core/language/StringLocale.h"
#include "game_steps/objectives/ListeningObjective.h"

class ClickerGroup;

// Collect so many of some groups of collectables. It counts when the manager asks, whatever others answer.
class QuestLogicUseClicker : public ListeningObjective {
    OBJECT(QuestLogicUseClicker, ListeningObjective)
public:
    static constexpr std::string_view Name = "Quests/UseClicker";
    static constexpr std::string_view Description = "Collect a number of tap collectables";

    std::vector<int> ClickerTypes;  // the groups' indexes
    int Count = 10;
    Ref<Sprite> Icon;
    StringLocale ClickerName = "Clickers", ClickerHint;

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // One that is on the map, else how long it is until the first group has one again.
    void Show() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnObjectiveStart() override;

private:
    void StartListening() override;
    void StopListening() override;
    bool CountCollect(ClickerGroup& group, Object*, SceneObject*);

    int progress = 0;
};
