#pragma once

#include "quests/lines/QuestActions.h"
#include "quests/steps/TutorialPrefab.h"

// The base of objective kinds: a step of a stage that holds it until the kind calls Complete. A kind listens to the
// game from OnQuestBegin on, so that what is done before its turn counts, and looks in OnObjectiveStart whether that is
// enough. For kinds that grow with the level, see QuestLogicOf.
class QuestLogic : public TutorialPrefab {
    OBJECT(QuestLogic, TutorialPrefab)
public:
    // These two follow the objective's own events.
    static inline Event<QuestLogic&> OnGlobalProgressUpdate;
    static inline Event<QuestLogic&, bool> OnGlobalProgressReady;
    // The kind raises it after every change of its progress.
    Event<> OnProgressUpdate;
    Event<bool> OnProgressReady;

    bool IsLoaded = false, IsSkipped = false;
    bool useCustomDescription = false;  // nothing reads these two
    std::string customDescription;

    QuestLogic();

    // None outside a quest.
    QuestActions* OwnerActions();
    // The quest's reward was claimed, for which goods may have been handed in: nothing is asked for any more.
    bool IsClaimed();
    // What it asks for is there, and waits for the player to confirm.
    bool IsProgressReady() const { return isProgressReady && !IsComplete(); }
    void SetIsProgressReady(bool value);
    std::string ObjectiveText();

    void Skip();
    // Ends the whole quest, without reward.
    void Abandon();

    // These are also asked of the template, which never wakes, before a quest is offered.
    virtual void InitObjectives(bool /*forced*/) {}
    virtual bool ShouldAbandon() { return false; }
    virtual void CopyObjectiveTo(QuestLogic& /*other*/) {}

    virtual std::optional<QuestActions::Objective> GetObjectivesInfo() = 0;
    // Shows the player where to act.
    virtual void Show() = 0;
    // What it asks for is the player's until he claims the reward, and is gone then.
    virtual bool TakesGoods() const { return false; }
    virtual ItemList GetBonusReward() { return {}; }
    // What is wrong with its data; empty when nothing is.
    virtual std::string GetObjectivesCorrect() { return {}; }
    virtual bool Refresh() { return false; }

    // A kind adds its keys to the base's. It reads before OnQuestBegin, and may be given none.
    virtual JsonObject Serialize();
    virtual void Deserialize(const JsonObject& json);

    void OnEnable() override;
    void OnDisable() override;
    // The engine's hook comes once, whoever's turn it is: a kind means OnObjectiveStart.
    void OnStart() final {}

protected:
    // For every objective of every stage; outside a quest, when it is enabled and disabled.
    virtual void OnQuestBegin() { InitObjectives(false); }
    virtual void OnQuestEnd() {}
    // Its turn has come, and it was neither skipped nor abandoned.
    virtual void OnObjectiveStart() = 0;
    // Its stage has stopped.
    virtual void OnOwnerEnd() {}

    bool ContinueOnEmpty() const override { return false; }
    void Begin() override;
    void OnBegin() override;
    void OnEnd() override { SetIsProgressReady(false); }
    void StartOrAbandon();

private:
    void TellProgress() { OnGlobalProgressUpdate(*this); }
    void TellReady(bool ready) { OnGlobalProgressReady(*this, ready); }
    bool BelongsTo(const QuestActionsOrder& order);
    void OnAnyQuestBegin(QuestActionsOrder& order);
    void OnAnyQuestEnd(QuestActionsOrder& order);

    bool isProgressReady = false;
    // As they were when it was enabled: they may be gone before it is disabled.
    Ref<TutorialBase> heardRoot;
    bool isInQuest = false;
};
