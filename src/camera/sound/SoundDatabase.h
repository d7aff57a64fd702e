#pragma once

#include "camera/sound/Sound.h"
#include "core/data/Database.h"

// data/tables/sounds/; the README there tells how a sound is written.
class SoundDatabase : public DatabaseOf<SoundDatabase, Sound, SoundCategorySettings> {
    OBJECT(SoundDatabase, Database)
public:
    SoundDatabase() : DatabaseOf("sounds") {}
};
