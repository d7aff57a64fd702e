#include "engine/scene/Application.h"

#include "engine/object/Assets.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/sound/Mixer.h"
#include "engine/system/BackgroundDisk.h"
#include "engine/system/Clock.h"
#include "engine/system/Preferences.h"

#include <csignal>

namespace Engine {

static volatile std::sig_atomic_t toldToEnd = false;

// Left to themselves, these end the program before it has saved. The handlers stay while it quits, since a signal
// often comes twice. One that the caller has switched off, as nohup does, stays off.
static void CatchSignals() {
    auto handle = [](int signal, void (*handler)(int)) {
        if (std::signal(signal, handler) == SIG_IGN) std::signal(signal, SIG_IGN);
    };
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) handle(signal, [](int) { toldToEnd = true; });
    handle(SIGPIPE, [](int) {});  // whoever read the log has gone
}

Application::Application() {
    BeginObjects();
    AppWindow::OnDisplayLost.Add<&FrameLoop::Quit>();
}

Application::~Application() {
    FrameLoop::Quit();
    AppWindow::OnDisplayLost.Remove<&FrameLoop::Quit>();
    Scenes::UnloadAll();
    TaskLoop::EndAll();
    BackgroundDisk::Finish();
    Preferences::Save();
    Assets::Clear();
    EndObjects();
}

void Application::Quit() { toldToEnd = true; }
bool Application::IsQuitting() { return toldToEnd; }

AppWindow& Application::OpenWindow(AppWindow::Kind kind, Vector2Int size, const char* title) {
    return window.emplace(kind, size, title);
}

void Application::Run(const std::function<void()>& beforeFrame) {
    // After a stall things go on from where they were, instead of jumping.
    constexpr double longestFrame = 1.0 / 3;
    constexpr int backgroundRate = 10;
    // Where the display waits for its own refresh, that sets the pace, as long as the frames are ready a little early.
    constexpr double hurry = 1.01;

    CatchSignals();
    Mixer::Speakers speakers;
    bool paused = false;
    for (double last = Clock::RealNow(), next = last; !toldToEnd;) {
        window->PollEvents();
        speakers.Follow();
        if (window->WasClosed()) break;
        double now = Clock::RealNow(), seconds = std::min(now - std::exchange(last, now), longestFrame);
        if (paused != window->IsInBackground()) FrameLoop::Pause(paused = !paused);
        if (!paused) {
            beforeFrame();
            FrameLoop::Run(seconds, FrameLoop::Drawing::Yes);
            window->KeepPace(Clock::TargetFrameRate());
            window->Present();
        }
        // Counted on from when it was due, or what each sleep takes too long would add up.
        if (int rate = paused ? backgroundRate : Clock::TargetFrameRate(); rate > 0) {
            next = std::max(next + 1 / (rate * hurry), Clock::RealNow());
            std::this_thread::sleep_for(std::chrono::duration<double>(next - Clock::RealNow()));
        }
    }
}

}
