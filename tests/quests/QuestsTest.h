#pragma once

#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogicOf.h"
#include "quests/lines/QuestManager.h"
#include "support/PlayerTest.h"

struct ChoreTier : Objective {
    RECORD(ChoreTier, Objective)
    int Count = 2;
    ItemList Bonus;
    int progress = 0, heapAtChoice = 0;

    void OnGenerate() override;
    JsonObject Serialize() const override;
    void Deserialize(const JsonObject& json) override;
};

// Counts the work that the test does, from its quest's beginning on. It can't be done without a heap of work.
class Chore : public QuestLogicOf<ChoreTier> {
    OBJECT(Chore, QuestLogicOf<ChoreTier>)
public:
    static inline Event<> Work;
    static inline int heap = 10;

    bool ShouldAbandon() override { return Obj() && Obj()->heapAtChoice == 0 && Obj()->progress == 0; }
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override { ++shown; }
    ItemList GetBonusReward() override { return Obj() ? Obj()->Bonus : ItemList(); }
    int shown = 0;

private:
    void OnQuestBegin() override;
    void OnQuestEnd() override { Work.Remove<&Chore::OnWork>(this); }
    void OnObjectiveStart() override;
    void OnWork();
};

// Puts the reward up, and goes on inside the claim unless it lingers.
class Claim : public QuestActions::QuestRewardReciever {
    OBJECT(Claim, QuestActions::QuestRewardReciever)
public:
    bool lingers = false;

private:
    void Begin() override;
    void OnClaimed(QuestData& quest, const ItemList&);
};

class QuestsTest : public PlayerTest {
public:
    static inline std::vector<std::string> heard;

protected:
    static constexpr std::string_view chore = R"({ "chore": { "Objectives": [ {} ] } },)",
                                      claim = R"({ "claim": {} },)", pause = R"({ "tutorialActionPause": {} },)",
                                      weaken = R"({ "tutorialActionSetWeak": {} },)";

    QuestsTest();

    // A quest that pays 10 coins, named by a letter: "a" has the id 1. Each stage is given as its steps.
    static void Quest(char name, std::string_view members = "", std::vector<std::string> stages = {std::string(chore)});
    // A line of those letters, without acceptance unless the members say so; its key is the letters.
    static std::string Line(std::string_view letters, std::string_view members = "");
    void Start(std::string_view lines, int cap = 3);

    static QuestManager& Quests() { return *QuestManager::Current(); }
    static QuestData* Q(char name) { return QuestDatabase::Instance()[std::string(1, name)]; }
    static QuestActionsOrder* Running(char name) { return Quests().GetActive(Q(name)); }
    static Chore& ChoreOf(char name, int stage = 0, size_t index = 0);
    static void Work(int times = 1);
    // Since the last call: "?a" offered, "+a" begun, "~a" resumed, "!a" waits for its claim, "$a" claimed, "-a" ended.
    static std::string Heard();
};
