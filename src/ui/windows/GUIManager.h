#pragma once

#include "core/time/Delay.h"
#include "ui/spaces/GUISpaces.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Camera;
class Canvas;
class Frame;
enum class Shader : uint8_t;
}

// The root of the interface. It registers the windows below it before anything is drawn, finds and closes them,
// answers the back key, and knows which of the named interface parts are hidden.
class GUIManager : public Component, public GUISpaces {
    OBJECT(GUIManager, Component)
public:
    using Classes = std::span<const TypeInfo* const>;
    using Parts = std::vector<std::string>;

    // All null without an interface.
    static GUIManager* Instance();
    static Camera* GetCamera();
    static Canvas* RootCanvas();
    static Frame* RootFrame();

    static bool IsLandscape();
    static bool IsInitializing() { return WindowBase::IsInitializing(); }
    // The size changed; also once, when the interface is first drawn.
    static inline Event<> OnDimentionChangeGlobal;
    // The back key, and whether a window had been open.
    static inline Event<bool> OnReturn;

    // Windows

    static inline Event<WindowBase&>&OnWindowOpened = WindowBase::OnOpened, &OnWindowClosed = WindowBase::OnClosed;
    static inline Event<> OnCloseAllWindows;

    // The one of exactly that class; a missing one is an error in the log, and null.
    static WindowBase* GetWindow(const TypeInfo& type) { return WindowBase::GetElement(type); }
    template <class Window> static Window* GetWindow() { return WindowBase::GetElement<Window>(); }
    template <class Window> static Window* GetOpened() {
        Window* window = GetWindow<Window>();
        return window && window->IsOpened() ? window : nullptr;
    }

    // For these, derived classes count too.
    static std::vector<WindowBase*> GetWindows(const TypeInfo& type);
    // The newest open window of the first class that has one.
    static WindowBase* GetOpened(Classes types);
    static bool IsWindowOpened(const TypeInfo& type);
    template <class Window> static bool IsWindowOpened() { return IsWindowOpened(Window::StaticType()); }
    // Any of them, or all; true of an empty list either way.
    static bool IsWindowOpened(bool any, Classes types);
    static bool AnyWindowsOpened(bool ignoreSecondary = true);

    // Both give the window also when it refuses.
    template <class Window> static Window* OpenWindow() { return WindowBase::Open<Window>(); }
    // When the conditions hold; by default, once no window is open and the player isn't busy.
    template <class Window> static Window* OpenWindowQueued(Delay::Priority priority = Delay::Priority::Normal) {
        return OpenWindowQueued<Window>(std::nullopt, priority);
    }
    template <class Window>
    static Window* OpenWindowQueued(Delay::ConditionsOrDefaults conditions,
                                    Delay::Priority priority = Delay::Priority::Normal) {
        return static_cast<Window*>(OpenWindowQueued(Window::StaticType(), std::move(conditions), priority));
    }
    static WindowBase* OpenWindowQueued(const TypeInfo& type, Delay::ConditionsOrDefaults conditions = {},
                                        Delay::Priority priority = Delay::Priority::Normal);

    template <class Window> static void CloseWindow() {
        if (WindowBase* window = GetOpened<Window>()) window->Close();
    }
    // Forced, it includes those that are ManualCloseOnly. Any of them may still refuse.
    static void CloseAllWindows(bool forced = false);

    // Interface parts: "Main", "Bubbles". Each key has one request, until it is reset; null stands for the manager.
    // A part is hidden while some key hides it and none shows it.

    // With whether it is visible now; at the end of the frame, once for each part that changed.
    static inline Event<const std::string&, bool> OnUIVisibilityChanged;

    static const Parts& UIParts();
    static void UIHide(const Object* key, Parts parts) { SetUIHidden(key, true, std::move(parts)); }
    static void UIHideAll(const Object* key, const Parts& remain = {}) { SetUIHidden(key, true, AllBut(remain)); }
    static void UIShow(const Object* key, Parts parts) { SetUIHidden(key, false, std::move(parts)); }
    static void UIShowAll(const Object* key, const Parts& except = {}) { SetUIHidden(key, false, AllBut(except)); }
    static void UIReset(const Object* key) { SetUIHidden(key, false, {}); }
    static bool IsUIHidden(std::string_view part);
    static bool IsAnyUIHidden();

    void OnWake() override;
    void OnFrame() override;

private:
    using PartSet = std::set<std::string, std::less<>>;
    struct PartRequest {
        Ref<const Object> key;
        bool hides;
        Parts parts;
    };

    Routine Init();
    void AnnounceSize() { OnDimentionChangeGlobal(); }

    static Parts AllBut(const Parts& excepted);
    static void SetUIHidden(const Object* key, bool hidden, Parts parts);
    void UpdateUIVisibility();
    Routine DelayedHideRoutine(PartSet hiddenBefore);

    static inline Ref<GUIManager> instance;

    std::optional<Shader> customUIShader;
    Ref<Camera> canvasCamera;
    Parts uiParts{"Main", "Bubbles"};

    std::vector<PartRequest> partRequests;
    PartSet uiPartsHidden;
    RoutineHandle pendingReport;
};
