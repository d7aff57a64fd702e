/*
 * Resumes tasks once the conditions they wait for hold, and brings up failures that nobody asked
 * for. A task that awaits a When lines up in waitingTasks, while a routine awaits a polling
 * routine made from the same condition.
 */
#include "engine/object/Task.h"

#include "engine/object/Failure.h"
#include "engine/system/Clock.h"

namespace Engine {

namespace {

struct WaitingTask {
    std::coroutine_handle<> task;
    const When* wait;  // lives in the task
};
std::vector<WaitingTask> waitingTasks;

}

TaskOutcome::~TaskOutcome() {
    // Thrown under Guarded, since an exception that left a destructor would end the program.
    if (!asked) Guarded(nullptr, [&] { ThrowIfFailed(); });
}

void TaskOutcome::ThrowIfFailed() {
    if (!failure) return;
    asked = true;
    std::rethrow_exception(failure);
}

void When::await_suspend(std::coroutine_handle<Routine::promise_type> routine) {
    polling = Until(condition);
    polling.await_suspend(routine);
}

void When::Enqueue(std::coroutine_handle<> task) const { waitingTasks.push_back({task, this}); }

When Milliseconds(int count) {
    // Frame times that add up to the pause must end it, whatever their rounding.
    constexpr double slack = 1e-6;
    return When([frame = Clock::Frame(), end = Clock::RealNow() + count / 1000.0 - slack] {
        return Clock::Frame() > frame && Clock::RealNow() >= end;
    });
}

void TaskLoop::Resume() {
    auto isDue = [](const WaitingTask& waiting) { return waiting.wait->await_ready(); };
    for (;;) {
        // Searched from the front after each resume, as the task may have added waits or fulfilled
        // an earlier one.
        auto due = std::ranges::find_if(waitingTasks, isDue);
        if (due == waitingTasks.end()) return;
        std::coroutine_handle<> task = due->task;
        // Erased before the resume, which may end the task and with it the When that the entry
        // points to.
        waitingTasks.erase(due);
        task.resume();
    }
}

void TaskLoop::EndAll() {
    // Destructors run here may start tasks that wait, hence the emptied list and the outer loop.
    while (!waitingTasks.empty())
        for (const WaitingTask& waiting : std::exchange(waitingTasks, {})) waiting.task.destroy();
}

}
