#pragma once

#include "engine/system/AppWindow.h"

namespace Engine {

// The engine from its start to its end, with a window or without. There is one in a process.
class Application {
public:
    Application() = default;
    Application(const Application&) = delete;
    // Everything is told that the game quits, and is destroyed.
    ~Application();

    AppWindow& OpenWindow(AppWindow::Kind kind, Vector2Int size, const char* title);
    // Runs frames by the real clock, with sound, until the window is closed or a signal asks the program to end; none
    // while it is in the background.
    void Run(const std::function<void()>& beforeFrame);

private:
    std::optional<AppWindow> window;
};

}
