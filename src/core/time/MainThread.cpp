#include "core/time/MainThread.h"

#include "core/time/Delay.h"

static const std::thread::id gameThread = std::this_thread::get_id();

void MainThread::Run(Callback<> action) {
    if (std::this_thread::get_id() == gameThread) action();
    else Delay::Call(std::move(action));
}
