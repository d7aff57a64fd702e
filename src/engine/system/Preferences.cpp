#include "engine/system/Preferences.h"

#include "engine/system/Clock.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"

#include <future>

namespace Engine::Preferences {

namespace {

// A file's first line tells the kind of its value.
constexpr std::string_view textMark = "text\n", intMark = "int\n";
constexpr std::string_view asideMark = ".unread";

// By file name; nothing for a key without a value.
NameMap<std::optional<std::string>> known;
std::deque<std::string> changed;
// Files that are there, and could not be read, told no kind of value, or made no sense to their reader.
std::set<std::string> unread;

// What is written may be written by another thread, which sees nothing else of the above.
struct Change {
    std::string name;
    std::optional<std::string> content;
    bool isUnread, isDone = false;
};
using Changes = std::vector<Change>;
std::future<Changes> writing;

Disk::Path Folder() { return Disk::SaveFolder() / "preferences"; }

// No key can name another folder, or a half-written file.
std::string FileName(std::string_view key) {
    constexpr char hex[] = "0123456789ABCDEF";
    std::string name = key.empty() ? "%" : "";
    for (uint8_t c : key) {
        if (c < 0x80 && (std::isalnum(c) || c == '_' || c == '-')) name += char(c);
        else name += {'%', hex[c >> 4], hex[c & 15]};
    }
    return name;
}

const std::optional<std::string>& Stored(const std::string& name) {
    auto [entry, added] = known.try_emplace(name);
    if (!added) return entry->second;
    auto& content = entry->second = Disk::Read(Folder() / name);
    // One that can't be read is there all the same: nobody must take it for a first start, and write over it.
    if (!content && Disk::MayExist(Folder() / name)) content = "";
    if (content && !content->starts_with(textMark) && !content->starts_with(intMark)) unread.insert(name);
    return content;
}

std::optional<std::string_view> Value(std::string_view key, std::string_view mark) {
    const auto& stored = Stored(FileName(key));
    if (!stored || !stored->starts_with(mark)) return {};
    return std::string_view(*stored).substr(mark.size());
}

void Store(const std::string& name, std::optional<std::string> content) {
    if (Stored(name) == content) return;
    known[name] = std::move(content);
    std::erase(changed, name);
    changed.push_back(name);
}

constexpr int mostCopies = 10'000;  // a folder that answers nothing must not hang the save

Disk::Path Aside(const std::string& name, int copy) {
    return Folder() / Format("{0}{1}{2}", name, asideMark, copy > 1 ? ToText(copy) : "");
}

int CopiesAside(const std::string& name) {
    int copies = 0;
    while (copies < mostCopies && Disk::MayExist(Aside(name, copies + 1))) ++copies;
    return copies;
}

// What it holds may be whole, and only out of this run's reach.
bool SetAside(const std::string& name) {
    const int copies = CopiesAside(name);
    if (copies == mostCopies) return Log::Error(Format("No name is left to set {0} aside", name)), false;
    std::error_code error;
    std::filesystem::rename(Folder() / name, Aside(name, copies + 1), error);
    if (error && error != std::errc::no_such_file_or_directory)
        return Log::Error(Format("Can't set the preference {0} aside: {1}", name, error.message())), false;
    return true;
}

bool WriteOut(const Change& change) {
    const auto& [name, content, isUnread, isDone] = change;
    if (isUnread && !SetAside(name)) return false;
    if (content) return Disk::Write(Folder() / name, *content);
    std::error_code error;
    std::filesystem::remove(Folder() / name, error);
    if (error) Log::Error(Format("Can't delete the preference {0}: {1}", name, error.message()));
    return !error;
}

Changes WriteAll(Changes changes) {
    bool deletionFailed = false;
    for (Change& change : changes) {
        const bool deletes = !change.content;
        change.isDone = !(deletes && deletionFailed) && WriteOut(change);
        deletionFailed |= deletes && !change.isDone;
    }
    return changes;
}

Changes Unwritten() {
    Changes changes;
    for (const std::string& name : changed) changes.push_back({name, known[name], unread.contains(name)});
    return changes;
}

void NoteWritten(const Changes& changes) {
    for (const Change& change : changes) {
        if (!change.isDone) continue;
        unread.erase(change.name);
        if (known[change.name] == change.content) std::erase(changed, change.name);
    }
}

When WritingEnds() {
    return When([] {
        if (writing.valid() && writing.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            NoteWritten(writing.get());
        return !writing.valid();
    });
}

}

bool Has(std::string_view key) { return bool(Stored(FileName(key))); }

std::string GetText(std::string_view key, std::string_view fallback) {
    return std::string(Value(key, textMark).value_or(fallback));
}

int GetInt(std::string_view key, int fallback) {
    return ParseNumber<int>(Value(key, intMark).value_or("")).value_or(fallback);
}

void SetText(std::string_view key, std::string_view text) { Store(FileName(key), std::string(textMark).append(text)); }
void SetInt(std::string_view key, int number) { Store(FileName(key), std::string(intMark) + ToText(number)); }
void Delete(std::string_view key) { Store(FileName(key), {}); }

void DeleteAll() {
    std::error_code missing;
    for (const auto& file : std::filesystem::directory_iterator(Folder(), missing))
        if (const std::string name = file.path().filename(); name.find(asideMark) == name.npos) Stored(name);
    // From the last name to the first: were the program killed in between, a backup that is still there would bring
    // back what it stands behind.
    for (const auto& [name, content] : known | std::views::reverse)
        if (name != FileName(InstallationIdKey)) Store(name, {});
}

void MarkUnread(std::string_view key) {
    if (Has(key) && IsSaved(key)) unread.insert(FileName(key));
}

std::string GetUnread(std::string_view key) {
    const std::string name = FileName(key);
    const int copies = CopiesAside(name);
    if (!unread.contains(name) && copies == 0) return "";
    std::string bytes = Disk::Read(unread.contains(name) ? Folder() / name : Aside(name, copies)).value_or("");
    return bytes.starts_with(textMark) ? bytes.substr(textMark.size()) : bytes;
}

bool Save() {
    if (writing.valid()) NoteWritten(writing.get());
    NoteWritten(WriteAll(Unwritten()));
    return changed.empty();
}

Task<> SaveInBackground() {
    // On a manual clock the frame waits, or time would outrun the disk, and no run would repeat.
    if (Clock::IsManual()) {
        Save();
        co_return;
    }
    co_await WritingEnds();
    if (changed.empty()) co_return;
    try {
        writing = std::async(std::launch::async, WriteAll, Unwritten());
    } catch (const std::system_error&) {
        Save();  // no thread is to be had
    }
    co_await WritingEnds();
}

bool IsSaved(std::string_view key) { return std::ranges::count(changed, FileName(key)) == 0; }

void Reload() {
    if (writing.valid()) writing.wait();
    writing = {};
    known.clear();
    changed.clear();
    unread.clear();
}

}
