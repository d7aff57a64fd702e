#pragma once

#include "engine/object/Enum.h"

enum class WindowSettings : int32_t {
    Normal = 0,
    ManualCloseOnly = 1,   // closing all windows passes it by, unless that is forced
    NoCloseallOnOpen = 2,  // it opens beside the others
    HideDarkBack = 4,      // it neither dims what is behind it nor closes at a tap there
    Popup = ManualCloseOnly | NoCloseallOnOpen | HideDarkBack,
    UseTransparentBack = 8,  // a tap behind it closes it, but nothing is dimmed
    AllowZoom = 16,
    UseVignetteBack = 32,
    HideMainUI = 64,  // all interface parts but its remainingUIParts
    AllowDrag = 128,
    Secondary = 256,  // no open window to the back key, the background and the queue
    CloseByAnyOpen = 512,
    StripesShadow = 1024
};
ENUM(WindowSettings, Normal, ManualCloseOnly, NoCloseallOnOpen, HideDarkBack, Popup, UseTransparentBack, AllowZoom,
     UseVignetteBack, HideMainUI, AllowDrag, Secondary, CloseByAnyOpen, StripesShadow)
FLAGS(WindowSettings)
