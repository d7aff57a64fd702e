#pragma once

#include "core/language/StringLocale.h"
#include "game_steps/objectives/CountingObjective.h"

class ClickerGroup;

// Collect so many of some groups of collectables. It counts when the manager asks, whatever others answer.
class QuestLogicUseClicker : public CountingObjective {
    OBJECT(QuestLogicUseClicker, CountingObjective)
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

private:
    int Goal() const override { return Count; }
    void StartListening() override;
    bool CountCollect(ClickerGroup& group, Object*, SceneObject*);
};
