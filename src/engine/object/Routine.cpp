/*
 * Drives coroutines that span frames. Start wraps a routine in a Run, which steps it to its next
 * wait and then lines up in one of three queues according to the kind of that wait. The Routines
 * functions go through a queue and step whatever is due. Routines that await each other are
 * stepped through the outermost, whose promise holds the current wait and the innermost handle for
 * the whole chain.
 */
#include "engine/object/Routine.h"

#include "engine/object/Failure.h"
#include "engine/system/Clock.h"

namespace Engine {

Routine::~Routine() {
    if (handle) handle.destroy();
}

// Nested routines come back to this loop instead of resuming each other, so the stack never grows.
bool Routine::Step() {
    if (!handle || handle.done()) return false;
    promise_type& root = handle.promise();
    // The last wait is over. Left in place, it would keep the loop from resuming anything.
    root.wait.reset();
    while (!root.wait) {
        auto running = root.innermost;
        running.resume();
        if (!running.done()) continue;
        // The outermost has ended: await_resume throws its failure, if there is one, to the caller
        // of Step.
        if (running == handle) return await_resume(), false;
        // The awaiting routine goes on next and meets the failure of the ended one in
        // await_resume, so a failure climbs one level at a time.
        root.innermost = running.promise().outer;
    }
    return true;
}

void Routine::await_suspend(std::coroutine_handle<promise_type> outer) {
    promise_type& promise = handle.promise();
    promise.outer = outer;
    // Taken from the awaiting routine, so that at any depth a Wait is stored where Step looks for
    // it.
    promise.root = outer.promise().root;
    promise.root->innermost = handle;
}

void Routine::await_resume() const {
    if (handle && handle.promise().failure) std::rethrow_exception(handle.promise().failure);
}

Routine Until(std::function<bool()> condition) {
    while (!condition()) co_await NextFrame();
}

bool RoutineHandle::Stop() {
    Object* running = std::exchange(run, {});
    DestroyNow(running);
    // Only tells whether there was one; the object may be gone by now.
    return running;
}

static Routine UntilEnded(RoutineHandle handle) {
    while (handle) co_await NextFrame();
}

Routine RoutineHandle::operator co_await() const { return UntilEnded(*this); }

namespace {

class Run;
std::vector<Ref<Run>> inFrame, afterPhysicsStep, atEndOfFrame;

class Run : public Object {
public:
    Run(const Object& host, Routine routine) : host(&host), routine(std::move(routine)) {}

    void Step() {
        bool waits = false;
        stepping = true;
        // waits stays false when the routine throws, so once Guarded returns, a failed routine is
        // destroyed like one that ended.
        Guarded(host, [&] { waits = routine.Step(); });
        stepping = false;
        // Stopped from inside: OnRelease left the coroutine alone while it ran, and now that it is
        // suspended it can go.
        if (IsDestroyed()) routine = {};
        else if (waits) Enqueue(routine.Waiting());
        else DestroyNow(this);
    }

    bool IsDue() const {
        switch (kind) {
        case Wait::Kind::NextFrame: return Clock::Frame() > frame;
        // Seconds(0) gives a time already past, so the frame comparison alone holds it back until
        // the next frame.
        case Wait::Kind::Seconds: return Clock::Frame() > frame && Clock::Now() >= time;
        case Wait::Kind::RealSeconds: return Clock::Frame() > frame && Clock::RealNow() >= time;
        default: return true;
        }
    }

private:
    void Enqueue(Wait wait) {
        // Frame times that add up to the wait must end it, whatever their rounding.
        constexpr double slack = 1e-6;
        kind = wait.kind;
        frame = Clock::Frame();
        // Seconds(0.5) begun at 2.0 gives 2.499999, so a frame at 2.4999999 ends it.
        time = (kind == Wait::Kind::RealSeconds ? Clock::RealNow() : Clock::Now()) + wait.seconds - slack;
        auto& queue = kind == Wait::Kind::PhysicsStep  ? afterPhysicsStep
                      : kind == Wait::Kind::EndOfFrame ? atEndOfFrame
                                                       : inFrame;
        queue.push_back(this);
    }

    void OnRelease() override {
        if (!stepping) routine = {};
    }

    Ref<Object> host;
    Routine routine;
    bool stepping = false;
    Wait::Kind kind{};
    uint64_t frame = 0;
    double time = 0;
};

// Those that begin to wait meanwhile line up behind, for the next time.
void Resume(std::vector<Ref<Run>>& queue) {
    // Indices, as a step may append to the queue and move its storage. With A, B, C where B isn't
    // due, A waits again and C ends, the loop leaves B, B, C, A with kept at 1; erasing from 1 up
    // to 3 leaves B, A.
    size_t count = queue.size(), kept = 0;
    for (size_t i = 0; i < count; ++i) {
        Run* run = queue[i];
        if (!run) continue;
        if (run->IsDue()) run->Step();
        else queue[kept++] = queue[i];
    }
    queue.erase(queue.begin() + ptrdiff_t(kept), queue.begin() + ptrdiff_t(count));
}

}

RoutineHandle Routines::Start(const Object& host, Routine routine, std::vector<RoutineHandle>& hosted,
                              RoutineHandle* slot) {
    auto* run = new Run(host, std::move(routine));
    RoutineHandle handle;
    handle.run = run;
    std::erase_if(hosted, [](const RoutineHandle& other) { return !other; });
    hosted.push_back(handle);
    if (slot) *slot = handle;
    // A routine that never waits ends in here, so the returned handle can already read as not
    // running.
    run->Step();
    return handle;
}

void Routines::ResumeAfterPhysicsStep() { Resume(afterPhysicsStep); }
void Routines::ResumeInFrame() { Resume(inFrame); }
void Routines::ResumeAtEndOfFrame() { Resume(atEndOfFrame); }

}
