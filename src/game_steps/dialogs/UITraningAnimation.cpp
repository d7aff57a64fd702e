/*
 * Plays a training film in a window whose OK button stays locked until the film is nearly over or
 * skipping is allowed. PlayAnim sets the state first, because the film and the title are chosen by
 * it. An animation event or, without a passer for it, a timed routine frees the button, and
 * TryClose refuses until then. OnClose detaches what OnOpen has attached.
 */
#include "game_steps/dialogs/UITraningAnimation.h"

#include "core/language/Language.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "presentation/animators/AnimationEventPasser.h"
#include "ui_widgets/switches/AnimatorEventReciever.h"

FIELDS(UITraningAnimation::TraningAnimation, Animation, State)
FIELDS(UITraningAnimation, OkButton, okAnimator, animatorList, titleText, eventReciever, stroageSizeText, _currentState)

void UITraningAnimation::PlayAnim(TraningAnimationEnum animation, bool canSkip) {
    _currentState = animation;
    Open();
    // Has to follow Open, as OnOpen locks the button.
    if (canSkip) ResetOkButton();
}

Animator* UITraningAnimation::CurrentAnimator() const {
    auto entry = std::ranges::find(animatorList, _currentState, &TraningAnimation::State);
    return entry == animatorList.end() ? nullptr : entry->Animation.Get();
}

void UITraningAnimation::OnOpen() {
    OkButton->OnClick.AddOnce<&WindowBase::CloseAll>(this);
    OkButton->SetInteractable(false);
    okAnimator->Play("off");
    eventReciever->onEvent.AddOnce<&Self::ShowPassedText>(this);
    // With no film for the state nothing would free the button later, so it is free from the
    // start.
    if (Animator* film = CurrentAnimator()) StartFilm(*film);
    else ResetOkButton();
    titleText->SetText(Language::Get(ToText(_currentState)));
}

void UITraningAnimation::StartFilm(Animator& film) {
    film.GetObject().SetActive(true);
    film.CrossFadeInFixedTime(ToText(_currentState), 0);
    if (auto* passer = film.GetComponent<AnimationEventPasser>())
        passer->OnAnimationEvent = {this, [this] { ResetOkButton(); }};
    else StartRoutine(FreeButtonNearEnd(&film));
}

Routine UITraningAnimation::FreeButtonNearEnd(Ref<Animator> film) {
    constexpr float beforeEnd = 1.2f;
    // The state just started becomes the current one only when the animator updates; its length is
    // read after that.
    co_await NextFrame();
    // A film of 5 seconds frees the button after 3.8.
    co_await Seconds(film->CurrentState().length - beforeEnd);
    ResetOkButton();
}

void UITraningAnimation::ResetOkButton() {
    // The film's event may come after a skip has freed the button, and "on" is not played twice.
    if (OkButton->IsInteractable()) return;
    OkButton->SetInteractable(true);
    okAnimator->Play("on");
}

void UITraningAnimation::ShowPassedText(const std::string& text) { stroageSizeText->SetText(text); }

bool UITraningAnimation::TryClose() { return OkButton->IsInteractable(); }

void UITraningAnimation::OnClose() {
    for (const TraningAnimation& entry : animatorList)
        if (entry.Animation) entry.Animation->GetObject().SetActive(false);
    eventReciever->onEvent.Remove<&Self::ShowPassedText>(this);
    OkButton->RemoveAllListeners();
    // A routine still waiting could free the button too early at the next opening.
    StopAllRoutines();
}
