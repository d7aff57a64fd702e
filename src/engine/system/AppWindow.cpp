/*
 * Opens an SDL window with an OpenGL ES 3.0 context, on a display or off screen, and passes what
 * SDL reports on to Input and Screen. PollEvents empties the queue through Handle, which turns
 * positions from SDL's, counted from the top, into pixels counted from the bottom. KeepPace sets
 * how many refreshes a frame lasts, and Present shows it. On a display the size comes from the
 * window; off screen it is set directly, on a square surface that holds either orientation.
 */
#include "engine/system/AppWindow.h"

#include "engine/draw/Bitmap.h"
#include "engine/system/Disk.h"
#include "engine/system/DisplayServer.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/system/Strings.h"

#include <GLES3/gl3.h>
#include <SDL.h>

namespace Engine {

static AppWindow* current;
static constexpr int mouseFinger = -1;
static constexpr int leastSide = 480;  // below it the letters can't be read

// On the keyboard of another alphabet, it is the key in that place.
static bool IsV(const SDL_Keysym& key) {
    return key.sym == SDLK_v || (key.sym > 0x7f && key.scancode == SDL_SCANCODE_V);
}

static void Paste() {
    // The clipboard is asked only while text is being entered. SDL's copy belongs to the caller,
    // and freeing null does nothing.
    char* text = SDL_IsTextInputActive() ? SDL_GetClipboardText() : nullptr;
    if (text) Input::PasteText(text);
    SDL_free(text);
}

AppWindow::AppWindow(Kind kind, Vector2Int size, const char* title) : kind(kind) {
    // Its surface can't change its size, and must hold the screen turned, too.
    const Vector2Int surface = kind == Kind::OffScreen ? Vector2Int(std::max(size.x, size.y)) : size;
    // Has to come before SDL_Init. The override also beats a driver named in the environment.
    if (kind == Kind::OffScreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    // Else SDL would catch the interrupt and termination signals and turn them into a quit event.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // Else a touch would arrive twice, as a finger and as the mouse.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // else every other window loses its shade
    if (SDL_Init(SDL_INIT_VIDEO) == 0) {
        DisplayServer::Outlive();
        // The attributes count only for windows and contexts made after them.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        for (auto channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(channel, 8);
        // All is drawn back to front, and a depth buffer keeps a software rasteriser from its fast way with rectangles.
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, surface.x, surface.y,
                                  SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    }
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        // Copied before SDL_Quit, which may clear it. The destructor doesn't run after a throw, so
        // SDL is shut down here.
        std::string reason = SDL_GetError();
        SDL_Quit();
        throw std::runtime_error(Format("Can't open a window: {0}", reason));
    }
    current = this;
    if (kind == Kind::OnDisplay) SDL_SetWindowMinimumSize(window, leastSide, leastSide);
    SDL_GL_SetSwapInterval(1);
    // On a desktop, SDL begins with text input on.
    SetTextInput(false);
    if (kind == Kind::OffScreen) {
        Screen::SetSize(size);
    } else {
        ReportSize();
        ReportDensity();
    }
}

AppWindow::~AppWindow() {
    // Runs while the context still exists and Current still gives this window.
    Guarded(nullptr, OnClosing);
    current = nullptr;
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_Quit();
}

AppWindow* AppWindow::Current() { return current; }

bool AppWindow::HasDisplay() {
    // A variable that is set but empty counts as not set.
    auto isSet = [](const char* name) { return std::getenv(name) && *std::getenv(name); };
    return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
}

void AppWindow::FitDisplay() {
    SDL_Rect room;
    // Off screen there is nothing to fit, and when SDL can't tell the room, the window stays as it
    // is.
    if (kind == Kind::OffScreen || SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0) return;
    SDL_PumpEvents();  // the window manager tells of the borders that it has added
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    const Vector2 free(room.w - left - right, room.h - top - bottom);
    Vector2Int size;
    SDL_GetWindowSize(window, &size.x, &size.y);

    // A large display keeps some room for other windows.
    constexpr float usualShare = 5 / 6.f;
    const float largest = std::min(free.x / float(size.x), free.y / float(size.y));
    // Keeps the proportions. If the largest factor is 3, the window grows by 2.5; at 1.1 it keeps
    // its size, as five sixths of that would shrink it; at 0.8 it shrinks to fit.
    size = Vector2(size) * std::min(largest, std::max(1.f, largest * usualShare));
    SDL_SetWindowSize(window, size.x, size.y);
    SDL_SetWindowPosition(window, room.x + left + int(free.x - float(size.x)) / 2,
                          room.y + top + int(free.y - float(size.y)) / 2);
    // Reported at once, without waiting for the event of the new size.
    ReportSize();
}

void AppWindow::KeepScreenAwake() {
    keepsAwake = true;
    // Nothing changes in the background state; the call applies the new wish to the screen saver.
    SetInBackground(inBackground);
}

void AppWindow::SetInBackground(bool value) {
    inBackground = value;
    // The screen is kept awake only while that is wanted and the app is in front.
    keepsAwake && !inBackground ? SDL_DisableScreenSaver() : DisplayServer::LetScreenSleep(window);
}

void AppWindow::PollEvents() {
    for (SDL_Event event; SDL_PollEvent(&event);) Handle(event);
}

void AppWindow::Handle(const SDL_Event& event) {
    // SDL's finger numbers have 64 bits. The mask keeps the low 31, so none is negative and none
    // can be taken for the mouse.
    auto finger = [&] { return int(event.tfinger.fingerId & INT_MAX); };
    // SDL gives touches as shares of the window from the top left: 0.25 and 0.25 in 800 by 600
    // pixels are 200 and 450. Both helpers are functions because these members hold a finger only
    // in finger events.
    auto fingerPosition = [&] { return Vector2(event.tfinger.x, 1 - event.tfinger.y) * Vector2(Screen::Size()); };
    switch (event.type) {
    case SDL_QUIT: closed = true; break;
    case SDL_FINGERDOWN: Input::Press(fingerPosition(), finger()); break;
    case SDL_FINGERMOTION: Input::Move(fingerPosition(), finger()); break;
    case SDL_FINGERUP: Input::Release(finger()); break;
    case SDL_MOUSEMOTION: Input::Move(ToPixels(event.motion.x, event.motion.y), mouseFinger); break;
    case SDL_MOUSEWHEEL: Input::TurnWheel(event.wheel.preciseY); break;
    case SDL_TEXTINPUT:
        // A Cyrillic keyboard also reports the letter of a shortcut.
        if (!holdsControl) Input::TypeText(event.text.text);
        break;
    case SDL_APP_WILLENTERBACKGROUND: SetInBackground(true); break;
    case SDL_APP_DIDENTERFOREGROUND: SetInBackground(false); break;
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) Input::Press(ToPixels(event.button.x, event.button.y), mouseFinger);
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) Input::Release(mouseFinger);
        break;
    // Text events don't tell of modifiers, so the state of Control is kept from the last key
    // event, for presses and releases alike.
    case SDL_KEYUP: holdsControl = event.key.keysym.mod & KMOD_CTRL; break;
    case SDL_KEYDOWN:
        holdsControl = event.key.keysym.mod & KMOD_CTRL;
        // Backspace and Enter don't come as text events, so they are passed on as characters here.
        // They repeat while held; going back doesn't, or one long press would leave several
        // screens.
        if (SDL_Keycode key = event.key.keysym.sym; key == SDLK_BACKSPACE) Input::TypeText("\b");
        else if (key == SDLK_RETURN || key == SDLK_KP_ENTER) Input::TypeText("\n");
        else if (holdsControl && IsV(event.key.keysym)) Paste();
        else if ((key == SDLK_ESCAPE || key == SDLK_AC_BACK) && !event.key.repeat) Input::PressBack();
        break;
    case SDL_WINDOWEVENT:
        // Reads the window's present state at each window event, so minimizing and restoring need
        // no cases of their own.
        SetInBackground(SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED);
        if (event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED) {
            ReportDensity();
            pace = 0;  // the other display may refresh at another rate
        }
        // Without the focus, the release of a finger or button may not be reported.
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Input::LoseFingers();
        // Off screen, the surface's square size would overwrite the one that was set.
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED && kind == Kind::OnDisplay) ReportSize();
        break;
    }
}

void AppWindow::ReportSize() {
    Vector2Int size;
    // In pixels, which on a dense display are more than the points of SDL_GetWindowSize.
    SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    Screen::SetSize(size);
}

void AppWindow::ReportDensity() {
    // If the display doesn't tell its density, the former value stays.
    if (float dpi; SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dpi, nullptr, nullptr) == 0)
        Screen::SetDpi(dpi);
}

Vector2 AppWindow::ToPixels(int x, int y) const {
    Vector2Int points;
    SDL_GetWindowSize(window, &points.x, &points.y);
    // Flips the height and scales points to pixels: in a window of 400 by 300 points with 800 by
    // 600 pixels, 100 and 50 become 200 and 500.
    return Vector2(x, points.y - y) * Vector2(Screen::Size()) / Vector2(points);
}

void AppWindow::KeepPace(int framesPerSecond) {
    // Stores the new pace and leaves if it is the old one, so a call in each frame costs little. A
    // pace reset to 0 makes the next call ask the display again.
    if (std::exchange(pace, framesPerSecond) == framesPerSecond) return;
    constexpr float tolerance = 0.1f;  // 59 refreshes a second are two for each of 30 frames, too
    SDL_DisplayMode mode;
    const bool isKnown = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0;
    const float refreshes = isKnown && pace > 0 ? float(mode.refresh_rate) / float(pace) : 1;
    // 59 refreshes for 30 frames are 1.97, and with the tolerance 2; 144 for 60 are 2.4, also 2. A
    // rate that SDL doesn't know is 0, and gives 1.
    SDL_GL_SetSwapInterval(std::max(int(refreshes + tolerance), 1));
}

void AppWindow::Present() { SDL_GL_SwapWindow(window); }

std::vector<uint8_t> AppWindow::ReadPixels() const {
    Vector2Int size = Screen::Size();
    std::vector<uint8_t> pixels(size_t(size.x) * size_t(size.y) * 4);
    // The bottom row comes first. To be called before Present, as the contents of the back buffer
    // are undefined after a swap.
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // Blending leaves any value in the alpha, and a picture of the screen should be opaque.
    for (size_t alpha = 3; alpha < pixels.size(); alpha += 4) pixels[alpha] = 255;
    return pixels;
}

bool AppWindow::SavePicture(const std::filesystem::path& file) const {
    const std::vector<uint8_t> pixels = ReadPixels();
    Bitmap picture(Screen::Size());
    std::memcpy(picture.pixels.data(), pixels.data(), pixels.size());
    const std::string png = picture.ToPng();
    // An empty result means that the encoding failed, and then no file is written.
    return !png.empty() && Disk::Write(file, png);
}

void AppWindow::SetIcon(Bitmap picture) {
    // SDL expects the top row first. The picture is a copy of the caller's, so it can be flipped
    // in place.
    picture.FlipRows();
    // The surface borrows the pixels without copying them, so the picture has to live until it is
    // freed.
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(picture.pixels.data(), picture.size.x, picture.size.y, 32,
                                                           picture.size.x * 4, SDL_PIXELFORMAT_RGBA32);
    if (icon) SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

void AppWindow::Minimize() { SDL_MinimizeWindow(window); }

void AppWindow::Turn() {
    const Vector2Int pixels = Screen::Size();
    // The square surface has room for both orientations, so only the reported size is swapped.
    if (kind == Kind::OffScreen) return Screen::SetSize({pixels.y, pixels.x});
    Vector2Int points;
    SDL_GetWindowSize(window, &points.x, &points.y);
    // Screen learns of the new size from the event that follows, in Handle.
    SDL_SetWindowSize(window, points.y, points.x);
}

void AppWindow::SetTextInput(bool on) { on ? SDL_StartTextInput() : SDL_StopTextInput(); }

}
