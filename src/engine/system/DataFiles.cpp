/*
 * Finds authored JSON by name in two layers: texts from Put, and below them the files on the disk
 * that Hide hasn't covered. Read parses a file at its first use and keeps the value, so Put and
 * Hide must drop what they make stale.
 */
#include "engine/system/DataFiles.h"

#include "engine/system/Disk.h"
#include "engine/system/Log.h"

namespace Engine::DataFiles {

namespace fs = std::filesystem;

static NameMap<std::string> laidOver;
static std::vector<std::string> hidden;
static NameMap<JsonValue> parsed;

static fs::path Folder() { return Disk::GameFolder() / "data"; }

// Whole folder names count: "shop" holds "shop/a.json" and itself, but not "shopping/a.json".
static bool IsInside(std::string_view path, std::string_view folder) {
    return folder.empty() || (path.starts_with(folder) && (path.size() == folder.size() || path[folder.size()] == '/'));
}

// Only what was found here is ever opened, so a name from a save or a server leads nowhere else.
static const std::set<std::string, std::less<>>& OnDisk() {
    // The folder is walked once, at the first use, so files that are added later stay unknown.
    // Without the folder the set is empty.
    static const auto paths = [] {
        std::set<std::string, std::less<>> found;
        std::error_code missing;
        // One more for the slash, which leaves paths such as "shop/a.json".
        size_t prefix = Folder().native().size() + 1;
        for (const auto& entry : fs::recursive_directory_iterator(Folder(), missing))
            if (entry.path().extension() == ".json") found.insert(entry.path().native().substr(prefix));
        return found;
    }();
    return paths;
}

static bool IsVisibleOnDisk(std::string_view path) {
    return OnDisk().contains(path) &&
           std::ranges::none_of(hidden, [&](auto& folder) { return IsInside(path, folder); });
}

bool Exists(std::string_view path) { return laidOver.contains(path) || IsVisibleOnDisk(path); }

JsonValue Read(std::string_view path) {
    if (auto known = parsed.find(path); known != parsed.end()) return known->second;
    std::optional<std::string> text;
    if (auto over = laidOver.find(path); over != laidOver.end()) text = over->second;
    else if (IsVisibleOnDisk(path)) text = Disk::Read(Folder() / path);

    std::string name = Format("data/{0}", path);
    if (!text) Log::Error(Format("{0}: there is no such file", name));
    // Null is kept as well, or each further Read of a missing file would log it again.
    return parsed[std::string(path)] = text ? JsonValue::FromAuthored(*text, name) : JsonValue();
}

std::vector<std::string> List(std::string_view folder) {
    // The set sorts the paths and merges a file that is in both layers.
    std::set<std::string> paths;
    for (const std::string& path : OnDisk())
        if (IsInside(path, folder) && IsVisibleOnDisk(path)) paths.insert(path);
    for (const auto& [path, text] : laidOver)
        if (IsInside(path, folder)) paths.insert(path);
    return {paths.begin(), paths.end()};
}

void Put(std::string_view path, std::string text) {
    laidOver[std::string(path)] = std::move(text);
    parsed.erase(std::string(path));
}

void Hide(std::string_view path) {
    hidden.emplace_back(path);
    // A folder may cover many parsed files, so all go; those from Put are parsed again when
    // needed.
    parsed.clear();
}

}
