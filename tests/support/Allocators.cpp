/*
 * Replaces the program's global new and delete so that what passes through them is counted, by
 * thread and for the whole process. While a thread has notes open, the call stack of each
 * allocation is recorded too. StacksIn opens the notes, runs the work, closes them, and has
 * addr2line turn the addresses into text. Counter and notes belong to one thread, so what the work
 * allocates on other threads shows only in Held.
 */
#include "support/Allocators.h"

#include "engine/system/Strings.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <link.h>

namespace {

constexpr int depth = 40;
using Stack = std::array<void*, depth>;

// Only goes up: freeing doesn't lower it, so callers compare two readings.
thread_local size_t count;
std::atomic<int64_t> held;

struct Notes {
    std::map<Stack, size_t> stacks;
    // A map's iterators stay valid while others are inserted, so a freed block leads straight to
    // its stack's entry.
    std::unordered_map<void*, std::map<Stack, size_t>::iterator> places;
    bool forgetsFreed = false;
};
thread_local Notes* notes;

// The notes' own memory doesn't count.
template <class Work> void WithNotes(Work&& work) {
    // With the pointer taken away, allocations by the maps themselves find no notes here and don't
    // recurse.
    Notes* open = std::exchange(notes, nullptr);
    if (!open) return;
    const size_t before = count;
    work(*open);
    count = before;
    notes = open;
}

void* Allocate(size_t size) {
    ++count;
    // malloc(0) may return null, which operator new would take for a lack of memory.
    void* memory = std::malloc(std::max<size_t>(size, 1));
    held.fetch_add(memory != nullptr, std::memory_order_relaxed);
    WithNotes([&](Notes& open) {
        // Slots beyond the stack's depth stay null. So equal call paths make equal keys, and
        // StacksIn finds where a stack ends.
        Stack stack{};
        backtrace(stack.data(), depth);
        auto entry = open.stacks.try_emplace(stack).first;
        ++entry->second;
        if (open.forgetsFreed) open.places.insert_or_assign(memory, entry);
    });
    return memory;
}

void Free(void* memory) {
    if (!memory) return;
    held.fetch_sub(1, std::memory_order_relaxed);
    WithNotes([&](Notes& open) {
        // A block from before the notes were opened isn't found and changes nothing. One that
        // another thread frees still counts as held.
        if (auto place = open.places.find(memory); place != open.places.end()) {
            --place->second->second;
            open.places.erase(place);
        }
    });
    std::free(memory);
}

// The functions at these addresses and those that were inlined there, with file and line, as far as they are the
// game's own. One call for each library: reading its debug information takes a second.
std::map<void*, std::string> Names(const std::set<void*>& addresses) {
    std::map<std::string, std::vector<std::pair<void*, size_t>>> modules;
    for (void* address : addresses) {
        Dl_info place;
        link_map* module = nullptr;
        if (!dladdr1(address, &place, reinterpret_cast<void**>(&module), RTLD_DL_LINKMAP)) continue;
        const std::string_view file = place.dli_fname;
        // The stack holds return addresses; one byte less lies within the call, so the line found
        // is the call's own. With a library loaded at 0x1000, address 0x1050 becomes offset 0x4f.
        if (file.find("/build/") != file.npos)
            modules[std::string(file)].push_back({address, size_t(address) - module->l_addr - 1});
    }
    std::map<void*, std::string> names;
    for (const auto& [file, places] : modules) {
        std::ostringstream command;
        command << "addr2line -Cfpia -e '" << file << "'" << std::hex;
        for (const auto& [address, offset] : places) command << " 0x" << offset;
        std::unique_ptr<FILE, int (*)(FILE*)> output(popen(command.str().c_str(), "r"), pclose);
        size_t next = 0;
        for (char line[2000]; output && std::fgets(line, sizeof line, output.get());) {
            const std::string_view read = line;
            // Each answer starts with its address; lines without one are the functions it was
            // inlined into, and belong to the same place.
            if (read.starts_with("0x")) ++next;
            if (next > places.size() || read.find("/src/") == read.npos || read.find("/usr/") != read.npos) continue;
            names[places[next - 1].first] +=
                Format("    {0}", read.substr(read.starts_with("0x") ? read.find(": ") + 2 : 0));
        }
    }
    return names;
}

}

void* operator new(size_t size) {
    if (void* memory = Allocate(size)) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept { return Allocate(size); }
void operator delete(void* memory) noexcept { Free(memory); }
void operator delete(void* memory, size_t) noexcept { Free(memory); }

size_t Allocators::Count() { return count; }

int64_t Allocators::Held() { return held; }

static std::string StacksIn(const std::function<void()>& work, bool forgetsFreed) {
    Notes noted{.forgetsFreed = forgetsFreed};
    void* first;
    backtrace(&first, 1);  // The first call loads a library.
    notes = &noted;
    work();
    notes = nullptr;
    std::set<void*> addresses;
    std::vector<std::pair<size_t, const Stack*>> busiest;
    for (const auto& [stack, times] : noted.stacks) {
        // Only KeptBy gets here: everything from this stack was freed again.
        if (times == 0) continue;
        busiest.push_back({times, &stack});
        addresses.insert(stack.begin(), std::ranges::find(stack, nullptr));
    }
    std::ranges::sort(busiest, std::greater());
    std::map<void*, std::string> names = Names(addresses);
    std::string text;
    for (const auto& [times, stack] : busiest) {
        text += Format("{0} times:\n", times);
        for (void* address : *stack) text += names[address];
    }
    return text;
}

std::string Allocators::In(const std::function<void()>& work) { return StacksIn(work, false); }
std::string Allocators::KeptBy(const std::function<void()>& work) { return StacksIn(work, true); }
