#pragma once

#include "engine/object/Type.h"
#include "state/items/ExtendedItem.h"

class QuestInfo;
class TaskData;

// An order is a shared value. Its source keeps and saves it, also after the book has let it go; the book holds it
// while it is active, and a window while it shows it. Two are the same order when the pointers are equal.
using SharedOrder = std::shared_ptr<QuestInfo>;

enum class QuestState : uint8_t { None, Pending, Active, Complete };
ENUM(QuestState, None, Pending, Active, Complete)

// How a source presents a reward.
enum class QuestRewardVisibility : uint8_t { None, Normal, Hidden, Mystery };
ENUM(QuestRewardVisibility, None, Normal, Hidden, Mystery)

// The kinds of sources.
enum class QuestType : uint8_t { None, Citizen, Board, Boat, Mining, Helicopter, Circus };
ENUM(QuestType, None, Citizen, Board, Boat, Mining, Helicopter, Circus)

// What an order asks for.
class QuestTask : public Item {
public:
    using Item::Item;
    QuestTask() = default;
    // A new stack.
    explicit QuestTask(const Item& item) : Item(item.Id(), item.Count()) {}

    std::string ToString() const;
};

struct QuestRewardTerms {
    RECORD(QuestRewardTerms)
    void Serialize(JsonObject& json) const;
    void Deserialize(const JsonObject& json);

    QuestRewardVisibility Visibility = QuestRewardVisibility::None;
};

// What an order promises; reward->Visibility. Data writes { "item": "coins", "count": 10, "Visibility": "Normal" }.
class QuestReward : public ExtendedItem<QuestReward, QuestRewardTerms> {
public:
    using ExtendedItem::ExtendedItem;
    QuestReward() = default;
    QuestReward(int id, double count, QuestRewardVisibility visibility);
    QuestReward(const ItemData* kind, double count, QuestRewardVisibility visibility);
    // A new stack.
    QuestReward(const Item& item, QuestRewardVisibility visibility)
        : QuestReward(item.Id(), item.Count(), visibility) {}

    std::string ToString() const;
};

// One order: items that are asked for, and items in return.
class QuestInfo {
public:
    RECORD(QuestInfo)
    virtual ~QuestInfo() = default;

    // Which of its source's delivery targets gives it.
    int8_t questGiver = -1;
    // A premade order shares these stacks with the authored one: clone a stack before you change its count.
    std::vector<QuestTask> Tasks;
    // In an order with separate tasks, entries that are none stand between the rewards of one task and the next.
    std::vector<QuestReward> Rewards;
    // It may be rejected; what is missing may be bought. Neither is saved.
    bool IsSkipable = true, IsBuyable = true;
    // Its order kind, and for a premade order its number there.
    int OwnerID = -1;
    int16_t ID = -1;
    // On the game clock, for its source to use. Saved only while it lies ahead.
    int64_t time = -1;
    QuestState State = QuestState::None;

    TaskData* Owner() const;
    void SetOwner(const TaskData* kind);

    // Kind and number of a premade order in one; -1 for every generated order.
    int ComplexID() const { return MakeComplexID(ID, OwnerID); }
    static constexpr int MakeComplexID(int id, int ownerId) { return id | int((uint32_t(ownerId) + 1) << 16); }
    static constexpr int GetOwnerID(int complexId) { return (complexId >> 16) - 1; }
    static constexpr int GetQuestID(int complexId) { return complexId & 0xffff; }

    bool IsComplete() const { return State == QuestState::Complete; }
    // It is complete, or the local player holds what each task asks for.
    bool Ready() const;
    // The item table knows all of its kinds.
    bool IsValid() const;
    virtual bool IsPremade() const { return false; }

    // Of the same class, with the same stacks.
    virtual SharedOrder Clone() const { return std::make_shared<QuestInfo>(*this); }
    // Sources save this inside their own state, and hand it back to Tasks::AddQuest.
    virtual JsonObject Serialize() const;
    virtual void Deserialize(const JsonObject& json);

    // For logs: several lines, and one.
    std::string ToString() const;
    virtual std::string GetLabel() const;

protected:
    // What every saved order tells: number, kind, giver and state.
    void ReadHead(const JsonObject& json);
};
