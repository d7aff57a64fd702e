#pragma once

namespace Engine {

// Touches written down, a command a line, played frame by frame. Positions are pixels from the lower left corner.
//
//   tap X Y                       drag X Y TO_X TO_Y [SECONDS]
//   down X Y [FINGER]             move X Y [FINGER]                up [FINGER]
//   wait SECONDS                  skip SECONDS (the wall clock jumps)
//   back                          # a comment
class TouchScript {
public:
    TouchScript() = default;
    // Throws at a line that it doesn't understand.
    explicit TouchScript(std::string_view text);

    // Reports what is due, before a frame.
    void Play();
    bool IsOver() const;

private:
    bool Add(std::string_view command, std::span<const float> numbers);
    void AddDrag(Vector2 from, Vector2 to, float seconds);
    void Then(std::function<void()> action, float pause = 0) { steps.push_back({std::move(action), pause}); }

    struct Step {
        std::function<void()> action;
        float pause;
    };
    std::deque<Step> steps;
    double nextTime = 0;
};

}
