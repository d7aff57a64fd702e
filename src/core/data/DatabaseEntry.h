#pragma once

#include "core/data/DatabaseSettings.h"

namespace Engine {
class Sprite;
}

// An entry of a table; see Database.h. Its file holds "id", its members, "is" for a derived class, and "Settings"
// when it has category settings of its own.
class DatabaseEntry : public Object {
    OBJECT(DatabaseEntry, Object)
public:
    int id = -1;
    Ref<Sprite> icon;

    // That of its file, unique in the table.
    const std::string& Name() const { return name; }
    std::string LogName() const override { return name; }
    // Its own, else those of the nearest folder that has some, else the table's default.
    const DatabaseSettings& Settings() const { return *settings; }
    // Of the nearest folder that has settings.
    DatabaseCategory Category() const { return category; }

    // True where the name is a text key too: the check of the data then looks for it in every language.
    virtual bool IsNameLocalized() const { return false; }

    // An entry of whichever table: "items/wheat", or "wheat" when only one table has that name.
    static DatabaseEntry* FindAsset(std::string_view name);

protected:
    static DatabaseEntry* FindIn(std::string_view tableClass, std::string_view name);

private:
    friend class Database;
    std::string name;
    const DatabaseSettings* settings = nullptr;
    DatabaseCategory category;
};

// class ItemData : public DatabaseEntryOf<ItemDatabase, ItemData, ItemCategorySettings> {
//     OBJECT(ItemData, DatabaseEntry)
// The table's class need only be declared. A Ref<ItemData> in data is the entry's bare name.
template <class TDatabase, class TEntry, class TSettings = DatabaseSettings>
class DatabaseEntryOf : public DatabaseEntry {
public:
    const TSettings& Settings() const { return static_cast<const TSettings&>(DatabaseEntry::Settings()); }
    static TEntry* FindAsset(std::string_view name) {
        return static_cast<TEntry*>(FindIn(TypeName<TDatabase>(), name));
    }
};
