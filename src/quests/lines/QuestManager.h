#pragma once

#include "quests/lines/QuestList.h"
#include "state/items/Item.h"
#include "state/player/PlayerStored.h"

class QuestLogic;

// A player's quest lines, authored in templates/sections/QuestManager.json. Only the local player's run. Wherever a
// quest is asked for, none may be given.
class QuestManager : public PlayerStored<QuestManager> {
    OBJECT(QuestManager, PlayerStoredBase)
public:
    using QuestList = ::QuestList;

    // Another quest is the first of those that wait for acceptance.
    static inline Event<QuestData&> OnQuestPending;
    // After its first stage has begun. The flag is false for one that was restored.
    static inline Event<QuestActionsOrder&, bool> OnQuestBegin;
    static inline Event<QuestActionsOrder&, QuestActions&> OnQuestStage;
    // Of every objective; the stage is none for one outside a quest.
    static inline Event<QuestActions*, QuestLogic&> OnQuestUpdateProgress;
    static inline Event<QuestActions*, QuestLogic&, bool> OnQuestProgressReady;
    // Also for one that was abandoned while it ran, but not for those that a load stops.
    static inline Event<QuestActionsOrder&> OnQuestComplete;
    static inline Event<QuestData&> OnQuestWaitForClaim;
    static inline Event<QuestData&, const ItemList&> OnQuestClaimed;

    int MaxQuestsActive = 3;  // running and pending together
    std::vector<Owned<QuestList>> QuestGroups;

    const std::vector<Owned<QuestList>>& AllQuests() const { return QuestGroups; }
    bool IsLoaded() const { return isLoaded; }
    // Setting it begins or stops every line. IsEnabled is the component's own switch, which a visit turns off.
    bool LinesEnabled() const { return isEnabled; }
    void SetLinesEnabled(bool value);

    bool IsComplete(const QuestData* quest) const;
    bool IsPlaying(const QuestData* quest) const { return GetActive(quest); }
    bool IsPlayingOrComplete(const QuestData* quest) const { return IsPlaying(quest) || IsComplete(quest); }
    bool IsIgnoredInCommonCount(const QuestData* quest) const;
    QuestActionsOrder* GetActive(const QuestData* quest) const;
    // Of all lines, in the order in which they began.
    const QuestList::Instances& ActiveQuests() const { return activeQuests; }

    // The first that waits for acceptance.
    QuestData* QuestPending() const;
    void PendingEnqueue(QuestData* quest);
    // The player accepts it.
    bool QuestPendingBegin();

    // Whatever its conditions and the caps say; false when it runs already.
    bool QuestBegin(QuestData* quest);
    // One that runs ends, and pays as if it had been played.
    void MarkComplete(QuestData* quest);
    // Only tells the listeners.
    void QuestComplete(QuestActionsOrder& instance) { OnQuestComplete(instance); }

    // Puts its reward up for claiming.
    void PutReward(QuestActionsOrder* instance);
    // Claims it; false unless it was put up and the running stage is complete. A quest pays once: one that was saved
    // between its claim and its end can be claimed again, so that its script goes on, and then gives nothing.
    bool GetReward(QuestActionsOrder* instance, ItemList* rewards = nullptr);
    const QuestList::Instances& GetRewardsPending() const { return pendingReward; }

    std::string_view GetNameShort() const override { return "qm"; }
    std::string_view GetNameFull() const override { return "Quests"; }
    bool CanSave() const override { return true; }
    JsonObject Serialize() override;
    void BeforeDeserialize(const JsonObject& json) override;
    void Deserialize(const JsonObject& json) override;
    bool SelfTest() override;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class ::QuestList;

    // Those that count for MaxQuestsActive.
    int CountRunning() const;
    int CountPending() const;
    void Forget(const QuestActionsOrder* instance);
    void BeginLines(bool ignoreTimeouts);
    void OnAfterLoaded(Player& player, bool isFirstLoad);
    void OnStartNoTimeout();
    void OnTutorEnd();

    bool isEnabled = false;

    QuestList::Instances activeQuests, pendingReward;
    QuestList::QuestRefs questsQueued;
    bool isLoaded = false, isStoppingLines = false;
};

namespace QuestHelpers {
inline QuestManager* Quests(const Player* player) { return QuestManager::Get(player); }
// By the local player.
bool AllComplete(std::span<const Ref<QuestData>> quests);
}
