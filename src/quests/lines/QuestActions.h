#pragma once

#include "quests/steps/TutorialBase.h"
#include "quests/steps/TutorialStage.h"
#include "state/items/Item.h"

class QuestActionsOrder;
class QuestData;
class QuestLogic;

// One stage of a quest: a runner among whose steps are objectives.
class QuestActions : public TutorialBase {
    OBJECT(QuestActions, TutorialBase)
public:
    enum class QuestWindowStatus : uint8_t { Normal, ForcedVisible, ForcedHidden };
    // Once the objectives are complete and the reward fits, the quest window opens, or it is claimed without that.
    enum class AutoCollectMode { Manual, AutoOpen, AutoComplete };

    // What the interface shows of an objective, as it stood when it was asked for.
    class Objective {
    public:
        Objective(QuestLogic* owner, std::string text, double progress, double max);
        Objective(QuestLogic* owner, std::string text, Sprite* icon, double progress, double max);
        Objective(QuestLogic* owner, std::string text, std::string hint, double progress, double max);
        Objective(QuestLogic* owner, std::string text, std::string hint, Sprite* icon, double progress, double max);
        Objective(QuestLogic* owner, std::string text, bool done);
        Objective(QuestLogic* owner, std::string text, Sprite* icon, bool done);
        Objective(QuestLogic* owner, std::string text, std::string hint, bool done);
        Objective(QuestLogic* owner, std::string text, std::string hint, Sprite* icon, bool done);

        Ref<QuestLogic> Owner;
        std::string Text, Hint;
        double Progress, MaxProgress;

        bool IsComplete() const { return Progress >= MaxProgress || IsSkipped(); }
        bool IsSkipped() const;
        void Skip() const;
        void Show() const;
        // The share of a price that the rest is worth, at least 1.
        int ScalePrice(int price) const;
        // Its own, else the quest's.
        Sprite* Icon() const;
        void SetIcon(Sprite* value);

    private:
        mutable Ref<Sprite> icon;
    };

    // The base of the step that puts the reward up for claiming.
    class QuestRewardReciever : public TutorialAction {
        OBJECT(QuestRewardReciever, TutorialAction)
    public:
        AutoCollectMode CollectMode = AutoCollectMode::Manual;
    };

    // With the quest's name and the stage's Index.
    static inline Event<const std::string&, int> OnGlobalQuestActionBegin, OnGlobalQuestActionEnd;

    // While it holds, no line begins a quest.
    static bool IsCutsceneActive();

    int LevelFixed = 0;  // for which the objectives choose their tiers; 0 is the player's
    Ref<QuestData> OwnerQuest;
    // Where data names none, all objectives below it.
    std::vector<Ref<QuestLogic>> logic;
    QuestWindowStatus WindowStatus = QuestWindowStatus::Normal;
    bool Skip = false;
    Ref<QuestActionsOrder> Orders;

    const std::vector<Ref<QuestLogic>>& AllObjectives() const { return logic; }
    const std::vector<Ref<QuestLogic>>& GetTasks() const { return logic; }
    bool IsConditionalStage() const { return !logic.empty(); }
    // In its sequence; -1 without one.
    int Index() const;
    std::string ToString() const;
    std::string InstancePrefix() const override;

    std::vector<Objective> GetObjectives() const;
    bool IsComplete() const;
    // New stacks: the quest's reward and the objectives' bonuses.
    ItemList GetReward() const;
    // Points the player at the current objective.
    void Show();
    // Ends the whole quest, without reward.
    void Abandon();

    // Saved objectives are read only while the stage has as many as it had.
    int GetSaveHash() const;
    static bool CompareHash(int a, int b);
    // None without objectives.
    virtual JsonObject Serialize();
    virtual void Deserialize(const JsonObject& json);

    // For authoring. In easy mode the reward step is kept last, and only in a stage with objectives.
    bool EasyModeAllowed() const { return easyModeAllowed; }
    void SetEasyModeAllowed(bool value);
    bool EasyMode() const { return easyMode; }
    void SetEasyMode(bool value) { easyMode = value; }
    QuestRewardReciever* PutRewardRef();
    void SetPutRewardRef(QuestRewardReciever* value) { putRewardRef = value; }
    AutoCollectMode AutoCollect();
    void SetAutoCollect(AutoCollectMode value);

    void OnLoaded() override;

protected:
    void OnBegin() override;
    void OnStop() override;

private:
    std::string QuestName() const;

    bool easyModeAllowed = false, easyMode = false;
    Ref<QuestRewardReciever> putRewardRef;
};
ENUM(QuestActions::QuestWindowStatus, Normal, ForcedVisible, ForcedHidden)
ENUM(QuestActions::AutoCollectMode, Manual, AutoOpen, AutoComplete)
