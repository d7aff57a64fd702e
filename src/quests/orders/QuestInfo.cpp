/*
 * Writes orders and their stacks to JSON and reads them back, tells whether an order can be paid
 * and whether its items are known, and renders it for logs. Serialize leaves out unset values, and
 * the reading side puts fallbacks in their place. ReadHead is the part that premade orders use
 * too; time and stacks are read only by the base class.
 */
#include "quests/orders/QuestInfo.h"

#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "quests/orders/TaskDatabase.h"
#include "state/items/PlayerItems.h"

FIELDS(QuestRewardTerms, Visibility)
FIELDS(QuestInfo, ID, Tasks, Rewards, IsSkipable, IsBuyable)

namespace {

std::string StackText(const Item& item) {
    // A kind that the item table doesn't know shows its number, such as #12, in place of a name.
    return Format("{0} x{1}", item.Data() ? item.Name() : Format("#{0}", item.Id()), item.Count());
}

// A number that stands for no member reads like any other wrong value.
template <NamedEnum E> E ReadMember(const JsonObject& json, std::string_view key, E fallback) {
    E value = json.Get(key, fallback);
    // A stored 9 for a QuestState equals none of the named values, so the caller gets the
    // fallback.
    return std::ranges::count(NamesOfEnum(value), int64_t(value), &EnumName::value) ? value : fallback;
}

template <class Stack> JsonArray WriteStacks(const std::vector<Stack>& stacks) {
    JsonArray array;
    // Empty stacks are not written, so the separators between the rewards of separate tasks don't
    // outlast a save.
    for (const Stack& stack : stacks)
        if (stack) array.Add(stack.Serialize());
    return array;
}

template <class Stack> void ReadStacks(const JsonValue& json, std::vector<Stack>& stacks) {
    // Without an array the stacks stay as they were, while an empty array clears them.
    if (!json.IsArray()) return;
    stacks.clear();
    for (const JsonValue& entry : json.AsArray()) stacks.emplace_back(entry.AsObject());
}

template <class Stack> std::string NamesIn(std::string_view title, const std::vector<Stack>& stacks) {
    std::string names;
    for (const Stack& stack : stacks)
        if (stack) names += (names.empty() ? "" : ", ") + stack.Name();
    return stacks.empty() ? "" : Format(" [ {0}: {1} ]", title, names);
}

}

std::string QuestTask::ToString() const { return StackText(*this); }

void QuestRewardTerms::Serialize(JsonObject& json) const { json.Set("v", Visibility); }
void QuestRewardTerms::Deserialize(const JsonObject& json) {
    Visibility = ReadMember(json, "v", QuestRewardVisibility::None);
}

QuestReward::QuestReward(int id, double count, QuestRewardVisibility visibility) : ExtendedItem(id, count) {
    (*this)->Visibility = visibility;
}

QuestReward::QuestReward(const ItemData* kind, double count, QuestRewardVisibility visibility)
    : QuestReward(kind ? kind->id : NoKind, count, visibility) {}

std::string QuestReward::ToString() const { return Format("{0}, {1}", StackText(*this), (*this)->Visibility); }

TaskData* QuestInfo::Owner() const { return TaskDatabase::Instance()[OwnerID]; }
// No kind is stored as -1, which Serialize then leaves out.
void QuestInfo::SetOwner(const TaskData* kind) { OwnerID = kind ? kind->id : -1; }

bool QuestInfo::Ready() const {
    PlayerItems* items = PlayerItems::Current();
    // An empty task asks for nothing and counts as held. Without local storages no other task
    // does.
    auto isHeld = [&](const Item& task) { return !task || (items && items->CanRemoveItem(task)); };
    // A complete order is ready whatever the player holds. One without tasks is ready too, since
    // all_of is true for an empty list.
    return IsComplete() || std::ranges::all_of(Tasks, isHeld);
}

bool QuestInfo::IsValid() const {
    // Empty stacks are legal entries and pass; a stack fails only when it names a kind without
    // data.
    auto isKnown = [](const Item& item) { return !item || item.Data(); };
    return std::ranges::all_of(Tasks, isKnown) && std::ranges::all_of(Rewards, isKnown);
}

JsonObject QuestInfo::Serialize() const {
    JsonObject json;
    // Tasks::AddQuest takes an order saved with an id of 0 or more for a premade one, so a
    // generated order must be written without it.
    if (ID >= 0) json.Set("id", ID);
    if (OwnerID >= 0) json.Set("ow", OwnerID);
    if (questGiver >= 0) json.Set("g", questGiver);
    // None is left out and reads back as Active, the fallback in ReadHead.
    if (State != QuestState::None) json.Set("st", State);
    // With the clock at 500, a time of 600 is saved; one of 400 is dropped and reads back as -1.
    if (time > Clocks::Time()) json.Set("tm", time);
    json.Set("task", WriteStacks(Tasks));
    json.Set("rew", WriteStacks(Rewards));
    return json;
}

// PremadeQuest::Deserialize calls this and reads nothing more, so whatever is added here is read
// for both classes.
void QuestInfo::ReadHead(const JsonObject& json) {
    ID = json.Get<int16_t>("id", -1);
    OwnerID = json.Get("ow", -1);
    questGiver = json.Get<int8_t>("g", -1);
    State = ReadMember(json, "st", QuestState::Active);
}

void QuestInfo::Deserialize(const JsonObject& json) {
    ReadHead(json);
    time = json.GetWithin<int64_t>("tm", -1, -1, Clocks::LastSecond);
    ReadStacks(json["task"], Tasks);
    ReadStacks(json["rew"], Rewards);
}

std::string QuestInfo::ToString() const {
    std::string text = Format("Quest from {0}\nTasks: \n", int(questGiver));
    for (const QuestTask& task : Tasks)
        if (task) text += task.ToString() + '\n';
    text += "Reward: \n";
    for (const QuestReward& reward : Rewards)
        if (reward) text += reward.ToString() + '\n';
    return text;
}

std::string QuestInfo::GetLabel() const {
    return Format("Quest [{0}]", int(ID)) + NamesIn("tasks", Tasks) + NamesIn("reward", Rewards);
}
