#pragma once

#include "core/formulas/Expression.h"
#include "economy/production/ExtraDrop.h"
#include "quests/orders/PremadeQuest.h"
#include "state/items/PlayerItems.h"

// A player's order book: the orders that are open, and the premade ones that are done. It saves only the latter.
// Sources save their orders themselves, and hand them back to AddQuest when they are loaded.
class Tasks : public PlayerStored<Tasks>, public PlayerItems::IItemRequester {
    OBJECT(Tasks, PlayerStoredBase)
public:
    static void Install();

    // The first subscriber of each is the book itself: it raises the global twin, and then OnUpdate.
    // A cancelled order counts as rejected. The global events come from a visited friend's book too.
    Event<const SharedOrder&> OnQuestNew, OnQuestComplete, OnQuestReject;
    static inline Event<Tasks&, const SharedOrder&> OnGlobalQuestNew, OnGlobalQuestComplete, OnGlobalQuestReject;
    Event<> OnUpdate;
    static inline Event<Tasks&> OnGlobalUpdate;

    // The seconds between two orders of the citizens; of L, the player's level.
    Expression QuestWaitTime = "60 + L * 5";
    int AppearLevel = 0;

    bool IsReady() const { return GetPlayer()->Level() >= AppearLevel; }
    bool IsAvailable() const { return IsReady(); }

    // In the order in which they came.
    const std::vector<SharedOrder>& ActiveQuests() const { return activeQuests; }
    // The first active order with that premade ID, or that asks for that item.
    SharedOrder FindQuest(int16_t id) const;
    SharedOrder FindQuest(const ItemData* item) const;
    int GetItemRequested(int id) const override;
    // Every order event does it, so only a silent completion needs the call.
    void RefreshRequestList();
    // What the order asks for has been given, and its reward comes later: it stays active, but asks for nothing more.
    void SetPaid(const SharedOrder& order);

    // Complex IDs; a rejected order is done too.
    const std::vector<int>& CompletePremades() const { return completePremades; }
    bool QuestIsComplete(const SharedOrder& order) const;
    bool QuestIsAvaliable(const PremadeQuest& premade) const;
    // The authored one.
    static const PremadeQuest* GetPremadeById(int complexId);
    // A copy of the first that is available, which is not added.
    SharedOrder GetPremade(const TaskData* kind) const;
    SharedOrder GetPremade(std::span<const PremadeQuest> premades) const;
    bool GotPremade(const TaskData* kind) const;

    // The kind's next premade order, else a generated one. None, and an error, without a kind.
    SharedOrder AddQuest(TaskData* kind) { return AddNext(kind, false); }
    SharedOrder AddQuestMultipleTask(TaskData* kind) { return AddNext(kind, true); }
    void AddQuest(SharedOrder order);
    // Restores a saved order, which becomes active unless it is complete; a premade one also while it is only paid.
    // None for a premade one that is gone.
    SharedOrder AddQuest(const JsonObject& json);
    // Up to so many, the generated ones with one task each. It sets no state and raises nothing.
    std::vector<SharedOrder> AddQuests(TaskData* kind, int count);

    // Each tells whether it acted, which it does for an order that isn't active too.
    bool QuestComplete(SharedOrder order, bool silent = false);
    // Only what may be skipped.
    bool QuestReject(SharedOrder order);
    // A premade order can then be given again.
    bool QuestCancel(SharedOrder order);
    void ResetCompletionFlag(int complexId);

    std::string_view GetNameShort() const override { return "cq"; }
    std::string_view GetNameFull() const override { return "Tasks"; }
    JsonObject Serialize() override;
    void BeforeDeserialize(const JsonObject& json) override;
    void Deserialize(const JsonObject& json) override;
    // Whether a premade order names an unknown item.
    bool SelfTest() override;

    void OnWake() override;

private:
    static void FillExtraDrop(Player& player, int generatorId, ExtraDrop::Order& drop);
    static void CompletePremadesBelow(int level);

    const PremadeQuest* FirstAvailable(std::span<const PremadeQuest> premades) const;
    bool IsDone(int complexId) const { return std::ranges::count(completePremades, complexId) > 0; }
    SharedOrder AddNext(TaskData* kind, bool separateTasks);
    void Close(const SharedOrder& order, QuestState state);

    template <auto& GlobalEvent> void Forward(const SharedOrder& order);
    void ForwardUpdate() { OnGlobalUpdate(*this); }

    std::vector<SharedOrder> activeQuests;
    std::vector<int> completePremades;
    std::map<int, double> requestList;
    JsonObject serialized = nullptr;
    bool changed = false;
};

namespace TasksHelpers {
inline ::Tasks* Tasks(const Player* player) { return ::Tasks::Get(player); }
}
