#pragma once

#include "engine/object/Ref.h"

namespace Engine {

// What a routine waits for: co_await Seconds(0.5f).
struct Wait {
    enum class Kind : uint8_t { NextFrame, Seconds, RealSeconds, PhysicsStep, EndOfFrame };
    Kind kind = Kind::NextFrame;
    double seconds = 0;

    bool await_ready() const { return false; }
    template <class Promise> void await_suspend(std::coroutine_handle<Promise> routine) const {
        routine.promise().root->wait = *this;
    }
    void await_resume() const {}
};

// A time wait never ends in the frame in which it began.
inline Wait NextFrame() { return {}; }
inline Wait Seconds(double seconds) { return {Wait::Kind::Seconds, seconds}; }
inline Wait RealSeconds(double seconds) { return {Wait::Kind::RealSeconds, seconds}; }
inline Wait NextPhysicsStep() { return {Wait::Kind::PhysicsStep}; }
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame}; }

// Work that spans frames. Component::StartRoutine runs it, another routine awaits it, or Step pulls it by hand.
// Its parameters go by value, and a capturing lambda is never one. Name a lambda before it enters a co_await
// expression: the compiler destroys its captures twice there.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        // The outermost of the routines that await each other keeps the state of all.
        promise_type* root = this;
        std::coroutine_handle<promise_type> innermost, outer;
        std::optional<Wait> wait;
        std::exception_ptr failure;

        Routine get_return_object() {
            return Routine(innermost = std::coroutine_handle<promise_type>::from_promise(*this));
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { failure = std::current_exception(); }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine other) noexcept { return std::swap(handle, other.handle), *this; }
    ~Routine();

    // Runs to the next wait; false once it has ended. Its failure is thrown.
    bool Step();
    Wait Waiting() const { return handle.promise().wait.value_or(Wait{}); }

    bool await_ready() const { return !handle || handle.done(); }
    void await_suspend(std::coroutine_handle<promise_type> outer);
    void await_resume() const;

private:
    explicit Routine(std::coroutine_handle<promise_type> handle) : handle(handle) {}
    std::coroutine_handle<promise_type> handle;
};

// Asks at once, and then each frame.
Routine Until(std::function<bool()> condition);

// A started routine. It reads as not running once that has ended, however it did.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const { return bool(run); }
    explicit operator bool() const { return IsRunning(); }
    // True when it was running. Stopped from inside, it goes on to its next wait and no further.
    bool Stop();
    Routine operator co_await() const;

private:
    friend class Routines;
    Ref<Object> run;
};

// Keeps started routines and resumes them in the order in which they began to wait.
class Routines {
public:
    // Runs it up to its first wait. List and slot have the handle by then, so that it can be stopped from inside.
    static RoutineHandle Start(const Object& host, Routine routine, std::vector<RoutineHandle>& hosted,
                               RoutineHandle* slot = nullptr);
    static void ResumeAfterPhysicsStep();
    static void ResumeInFrame();
    static void ResumeAtEndOfFrame();
};

}
