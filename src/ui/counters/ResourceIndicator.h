#pragma once

#include "core/data/SoundId.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Image;
}
class TweenColor;
class TweenScale;
class UIValueSlider;

// An icon with a number, and perhaps a bar. It doesn't watch the player: whoever brings a gain announces its total and
// its pieces under a key, and reports each piece as it arrives. The number then advances by an equal share of what is
// left, and stands on the exact total when the last key ends.
//
// A class that overrides one of several functions of a name keeps the others in sight with `using`.
class ResourceIndicator : public GUIItem {
    OBJECT(ResourceIndicator, GUIItem)
public:
    using KeyEventDelegate = Event<const Object&>;
    KeyEventDelegate OnAnimationStep, OnAnimationFinish;
    Event<> OnAllAnimationsFinished;

    double Value() const { return value; }
    double TargetValue() const { return targetValue; }
    int StepsToTargetValue() const { return stepsCount; }
    // What the next step will show.
    virtual double VisualValue() const;
    // Where flying pieces aim.
    SceneObject& Target() const;

    using GUIItem::Init;
    // Number and bar at once.
    void Init(double total);
    // The number; the bar always heads for the target.
    virtual void SetValue(double shown);
    void SetValue(double shown, bool setTargetValue);
    void SetMax(int maxValue);
    void SetTargetValue(double total, int moreSteps);

    // Throws for a key that is running.
    virtual void AnimationStart(const Object& key, double total, int stepCount);
    // Without a key only the number moves.
    virtual void AnimationStep(const Object* key);
    virtual void AnimationStep() { Pulse(); }
    void ValueTweenProgress() { AnimationStep(); }
    // Also before all its pieces have come.
    void AnimationEnd(const Object& key);
    bool IsRunning(const Object& key) const { return usages.contains(key.Id()); }

    // The icon stays lit from a pulse until a final one has run.
    virtual void Pulse();
    virtual void FinalPulse() { FinalPulse(0.2f); }
    void FinalPulse(float duration);
    virtual void IconEnable(bool enable);

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    // The first key began, and the last one ended.
    virtual void OnAnimationStart() {}
    virtual void OnAnimationEnd();
    virtual void ColorTweenerOnFinished();

    Ref<UIValueSlider> slider;
    Ref<Text> label;
    Ref<Image> icon;

private:
    double NextShare() const;
    void Flash(float duration, Color customFrom, Color customTo);
    void SetFlashColors(Color from, Color to);

    bool shortForm = true;
    int minShort = 0;
    bool groupDigits = false;
    Ref<TweenScale> iconScaleTweener;
    Ref<TweenColor> iconColorTweener;
    SoundId soundOnHit;
    bool isCustom = false;  // a hit flashes between these two, and only the final pulse in the tween's own colours
    Color defaultColor = Color::Black, targetColor{0.37f, 0.37f, 0.37f};

    Color baseColorFrom, baseColorTarget;
    double value = 0, targetValue = 0;
    int stepsCount = 0;
    std::map<uint64_t, int> usages;  // the steps that each running key has left
};
