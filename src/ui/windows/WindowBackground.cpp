#include "ui/windows/WindowBackground.h"

#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/ShowHidePanel.h"

FIELDS(WindowBackground, solidBackground, vignetteBackground, stripesBackground, clickArea, speed)

namespace {

using Mode = WindowBackground::Mode;

Mode ModeAskedBy(const WindowBase& window) {
    using enum WindowSettings;
    Mode mode = Mode::Transparent;
    if (window.Has(Secondary)) return mode;
    if (!window.Has(HideDarkBack)) mode |= Mode::Clickable;
    if (!window.Has(HideDarkBack | UseTransparentBack | UseVignetteBack)) mode |= Mode::Solid;
    if (window.Has(UseVignetteBack)) mode |= Mode::Vignette;
    if (window.Has(StripesShadow)) mode |= Mode::StripesShadow;
    return mode;
}

// Of the open windows that ask for one of these modes and have none of those settings; of two that lie equally high,
// the newer.
WindowBase* Highest(Mode anyOf, WindowSettings noneOf = WindowSettings::Normal) {
    WindowBase* highest = nullptr;
    for (WindowBase* window : WindowBase::Opened()) {
        if (!window || !HasAny(ModeAskedBy(*window), anyOf) || window->Has(noneOf)) continue;
        if (!highest || window->GetObject().SiblingIndex() >= highest->GetObject().SiblingIndex()) highest = window;
    }
    return highest;
}

}

void WindowBackground::OnWake() {
    instance = this;
    // A window may have opened itself before this woke.
    if (GUIManager::AnyWindowsOpened()) FollowOpenWindows();
}

void WindowBackground::Show(WindowBase* window, Mode mode) {
    if (instance) instance->SetMode(window ? &window->GetObject() : nullptr, mode);
}

bool WindowBackground::Dims(const WindowBase& window) { return HasAny(ModeAskedBy(window), Mode::Solid); }

void WindowBackground::FollowOpenWindows() {
    Mode mode = Mode::Transparent;
    for (WindowBase* window : WindowBase::Opened())
        if (window) mode |= ModeAskedBy(*window);
    // A window with a transparent back doesn't dim the window that it lies over.
    WindowBase* carrier = Highest(mode, WindowSettings::UseTransparentBack);
    Show(carrier ? carrier : Highest(mode), mode);
}

void WindowBackground::AwaitLook(const WindowBase& window) {
    constexpr double secondsToSee = 0.9;
    if (instance && HasAny(ModeAskedBy(window), Mode::Clickable)) instance->Surprise(secondsToSee);
}

void WindowBackground::SetMode(SceneObject* target, Mode value) {
    mode = value;
    if (solidBackground) solidBackground->SetVisible(HasAny(mode, Mode::Solid), speed);
    if (vignetteBackground) vignetteBackground->SetVisible(HasAny(mode, Mode::Vignette), speed);
    if (stripesBackground) stripesBackground->SetVisible(HasAny(mode, Mode::StripesShadow), speed);
    if (clickArea) clickArea->SetEnabled(HasAny(mode, Mode::Clickable));
    if (target) MoveBelow(*target);
}

void WindowBackground::MoveBelow(const SceneObject& target) {
    SceneObject& object = GetObject();
    object.SetParent(target.Parent(), Keep::Local);
    // Leaving a place further down moves the target down by one.
    int index = target.SiblingIndex();
    object.SetSiblingIndex(object.SiblingIndex() < index ? index - 1 : index);
}

void WindowBackground::OnPointerClick(PointerEvent& event) {
    if (WindowBase* window = Highest(Mode::Clickable)) window->Close();
    else if (GUIManager::AnyWindowsOpened()) GUIManager::CloseAllWindows();
    EventSystem::Renew(GetObject());  // the next tap would close another window
    OnClick(event.position);
}
