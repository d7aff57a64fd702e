#pragma once

#include "engine/object/Routine.h"

namespace Engine {

// What every task keeps for its handles. A failure that nobody has asked for is logged when the last of them goes.
struct TaskOutcome {
    ~TaskOutcome();
    void ThrowIfFailed();

    std::exception_ptr failure;
    bool done = false, asked = false;
};

struct TaskPromiseBase {
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
};

// A wait for a condition that serves tasks and routines alike. It is asked at once, and then each frame;
// it must not throw.
class When {
public:
    explicit When(std::function<bool()> condition) : condition(std::move(condition)) {}

    bool await_ready() const { return condition(); }
    void await_suspend(std::coroutine_handle<Routine::promise_type> routine);
    template <std::derived_from<TaskPromiseBase> Promise> void await_suspend(std::coroutine_handle<Promise> task) {
        Enqueue(task);
    }
    void await_resume() const {}

private:
    void Enqueue(std::coroutine_handle<> task) const;

    std::function<bool()> condition;
    Routine polling;
};

// A pause on the real-time clock. It never ends in the frame in which it began.
When Milliseconds(int count);

// Work that starts at once, belongs to no scene and ends with a value or an exception; it runs on the main thread.
// This is a shared handle: tasks and routines await it, others poll it, and the work goes on when it is dropped.
// Parameters go by value. No object ends a task by going, so across a wait it holds objects, also its own, by Ref.
template <class T = void> class Task {
    struct Outcome : TaskOutcome {
        std::optional<std::conditional_t<std::is_void_v<T>, bool, T>> value;
    };
    struct Promise : TaskPromiseBase {
        Task get_return_object() { return Task(outcome); }
        void unhandled_exception() { outcome->failure = std::current_exception(), outcome->done = true; }
        std::shared_ptr<Outcome> outcome = std::make_shared<Outcome>();
    };
    struct PromiseOfNothing : Promise {
        void return_void() { this->outcome->done = true; }
    };
    struct PromiseOfValue : Promise {
        void return_value(typename decltype(Outcome::value)::value_type value) {
            this->outcome->value.emplace(std::move(value));
            this->outcome->done = true;
        }
    };

public:
    using promise_type = std::conditional_t<std::is_void_v<T>, PromiseOfNothing, PromiseOfValue>;

    // None: nobody waits for it, and its result is T().
    Task() = default;

    bool IsDone() const { return !outcome || outcome->done; }
    // Of one that is done. Its failure is thrown.
    T Result() const {
        if (outcome) outcome->ThrowIfFailed();
        if constexpr (std::is_default_constructible_v<T>)
            if (!outcome) return T();
        if constexpr (!std::is_void_v<T>) return (outcome ? outcome->value : std::nullopt).value();
    }

    auto operator co_await() const {
        struct Awaiter : When {
            Task task;
            T await_resume() const { return task.Result(); }
        };
        return Awaiter{When([task = *this] { return task.IsDone(); }), *this};
    }

private:
    explicit Task(std::shared_ptr<Outcome> outcome) : outcome(std::move(outcome)) {}
    std::shared_ptr<Outcome> outcome;
};

namespace TaskLoop {

// The frame calls it. Tasks resume in the order in which they began to wait; one that awaits another, in the frame
// in which that ends.
void Resume();
// The game quits: every task is dropped where it waits, and its destructors run.
void EndAll();

}

}
