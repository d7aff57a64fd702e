#include "engine/system/Preferences.h"

#include "engine/system/Disk.h"
#include "engine/system/Log.h"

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

// What it holds may be whole, and only out of this run's reach.
bool SetAsideIfUnread(const std::string& name) {
    if (!unread.contains(name)) return true;
    constexpr int mostCopies = 10'000;  // a folder that answers nothing must not hang the save
    Disk::Path aside = Folder() / Format("{0}{1}", name, asideMark);
    for (int copy = 2; Disk::MayExist(aside); ++copy) {
        if (copy > mostCopies) return Log::Error(Format("No name is left to set {0} aside", name)), false;
        aside = Folder() / Format("{0}{1}{2}", name, asideMark, copy);
    }
    std::error_code error;
    std::filesystem::rename(Folder() / name, aside, error);
    if (error && error != std::errc::no_such_file_or_directory)
        return Log::Error(Format("Can't set the preference {0} aside: {1}", name, error.message())), false;
    unread.erase(name);
    return true;
}

bool WriteOut(const std::string& name) {
    if (!SetAsideIfUnread(name)) return false;
    if (const auto& content = known[name]) return Disk::Write(Folder() / name, *content);
    std::error_code error;
    std::filesystem::remove(Folder() / name, error);
    if (error) Log::Error(Format("Can't delete the preference {0}: {1}", name, error.message()));
    return !error;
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
    // From the last name to the first: were the program killed in between, a backup that is still there would bring back
    // what it stands behind.
    for (const auto& [name, content] : known | std::views::reverse)
        if (name != FileName(InstallationIdKey)) Store(name, {});
}

void MarkUnread(std::string_view key) {
    if (Has(key) && IsSaved(key)) unread.insert(FileName(key));
}

bool Save() {
    bool deletionFailed = false;
    for (const std::string& name : std::exchange(changed, {})) {
        const bool deletes = !known[name];
        if (!(deletes && deletionFailed) && WriteOut(name)) continue;
        deletionFailed |= deletes;
        changed.push_back(name);
    }
    return changed.empty();
}

bool IsSaved(std::string_view key) { return std::ranges::count(changed, FileName(key)) == 0; }

void Reload() {
    known.clear();
    changed.clear();
    unread.clear();
}

}
