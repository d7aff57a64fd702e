/*
 * Opens tables from their folders and reads their content in stages. Opening one creates an object
 * for each entry with just its id, name and category, indexes these, then reads the category
 * settings and the table's own members. The other members of an entry are read when EntryAt first
 * hands it out. Both lookup maps hold positions in rows, so rows must keep its order once
 * IndexRows has run.
 */
#include "core/data/Database.h"

#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/DataFiles.h"
#include "engine/system/Log.h"

FIELDS(Database)

static constexpr std::string_view tableFile = "_table.json", folderFile = "_folder.json", ownSettings = "Settings";

static std::string_view LastStep(std::string_view path) { return path.substr(path.rfind('/') + 1); }

static void ReadFile(Object& object, const std::string& path) {
    if (!DataFiles::Exists(path)) return;
    DataReader reader;
    if (JsonValue json = DataFiles::Read(path); !json.IsNull()) reader.ReadObject(object, json);
    reader.Finish();
}

// The copy overwrites Name as well, so it is put back: the category's number is computed from it,
// and entries already carry that number.
static void Inherit(DatabaseSettings& settings, const DatabaseSettings& outer) {
    Cloner cloner;
    std::string name = settings.Name;
    cloner.CopyMembers(outer.DynamicType(), static_cast<const Object*>(&outer), static_cast<Object*>(&settings));
    cloner.Finish();
    settings.Name = name;
}

Database::Database(std::string_view folder, const TypeInfo& entryType, const TypeInfo& settingsType)
    : folder(folder), entryType(entryType), settingsType(settingsType) {}

Database& Database::Of(const TypeInfo& type) {
    static std::unordered_map<const TypeInfo*, Ref<Database>> opened;
    if (Database* known = opened[&type]) return *known;

    Owned<Database> made = type.Create<Database>();
    Database& table = *made;
    table.ListFiles();
    // Known before anything is read, since what it holds may lead back here.
    opened[&type] = &table;
    Assets::Keep(std::move(made));
    table.ReadShared();
    return table;
}

std::vector<Database*> Database::All() {
    std::vector<Database*> tables;
    for (const TypeInfo* type : Types::DerivedFrom<Database>()) tables.push_back(&Of(*type));
    return tables;
}

void Database::ListFiles() {
    // The table's own folder is entered even without a _folder.json, so there is always a category
    // to fall back on. The set sorts a path before the longer ones that begin with it, which puts
    // outer folders ahead of inner ones.
    std::set<std::string> categoryPaths{Format("tables/{0}/", folder)};
    for (const std::string& path : DataFiles::List(Format("tables/{0}", folder))) {
        std::string_view file = LastStep(path);
        if (file == folderFile) categoryPaths.insert(path.substr(0, path.size() - file.size()));
        else if (file != tableFile) AddRow(path);
    }
    for (const std::string& path : categoryPaths) AddCategory(path);
    IndexRows();
}

void Database::AddCategory(std::string path) {
    std::string file = path + std::string(folderFile);
    JsonObject json = DataFiles::Exists(file) ? DataFiles::Read(file).AsObject() : nullptr;
    Owned<DatabaseSettings> settings = settingsType.Create<DatabaseSettings>();
    // The name is needed before the other settings are read, because IndexRows gives entries their
    // category from it. Without one in the file, "tables/items/crops/" gives "crops".
    settings->Name = json.Get("Name", std::string(LastStep(path.substr(0, path.size() - 1))));
    // Categories are compared by number, so this also catches different names with the same hash.
    // The new one isn't in the list yet and can't find itself.
    if (const DatabaseSettings* twin = FindSettings(settings->Category()))
        Log::Error(
            Format("data/{0}: the category \"{1}\" can't be told from \"{2}\"", file, settings->Name, twin->Name));
    categories.push_back({std::move(path), std::move(settings)});
}

void Database::AddRow(const std::string& path) {
    JsonValue json = DataFiles::Read(path);
    if (json.IsNull()) return;
    DataReader reader;
    // A missing id becomes -1 and is refused like a negative one; the row is then left out.
    int id = json["id"].As<int>().value_or(-1);
    if (!reader.Expect(id >= 0, json, "an \"id\" of 0 or more")) return;
    Owned<DatabaseEntry> entry(static_cast<DatabaseEntry*>(reader.CreateObject(json, entryType.name)));
    if (!entry) return;
    std::string_view file = LastStep(path);
    entry->id = id;
    entry->name = file.substr(0, file.rfind('.'));
    rows.push_back({std::move(entry), path});
}

void Database::IndexRows() {
    // Sorting must come before the maps are filled, since they store positions. It also puts the
    // highest id last: with 1, 2 and 5 the advice is 6, not the gap at 3.
    std::ranges::stable_sort(rows, {}, [](const Row& row) { return row.entry->id; });
    const std::string nextFree = rows.empty() ? "" : Format("; {0} is free for the new one", rows.back().entry->id + 1);
    for (size_t i = 0; i < rows.size(); ++i) {
        auto claim = [&](auto& index, const auto& key, std::string_view what, std::string_view advice) {
            // An emplace that adds nothing returns the row that holds the key, so the error can
            // name both files.
            if (auto [place, added] = index.emplace(key, i); !added)
                throw std::runtime_error(Format("data/{0}: the {1} {2} is that of data/{3}{4}", rows[i].path, what, key,
                                                rows[place->second].path, advice));
        };
        DatabaseEntry& entry = *rows[i].entry;
        claim(rowById, entry.id, "id", nextFree);
        claim(rowByName, entry.name, "name", "");
        entry.settings = &SettingsAround(rows[i].path, categories.size());
        entry.category = entry.settings->Category();
    }
}

// The settings come first: the table's own members may name entries, and those look at their settings.
void Database::ReadShared() {
    for (size_t i = 0; i < categories.size(); ++i) {
        auto& [path, settings] = categories[i];
        // Outer folders have been read by now, so what is copied already includes what they
        // inherited. The limit i keeps a category from finding itself. Its own file is read
        // afterwards and replaces just what it gives.
        if (i > 0) Inherit(*settings, SettingsAround(path, i));
        ReadFile(*settings, path + std::string(folderFile));
    }
    ReadFile(*this, Format("tables/{0}/{1}", folder, tableFile));
}

void Database::ReadRow(const Row& row) const {
    DatabaseEntry& entry = *row.entry;
    // The file is read a second time, as AddRow kept only the id and the object.
    JsonValue json = DataFiles::Read(row.path);
    DataReader reader;
    if (const JsonValue& own = json[ownSettings]; !own.IsNull()) {
        // The entry gets its own copy, as changing the folder's settings would change them for its
        // other entries. Its category stays that of the folder.
        auto& settings = static_cast<DatabaseSettings&>(Assets::Keep(Clone(*entry.settings)));
        entry.settings = &settings;
        reader.ReadObject(settings, own);
    }
    JsonObject members;
    for (const auto& [name, value] : json.AsObject())
        if (name != ownSettings) members.Set(name, value);
    reader.ReadObject(entry, members);
    reader.Finish();
}

// Walks back from the end, so the innermost folder is met first; the table's folder at position 0
// ends the search. The closing slash in each path keeps "crops/" from matching "crops_old/". The
// count must be at least 1.
DatabaseSettings& Database::SettingsAround(std::string_view path, size_t count) const {
    while (!path.starts_with(categories[count - 1].path)) --count;
    return *categories[count - 1].settings;
}

DatabaseEntry& Database::EntryAt(size_t index) const {
    const Row& row = rows[index];
    // The flag is set before reading, so two entries that name each other don't recurse forever:
    // the inner lookup gets the first one half read.
    if (!std::exchange(row.read, true)) ReadRow(row);
    return *row.entry;
}

DatabaseEntry* Database::FindEntry(int id) const {
    auto found = rowById.find(id);
    return found == rowById.end() ? nullptr : &EntryAt(found->second);
}

DatabaseEntry* Database::FindEntry(std::string_view name) const {
    auto found = rowByName.find(name);
    return found == rowByName.end() ? nullptr : &EntryAt(found->second);
}

std::vector<std::string> Database::Categories() const {
    std::vector<std::string> names;
    for (const CategoryFolder& category : categories) names.push_back(category.settings->Name);
    return names;
}

std::string Database::GetCategoryName(DatabaseCategory category) const {
    const DatabaseSettings* settings = FindSettings(category);
    return settings ? settings->Name : "Unknown";
}

const DatabaseSettings* Database::FindSettings(DatabaseCategory category) const {
    // From the back, so of two categories with the same number the later one is found.
    for (size_t i = categories.size(); i-- > 0;)
        if (categories[i].settings->Category() == category) return categories[i].settings;
    return nullptr;
}
