/*
 * Keeps a lock closed until the level is reached, one list of quests is complete and another has
 * at least begun. Init looks for a quest that blocks and, if there is one, listens to the matching
 * quest events so that the lock is looked at again. Once a check succeeds the result is kept, and
 * later questions don't test the quests again.
 */
#include "quests/lines/UnlockConditionQuests.h"

#include "core/Messages.h"
#include "engine/object/Fields.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"

FIELDS(UnlockConditionQuests, QuestsComplete, QuestsStarted)

static constexpr float lockMessageSeconds = 1;

// Returns the place in the list and not the quest, since a blocking entry may itself be null: a
// null result means that nothing blocks. An empty list therefore never blocks, while without a
// manager the first entry does.
static const Ref<QuestData>* FirstFailing(const std::vector<Ref<QuestData>>& quests, const Player* owner,
                                          bool (QuestManager::*test)(const QuestData*) const) {
    const QuestManager* manager = QuestHelpers::Quests(owner ? owner : Player::Current());
    for (const Ref<QuestData>& quest : quests)
        if (!manager || !(manager->*test)(quest)) return &quest;
    return nullptr;
}

const Ref<QuestData>* UnlockConditionQuests::FirstIncomplete(const Quests& quests, const Player* player) {
    return FirstFailing(quests, player, &QuestManager::IsComplete);
}

const Ref<QuestData>* UnlockConditionQuests::FirstUnstarted(const Quests& quests, const Player* player) {
    // A quest that is already complete also counts as started.
    return FirstFailing(quests, player, &QuestManager::IsPlayingOrComplete);
}

int UnlockConditionQuests::HighestLevel() const {
    // With RequiredLevel 5 and quests of levels 3 and 8 this gives 8. Null entries are skipped.
    int highest = RequiredLevel;
    for (const Quests* quests : {&QuestsComplete, &QuestsStarted})
        for (const QuestData* quest : *quests)
            if (quest) highest = std::max(highest, quest->Level);
    return highest;
}

void UnlockConditionQuests::Init() {
    UnlockConditionLevel::Init();
    if (FirstIncomplete()) {
        heard.To<&Self::LookAgain>(QuestManager::OnQuestComplete);
        isUnlocked = false;
    }
    if (FirstUnstarted()) {
        heard.To<&Self::OnQuestBegin>(QuestManager::OnQuestBegin);
        isUnlocked = false;
    }
}

void UnlockConditionQuests::OnQuestBegin(QuestActionsOrder&, bool isNew) {
    // A restored quest had begun before the save, so it is no reason to look again.
    if (isNew) LookAgain();
}

bool UnlockConditionQuests::IsUnlocked(bool showMessage, std::string_view completeTag, std::string_view beginTag) {
    if (!isUnlocked) isUnlocked = CheckUnlocked(showMessage, completeTag, beginTag);
    return isUnlocked;
}

bool UnlockConditionQuests::CheckUnlocked(bool showMessage, std::string_view completeTag, std::string_view beginTag) {
    if (!UnlockConditionLevel::CheckUnlocked(showMessage)) return false;
    auto refuse = [&](const QuestData* quest, std::string_view tag) {
        if (showMessage) Messages::Show(Language::Get(tag, quest ? quest->Title.Text() : "?"), lockMessageSeconds);
        return false;
    };
    // Completion is tested first, so when both lists block, the message names the incomplete
    // quest.
    if (auto* quest = FirstIncomplete()) return refuse(*quest, completeTag.empty() ? defaultCompleteTag : completeTag);
    if (auto* quest = FirstUnstarted()) return refuse(*quest, beginTag.empty() ? defaultBeginTag : beginTag);
    return true;
}
