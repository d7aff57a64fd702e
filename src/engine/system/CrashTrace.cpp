#include "engine/system/CrashTrace.h"

#include <csignal>
#include <execinfo.h>
#include <unistd.h>

namespace Engine::CrashTrace {

[[maybe_unused]] static void Tell(int signal) {
    void* calls[24];
    const int count = backtrace(calls, std::size(calls)), ownCalls = std::min(count, 2);  // this one, and the signal's
    constexpr std::string_view heading = "It crashed here (c++filt makes the names readable):\n";
    if (write(STDERR_FILENO, heading.data(), heading.size()) > 0)
        backtrace_symbols_fd(calls + ownCalls, count - ownCalls, STDERR_FILENO);
    raise(signal);
}

void Begin() {
#if !__has_feature(address_sanitizer)  // which tells more
    void* first;
    backtrace(&first, 1);  // The first call loads a library, which a crashed program can't.
    struct sigaction action = {};
    action.sa_handler = Tell;
    action.sa_flags = int(SA_RESETHAND);
    for (int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGABRT}) sigaction(signal, &action, nullptr);
#endif
}

}
