#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
class Text;
}

// A number that runs to another, in about the same time however far that is. The animator's "play" is true once it
// has arrived.
class CounterText : public Component {
    OBJECT(CounterText, Component)
public:
    void Set(int count) { Show(count); }
    // Both do nothing while it is hidden.
    void RunCounter(int from, int target);
    // From the number that it shows, so the pattern has to be the bare number.
    void RunCounter(int target);

    void OnEnable() override { SetArrived(false); }
    void OnDisable() override { StopAllRoutines(); }

private:
    Routine Count(int64_t value, int64_t target);
    void Show(int64_t count);
    void SetArrived(bool arrived);

    std::string pattern = "{0}";
    Ref<Animator> anim;
    Ref<Text> text;
    float step = 0.01f;  // the seconds for one, when time is 0
    float time = 0.7f;
};
