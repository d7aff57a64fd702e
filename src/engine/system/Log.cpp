/*
 * Writes each line to stderr at once and hands it to the listeners on the main thread. Lines of
 * other threads wait in a queue under the mutex until DeliverLinesOfOtherThreads.
 */
#include "engine/system/Log.h"
#include "engine/system/Threads.h"

namespace Engine::Log {

static std::mutex mutex;
static std::vector<LogLine> fromOtherThreads;
static std::atomic<int> errors;

static void Deliver(const LogLine& line) {
    static bool delivering = false;
    if (std::exchange(delivering, true)) return;
    // The flag is still set here, so a report of failing listeners reaches stderr and the count,
    // but not those listeners again.
    if (std::string failures = OnLine.CallSafe(line); !failures.empty()) Error(failures);
    delivering = false;
}

void Write(LogType type, std::string_view message, const Object* context) {
    LogLine line{type, std::string(message), context ? context->LogName() : ""};
    errors += type >= LogType::Error;
    std::fputs(Format(context ? "{0}: {1} ({2})\n" : "{0}: {1}\n", type, message, line.trace).c_str(), stderr);
    if (IsMainThread()) return Deliver(line);
    std::lock_guard lock(mutex);
    fromOtherThreads.push_back(std::move(line));
}

void DeliverLinesOfOtherThreads() {
    std::unique_lock lock(mutex);
    std::vector<LogLine> lines = std::exchange(fromOtherThreads, {});
    // Listeners run without the lock, or threads that log meanwhile would have to wait for them.
    lock.unlock();
    for (const LogLine& line : lines) Deliver(line);
}

int ErrorCount() { return errors; }

}
