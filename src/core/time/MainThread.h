#pragma once

#include "engine/object/Callback.h"

namespace MainThread {

// At once when called there, else in its next frame. Off that thread, hand over only what has no owner.
void Run(Callback<> action);

}
