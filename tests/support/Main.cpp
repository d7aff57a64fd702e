#include "engine/system/CrashTrace.h"

#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <fnmatch.h>
#include <poll.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

extern "C" {
#include <sys/pidfd.h>  // Not every version names its functions as C's.
}

// Runs each chosen test in a process of its own, several at once. They are forked from this one, which has loaded
// the libraries already: that takes longer than most tests do.
namespace {

struct RunningTest {
    std::string name;
    pid_t process;
    int end;     // readable once the process has ended
    int output;  // shown only if the test fails
};

bool IsNamedBy(std::string_view patterns, const std::string& name) {
    for (auto pattern : std::views::split(patterns, ':'))
        if (fnmatch(std::string(pattern.begin(), pattern.end()).c_str(), name.c_str(), 0) == 0) return true;
    return false;
}

std::vector<std::string> ChosenTests() {
    const std::string filter = GTEST_FLAG_GET(filter);
    const size_t dash = std::min(filter.find('-'), filter.size());
    const std::string wanted = dash == 0 ? "*" : filter.substr(0, dash),
                      unwanted = filter.substr(dash + (dash < filter.size()));
    std::vector<std::string> names;
    const auto& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const auto& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j) {
            std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(j)->name();
            if (IsNamedBy(wanted, name) && !IsNamedBy(unwanted, name)) names.push_back(std::move(name));
        }
    }
    return names;
}

int Setting(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

// A pipe that holds a byte for each test that may run now. ./test gives one pipe to the programs of all folders.
int Places() {
    int places = Setting("TEST_PLACES", -1);
    if (places < 0) {
        int ends[2];
        if (pipe2(ends, O_CLOEXEC) != 0) std::abort();
        // One descriptor for both directions, as the one from ./test is.
        places = open(("/proc/self/fd/" + std::to_string(ends[0])).c_str(), O_RDWR | O_CLOEXEC);
        const std::string bytes(std::max(1u, std::thread::hardware_concurrency()), '.');
        if (write(places, bytes.data(), bytes.size()) < 0) std::abort();
    }
    fcntl(places, F_SETFL, O_NONBLOCK);
    return places;
}

RunningTest Start(const std::string& name, int places) {
    const int output = memfd_create("output", MFD_CLOEXEC);
    const pid_t parent = getpid(), process = fork();
    if (process < 0 || output < 0) std::abort();
    if (process > 0) return {name, process, pidfd_open(process, 0), output};

    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (getppid() != parent) std::abort();
    close(places);
    dup2(output, STDOUT_FILENO);
    dup2(output, STDERR_FILENO);
    alarm(Setting("TEST_SECONDS", 0));
    GTEST_FLAG_SET(filter, name);
    const int result = RUN_ALL_TESTS();
#if !__has_feature(address_sanitizer)  // which looks for leaks during an orderly exit
    std::cout.flush();
    std::fflush(nullptr);
    _exit(result);  // An orderly one takes as long as many a test.
#endif
    std::exit(result);
}

bool HasPassed(const RunningTest& test) {
    int status = 0;
    waitpid(test.process, &status, 0);
    const bool passed = WIFEXITED(status) && WEXITSTATUS(status) == 0;
    if (!passed) {
        std::string text(lseek(test.output, 0, SEEK_END), '\0');
        if (pread(test.output, text.data(), text.size(), 0) < 0) text = std::strerror(errno);
        std::cout << "\n" << text;
        if (WIFSIGNALED(status))
            std::cout << (WTERMSIG(status) == SIGALRM ? "It took too long" : strsignal(WTERMSIG(status))) << "\n";
        std::cout << "FAILED: " << test.name << std::endl;
    }
    close(test.end);
    close(test.output);
    return passed;
}

int RunApart(const std::vector<std::string>& tests) {
    const int places = Places();
    std::vector<RunningTest> running;
    size_t begun = 0, failed = 0;
    while (begun < tests.size() || !running.empty()) {
        std::vector<pollfd> awaited{{begun < tests.size() ? places : -1, POLLIN, 0}};
        for (const RunningTest& test : running) awaited.push_back({test.end, POLLIN, 0});
        poll(awaited.data(), awaited.size(), -1);
        for (size_t i = running.size(); i-- > 0;) {
            if (!awaited[i + 1].revents) continue;
            failed += !HasPassed(running[i]);
            running.erase(running.begin() + i);
            if (write(places, ".", 1) != 1) std::abort();
        }
        char place;
        if (awaited[0].revents && read(places, &place, 1) == 1) running.push_back(Start(tests[begun++], places));
    }
    std::cout << tests.size() - failed << " passed, " << failed << " failed" << std::endl;
    return failed > 0;
}

}  // namespace

int main(int argc, char** argv) {
    CrashTrace::Begin();
    testing::InitGoogleMock(&argc, argv);
    const auto tests = ChosenTests();
    const bool alone = tests.size() == 1 && !std::getenv("TEST_PLACES");
    return alone || GTEST_FLAG_GET(list_tests) ? RUN_ALL_TESTS() : RunApart(tests);
}
