#pragma once

#include "engine/object/Enum.h"

// How an addition meets a full storage: it is cut to the room left, refused, or added all the same.
enum class ProcessMethod : uint8_t { Truncate, Reject, NoCheck };
ENUM(ProcessMethod, Truncate, Reject, NoCheck)
