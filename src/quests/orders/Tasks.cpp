/*
 * Keeps a player's book of orders: the open ones, the premade ones that are done, and how much of
 * each item is asked for. Orders come in through AddNext, AddQuest and AddQuests, and leave
 * through QuestComplete, QuestReject and QuestCancel, which share Close. The order events lead to
 * OnUpdate, which rebuilds the requested totals; AddQuests raises none of them and rebuilds the
 * totals itself. The book saves only the IDs of done premade orders, while the sources save open
 * orders and hand them back as JSON.
 */
#include "quests/orders/Tasks.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "quests/orders/TaskDatabase.h"
#include "state/player/StartingLevel.h"

FIELDS(Tasks, QuestWaitTime, AppearLevel)

template <class T> static void EraseFirst(std::vector<T>& list, const T& value) {
    // Takes out one entry at most; a value that isn't listed is no error.
    if (auto found = std::ranges::find(list, value); found != list.end()) list.erase(found);
}

void Tasks::Install() {
    ExtraDrop::OnOrderRequested.AddOnce<&Tasks::FillExtraDrop>();
    StartingLevel::OnReached.AddOnce<&Tasks::CompletePremadesBelow>();
}

// One without a level of its own comes whenever its source does, which may be much later.
void Tasks::CompletePremadesBelow(int level) {
    // For a start at level 5, the orders of levels 2 to 4 are marked as done and those of level 5
    // are still to come. A clone will do, since Close records its complex ID and not the object.
    for (const TaskData* kind : TaskDatabase::Instance())
        for (const PremadeQuest& premade : kind->PremadeQuests)
            if (premade.Level > 1 && premade.Level < level && premade.RequiredQuests.empty())
                Current()->QuestComplete(premade.Clone(), true);
}

// Such an order is only a list of gifts. Left open, its items would count as asked for.
void Tasks::FillExtraDrop(Player& player, int generatorId, ExtraDrop::Order& drop) {
    TaskData* kind = TaskDatabase::Instance()[generatorId];
    if (!kind) return;
    Tasks& book = *Get(&player);
    SharedOrder order = book.AddQuest(kind);
    drop.Tasks.assign(order->Tasks.begin(), order->Tasks.end());
    drop.Rewards.assign(order->Rewards.begin(), order->Rewards.end());
    book.QuestComplete(order, true);
    // A silent completion raises no OnUpdate, so the order's items are taken out of the totals
    // here.
    book.RefreshRequestList();
}

template <auto& GlobalEvent> void Tasks::Forward(const SharedOrder& order) {
    // The global event goes out first, so its subscribers run before OnUpdate has rebuilt the
    // requested totals.
    GlobalEvent(*this, order);
    OnUpdate();
}

// All three order events pass through Forward and so end in OnUpdate, where the totals are
// rebuilt. Without these subscriptions GetItemRequested would answer with old numbers after a
// change.
void Tasks::OnWake() {
    OnQuestNew.Add<&Tasks::Forward<OnGlobalQuestNew>>(this);
    OnQuestComplete.Add<&Tasks::Forward<OnGlobalQuestComplete>>(this);
    OnQuestReject.Add<&Tasks::Forward<OnGlobalQuestReject>>(this);
    OnUpdate.Add<&Tasks::RefreshRequestList>(this);
    OnUpdate.Add<&Tasks::ForwardUpdate>(this);
}

SharedOrder Tasks::FindQuest(int16_t id) const {
    // An ID is a number within one kind, so two kinds may each have an order 3; the first in the
    // book is returned.
    auto found = std::ranges::find(activeQuests, id, &QuestInfo::ID);
    return found == activeQuests.end() ? nullptr : *found;
}

SharedOrder Tasks::FindQuest(const ItemData* item) const {
    for (const SharedOrder& order : activeQuests)
        if (item && std::ranges::count(order->Tasks, item->id, &Item::Id) > 0) return order;
    return nullptr;
}

int Tasks::GetItemRequested(int id) const {
    auto found = requestList.find(id);
    return found == requestList.end() ? 0 : RoundTo(found->second);
}

void Tasks::RefreshRequestList() {
    // An item that nobody asks for any more keeps its entry at 0, which GetItemRequested reports
    // just like a missing one.
    for (auto& [id, total] : requestList) total = 0;
    // Tasks are visited from the last to the first. For a complete order the index starts at 0, so
    // the loop is never entered.
    for (const SharedOrder& order : activeQuests)
        // A paid one stays until its reward is taken.
        for (size_t i = order->IsComplete() ? 0 : order->Tasks.size(); i-- > 0;) {
            const QuestTask& task = order->Tasks[i];
            // A negative count adds nothing, as it would otherwise hide what other orders ask for.
            // Empty tasks are passed over in silence, unknown kinds are logged.
            if (task.Data()) requestList[task.Id()] += std::max(task.Count(), 0.0);
            else if (task)
                Log::Error(Format("Unknown item with ID {0} in task at pos {1} from {2}", task.Id(), i, task.Name()));
        }
}

// The order stays in the book until QuestComplete closes it. OnUpdate is raised directly, so its
// tasks leave the totals at once.
void Tasks::SetPaid(const SharedOrder& order) {
    if (!order) return;
    order->State = QuestState::Complete;
    OnUpdate();
}

bool Tasks::QuestIsComplete(const SharedOrder& order) const {
    // A premade order is judged by its complex ID and not by its State, so every clone gets the
    // same answer, and a paid one isn't complete before it is closed.
    return order && (order->IsPremade() ? IsDone(order->ComplexID()) : order->IsComplete());
}

bool Tasks::QuestIsAvaliable(const PremadeQuest& premade) const {
    // PreviousQuests holds numbers within the same kind, so the owner is added: number 5 of kind 2
    // becomes 3 * 65536 + 5 = 196613.
    auto isDone = [&](int id) { return IsDone(QuestInfo::MakeComplexID(id, premade.OwnerID)); };
    auto hasBegun = [&](const QuestData* quest) { return QuestManager::Get(GetPlayer())->IsPlayingOrComplete(quest); };
    // Open orders are compared by complex ID, because the book holds clones whose pointers differ
    // from the authored order. Without that test an order could be given again while it is open.
    return TaskData::ReferenceLevel() >= premade.Level && !IsDone(premade.ComplexID()) &&
           std::ranges::count(activeQuests, premade.ComplexID(), &QuestInfo::ComplexID) == 0 &&
           std::ranges::all_of(premade.PreviousQuests, isDone) && std::ranges::all_of(premade.RequiredQuests, hasBegun);
}

// The pointer leads into the kind's own vector and holds only until that changes. Clone the order
// before you alter anything in it.
const PremadeQuest* Tasks::GetPremadeById(int complexId) {
    TaskData* kind = TaskDatabase::Instance()[QuestInfo::GetOwnerID(complexId)];
    if (!kind) return nullptr;
    auto found = std::ranges::find(kind->PremadeQuests, QuestInfo::GetQuestID(complexId), &QuestInfo::ID);
    return found == kind->PremadeQuests.end() ? nullptr : &*found;
}

const PremadeQuest* Tasks::FirstAvailable(std::span<const PremadeQuest> premades) const {
    for (const PremadeQuest& premade : premades)
        if (QuestIsAvaliable(premade)) return &premade;
    return nullptr;
}

SharedOrder Tasks::GetPremade(const TaskData* kind) const { return kind ? GetPremade(kind->PremadeQuests) : nullptr; }

SharedOrder Tasks::GetPremade(std::span<const PremadeQuest> premades) const {
    const PremadeQuest* premade = FirstAvailable(premades);
    // The book sets the State of an order, so it gets a clone and the authored one stays
    // untouched.
    return premade ? premade->Clone() : nullptr;
}

bool Tasks::GotPremade(const TaskData* kind) const { return kind && FirstAvailable(kind->PremadeQuests); }

SharedOrder Tasks::AddNext(TaskData* kind, bool separateTasks) {
    if (!kind) {
        Log::Error("TaskData is null! Can't genereate a quest.");
        return nullptr;
    }
    // An order is generated only when no premade one is available. Generation may give none;
    // AddQuest then does nothing, and the caller gets null.
    SharedOrder order = GetPremade(kind);
    if (!order) order = kind->Generate(nullptr, separateTasks, {});
    AddQuest(order);
    return order;
}

void Tasks::AddQuest(SharedOrder order) {
    // The same pointer is never entered twice: a second call ends here, without an event or a
    // change of State.
    if (!order || !ExList::AddOnce(activeQuests, order)) return;
    order->State = QuestState::Active;
    OnQuestNew(order);
}

SharedOrder Tasks::AddQuest(const JsonObject& json) {
    if (!json) return nullptr;
    SharedOrder order;
    // Without an id this is a generated order, whose stacks come from the save. A premade one is
    // cloned from its kind and takes only its head from there.
    if (int id = json.Get("id", -1); id < 0) {
        order = std::make_shared<QuestInfo>();
    } else {
        // Numbers too large for their half of a complex ID would lead to some other order.
        int ownerId = json.Get("ow", -1);
        const PremadeQuest* premade = GetPremadeById(QuestInfo::MakeComplexID(id, ownerId));
        // For example, an id of 65541 with kind 0 makes the complex ID 65541, which leads to order
        // 5 of that kind; since 5 is not 65541, it is refused.
        if (!premade || premade->ID != id || premade->OwnerID != ownerId) {
            Log::Error("Premade quest not found");
            return nullptr;
        }
        order = premade->Clone();
    }
    order->Deserialize(json);
    // The saved State decides. An open order goes in with the event for new orders; a paid premade
    // one is put back without it and stays Complete. A paid generated order is returned but not
    // entered.
    if (!order->IsComplete()) AddQuest(order);
    // Paid, but not closed: it would be given again beside itself.
    else if (order->IsPremade() && !IsDone(order->ComplexID())) ExList::AddOnce(activeQuests, order);
    return order;
}

std::vector<SharedOrder> Tasks::AddQuests(TaskData* kind, int count) {
    std::vector<SharedOrder> added;
    if (!kind) {
        Log::Error("TaskData is null! Can't genereate a quests.");
        return added;
    }
    // Premade orders come one per round, generated ones as a batch. An empty batch ends the loop,
    // so there may be fewer orders than asked for. A count of 0 or less gives none.
    while (std::ssize(added) < count) {
        SharedOrder premade = GetPremade(kind);
        std::vector<SharedOrder> next = premade ? std::vector{premade} : kind->GenerateMulti();
        if (next.empty()) break;
        // The last batch is cut to fit: with a count of 5 and batches of 3, the second keeps 2.
        next.resize(std::min(next.size(), size_t(count) - added.size()));
        added.insert(added.end(), next.begin(), next.end());
        // This must happen before the next round, or GetPremade would find the same premade order
        // available again.
        activeQuests.insert(activeQuests.end(), next.begin(), next.end());
    }
    // No event was raised for these orders, so the totals are rebuilt here, once for all of them.
    RefreshRequestList();
    return added;
}

// The callers have ruled out null. Complete puts a premade order on the list of done ones; any
// other state takes it off, so that it can be given again.
void Tasks::Close(const SharedOrder& order, QuestState state) {
    if (order->IsPremade()) {
        if (state == QuestState::Complete) completePremades.push_back(order->ComplexID());
        else EraseFirst(completePremades, order->ComplexID());
    }
    order->State = state;
    // The order is found by its pointer. One that was never in the book, such as a clone from
    // CompletePremadesBelow, passes without harm.
    EraseFirst(activeQuests, order);
    changed = true;  // before any event, whose subscribers may save
}

bool Tasks::QuestComplete(SharedOrder order, bool silent) {
    if (!order) return false;
    Close(order, QuestState::Complete);
    // Silent leaves out OnUpdate along with the event, so the caller must refresh the totals if
    // the order was open.
    if (!silent) OnQuestComplete(order);
    return true;
}

bool Tasks::QuestReject(SharedOrder order) {
    if (!order || !order->IsSkipable) return false;
    // Closed as complete, a rejected premade order counts as done and isn't offered again, though
    // subscribers hear of a rejection.
    Close(order, QuestState::Complete);
    OnQuestReject(order);
    return true;
}

bool Tasks::QuestCancel(SharedOrder order) {
    if (!order) return false;
    // Unlike a rejection, this lets a premade order come again, and it doesn't ask whether the
    // order is skipable.
    Close(order, QuestState::None);
    OnQuestReject(order);
    return true;
}

void Tasks::ResetCompletionFlag(int complexId) {
    // Only the list of done orders changes. An order that is open stays in the book, and no event
    // is raised.
    EraseFirst(completePremades, complexId);
    changed = true;
}

JsonObject Tasks::Serialize() {
    // Without a change since loading, the object that was read is returned as it is. Code that
    // alters completePremades must set changed, or the save would keep the old list.
    if (!serialized || changed)
        serialized = JsonObject{{"cmp", JsonArray({completePremades.begin(), completePremades.end()})}};
    return serialized;
}

void Tasks::BeforeDeserialize(const JsonObject&) {
    // Deserialize appends to completePremades, so the list must be emptied first, or the IDs of
    // the last profile would stay.
    activeQuests.clear();
    completePremades.clear();
    RefreshRequestList();
}

void Tasks::Deserialize(const JsonObject& json) {
    serialized = json;
    changed = false;
    // An entry that is no number becomes 0. That matches no order with an owner, since even kind 0
    // starts at 65536.
    for (const JsonValue& entry : json.GetArray("cmp")) completePremades.push_back(entry.As<int>().value_or(0));
}

// The result is true when a fault was found, not when the test has passed.
bool Tasks::SelfTest() {
    bool found = false;
    for (const TaskData* kind : TaskDatabase::Instance()) {
        auto check = [&](const Item& item, std::string_view complaint) {
            // Empty stacks are allowed; the complaint is for stacks whose kind has no data.
            if (!item || item.Data()) return;
            Log::Error(Format(complaint, GetNameFull(), kind->Name()));
            found = true;
        };
        for (const PremadeQuest& premade : kind->PremadeQuests) {
            for (const Item& task : premade.Tasks) check(task, "{0} . 1. Premade quest's task in {1} is null");
            for (const Item& reward : premade.Rewards) check(reward, "{0} . 2. Premade quest's reward in {1} is null");
        }
    }
    if (!found) Log::Info("Tasks is Ok.");
    return found;
}
