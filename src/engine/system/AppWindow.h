#pragma once

#include "engine/object/Event.h"

struct SDL_Window;
union SDL_Event;

namespace Engine {

struct Bitmap;

// The surface that the game draws on, with its OpenGL ES 3 context. It reports to Screen and Input.
class AppWindow {
public:
    enum class Kind { OnDisplay, OffScreen };

    // Throws when the system gives no such surface.
    AppWindow(Kind kind, Vector2Int size, const char* title);
    AppWindow(const AppWindow&) = delete;
    ~AppWindow();

    // Null while the game runs without drawing, as most tests do.
    static AppWindow* Current();
    static bool HasDisplay();
    // The last moment at which the context is there to free what was made in it.
    static inline Event<> OnClosing;
    // The display's server has gone, as it does at a logout, and the program ends as soon as the subscribers have
    // saved. They may have been called from the middle of a frame: nothing can be drawn or destroyed any more.
    static inline Event<> OnDisplayLost;

    // Takes the room that its display has for it, in the shape that it was opened with.
    void FitDisplay();
    // Unless it is in the background.
    void KeepScreenAwake();

    void PollEvents();
    bool WasClosed() const { return closed; }
    bool IsInBackground() const { return inBackground; }

    // Each frame stays for as many of the display's refreshes as this rate leaves it, so that all stay equally long.
    void KeepPace(int framesPerSecond);
    void Present();
    // What has been drawn: four bytes a pixel, rows from the bottom up.
    std::vector<uint8_t> ReadPixels() const;
    bool SavePicture(const std::filesystem::path& file) const;
    void Minimize();
    // From upright to wide or back, as a device is turned.
    void Turn();
    void SetIcon(Bitmap picture);
    // Shows or hides the device's keyboard.
    void SetTextInput(bool on);

private:
    void Handle(const SDL_Event& event);
    void ReportSize();
    void ReportDensity();
    void SetInBackground(bool value);
    Vector2 ToPixels(int x, int y) const;

    const Kind kind;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    int pace = 0;
    bool closed = false, inBackground = false, keepsAwake = false, holdsControl = false;
};

}
