#pragma once

#include "engine/scene/Component.h"

class ConditionQueue;

// Work for later. Start-up puts the service beside all scenes. An action is written { this, [this] { … } }, and
// stays silent once its owner is gone.
class Delay : public Component {
    OBJECT(Delay, Component)
public:
    enum class Priority { Minimum = -3, VeryLow, Low, Normal, High, VeryHigh, Maximum };

    class Condition;
    class ConditionTime;
    using Conditions = std::vector<std::shared_ptr<Condition>>;
    // Nothing stands for Condition::Defaults; an empty list always holds.
    using ConditionsOrDefaults = std::optional<Conditions>;

    // Who has at most one element in the queue: an object, a name for code that has no object, or nobody.
    struct Owner {
        Owner(const Object* object = nullptr) : id(object ? object->Id() : 0) {}
        explicit Owner(std::string_view name) : name(name) {}
        bool operator==(const Owner&) const = default;

        uint64_t id = 0;
        std::string name;
    };

    Delay();
    ~Delay() override;
    // The running service; the newest one.
    static Delay* Queue() { return instance; }

    // In the next frame's pass, the newest first, each guarded. These two may be called from any thread, with an
    // action that has no owner or was made on the main thread.
    static void Call(Callback<> action);
    static void CallIn(Callback<> action, float seconds);
    // For code without a scene object, or that must outlive its own.
    static RoutineHandle Coroutine(Routine routine);

    // The action is posted with Call by the first check at which all conditions hold; a check comes 0.05 s after a
    // change. So of two that one check releases, the one of higher priority runs last.
    static void CallInQueue(Owner owner, Callback<> action, ConditionsOrDefaults conditions = {},
                            Priority priority = Priority::Normal);
    static void CallInQueue(Callback<> action, ConditionsOrDefaults conditions = {},
                            Priority priority = Priority::Normal);
    static void CallInQueue(Callback<> action, Priority priority);
    // Not before a time: an int is seconds from now, and no more of them when the clock is set back; an int64_t is a
    // second of the game clock. With a time above 0 the default conditions don't apply.
    static void CallInQueueLate(Callback<> action, Owner owner, int seconds, ConditionsOrDefaults conditions = {},
                                Priority priority = Priority::Normal);
    static void CallInQueueLate(Callback<> action, Owner owner, int64_t time, ConditionsOrDefaults conditions = {},
                                Priority priority = Priority::Normal);
    static bool RemoveQueue(const Owner& owner);
    static bool RemoveFromQueue(const Owner& owner) { return RemoveQueue(owner); }
    static bool IsQueued(const Owner& owner);
    // Whether all hold now.
    static bool CheckQueueValid(const ConditionsOrDefaults& conditions = {});

    void OnWake() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void RequestCheck();
    Routine Check();

    static inline Ref<Delay> instance;
    std::unique_ptr<ConditionQueue> queue;
    std::vector<Callback<>> running;
    RoutineHandle waitingCheck;
};
ENUM(Delay::Priority, Minimum, VeryLow, Low, Normal, High, VeryHigh, Maximum)

// What a queued action waits for. It is subscribed while the queue uses it, and tells when its answer may have changed.
class Delay::Condition : public Object {
public:
    static inline Conditions Defaults;

    virtual bool IsValid() const = 0;
    virtual void Subscribe() {}
    virtual void Unsubscribe() {}
    void CallConditionModified();
};

// Holds from a second of the game clock on; at the latest after some seconds, should the clock be set back.
class Delay::ConditionTime : public Condition {
public:
    explicit ConditionTime(int64_t time, int64_t longest = std::numeric_limits<int>::max());

    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void OnTick();

    int64_t time, longest;
};
