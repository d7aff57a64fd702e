/*
 * The parent process asks the library for the names that the command line's filter lets through,
 * then forks once for each name and waits for that child before it forks the next. Each child
 * prints its rows in a layout that the parent has worked out, so that they line up. A child that
 * crashes turns the exit code to 1, but the others still run. With --benchmark_list_tests the
 * names are only printed and nothing is forked.
 */
#include <benchmark/benchmark.h>
#include <iostream>
#include <sstream>
#include <sys/wait.h>
#include <unistd.h>

// Runs each benchmark in a process of its own: much of what the game starts lasts as long as its process, and would
// count in all that come after it.
namespace {

// One table, although each process writes only its own rows.
class Rows : public benchmark::ConsoleReporter {
public:
    Rows(bool areFirst, size_t nameWidth)
        : ConsoleReporter(isatty(STDOUT_FILENO) ? OO_Color : OO_None), areFirst(areFirst), nameWidth(nameWidth) {
        // The library describes the machine on the error stream, and a stream without a buffer
        // swallows that in all children but the first.
        if (!areFirst) SetErrorStream(&nowhere);
    }

private:
    // A child knows only its own benchmark, so the width of the name column has to come from the
    // parent, which has seen the longest name.
    bool ReportContext(const Context& context) override {
        Context shared = context;
        shared.name_field_width = nameWidth;
        return ConsoleReporter::ReportContext(shared);
    }
    void PrintHeader(const Run& run) override {
        if (areFirst) ConsoleReporter::PrintHeader(run);
    }

    bool areFirst;
    size_t nameWidth;
    std::ostream nowhere{nullptr};
};

// Flags that the option doesn't name keep their values, so the filter from the command line still
// holds.
void Set(std::string option) {
    char program[] = "benchmarks", *arguments[] = {program, option.data(), nullptr};
    int count = 2;
    benchmark::Initialize(&count, arguments);
}

std::vector<std::string> ChosenNames() {
    std::stringstream written;
    benchmark::ConsoleReporter list;
    list.SetOutputStream(&written);
    Set("--benchmark_list_tests=true");
    benchmark::RunSpecifiedBenchmarks(&list);
    // The children inherit this flag, and would list their benchmark instead of running it.
    Set("--benchmark_list_tests=false");
    std::vector<std::string> names;
    for (std::string name; std::getline(written, name);) names.push_back(name);
    return names;
}

}

int main(int argc, char** argv) {
    const bool lists = std::any_of(argv, argv + argc, [](std::string_view s) { return s == "--benchmark_list_tests"; });
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    if (lists) return !benchmark::RunSpecifiedBenchmarks();

    const std::vector<std::string> names = ChosenNames();
    size_t width = 0;
    for (const std::string& name : names) width = std::max(width, name.size());
    // A filter that matches nothing counts as a failure.
    bool haveAllEnded = !names.empty();
    for (const std::string& name : names) {
        const pid_t process = fork();
        if (process == 0) {
            Rows rows(&name == &names.front(), width);
            benchmark::RunSpecifiedBenchmarks(&rows, "^" + name + "$");
            // _exit flushes no streams, so rows still in the buffer would be lost.
            std::cout.flush();
            _exit(0);
        }
        int status = 0;
        waitpid(process, &status, 0);
        if (status == 0) continue;
        std::cerr << name << " has failed\n";
        haveAllEnded = false;
    }
    return !haveAllEnded;
}
