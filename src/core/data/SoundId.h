#pragma once

#include "engine/object/Event.h"
#include "engine/object/Type.h"

// The name of a sound, for members that data sets; a blank one is no sound. An unknown one plays nothing and says
// nothing, so the check of the data looks for each.
struct SoundId : std::string {
    using std::string::string;
    SoundId(std::string name) : std::string(std::move(name)) {}

    void ReadData(const JsonValue& json, DataReader& reader);
    // For the check of the data: the name, as it stands in its file.
    static inline Event<const JsonValue&> OnAuthored;
};
