#pragma once

#include "core/data/CustomEnum.h"

// The name of a statistics event.
struct StatEvent : CustomEnum<StatEvent, std::string> {
    using CustomEnum::CustomEnum;

    static const StatEvent FIRST, LOGIN, LEVEL, PRELOAD, PRELOAD_COMPLETED;
    static const StatEvent PAYMENT, ValidatedByAppsFlyer, UP_REACHED, UP_BOUGHT;
    static const StatEvent ROOM_PICK, ROOM_UNLOCK, ROOM_OPEN_FIRST, ROOM_GIFT_1, ROOM_GIFT_2, ROOM_GIFT_3;
    static const StatEvent BANNER_SHOW, BANNER_STORE, BANNER_INSTALL, ICON_SHOW, ICON_STORE, ICON_INSTALL, ICON_GAME;
    static const StatEvent AD, INTER, AD_FAIL, DirectDeepLink, DeferredDeepLink, SHARE;
    // Free-form: its first parameter is its own name.
    static const StatEvent EVENT;
};
