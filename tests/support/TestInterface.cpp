/*
 * Writes the scene text for an interface with chosen windows, and drives that interface frame by
 * frame. Scene wraps With, which puts an event system before what Alone builds from three lists.
 * Once the scene runs, Settle waits for the windows, and the taps let frames pass so that the game
 * can respond to them.
 */
#include "support/TestInterface.h"

#include "engine/anim/Animator.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/system/Strings.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "ui/windows/GUIManager.h"

namespace TestInterface {

namespace {

constexpr int FramesPerSecond = 60, PatienceInSeconds = 5;

void RunFrame() { FrameLoop::Run(1.0 / FramesPerSecond); }

std::string List(std::string_view name, std::string_view children) {
    // The comma lets lists stand one after another; the last one leaves it before the closing
    // bracket, which the reader of the data has to accept.
    return R"({ "name": ")" + std::string(name) + R"(", "children": [)" + std::string(children) + "\n] },";
}

bool IsMoving(const WindowBase* window) {
    if (!window || !window->GetObject().IsActiveInScene()) return false;
    auto* animator = window->GetComponent<Animator>();
    AnimatorStateInfo state = animator ? animator->CurrentState() : AnimatorStateInfo();
    // A closing window counts as moving however far its animation is. Without an animator the
    // state is an empty one, so an opening window is at rest at once.
    return window->IsClosing() || (state.IsName(WindowBase::SHOW_TRIGGER) && state.normalizedTime < 1);
}

}

std::string Alone(std::string_view windows, std::string_view hud, std::string_view overlay) {
    return R"({ "name": "Interface", "use": "ui/Root", "children": [)" + List("hud", hud) + List("windows", windows) +
           List("overlay", overlay) + "] }";
}

std::string With(std::string_view windows, std::string_view hud, std::string_view overlay) {
    return R"({ "name": "EventSystem", "parts": ["EventSystem"] }, )" + Alone(windows, hud, overlay);
}

std::string Scene(std::string_view windows, std::string_view hud, std::string_view overlay) {
    return R"({ "children": [{ "use": "camera/WorldCamera" }, )" + With(windows, hud, overlay) + "] }";
}

void Settle() {
    for (int frame = 0; frame < PatienceInSeconds * FramesPerSecond; ++frame) {
        // Runs before the first look, so that a window just asked for has had a frame to begin
        // moving. After 5 * 60 = 300 frames without rest it throws.
        RunFrame();
        const Canvas* canvas = GUIManager::RootCanvas();
        if (canvas && canvas->IsEnabled() && std::ranges::none_of(WindowBase::Existing(), IsMoving)) return;
    }
    throw std::runtime_error("The interface doesn't come to rest");
}

void LookBeforeTouching(Vector2 point) {
    while (EventSystem::IsMeantForAnother(point)) RunFrame();
}

void PressBack() {
    Input::PressBack();
    RunFrame();
}

void TapBackground() {
    // On a screen of 1600 by 900 this is (800, 898.2), just inside the edge.
    const Vector2 point = Vector2(Screen::Size()) * Vector2(0.5f, 0.998f);
    LookBeforeTouching(point);
    Input::Press(point);
    // Without a frame in between, press and release would fall into the same one.
    RunFrame();
    Input::Release();
    RunFrame();
}

std::vector<std::string> OpenWindows() {
    std::vector<std::string> names;
    for (const WindowBase* window : WindowBase::Opened())
        if (window) names.emplace_back(window->DynamicType().name);
    return names;
}

}
