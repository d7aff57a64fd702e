/*
 * Runs an action now or posts it, depending on the calling thread.
 */
#include "core/time/MainThread.h"

#include "core/time/Delay.h"
#include "engine/system/Threads.h"

void MainThread::Run(Callback<> action) {
    if (IsMainThread()) action();
    else Delay::Call(std::move(action));
}
