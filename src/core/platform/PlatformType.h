#pragma once

#include "engine/object/Enum.h"

// The store that a build is made for. It is sent and shown by its name.
enum class PlatformType {
    NONE,
    ANDROID,
    AMAZON,
    CLOUDMOO,
    SAMSUNG,
    XIAOMI,
    UDP,
    MAC,
    IOS,
    WIN,
    TIZEN,
    WEB,
    FAKE,
    BAZAAR = 25,
    HUAWEI
};
ENUM(PlatformType, NONE, ANDROID, AMAZON, CLOUDMOO, SAMSUNG, XIAOMI, UDP, MAC, IOS, WIN, TIZEN, WEB, FAKE, BAZAAR,
     HUAWEI)
