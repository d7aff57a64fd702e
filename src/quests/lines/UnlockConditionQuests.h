#pragma once

#include "economy/experience/UnlockConditionLevel.h"

class QuestActionsOrder;
class QuestData;

// A lock that opens at a level, once some quests are complete and others have begun:
//     { "RequiredLevel": 5, "QuestsComplete": ["first_harvest"], "QuestsStarted": ["old_market"] }
// A quest that doesn't exist keeps it locked.
class UnlockConditionQuests : public UnlockConditionLevel {
    OBJECT(UnlockConditionQuests, UnlockConditionLevel)
public:
    static constexpr std::string_view defaultBeginTag = "quest_required", defaultCompleteTag = "quest_required";

    using Quests = std::vector<Ref<QuestData>>;

    Quests QuestsComplete, QuestsStarted;

    // The place in the list of the first that blocks that player, or the local one; none when nothing does.
    static const Ref<QuestData>* FirstIncomplete(const Quests& quests, const Player* player);
    static const Ref<QuestData>* FirstUnstarted(const Quests& quests, const Player* player);
    // Of its own level and those of its quests.
    int HighestLevel() const;

    using UnlockConditionLevel::Init;
    void Init() override;

    // The tags are the keys of the messages, whose {0} is the title of the quest that blocks; empty for the usual one.
    using UnlockConditionLevel::IsUnlocked;
    bool IsUnlocked(bool showMessage, std::string_view completeTag, std::string_view beginTag);
    bool CheckUnlocked(bool showMessage, std::string_view completeTag, std::string_view beginTag);

protected:
    bool CheckUnlocked(bool showMessage) override { return CheckUnlocked(showMessage, {}, {}); }

private:
    const Ref<QuestData>* FirstIncomplete() const { return FirstIncomplete(QuestsComplete, Owner()); }
    const Ref<QuestData>* FirstUnstarted() const { return FirstUnstarted(QuestsStarted, Owner()); }
    void OnQuestBegin(QuestActionsOrder& instance, bool isNew);
};
