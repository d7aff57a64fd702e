/*
 * Finds the entries that data refers to by text, across all tables or in that of a given class.
 */
#include "core/data/DatabaseEntry.h"

#include "core/data/Database.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(DatabaseEntry, id, icon)

DatabaseEntry* DatabaseEntry::FindAsset(std::string_view path) {
    size_t slash = path.find('/');
    // Without a slash, npos + 1 wraps to 0 and the whole path is the name.
    std::string_view name = path.substr(slash + 1);
    DatabaseEntry* found = nullptr;
    for (Database* table : Database::All()) {
        if (slash != path.npos && table->Folder() != path.substr(0, slash)) continue;
        DatabaseEntry* entry = table->FindEntry(name);
        // The first match is still the one returned.
        if (entry && found) Log::Error(Format("Several tables have \"{0}\": write \"{1}/{0}\"", name, table->Folder()));
        else if (entry) found = entry;
    }
    return found;
}

DatabaseEntry* DatabaseEntry::FindIn(std::string_view tableClass, std::string_view name) {
    const TypeInfo* type = Types::Find(tableClass);
    return type ? Database::Of(*type).FindEntry(name) : nullptr;
}
