#pragma once

#include "core/data/DatabaseCategory.h"
#include "core/data/TypeSerialized.h"
#include "quests/orders/QuestInfo.h"
#include "quests/steps/TutorialStage.h"

class Tasks;

// Has citizens ask for things that the player holds, one of a kind at a time, until there are so many premade orders
// and these. They pay nothing.
class TutorialActionGiveQuest : public TutorialAction {
    OBJECT(TutorialActionGiveQuest, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/GiveQuests";

    TypeSerialized QuestType;  // the class of the order book; only Tasks itself hands them out
    int RequiredQuests = 1;
    DatabaseCategory RandomQuestCategory;  // of items

protected:
    void Begin() override;

private:
    Tasks* FindBook() const;
    std::vector<SharedOrder> MakeOrders(const Tasks& book) const;
    static void HandOut(const std::vector<SharedOrder>& orders, Tasks& book);
};
