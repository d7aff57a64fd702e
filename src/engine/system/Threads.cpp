/*
 * Remembers the thread that initialized its static and compares callers with it.
 */
#include "engine/system/Threads.h"

namespace Engine {

static const std::thread::id mainThread = std::this_thread::get_id();

bool IsMainThread() { return std::this_thread::get_id() == mainThread; }

}
