#pragma once

#include "core/data/DatabaseCategory.h"
#include "game_steps/objectives/OrderObjective.h"

// Fill so many orders of a category, or of one kind. Data names either, which sets the filter.
class QuestLogicQuestsComplete : public OrderObjective {
    OBJECT(QuestLogicQuestsComplete, OrderObjective)
public:
    static constexpr std::string_view Name = "Quests/CompleteTasks";
    static constexpr std::string_view Description = "Fill orders";

    enum class Kind { ByCategory, ById };

    QuestLogicQuestsComplete() { Count = 5; }

    Kind filterType = Kind::ByCategory;
    int Type = 0;  // the category, or the id of the order kind

    std::string Autoname() const override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void OnLoaded() override;

protected:
    bool Accepts(const TaskData* generator) const override;

private:
    const TaskData* Generator() const;
    std::string TypeName() const;

    DatabaseCategory category;
    Ref<TaskData> generator;
};
ENUM(QuestLogicQuestsComplete::Kind, ByCategory, ById)
