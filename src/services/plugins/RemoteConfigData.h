#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Strings.h"

// Switches that are set from afar. No service fills them yet.
class RemoteConfigData : public Component {
    OBJECT(RemoteConfigData, Component)
public:
    static inline NameMap<std::string> RemoteValues;

    // The fallback for anything but exactly "true" or "false".
    static bool GetRemoteBool(std::string_view key, bool fallback);
};
