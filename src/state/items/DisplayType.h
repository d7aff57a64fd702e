#pragma once

#include "engine/object/Enum.h"

// How a change of items is shown. The storages only pass it on. Hidden is also skipped by the drop animation.
enum class DisplayType { Normal, Popup, DoNotShow, Hidden, Drop, Message, Fountain };
ENUM(DisplayType, Normal, Popup, DoNotShow, Hidden, Drop, Message, Fountain)
