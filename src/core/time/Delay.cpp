/*
 * Runs actions later on the main thread. Call gathers them under a lock, and OnFrame takes the
 * whole batch and runs it. CallInQueue hands an action with its conditions to the ConditionQueue
 * and asks for a check; Check runs after a short wait and lets the queue release what is ready. A
 * ConditionTime listens to the clock and asks for such a check once its time has come.
 */
#include "core/time/Delay.h"

#include "core/time/Clocks.h"
#include "core/time/ConditionQueue.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Threads.h"

FIELDS(Delay)

static constexpr float checkDelay = 0.05f;
static std::mutex postedLock;
static std::vector<Callback<>> posted;

// Defined here because the unique_ptr needs the full ConditionQueue, which the header only
// declares.
Delay::Delay() : queue(std::make_unique<ConditionQueue>()) {}
Delay::~Delay() = default;

void Delay::OnWake() { instance = this; }

// What still waits belongs to the game that ends, not to the next one of the same process.
void Delay::OnDestroy() {
    queue->Clear();
    // Declared before the lock, so the actions are destroyed after it is released; a capture whose
    // destructor posts would otherwise lock it twice.
    std::vector<Callback<>> dropped;
    std::scoped_lock lock(postedLock);
    dropped.swap(posted);
}

void Delay::OnFrame() {
    {
        std::scoped_lock lock(postedLock);
        // running is empty here, so posted starts anew; what an action posts while it runs waits
        // for the next frame.
        running.swap(posted);
    }
    for (; !running.empty(); running.pop_back()) Guarded(this, running.back());
}

void Delay::Call(Callback<> action) {
    std::scoped_lock lock(postedLock);
    posted.push_back(std::move(action));
}

void Delay::CallIn(Callback<> action, float seconds) {
    // From another thread it first hops through Call, so the seconds count from that frame. On the
    // main thread without a service the action is dropped.
    if (!IsMainThread()) Call(Callback<>([=] { CallIn(action, seconds); }));
    else if (instance) instance->CallTimeout([=] { Call(action); }, seconds);
}

RoutineHandle Delay::Coroutine(Routine routine) {
    return instance ? instance->StartRoutine(std::move(routine)) : RoutineHandle();
}

void Delay::CallInQueue(Owner owner, Callback<> action, ConditionsOrDefaults conditions, Priority priority) {
    if (!instance) return Log::Error("Delay not loaded Yet");
    instance->queue->Add({std::move(owner), std::move(action), conditions.value_or(Condition::Defaults), priority});
    instance->RequestCheck();
}

void Delay::CallInQueue(Callback<> action, ConditionsOrDefaults conditions, Priority priority) {
    CallInQueue(Owner(), std::move(action), std::move(conditions), priority);
}

void Delay::CallInQueue(Callback<> action, Priority priority) {
    CallInQueue(std::move(action), std::nullopt, priority);
}

// A missing list becomes an empty one first, so the added condition replaces the defaults instead
// of joining them.
static void AddTo(Delay::ConditionsOrDefaults& conditions, std::shared_ptr<Delay::Condition> added) {
    (conditions ? *conditions : conditions.emplace()).push_back(std::move(added));
}

void Delay::CallInQueueLate(Callback<> action, Owner owner, int seconds, ConditionsOrDefaults conditions,
                            Priority priority) {
    // At second 1000 with 60 seconds it holds from 1060, and 60 is also the longest wait.
    if (seconds > 0) AddTo(conditions, std::make_shared<ConditionTime>(Clocks::Time() + seconds, seconds));
    CallInQueue(std::move(owner), std::move(action), std::move(conditions), priority);
}

void Delay::CallInQueueLate(Callback<> action, Owner owner, int64_t time, ConditionsOrDefaults conditions,
                            Priority priority) {
    if (time > 0) AddTo(conditions, std::make_shared<ConditionTime>(time));
    CallInQueue(std::move(owner), std::move(action), std::move(conditions), priority);
}

bool Delay::RemoveQueue(const Owner& owner) { return instance && instance->queue->Remove(owner); }
bool Delay::IsQueued(const Owner& owner) { return instance && instance->queue->Has(owner); }

bool Delay::CheckQueueValid(const ConditionsOrDefaults& conditions) {
    return ConditionQueue::AllHold(conditions ? *conditions : Condition::Defaults);
}

void Delay::RequestCheck() {
    // A check already waiting covers further changes, so a burst of them costs one walk.
    if (!waitingCheck) StartRoutine(waitingCheck, Check());
}

Routine Delay::Check() {
    co_await Seconds(checkDelay);
    waitingCheck = {};  // what changes during the walk needs a check of its own
    queue->CallReady();
}

void Delay::Condition::CallConditionModified() {
    if (instance) instance->RequestCheck();
}

Delay::ConditionTime::ConditionTime(int64_t time, int64_t longest) : time(time), longest(longest) {}
bool Delay::ConditionTime::IsValid() const { return Clocks::Time() >= time; }
void Delay::ConditionTime::Subscribe() { Clocks::OnTick.AddOnce<&ConditionTime::OnTick>(this); }
void Delay::ConditionTime::Unsubscribe() { Clocks::OnTick.Remove<&ConditionTime::OnTick>(this); }

void Delay::ConditionTime::OnTick() {
    time = Clocks::Bounded(time, longest);
    if (IsValid()) CallConditionModified();
}
