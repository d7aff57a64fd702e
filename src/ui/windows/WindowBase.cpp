/*
 * Open asks the conditions, shows the object and then announces the window. Close takes it off the
 * list of open windows at once, but the object stays active until AnimatorFinish, with isClosing
 * marking the time between. Both refresh the background only after that list has changed, since it
 * is worked out from the open windows.
 */
#include "ui/windows/WindowBase.h"

#include "engine/anim/Animator.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/ui/EventSystem.h"
#include "presentation/effects/AudioController.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/WindowBackground.h"

FIELDS(WindowBase, settings, remainingUIParts, OpenSound, CloseSound)

// Written out, since Open and Close are overloaded and METHODS can't name them.
struct WindowBase::NamedMethods {
    static inline const TypeRegistration registration{
        StaticType(), std::initializer_list<MethodInfo>{
                          MakeMethod<WindowBase, &WindowBase::OpenFromButton>("Open"),
                          MakeMethod<WindowBase, &WindowBase::CloseAll>("Close"),
                          EACH_OF(METHOD_INFO, WindowBase, OpenForced, CloseNow, AnimatorFinish, CallShowAnimation)}};
};

static void PlaySound(const std::string& id) {
    if (!id.empty()) AudioController::Play(id);
}

// An animation that is cut short goes over into the other one at the mirrored point, so the window doesn't jump.
static bool PlayMirrored(Animator& animator, std::string_view name) {
    if (!animator.HasState(name)) return false;
    AnimatorStateInfo state = animator.CurrentState();
    bool playing = state.length > 0 && state.normalizedTime < 1;
    if (playing && state.IsName(name)) return true;
    // "Show" cut short at 0.3 starts "Hide" at 0.7; after a finished state it starts at 0.
    animator.Play(name, 0, playing ? 1 - state.normalizedTime : 0);
    animator.Update(0);
    return true;
}

void WindowBase::Initialize() {
    aAnimator = GetComponent<Animator>();
    aAnimation = GetComponent<ClipPlayer>();
}

bool WindowBase::CanBeOpened(bool checkTryOpen, bool checkCanOpen) {
    if (checkTryOpen && !TryOpen()) return false;
    if (!checkCanOpen) return true;
    // Asked beforehand and kept, so the global hook is asked even when the window's own has
    // refused.
    const bool ownAgree = CanOpen.All(true);
    return CanOpenGlobal.All(true, *this) && ownAgree;
}

bool WindowBase::Open(bool forced) {
    if (IsOpened() || (!forced && !CheckCanOpen())) return false;
    // Comes before AddOpened, so this window isn't among those it closes.
    if (!Has(WindowSettings::NoCloseallOnOpen)) GUIManager::CloseAllWindows();
    OnOpening(*this);
    EventSystem::Renew(GetObject());

    // Reopened during "Hide", the window must stay: with this false, a late AnimatorFinish returns
    // without switching the object off.
    isClosing = false;
    GetObject().SetActive(true);
    AnimPlay(SHOW_TRIGGER);
    AddOpened();
    RefreshWindowBackground();
    if (ComesUnasked()) WindowBackground::AwaitLook(*this);
    HoldUIParts();
    PlaySound(OpenSound);
    OnOpen();
    CallOpened();
    return true;
}

void WindowBase::Close(bool forced) {
    if (!IsOpened()) return GetObject().SetActive(false);
    if (!forced && !TryClose()) return;

    // Set before the animation, because without one AnimatorFinish runs on the next line and does
    // nothing unless this is true.
    isClosing = true;
    if (!AnimPlay(HIDE_TRIGGER)) AnimatorFinish();
    if (!AddClosed()) return;  // it has closed itself on being hidden
    RefreshWindowBackground();
    if (Has(WindowSettings::HideMainUI) || !remainingUIParts.empty()) GUIManager::UIReset(this);
    PlaySound(CloseSound);
    OnClose();
    CallClosed();
    OnAfterClose();
}

// When TryClose refuses, isClosing stays false and AnimatorFinish leaves the window open.
void WindowBase::CloseNow() {
    Close();
    AnimatorFinish();
}

void WindowBase::AnimatorFinish() {
    // Clears the mark as it reads it, so a second call for the same closing, as CloseNow makes
    // when nothing plays "Hide", has no effect.
    if (!std::exchange(isClosing, false)) return;
    OnAnimatorFinish();
    GetObject().SetActive(false);
}

bool WindowBase::AnimPlay(std::string_view name) {
    if (aAnimation) return aAnimation->Play(name);
    return aAnimator && PlayMirrored(*aAnimator, name);
}

bool WindowBase::ComesUnasked() const {
    const bool hasLifted = std::ranges::count(Input::Touches(), Touch::Phase::Ended, &Touch::phase) > 0;
    return !hasLifted && !Input::BackWentDown();
}

// With HideMainUI the listed parts are the ones spared; without it they are requested as shown,
// which outweighs any other key that hides them.
void WindowBase::HoldUIParts() {
    if (Has(WindowSettings::HideMainUI)) GUIManager::UIHideAll(this, remainingUIParts);
    else if (!remainingUIParts.empty()) GUIManager::UIShow(this, remainingUIParts);
}

void WindowBase::RefreshWindowBackground() { WindowBackground::FollowOpenWindows(); }
