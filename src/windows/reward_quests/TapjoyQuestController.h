#pragma once

#include "engine/object/Event.h"
#include "windows/reward_quests/UIQuestBox.h"

// The quest to look for gems among the offerwall's offers.
class TapjoyQuestController {
public:
    static inline Event<> onUpdateData;

    static UIQuestBox::Modes Status();
    static void QuestButtonPressed();
};
