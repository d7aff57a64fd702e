#pragma once

#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class AnimatorEventReciever;

// Each name is also that of its animator's state, and the key of its title.
enum class TraningAnimationEnum : int32_t { sowing, harvesting, swipe_choc, swipe_snow };
ENUM(TraningAnimationEnum, sowing, harvesting, swipe_choc, swipe_snow)

// Shows a gesture in a short film, and can't be closed until that has been seen. A film with an AnimationEventPasser
// frees the button by its event; the others do shortly before their end.
class UITraningAnimation : public WindowBase {
    OBJECT(UITraningAnimation, WindowBase)
public:
    struct TraningAnimation {
        RECORD(TraningAnimation)
        Ref<Animator> Animation;
        TraningAnimationEnum State = TraningAnimationEnum::sowing;
    };

    Ref<Button> OkButton;

    void PlayAnim(TraningAnimationEnum animation, bool canSkip);
    // Frees it.
    void ResetOkButton();
    Animator* CurrentAnimator() const;

protected:
    void OnOpen() override;
    bool TryClose() override;
    void OnClose() override;

private:
    void StartFilm(Animator& film);
    Routine FreeButtonNearEnd(Ref<Animator> film);
    void ShowPassedText(const std::string& text);

    Ref<Animator> okAnimator;
    std::vector<TraningAnimation> animatorList;
    Ref<Text> titleText;
    Ref<AnimatorEventReciever> eventReciever;
    Ref<Text> stroageSizeText;  // shows what a film passes
    TraningAnimationEnum _currentState = TraningAnimationEnum::sowing;
};
