#include "engine/system/TouchScript.h"

#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Math.h"
#include "engine/system/Strings.h"

namespace Engine {

// As long as a finger takes to come down or to lift.
static constexpr float touchTime = 0.05f;

TouchScript::TouchScript(std::string_view text) {
    int number = 0;
    for (std::string_view line : Split(text, '\n')) {
        ++number;
        auto words = Split(Trim(line.substr(0, line.find('#'))), ' ');
        std::erase(words, "");
        if (words.empty()) continue;
        std::vector<float> numbers;
        for (std::string_view word : std::span(words).subspan(1))
            if (auto value = ParseNumber<float>(word)) numbers.push_back(*value);
        if (numbers.size() != words.size() - 1 || !Add(words[0], numbers))
            throw std::runtime_error(Format("Touches, line {0}: can't play \"{1}\"", number, line));
    }
}

bool TouchScript::Add(std::string_view command, std::span<const float> numbers) {
    auto is = [&](std::string_view name, size_t least, size_t most) {
        return command == name && numbers.size() >= least && numbers.size() <= most;
    };
    auto number = [&](size_t i, float fallback = 0) { return i < numbers.size() ? numbers[i] : fallback; };
    Vector2 point(number(0), number(1));
    int finger = RoundTo(number(command == "up" ? 0 : 2));

    if (is("down", 2, 3)) Then([=] { Input::Press(point, finger); });
    else if (is("move", 2, 3)) Then([=] { Input::Move(point, finger); });
    else if (is("up", 0, 1)) Then([=] { Input::Release(finger); });
    else if (is("tap", 2, 2)) AddDrag(point, point, 0);
    else if (is("drag", 4, 5)) AddDrag(point, {number(2), number(3)}, number(4, 0.4f));
    else if (is("wait", 1, 1)) Then([] {}, number(0));
    else if (is("skip", 1, 1)) Then([seconds = number(0)] { Clock::Skip(seconds); });
    else if (is("back", 0, 0)) Then(Input::PressBack, touchTime);
    else return false;
    return true;
}

void TouchScript::AddDrag(Vector2 from, Vector2 to, float seconds) {
    Then([=] { Input::Press(from); }, touchTime);
    for (int i = 1, count = CeilTo(seconds * 60); i <= count; ++i)
        Then([=] { Input::Move(Lerp(from, to, float(i) / float(count))); }, i < count ? 0.016f : touchTime);
    Then([] { Input::Release(); }, touchTime);
}

void TouchScript::Play() {
    for (; !steps.empty() && Clock::Now() >= nextTime; steps.pop_front()) {
        steps.front().action();
        nextTime = Clock::Now() + steps.front().pause;
    }
}

bool TouchScript::IsOver() const { return steps.empty() && Clock::Now() >= nextTime; }

}
