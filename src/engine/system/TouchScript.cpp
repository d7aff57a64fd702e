/*
 * Turns written touches into a queue of steps and plays it against the clock. The constructor
 * parses the whole text, so a line it can't read throws before anything is played, while a place
 * given by name is looked up only during play. A step is an attempt that Play repeats until it
 * returns true, and then a pause that holds back the next one. Steps share a place through a
 * pointer: the aiming step writes it, and the press or move queued behind it reads it.
 */
#include "engine/system/TouchScript.h"

#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Math.h"
#include "engine/system/Strings.h"

namespace Engine {

// As long as a finger takes to come down or to lift.
static constexpr float touchTime = 0.05f;
// How long a step is tried, and how long a finger waits for something that moves, such as an opening window.
static constexpr double scriptPatience = 5, longestAim = 1;

// "nan" and "inf" read as numbers too, and a wait for either would never end.
static std::optional<float> FiniteNumber(std::string_view word) {
    const auto number = ParseNumber<float>(word);
    return number && std::isfinite(*number) ? number : std::nullopt;
}

// Succeeds after six tries in a row in which the point moved less than 0.5 from the try before, or
// one second after it was first seen. So something that never comes to rest is still aimed at
// before the script's patience of five seconds ends.
static TouchScript::Attempt AimAt(std::function<std::optional<Vector2>()> locate, std::shared_ptr<Vector2> place) {
    constexpr int framesAtRest = 6;
    return [=, firstSeen = std::optional<double>(), resting = 0]() mutable {
        std::optional<Vector2> point = locate();
        if (!point) return false;
        if (!firstSeen) firstSeen = Clock::Now();
        resting = glm::distance(std::exchange(*place, *point), *point) < 0.5f ? resting + 1 : 0;
        return resting >= framesAtRest || Clock::Now() - *firstSeen >= longestAim;
    };
}

TouchScript::TouchScript(std::string_view text, Vocabulary words) : vocabulary(std::move(words)) {
    for (std::string_view line : Split(text, '\n')) {
        ++lineNumber;
        // Without a "#", find gives npos and substr keeps the whole line. Blanks in a row leave
        // empty parts, which the next line drops.
        auto parts = Split(Trim(line.substr(0, line.find('#'))), ' ');
        std::erase(parts, "");
        if (parts.empty()) continue;
        Words arguments = Words(parts).subspan(1);
        if (Add(parts[0], arguments)) continue;
        Attempt attempt = vocabulary.command ? vocabulary.command(parts[0], arguments) : nullptr;
        if (!attempt) throw std::runtime_error(Format("Touches, line {0}: can't play \"{1}\"", lineNumber, line));
        Await(std::move(attempt), Format("\"{0}\" finds nothing", Trim(line)));
    }
}

// Places are taken off the front of the arguments, and at most one number may remain: "drag 10 20
// 30 40 0.5" leaves 0.5 as the seconds, "down 10 20 1" leaves 1 as the finger. A tap is a drag
// from a place to itself in no time.
bool TouchScript::Add(std::string_view command, Words arguments) {
    const int placeCount = command == "drag" ? 2 : command == "tap" || command == "down" || command == "move";
    Place from = placeCount > 0 ? TakePlace(arguments) : nullptr, to = placeCount > 1 ? TakePlace(arguments) : from;
    std::optional<float> number = arguments.size() == 1 ? FiniteNumber(arguments[0]) : std::nullopt;
    if ((placeCount > 0 && !(from && to)) || (!arguments.empty() && !number)) return false;
    const int finger = RoundTo(number.value_or(0));

    if (command == "down") Then([=] { Input::Press(*from, finger); });
    else if (command == "move") Then([=] { Input::Move(*from, finger); });
    else if (command == "up") Then([=] { Input::Release(finger); });
    else if (command == "tap" && !number) AddDrag(from, to, 0);
    else if (command == "drag") AddDrag(from, to, number.value_or(0.4f));
    else if (command == "wait" && number) Then([] {}, *number);
    else if (command == "skip" && number) Then([=] { Clock::Skip(*number); });
    else if (command == "back" && !number) Then(Input::PressBack, touchTime);
    else return false;
    return true;
}

TouchScript::Place TouchScript::TakePlace(Words& arguments) {
    if (arguments.empty()) return nullptr;
    if (auto x = FiniteNumber(arguments[0])) {
        auto y = arguments.size() > 1 ? FiniteNumber(arguments[1]) : std::nullopt;
        if (!y) return nullptr;
        arguments = arguments.subspan(2);
        return std::make_shared<Vector2>(*x, *y);
    }
    if (!vocabulary.locate) return nullptr;
    // A copy, because the view points into the script's text, which need not outlive the
    // constructor.
    std::string name(arguments[0]);
    arguments = arguments.subspan(1);
    Place place = std::make_shared<Vector2>();
    // Queued before the caller adds its touches, so the place is filled in by the time they read
    // it. A drag finds both its places before the finger comes down.
    Await(AimAt(std::bind(vocabulary.locate, name), place), Format("there is no \"{0}\" on the screen", name));
    return place;
}

// Half a second gives 30 moves, the last with the fraction 1 and a longer pause before the lift.
// Zero seconds give none, only the press and the release.
void TouchScript::AddDrag(Place from, Place to, float seconds) {
    Then([=] { Input::Press(*from); }, touchTime);
    for (int i = 1, count = CeilTo(seconds * 60); i <= count; ++i)
        Then([=] { Input::Move(Lerp(*from, *to, float(i) / float(count))); }, i < count ? 0.016f : touchTime);
    Then([] { Input::Release(); }, touchTime);
}

void TouchScript::Then(std::function<void()> action, float pause) {
    Await([action = std::move(action)] { return action(), true; }, "", pause);
}

void TouchScript::Await(Attempt attempt, std::string failure, float pause) {
    steps.push_back({std::move(attempt), pause, Format("Touches, line {0}: {1}", lineNumber, failure)});
}

void TouchScript::Play() {
    // Steps without a pause follow each other within one call. A step is removed only after it
    // succeeded, and its patience counts from its first try, not from when it was queued.
    for (; !steps.empty() && Clock::Now() >= nextTime; steps.pop_front()) {
        Step& step = steps.front();
        if (!step.began) step.began = Clock::Now();
        if (!step.attempt()) {
            if (Clock::Now() - *step.began > scriptPatience) throw std::runtime_error(step.failure);
            return;
        }
        nextTime = Clock::Now() + step.pause;
    }
}

// The pause after the last step belongs to the script too.
bool TouchScript::IsOver() const { return steps.empty() && Clock::Now() >= nextTime; }

}
