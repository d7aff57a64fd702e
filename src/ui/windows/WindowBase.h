#pragma once

#include "core/data/SoundId.h"
#include "ui/windows/GUIElement.h"
#include "ui/windows/WindowSettings.h"

namespace Engine {
class Animator;
class ClipPlayer;
}

// A window stands below the GUIManager for good, and is opened and closed in place. It wakes at start-up, unseen:
// OnWake is where it subscribes to its requests.
//
// An animator or a clip player on its object plays "Show" and "Hide"; the end of "Hide" calls AnimatorFinish.
// A class that declares an Open of its own keeps these with `using WindowBase::Open`.
class WindowBase : public GUIElement<WindowBase> {
    OBJECT(WindowBase, GUIElementBase)
public:
    static constexpr std::string_view SHOW_TRIGGER = "Show", HIDE_TRIGGER = "Hide";
    static constexpr float AnimationTime = 0.01f, OffScreenTime = 0.5f;

    // One "no" refuses an opening that isn't forced.
    Hook<bool()> CanOpen;
    static inline Hook<bool(WindowBase&)> CanOpenGlobal;
    // Before the window does anything of its own. OnOpened follows when it stands.
    static inline Event<WindowBase&> OnOpening;

    // False when it was open already, or refused.
    bool Open(bool forced = false);
    bool OpenForced() { return Open(true); }
    virtual void OpenFromButton() { Open(); }
    bool CheckCanOpen() { return CanBeOpened(); }
    bool CanBeOpened(bool checkTryOpen = true, bool checkCanOpen = true);

    // It counts as closed at once, and is seen until "Hide" has played. One that isn't open is just hidden.
    void Close(bool forced = false);
    void CloseAll() { Close(); }
    // Without the animation.
    void CloseNow();

    // The registered window of that class; null when there is none.
    template <class Window> static Window* Open() {
        Window* window = GetElement<Window>();
        if (window) window->WindowBase::Open();
        return window;
    }
    template <class Window> static Window* Close() {
        Window* window = GetElement<Window>();
        if (window) window->WindowBase::Close();
        return window;
    }

    WindowSettings Settings() const { return settings; }
    void SetSettings(WindowSettings value) { settings = value; }
    bool Has(WindowSettings anyOf) const { return HasAny(settings, anyOf); }
    bool IsClosing() const { return isClosing; }
    bool IsLoading() const { return isLoading; }

    void AnimatorFinish();
    void CallShowAnimation() { AnimPlay(SHOW_TRIGGER); }
    static void RefreshWindowBackground();

protected:
    void Initialize() override;
    virtual bool TryOpen() { return true; }
    // As it opens. By the player it does so in the frame in which his finger lifts, unless it waits for its turn.
    virtual bool ComesUnasked() const;
    // It is active and counts as open; it may close itself here.
    virtual void OnOpen() {}
    virtual bool TryClose() { return true; }
    // Before and after the closed events.
    virtual void OnClose() {}
    virtual void OnAfterClose() {}
    // "Hide" has played; the object is hidden next.
    virtual void OnAnimatorFinish() {}

    // Set by a window while it fills itself.
    bool isLoading = false;

private:
    // False when nothing plays it.
    bool AnimPlay(std::string_view name);
    void HoldUIParts();

    WindowSettings settings = WindowSettings::Normal;
    std::vector<std::string> remainingUIParts;
    SoundId OpenSound, CloseSound;

    Ref<Animator> aAnimator;
    Ref<ClipPlayer> aAnimation;
    bool isClosing = false;
};
