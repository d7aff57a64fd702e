#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Text;
}
class Slider;

// A value of a maximum, as a bar with a caption; it counts its way to a new value. Without a maximum above 0 the bar
// is full and the caption is the value alone.
class UIValueSlider : public Component {
    OBJECT(UIValueSlider, Component)
public:
    // Also when hiding cuts the count off. It comes before the last drawing.
    Event<> OnAnimationFinish;

    // What is shown now, and what it counts to.
    double Value() const { return valueCurrent; }
    double RealValue() const { return valueTarget; }
    double MaxValue() const { return maxValue; }
    bool IsUpdating() const { return isUpdating; }

    // A hidden one counts when it is next shown.
    void Set(double value, bool instant = false);
    void Set(double value, double maximum, bool instant);
    // A maximum would be taken for the flag.
    template <class Number> void Set(double value, Number) = delete;
    virtual void Init(double value);
    void SetMax(double max);

    // Of the caption.
    void SetColor(Color color);
    void SetActiveCount(bool active);

    virtual void AnimationFinish();
    float AnimationDurationByCount(double change) const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void SetTargetValue(double value) { valueTarget = value; }
    // Draws it.
    virtual void SetValue(double value);
    void StopCounting();

    Ref<::Slider> Slider;
    Ref<Text> Count;
    double maxValue = 0, valueCurrent = 0;

private:
    Routine CountToTarget();
    double WayLeft() const;
    const std::string& Caption(double value);

    float timeout = 0;  // before a count begins
    float durationMultiplier = 1;
    bool usePatterns = false;
    std::string normalMode = "{0}/{1}", fullMode = "{0}/{1}";
    bool shortForm = true;
    int minShort = 0;
    bool groupDigits = false;

    double valueTarget = 0;
    bool isUpdating = false, forceUpdateOnEnable = false;
    std::string caption;  // kept for its room: a count builds one each frame
};
