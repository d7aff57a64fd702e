#pragma once

#include "engine/object/Event.h"
#include "state/items/Item.h"
#include "windows/reward_quests/UIQuestBox.h"

// The quest to watch the videos of one tag.
class VideoOfferQuestController {
public:
    static inline Event<> OnUpdateData;

    static UIQuestBox::Modes Status(std::string_view actionId);
    static void QuestButtonPressed(std::string_view actionId, const Item& reward);
    static void GiveReward(const Item& reward);
};
