#pragma once

#include "core/data/DatabaseCategory.h"

// The base of a table's category settings: what a folder's _folder.json holds. It is read over the settings of the
// enclosing folder, and shared by all entries below that have no nearer ones.
class DatabaseSettings : public Object {
    OBJECT(DatabaseSettings, Object)
public:
    std::string Name;  // of the category; the folder's own unless it is given

    DatabaseCategory Category() const { return DatabaseCategory(Name); }
};
