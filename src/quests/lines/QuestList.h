#pragma once

#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "engine/object/Type.h"
#include "engine/system/Json.h"

class QuestActions;
class QuestActionsOrder;
class QuestData;
class QuestManager;

// A quest line: begins its quests in their order, as their conditions come to hold. Wherever a quest is asked for, none
// may be given.
class QuestList : public Object {
    OBJECT(QuestList, Object)
public:
    enum class QuestStatus { Inactive, Pending, Active, Complete };
    using QuestRefs = std::vector<Ref<QuestData>>;
    using Instances = std::vector<Ref<QuestActionsOrder>>;

    // It starts from nothing; it has nothing more to offer for now.
    Event<> OnBegin, OnEnd;

    Ref<QuestManager> Owner;  // known once the section has been read
    std::string Name = "Quests";
    std::string Key = "qst";            // in the profile: each line needs its own
    bool IgnoreCommonMaxCount = false;  // its quests neither count for the manager's cap nor obey it
    bool UseQuestPending = true;        // new quests wait until the player accepts them
    int MaxActive = 1;                  // running and pending together
    int Timeout = 0;                    // seconds from one quest's beginning until the next may begin

    // As authored, or as shuffled.
    const QuestRefs& Quests() const { return customOrder ? *customOrder : quests; }
    bool Contains(const QuestData* quest) const;
    void Shuffle();
    void Deshuffle() { customOrder.reset(); }

    // Begins or offers all that it may. With the flag these start no delay; one that runs holds the line either way.
    void Begin(bool ignoreTimeouts = false);
    // Drops its running quests, which pay nothing and aren't complete.
    void Stop();
    // An accepted quest; false when it isn't this line's or there is no room.
    bool BeginPending(QuestData* quest);
    // Whatever its conditions and the caps say.
    void BeginQuest(QuestData* quest, bool ignoreTimeouts);
    void MarkComplete(QuestData* quest);
    void EraseProgress() { complete.clear(); }

    QuestData* GetNext() const;
    bool HasRoom() const;  // for one more quest
    bool CheckConditions(const QuestData* quest) const;
    static bool IsCutsceneActive();

    QuestActionsOrder* GetActive(const QuestData* quest) const;
    bool IsActive(const QuestData* quest) const { return GetActive(quest); }
    bool IsPending(const QuestData* quest) const;
    bool IsComplete(const QuestData* quest) const;
    // Complete, or about to be: its reward is claimed, and what it asked for is gone.
    bool HasPaid(const QuestData* quest) const;
    QuestStatus GetQuestStatus(const QuestData* quest) const;
    // The running and pending quests of all lines that count for the manager's cap.
    int GetActiveQuestsCount() const;
    // The running stage of its first running quest.
    QuestActions* GetCurrent() const;
    // In the order in which they began, and ended.
    const Instances& GetCurrents() const { return active; }
    const QuestRefs& CompleteQuests() const { return complete; }
    QuestData* QuestPending() const;

    // The state of a restored quest is held until it begins.
    bool GotSavegame(const QuestData* quest) const;
    JsonObject GetSavegame(const QuestData* quest, bool removeData);
    JsonObject Serialize() const;
    void Deserialize(QuestManager& owner, const JsonObject& json);
    void Deserialize(const JsonObject& json);
    // What that line's saved state holds of quests that have moved here since.
    void TakeOver(QuestList& former);

private:
    friend class QuestManager;

    bool IsLocal() const;
    bool MayBegin() const;
    void BeginOwn(bool ignoreTimeouts);
    QuestData* TakeNext();
    // When its line was saved.
    bool WasRunning(const QuestData& quest);
    bool ShouldAbandon(QuestData& quest);
    void AddComplete(QuestData& quest);
    void RaiseOnce(const Event<>& event, bool& isRaising);
    void OnStageBegun(QuestActions& stage);
    void OnQuestStopped(QuestActionsOrder& instance);
    Routine Timer();

    QuestRefs quests;

    std::optional<QuestRefs> customOrder;
    QuestRefs queued;  // before any new one: those that were restored, and the successor of one that ended
    Instances active;
    // Those of them whose end is paying just now. The items may set off a script that saves: there they are complete.
    Instances paying;
    QuestRefs complete;
    std::map<int, JsonObject> savegames;
    RoutineHandle timer;
    bool isRaisingBegin = false, isRaisingEnd = false, isStopping = false;
};
ENUM(QuestList::QuestStatus, Inactive, Pending, Active, Complete)
