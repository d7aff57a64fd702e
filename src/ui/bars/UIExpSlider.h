#pragma once

#include "ui/bars/UIValueSlider.h"

// The experience bar. It shows a level of its own, which lags behind the player's after a gain: it fills to the end,
// starts the next level from 0, and so on until it has caught up. Whatever value it is told, it counts to the player's.
class UIExpSlider : public UIValueSlider {
    OBJECT(UIExpSlider, UIValueSlider)
public:
    // A count has ended at the player's level.
    static inline Event<> OnAnimationEnd;

    // Without a bar these are false, and do nothing.
    static bool IsMaxed();
    static bool IsUpdating();
    // Lets a bar move on that stopped behind the player's level.
    static void Refresh();

    void Init(double value) override;
    void LevelUp();
    void AnimationFinish() override;

    void OnWake() override { instance = this; }

protected:
    void SetTargetValue(double) override;
    void SetValue(double value) override;

private:
    void ShowLevel();

    static inline Ref<UIExpSlider> instance;

    Ref<Text> levelText;
    Ref<Text> maxText;  // in place of the caption while the bar is full

    int level = 1;
};
