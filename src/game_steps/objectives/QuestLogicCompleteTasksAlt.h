#pragma once

#include "core/language/StringLocale.h"
#include "game_steps/objectives/QuestLogicCompleteTasks.h"

class EntityData;

// While nobody who gives such orders is there, it shows another entity, and says why.
class QuestLogicCompleteTasksAlt : public QuestLogicCompleteTasks {
    OBJECT(QuestLogicCompleteTasksAlt, QuestLogicCompleteTasks)
public:
    static constexpr std::string_view Name = "Quests/NPC_CompleteTasksAlt";

    Ref<EntityData> AltTarget;
    StringLocale altTargetTag;

    void Show() override;
};
