/*
 * Runs a player's quest lines: begins and stops them, moves quests through the queue for
 * acceptance, pays rewards, and saves and loads the lines. The work on a single quest is handed to
 * its line, while the manager keeps the lists that span the lines: running quests, quests on offer
 * and rewards put up for claiming. Once the player is loaded the lines begin if they are enabled,
 * and level-ups and ended tutorials let them try again. BeforeDeserialize has to come before
 * Deserialize, since it stops the lines and empties those lists.
 */
#include "quests/lines/QuestManager.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestLogic.h"
#include "state/items/PlayerItems.h"
#include "state/player/StartingLevel.h"

FIELDS(QuestManager, isEnabled, MaxQuestsActive, QuestGroups)

static void ForwardProgress(QuestLogic& objective) {
    QuestManager::OnQuestUpdateProgress(objective.OwnerActions(), objective);
}

static void ForwardReady(QuestLogic& objective, bool ready) {
    QuestManager::OnQuestProgressReady(objective.OwnerActions(), objective, ready);
}

// A player of that level has done the earlier quests, and spent what they paid.
static void CompleteQuestsBelow(int level) {
    // The comparison is strict: for level 5, a quest of level 4 is marked complete and one of
    // level 5 is left to be played.
    for (QuestList* line : QuestManager::Current()->QuestGroups)
        if (line)
            for (QuestData* quest : line->Quests())
                if (quest && quest->Level < level) line->MarkComplete(quest);
}

void QuestManager::OnWake() {
    StartingLevel::OnReached.AddOnce<&CompleteQuestsBelow>();
    QuestLogic::OnGlobalProgressUpdate.AddOnce<&ForwardProgress>();
    QuestLogic::OnGlobalProgressReady.AddOnce<&ForwardReady>();
    Player::OnAfterLoaded.AddOnce<&QuestManager::OnAfterLoaded>(this);
    Player::OnLevelUpAnimation.AddOnce<&QuestManager::OnStartNoTimeout>(this);
}

void QuestManager::OnEnable() { TutorialBase::OnGlobalStopEvent.AddOnce<&QuestManager::OnTutorEnd>(this); }
void QuestManager::OnDisable() { TutorialBase::OnGlobalStopEvent.Remove<&QuestManager::OnTutorEnd>(this); }

void QuestManager::OnAfterLoaded(Player& player, bool) {
    // The event is shared by all players, so the load of another one is ignored. Passing the
    // stored flag back in begins the lines if it is set and stops them if it isn't.
    if (&player == GetPlayer()) SetLinesEnabled(isEnabled);
}

// A level-up begins the lines regardless of their timeouts, which the end of a tutorial still
// respects.
void QuestManager::OnStartNoTimeout() {
    if (isEnabled) BeginLines(true);
}

// The stages of a line that is being stopped must not begin those that were stopped before it.
void QuestManager::OnTutorEnd() {
    if (!isStoppingLines) BeginLines(false);
}

void QuestManager::BeginLines(bool ignoreTimeouts) {
    for (QuestList* line : QuestGroups)
        if (line) line->Begin(ignoreTimeouts);
}

void QuestManager::SetLinesEnabled(bool value) {
    isEnabled = value;
    // Must be set before the first line stops, because OnTutorEnd checks it, and cleared only
    // after the last one has.
    isStoppingLines = !value;
    for (size_t i = QuestGroups.size(); i-- > 0;)
        if (QuestList* line = QuestGroups[i]) value ? line->Begin() : line->Stop();
        else Log::Error(Format("One fo AllQuest Link is Null at {0} quest", i), this);
    isStoppingLines = false;
}

// Questions

bool QuestManager::IsComplete(const QuestData* quest) const {
    return std::ranges::any_of(QuestGroups, [&](QuestList* line) { return line && line->IsComplete(quest); });
}

bool QuestManager::IsIgnoredInCommonCount(const QuestData* quest) const {
    return std::ranges::any_of(
        QuestGroups, [&](QuestList* line) { return line && line->IgnoreCommonMaxCount && line->Contains(quest); });
}

QuestActionsOrder* QuestManager::GetActive(const QuestData* quest) const {
    for (QuestList* line : QuestGroups)
        if (QuestActionsOrder* instance = line ? line->GetActive(quest) : nullptr) return instance;
    return nullptr;
}

int QuestManager::CountRunning() const {
    // Quests of a line with IgnoreCommonMaxCount take no place under the cap. With three running,
    // one of them in such a line, this gives 2.
    return int(std::ranges::count_if(activeQuests, [&](QuestActionsOrder* instance) {
        return instance && !IsIgnoredInCommonCount(instance->OwnerQuest);
    }));
}

int QuestManager::CountPending() const {
    return int(std::ranges::count_if(questsQueued, [&](QuestData* quest) { return !IsIgnoredInCommonCount(quest); }));
}

// Beginning and ending

QuestData* QuestManager::QuestPending() const { return questsQueued.empty() ? nullptr : questsQueued.front().Get(); }

void QuestManager::PendingEnqueue(QuestData* quest) {
    if (!quest) return;
    questsQueued.push_back(quest);
    // Only a quest that lands at the front is announced here. Those behind it are announced by
    // QuestPendingBegin, when they move up.
    if (questsQueued.size() == 1) OnQuestPending(*quest);
}

bool QuestManager::QuestPendingBegin() {
    QuestData* quest = QuestPending();
    if (!quest) return Log::Error("Trying to begin NULL quest!", this), false;
    // Taken out before a line begins it, so that CountPending no longer counts it while it starts
    // to count as running.
    questsQueued.erase(questsQueued.begin());
    bool begun = std::ranges::any_of(QuestGroups, [&](QuestList* line) { return line && line->BeginPending(quest); });
    // One that was begun or completed by force while on offer has kept the others waiting.
    if (!begun && !IsPlayingOrComplete(quest)) return false;
    if (QuestData* next = QuestPending()) OnQuestPending(*next);
    BeginLines(false);
    return begun;
}

bool QuestManager::QuestBegin(QuestData* quest) {
    if (!quest) return false;
    // The line that lists the quest is preferred. A quest that is in no line goes to the first
    // line that isn't null.
    auto found = std::ranges::find_if(QuestGroups, [&](QuestList* line) { return line && line->Contains(quest); });
    if (found == QuestGroups.end()) found = std::ranges::find_if(QuestGroups, [](QuestList* line) { return line; });
    if (found == QuestGroups.end()) return Log::Error("Couldn't find QuestList for " + quest->Name(), this), false;
    QuestList& line = **found;
    if (line.IsActive(quest)) return false;
    // What the template chose when it was last asked may be for another level, or another profile.
    quest->Order()->InitObjectives();
    line.BeginQuest(quest, true);
    return true;
}

void QuestManager::MarkComplete(QuestData* quest) {
    for (QuestList* line : QuestGroups)
        if (line) line->MarkComplete(quest);
}

void QuestManager::Forget(const QuestActionsOrder* instance) {
    // Leaving both lists frees the quest's place under the cap and makes GetReward refuse it from
    // then on.
    std::erase(activeQuests, instance);
    std::erase(pendingReward, instance);
}

// Rewards

void QuestManager::PutReward(QuestActionsOrder* instance) {
    if (!instance) return;
    // Putting the same instance up twice keeps one entry, so it can't be claimed twice, but the
    // listeners are told each time.
    if (!std::count(pendingReward.begin(), pendingReward.end(), instance)) pendingReward.push_back(instance);
    OnQuestWaitForClaim(*instance->OwnerQuest);
}

bool QuestManager::GetReward(QuestActionsOrder* instance, ItemList* rewards) {
    if (!instance) return false;
    QuestActions* stage = instance->Active();
    if (!stage) {
        Log::Error(Format("Trying to get reward for quest {0}, but it's inacive!", instance->GetObject().Name()), this);
        return false;
    }
    // From here on a refused claim leaves the caller's list empty. The exits above leave it
    // untouched.
    if (rewards) rewards->clear();
    if (!stage->IsComplete() || !std::count(pendingReward.begin(), pendingReward.end(), instance)) return false;
    ItemList reward = instance->IsComplete ? ItemList() : stage->GetReward();
    PlayerItems& items = *PlayerItems::Current();
    // When the items can't be added, nothing has changed yet: the instance stays in pendingReward
    // and the claim can be repeated later.
    if (!items.CanAddItems(reward, ProcessMethod::NoCheck)) return false;

    // Before anybody hears of it: a listener may claim again, save, or end the quest.
    instance->IsComplete = true;
    std::erase(pendingReward, instance);
    if (rewards) *rewards = reward;
    items.AddItems(reward, nullptr, ProcessMethod::NoCheck);
    OnQuestClaimed(*instance->OwnerQuest, reward);
    return true;
}

// Saving

JsonObject QuestManager::Serialize() {
    JsonObject json;
    // Each line is stored under its Key and read back by it, so the lines can be reordered without
    // upsetting saved games, but a renamed Key no longer finds its section.
    for (size_t i = QuestGroups.size(); i-- > 0;)
        if (QuestList* line = QuestGroups[i]) json.Set(line->Key, line->Serialize());
    return json;
}

// No line begins anything until the section has been read again.
void QuestManager::BeforeDeserialize(const JsonObject&) {
    isLoaded = false;
    for (QuestList* line : QuestGroups)
        if (line) line->Stop();
    pendingReward.clear();
    questsQueued.clear();
    activeQuests.clear();
    StopAllRoutines();
}

void QuestManager::Deserialize(const JsonObject& json) {
    // All lines are read before any takes over from another, so that TakeOver works on lines that
    // have already been loaded, whatever their order.
    for (size_t i = QuestGroups.size(); i-- > 0;)
        if (QuestList* line = QuestGroups[i]) line->Deserialize(*this, json.GetObject(line->Key));
    // Goes through every ordered pair of different lines, so each can take over from each other
    // one: three lines make six calls.
    for (QuestList* line : QuestGroups)
        for (QuestList* former : QuestGroups)
            if (line && former && line != former) line->TakeOver(*former);
    isLoaded = true;
}

// Returns true for failure, not for success. A null line sets it, and then the summary with the
// totals isn't logged.
bool QuestManager::SelfTest() {
    bool failed = false;
    int total = 0;
    for (size_t i = QuestGroups.size(); i-- > 0;) {
        QuestList* line = QuestGroups[i];
        if (!line) {
            Log::Error(Format("Quests. 2. One of AllQuest Link is Null at {0} quest", i), this);
            failed = true;
            continue;
        }
        for (size_t slot = line->quests.size(); slot-- > 0;)
            if (line->quests[slot]) ++total;
            else Log::Error(Format("{0}. 4. One of quest in list {1} is Null at {2}", GetNameFull(), i, slot), this);
    }
    if (!failed)
        Log::Info(Format("{0} is Ok. Total: {1} quests in {2} groups", GetNameFull(), total, QuestGroups.size()));
    return failed;
}

bool QuestHelpers::AllComplete(std::span<const Ref<QuestData>> quests) {
    const QuestManager* manager = QuestManager::Current();
    // An empty list counts as complete even when there is no manager. With no manager, a list that
    // holds a quest doesn't.
    return std::ranges::all_of(quests, [&](const QuestData* quest) { return manager && manager->IsComplete(quest); });
}
