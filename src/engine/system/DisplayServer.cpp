#include "engine/system/DisplayServer.h"

#include "engine/system/AppWindow.h"
#include "engine/system/Log.h"

#include <SDL.h>
#undef SDL_VIDEO_DRIVER_X11  // the X library's names are the engine's, too
#include <SDL_syswm.h>
#include <unistd.h>

// SDL may have loaded the X libraries at run time, so nothing here is linked with them.
namespace Engine {

// Left to itself, the library would call exit(), and the destructors would run over a living game.
void DisplayServer::Outlive() {
    using Handler = int (*)(void* display);
    const char* driver = SDL_GetCurrentVideoDriver();
    void* library = driver && driver == std::string_view("x11") ? SDL_LoadObject("libX11.so.6") : nullptr;
    if (!library) return;
    if (auto set = reinterpret_cast<Handler (*)(Handler)>(SDL_LoadFunction(library, "XSetIOErrorHandler")))
        set([](void*) -> int {
            Log::Info("The display has gone");
            Guarded(nullptr, AppWindow::OnDisplayLost);
            _exit(EXIT_FAILURE);
        });
}

// Where no service of the desktop's keeps the screen awake, SDL has the X server do so, and never lets it sleep again.
void DisplayServer::LetScreenSleep(SDL_Window* window) {
    SDL_EnableScreenSaver();
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    void* display;  // the first of what it tells of X
    std::memcpy(&display, info.info.dummy, sizeof display);
    static void* const library = SDL_LoadObject("libXss.so.1");
    using Suspend = void (*)(void* display, int isSuspended);
    if (auto suspend = library ? reinterpret_cast<Suspend>(SDL_LoadFunction(library, "XScreenSaverSuspend")) : nullptr)
        suspend(display, false);
}

}
