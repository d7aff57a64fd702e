#pragma once

#include "engine/system/AppWindow.h"

namespace Engine {

// The engine from its start to its end, with a window or without. There is one in a process.
class Application {
public:
    Application();
    Application(const Application&) = delete;
    // Everything is told that the game quits, and is destroyed.
    ~Application();

    AppWindow& OpenWindow(AppWindow::Kind kind, Vector2Int size, const char* title);
    // Runs frames by the real clock, with sound, until the window is closed or a signal or Quit asks the program to
    // end; none while it is in the background.
    void Run(const std::function<void()>& beforeFrame);
    // The program ends after this frame, as when its window is closed.
    static void Quit();
    static bool IsQuitting();

private:
    std::optional<AppWindow> window;
};

}
