#pragma once

#include "core/data/DatabaseEntry.h"
#include "engine/system/Json.h"

// A table of entries with ids and unique names, written in data/tables/FOLDER/:
//
//   _table.json          the members of the table's own class, if it has any
//   _folder.json         in any folder: it makes that folder a category, with these settings. A folder without one
//                        belongs to the category around it; the one at the top is the table's default
//   folders…/NAME.json   an entry
//
// Entries stand in the order of their ids. Each is read when it is first asked for, so whatever data names, in this
// table or another, is complete by then unless the two name each other. An id or a name used twice throws.
class Database : public Object {
    OBJECT(Database, Object)
public:
    using Settings = DatabaseSettings;

    static Database& Of(const TypeInfo& type);
    static std::vector<Database*> All();

    const std::string& Folder() const { return folder; }
    size_t Count() const { return rows.size(); }
    // -1 for an empty table.
    int MaxID() const { return rows.empty() ? -1 : rows.back().entry->id; }

    // Null when there is none.
    DatabaseEntry* FindEntry(int id) const;
    DatabaseEntry* FindEntry(std::string_view name) const;
    DatabaseEntry& EntryAt(size_t index) const;

    std::vector<std::string> Categories() const;
    // "Unknown" when there is none.
    std::string GetCategoryName(DatabaseCategory category) const;
    const DatabaseSettings* FindSettings(DatabaseCategory category) const;

protected:
    Database(std::string_view folder, const TypeInfo& entryType, const TypeInfo& settingsType);

private:
    struct Row {
        Owned<DatabaseEntry> entry;
        std::string path;
        mutable bool read = false;
    };
    struct CategoryFolder {
        std::string path;  // with its closing slash
        Owned<DatabaseSettings> settings;
    };

    void ListFiles();
    void AddCategory(std::string path);
    void AddRow(const std::string& path);
    void IndexRows();
    void ReadShared();
    void ReadRow(const Row& row) const;
    // The last of the first `count` categories that lies around a path.
    DatabaseSettings& SettingsAround(std::string_view path, size_t count) const;

    std::string folder;
    const TypeInfo &entryType, &settingsType;
    std::vector<Row> rows;
    std::unordered_map<int, size_t> rowById;
    NameMap<size_t> rowByName;
    std::vector<CategoryFolder> categories;  // each behind those around it
};

// class ItemDatabase : public DatabaseOf<ItemDatabase, ItemData, ItemCategorySettings> {
//     OBJECT(ItemDatabase, Database)
// public:
//     ItemDatabase() : DatabaseOf("items") {}
template <class TDatabase, class TEntry, class TSettings = DatabaseSettings> class DatabaseOf : public Database {
public:
    using CategorySettings = TSettings;

    // A table without files is empty.
    static TDatabase& Instance() {
        static Ref<TDatabase> instance;
        if (!instance) instance = &static_cast<TDatabase&>(Of(TDatabase::StaticType()));
        return *instance;
    }

    // Null when there is none.
    TEntry* operator[](int id) const { return static_cast<TEntry*>(FindEntry(id)); }
    TEntry* operator[](std::string_view name) const { return static_cast<TEntry*>(FindEntry(name)); }
    const TSettings* GetSettings(std::string_view categoryName) const {
        return static_cast<const TSettings*>(FindSettings(DatabaseCategory(categoryName)));
    }

    std::vector<TEntry*> operator[](const DatabaseSettings& settings) const {
        std::vector<TEntry*> found;
        for (TEntry* entry : *this)
            if (&entry->Settings() == &settings) found.push_back(entry);
        return found;
    }
    std::vector<TEntry*> GetByCategory(const std::vector<DatabaseCategory>& wanted) const {
        std::vector<TEntry*> found;
        for (DatabaseCategory category : wanted)
            for (TEntry* entry : *this)
                if (entry->Category() == category) found.push_back(entry);
        return found;
    }

    // for (ItemData* kind : ItemDatabase::Instance())
    struct Iterator {
        using value_type = TEntry*;
        using difference_type = ptrdiff_t;
        const Database* table;
        size_t index;

        TEntry* operator*() const { return static_cast<TEntry*>(&table->EntryAt(index)); }
        Iterator& operator++() { return ++index, *this; }
        Iterator operator++(int) { return {table, index++}; }
        bool operator==(const Iterator&) const = default;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, Count()}; }

protected:
    explicit DatabaseOf(std::string_view folder) : Database(folder, TEntry::StaticType(), TSettings::StaticType()) {}
};
