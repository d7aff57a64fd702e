/*
 * Moves the quests of a line from waiting to complete. Begin takes them from queued first and then
 * from GetNext, and passes each over, offers it through the Owner or starts a copy of its template
 * in BeginQuest. When that copy stops, OnQuestStopped pays, files the quest under complete, queues
 * a successor and has the Owner begin its lines again. Restored states wait in savegames, by quest
 * id, until BeginQuest takes them out. Events raised on the way can call back into the line, hence
 * the flags and the repeated checks.
 */
#include "quests/lines/QuestList.h"

#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "quests/lines/QuestActions.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "state/items/PlayerItems.h"

FIELDS(QuestList, Name, Key, IgnoreCommonMaxCount, quests, UseQuestPending, MaxActive, Timeout)

static bool HoldsQuest(const QuestList::QuestRefs& list, const QuestData* quest) {
    // A null quest is in no list, even where the list itself holds a null.
    return quest && std::find(list.begin(), list.end(), quest) != list.end();
}

// Questions

bool QuestList::Contains(const QuestData* quest) const { return HoldsQuest(Quests(), quest); }
// The queue of offers is the Owner's, not the line's own.
bool QuestList::IsPending(const QuestData* quest) const { return Owner && HoldsQuest(Owner->questsQueued, quest); }
bool QuestList::IsComplete(const QuestData* quest) const { return HoldsQuest(complete, quest); }
bool QuestList::IsCutsceneActive() { return QuestActions::IsCutsceneActive(); }
QuestData* QuestList::QuestPending() const { return Owner ? Owner->QuestPending() : nullptr; }
QuestActions* QuestList::GetCurrent() const { return !active.empty() && active[0] ? active[0]->Active() : nullptr; }

QuestActionsOrder* QuestList::GetActive(const QuestData* quest) const {
    for (QuestActionsOrder* instance : active)
        if (quest && instance && instance->OwnerQuest == quest) return instance;
    return nullptr;
}

bool QuestList::HasPaid(const QuestData* quest) const {
    // While a copy runs, its flag alone decides. Without one, a saved state that hasn't begun yet
    // can still carry the claim as "cmp".
    if (const QuestActionsOrder* instance = GetActive(quest)) return instance->IsComplete;
    return IsComplete(quest) || (GotSavegame(quest) && savegames.at(quest->id).Get("cmp", false));
}

QuestList::QuestStatus QuestList::GetQuestStatus(const QuestData* quest) const {
    // Complete is asked first because a quest can be both: MarkComplete files it before it stops
    // the running copy.
    if (IsComplete(quest)) return QuestStatus::Complete;
    if (IsActive(quest)) return QuestStatus::Active;
    return IsPending(quest) ? QuestStatus::Pending : QuestStatus::Inactive;
}

int QuestList::GetActiveQuestsCount() const { return Owner ? Owner->CountRunning() + Owner->CountPending() : 0; }

bool QuestList::CheckConditions(const QuestData* quest) const {
    if (!quest || !Player::Current() || Player::Current()->Level() < quest->Level) return false;
    // A null requirement counts as met, and so does an empty list. The line's own record is asked
    // first, which works without an Owner too.
    return std::ranges::all_of(quest->RequiredQuests, [&](QuestData* required) {
        return !required || IsComplete(required) || (Owner && Owner->IsComplete(required));
    });
}

// A quest whose conditions fail doesn't hold up those behind it: for a player of level 5, a quest
// of level 8 is passed by and a later one of level 5 is returned. It gets its chance again at the
// next call.
QuestData* QuestList::GetNext() const {
    for (QuestData* quest : Quests())
        if (GetQuestStatus(quest) == QuestStatus::Inactive && !HoldsQuest(queued, quest) && CheckConditions(quest))
            return quest;
    return nullptr;
}

void QuestList::Shuffle() {
    // Drawn from the authored list, not from an earlier shuffle, and each drawn entry is removed,
    // so none comes twice or gets lost.
    QuestRefs left = quests;
    customOrder.emplace();
    while (!left.empty()) {
        auto drawn = left.begin() + Random::Range(0, int(left.size()));
        customOrder->push_back(*drawn);
        left.erase(drawn);
    }
}

// Beginning

bool QuestList::IsLocal() const { return Owner && Player::IsCurrent(Owner->GetPlayer()); }

// Steps stand still during a visit, and coming home loads the profile, which begins the lines.
bool QuestList::MayBegin() const {
    return !timer && !isStopping && IsLocal() && Owner->IsLoaded() && Player::IsAtHome() && !IsCutsceneActive();
}

bool QuestList::HasRoom() const {
    // Needs an Owner, which MayBegin has checked before. With MaxActive 2, one quest running and
    // one of this line's on offer make 2, and there is no room.
    auto pending = std::ranges::count_if(Owner->questsQueued, [&](QuestData* quest) { return Contains(quest); });
    return pending + std::ssize(active) < MaxActive &&
           (IgnoreCommonMaxCount || GetActiveQuestsCount() < Owner->MaxQuestsActive);
}

void QuestList::Begin(bool ignoreTimeouts) {
    if (!MayBegin()) return;
    // Only a pass that has added to complete makes the Owner begin its lines again; one that
    // changed nothing ends here.
    const size_t passed = complete.size();
    BeginOwn(ignoreTimeouts);
    // Other lines may have waited for what this one has passed over.
    if (complete.size() > passed) Owner->BeginLines(ignoreTimeouts);
}

// Whatever is raised in here may lead back here, so every pass looks at the line anew.
void QuestList::BeginOwn(bool ignoreTimeouts) {
    for (QuestData* previous = nullptr; HasRoom() && (ignoreTimeouts || !timer);) {
        // Has to be read before TakeNext, which may remove the last queued quest.
        bool wasQueued = !queued.empty();
        QuestData* pick = TakeNext();
        // The same pick twice in a row means that the last pass couldn't move it on, and the loop
        // would never end.
        if (!pick || std::exchange(previous, pick) == pick) return;
        // A queued quest may have been completed by force in the meantime.
        if (IsComplete(pick)) continue;

        // GetNext has already ruled out players below the quest's level, so a difference means
        // above it: at level 7 a bound quest of level 5 is filed as complete without being played.
        // Queued quests are exempt.
        if (pick->LevelBinding && !wasQueued && pick->Level != Player::Current()->Level()) {
            AddComplete(*pick);
        } else if (ShouldAbandon(*pick)) {
            AddComplete(*pick);
            if (complete.size() >= quests.size()) return RaiseOnce(OnEnd, isRaisingEnd);
        } else if ((!UseQuestPending && !pick->UsePending) || GotSavegame(pick)) {
            // A quest with a saved state begins without being offered.
            BeginQuest(pick, ignoreTimeouts);
            // The quest may have opened a cutscene itself, and MayBegin was asked only before the
            // loop.
            if (IsCutsceneActive()) return;
        } else if (!IsPending(pick)) {
            Owner->PendingEnqueue(pick);
        }
    }
}

QuestData* QuestList::TakeNext() {
    if (!queued.empty()) {
        QuestData* head = queued.front();
        // Taken off before anything is done with it, so that a call from within can't pick it as
        // well.
        queued.erase(queued.begin());
        return head;
    }
    if (active.empty() && complete.empty()) {
        RaiseOnce(OnBegin, isRaisingBegin);
        // The caller's checks were made before the event and may no longer hold.
        if (!MayBegin() || !HasRoom()) return nullptr;  // a listener has begun the line itself
    }
    return GetNext();
}

// A running copy saves its stage as "s"; a quest that was only queued has no such key.
bool QuestList::WasRunning(const QuestData& quest) { return GetSavegame(&quest, false).Has("s"); }

// A quest that was running has used up some of what the test looks for. Its template chooses anew all the same: what
// that holds may be another profile's.
bool QuestList::ShouldAbandon(QuestData& quest) {
    if (!WasRunning(quest)) return quest.Order()->ShouldAbandon();
    quest.Order()->InitObjectives();
    return false;
}

void QuestList::RaiseOnce(const Event<>& event, bool& isRaising) {
    // A call from within the event is dropped. The flag is cleared afterwards even if a listener
    // throws, so the event can be raised again later.
    if (std::exchange(isRaising, true)) return;
    Finally raised([&] { isRaising = false; });
    event();
}

bool QuestList::BeginPending(QuestData* quest) {
    // It may have been begun or completed by force while it was on offer.
    if (!Owner || !Contains(quest) || IsActive(quest) || IsComplete(quest)) return false;
    // Only running quests count here, since this one may itself be among the pending. With
    // MaxActive 1 and nothing running, HasRoom says no because of the offer, yet the quest may
    // begin.
    if (std::ssize(active) >= MaxActive) return false;
    if (!IgnoreCommonMaxCount && Owner->CountRunning() >= Owner->MaxQuestsActive) return false;
    BeginQuest(quest, false);
    return true;
}

void QuestList::BeginQuest(QuestData* quest, bool ignoreTimeouts) {
    if (!quest || !IsLocal()) return;
    std::erase(queued, quest);
    QuestActionsOrder& instance = quest->Order()->Instantiate(&Owner->GetObject());
    // Both must be read before the next line takes the saved state away. They differ for a state
    // that holds only "_i": the quest isn't new, so it starts no delay, but it hasn't been
    // running, so it still gets what it brings.
    const bool isNew = !GotSavegame(quest), hasBrought = WasRunning(*quest);
    instance.Deserialize(GetSavegame(quest, true));
    // The handlers and both lists are set up before Begin, because stages can start, and the whole
    // quest can end, within that call.
    instance.OnStartEvent.Add<&QuestList::OnStageBegun>(this);
    instance.OnStopEvent.Add<&QuestList::OnQuestStopped>(this);
    Owner->activeQuests.push_back(&instance);
    active.push_back(&instance);
    instance.Begin();
    QuestManager::OnQuestBegin(instance, isNew);
    if (!hasBrought) PlayerItems::Current()->AddItems(quest->Brings, nullptr, ProcessMethod::NoCheck);
    if (!ignoreTimeouts && isNew && Timeout >= 1 && !timer) Owner->StartRoutine(timer, Timer());
}

void QuestList::OnStageBegun(QuestActions& stage) { QuestManager::OnQuestStage(*stage.Orders, stage); }

Routine QuestList::Timer() {
    for (int64_t deadline = Clocks::Time() + Timeout; Clocks::Time() < deadline; co_await Seconds(1))
        deadline = Clocks::Bounded(deadline, Timeout);
    // MayBegin refuses while the handle is set, so it has to go first.
    timer = {};
    Begin();
}

// Ending

void QuestList::AddComplete(QuestData& quest) {
    // Keeps the list free of duplicates, on which the comparison of its size with that of quests
    // depends.
    if (!IsComplete(&quest)) complete.push_back(&quest);
}

void QuestList::OnQuestStopped(QuestActionsOrder& instance) {
    instance.OnStopEvent.Remove<&QuestList::OnQuestStopped>(this);
    QuestData& quest = *instance.OwnerQuest;
    // A listener of the items that fails must not leave the quest in its line, to be played and paid again.
    if (!instance.IsComplete) {
        // From here until the pop, Serialize writes this quest as complete and leaves out its
        // running state.
        paying.push_back(&instance);
        Guarded(&instance, [&] { PlayerItems::Current()->AddItems(quest.Reward, nullptr, ProcessMethod::NoCheck); });
        paying.pop_back();
    }
    // The copy leaves both lists and the quest is filed before the manager is told, so listeners
    // find it complete and no longer active.
    Owner->Forget(&instance);
    std::erase(active, &instance);
    AddComplete(quest);
    QuestManager::OnQuestComplete(instance);
    Destroy(&instance.GetObject());

    // The successor is chosen now and goes through the queue, so LevelBinding won't pass it over
    // if the player's level rises before it begins.
    if (QuestData* next = GetNext()) queued.push_back(next);
    else if (active.empty()) OnEnd();
    Owner->BeginLines(false);
}

void QuestList::MarkComplete(QuestData* quest) {
    // Filed before the stop, which leads to OnQuestStopped: the reward is still paid there unless
    // the copy is marked IsComplete, and the second filing has no effect.
    if (Contains(quest)) AddComplete(*quest);
    if (QuestActionsOrder* instance = GetActive(quest)) instance->Stop();
}

void QuestList::Stop() {
    // While the flag is set MayBegin refuses, so nothing new begins as the old quests go.
    if (std::exchange(isStopping, true)) return;
    // The loop walks a copy, newest first, as listeners may change active. A quest that fails
    // doesn't keep the others from being destroyed.
    const Instances stopped = active;
    for (auto instance = stopped.rbegin(); instance != stopped.rend(); ++instance)
        if (*instance) Guarded(*instance, [&] { (*instance)->Destroy(); });
    // Destroy clears OnStopEvent, so OnQuestStopped doesn't run and the Owner has to be told here.
    // With nothing running, no Owner is needed.
    for (QuestActionsOrder* instance : std::exchange(active, {})) Owner->Forget(instance);
    isStopping = false;
}

// Saving

bool QuestList::GotSavegame(const QuestData* quest) const { return quest && savegames.contains(quest->id); }

JsonObject QuestList::GetSavegame(const QuestData* quest, bool removeData) {
    if (!GotSavegame(quest)) return nullptr;
    JsonObject held = savegames[quest->id];
    if (removeData) savegames.erase(quest->id);
    return held;
}

// None, and one error, for what can't be written.
static JsonObject StateOfRunning(QuestActionsOrder* instance) {
    auto refuse = [&](std::string_view why) { return Log::Error(why, instance), JsonObject(nullptr); };
    if (!instance) return refuse("Quest from active list is null. Saves may become currupt");
    try {
        JsonObject state = instance->Serialize();
        if (!state) return refuse("Trying to serialize inactive quest! What is it doing in active quest's list?");
        if (!instance->OwnerQuest) return refuse("Quest's OwnerQuest is not specified for some weird reason.");
        // Deserialize finds the quest by this id.
        state.Set("_i", instance->OwnerQuest->id);
        return state;
    } catch (...) {
        return refuse("Unknown error! " + FailureText());
    }
}

JsonObject QuestList::Serialize() const {
    JsonArray completeIds, orderIds, states;
    JsonObject json;
    for (QuestData* quest : complete) completeIds.Add(quest->id);
    for (QuestActionsOrder* instance : paying)
        if (!IsComplete(instance->OwnerQuest)) completeIds.Add(instance->OwnerQuest->id);
    json.Set("c", completeIds);
    if (customOrder) {
        for (QuestData* quest : *customOrder)
            if (quest) orderIds.Add(quest->id);
            else Log::Error("Null quests in custom quest order!");
        json.Set("o", orderIds);
    }
    // Running quests are written before the queued ones, and so come first in the queue after a
    // load.
    for (QuestActionsOrder* instance : active) {
        if (std::count(paying.begin(), paying.end(), instance)) continue;
        if (JsonObject state = StateOfRunning(instance)) states.Add(state);
    }
    for (QuestData* quest : queued)
        states.Add(GotSavegame(quest) ? savegames.at(quest->id) : JsonObject{{"_i", quest->id}});
    json.Set("s", states);
    return json;
}

void QuestList::Deserialize(QuestManager& owner, const JsonObject& json) {
    Owner = &owner;
    Deserialize(json);
}

void QuestList::Deserialize(const JsonObject& json) {
    const QuestDatabase& table = QuestDatabase::Instance();
    // Has to come before the lists are filled: what still runs belongs to the old state.
    Stop();
    complete.clear();
    for (const JsonValue& id : json.GetArray("c"))
        if (QuestData* quest = table[id.As<int>().value_or(-1)]) AddComplete(*quest);

    customOrder.reset();
    if (JsonArray ids = json.GetArray("o")) {
        customOrder.emplace();
        for (const JsonValue& saved : ids) {
            int id = saved.As<int>().value_or(0);
            if (QuestData* quest = table[id]) customOrder->push_back(quest);
            else Log::Error(Format("Failed to load custom quest order! Quest with id {0} not found!", id));
        }
    }

    queued.clear();
    savegames.clear();
    for (const JsonValue& saved : json.GetArray("s")) {
        JsonObject state = saved.AsObject();
        QuestData* quest = table[state.Get("_i", -1)];
        // When an id comes twice, the first state counts and the quest is queued once. Nothing
        // starts here; the queue waits for Begin.
        if (quest && savegames.emplace(quest->id, state).second) queued.push_back(quest);
    }
}

void QuestList::TakeOver(QuestList& former) {
    for (QuestData* quest : quests) {
        // Only quests that the former line has given up are moved.
        if (!quest || HoldsQuest(former.quests, quest)) continue;
        // It would count toward the end of a line that no longer has it.
        if (std::erase(former.complete, quest) > 0) AddComplete(*quest);
        if (std::erase(former.queued, quest) == 0) continue;
        queued.push_back(quest);
        // If this line already holds a state for the quest, that one stays.
        savegames.insert(former.savegames.extract(quest->id));
    }
}
