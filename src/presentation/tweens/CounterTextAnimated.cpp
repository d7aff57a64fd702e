/*
 * Counts in a routine that pauses, writes rising numbers into the text and then calls back with
 * that text. The text is looked up when first needed.
 */
#include "presentation/tweens/CounterTextAnimated.h"

#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(CounterTextAnimated, round)

static constexpr float StartPause = 0.3f, StepTime = 0.01f;

void CounterTextAnimated::Set(double prevValue, double value, Callback<Text&> onAfterAnimation) {
    StartRoutine(counting, Count(prevValue, value, std::move(onAfterAnimation)));
}

void CounterTextAnimated::SetWithoutAnimation(int value) {
    counting.Stop();
    if (Label()) text->SetText(ToText(value));
}

Routine CounterTextAnimated::Count(double from, double to, Callback<Text&> onAfterAnimation) {
    co_await Seconds(StartPause);
    // At least 1 a step: 0 to 650 rises by about 10 every 0.01 s, while 0 to 20 rises by 1 and
    // ends sooner.
    double step = std::max(1.0, (to - from) * StepTime / AnimationTime);
    for (double number = from; number <= to; number += step) {
        Show(std::floor(number));
        co_await Seconds(StepTime);
    }
    // The last step may stop short of the target, and a count downwards skips the loop altogether.
    Show(to);
    if (text) onAfterAnimation(*text);
}

void CounterTextAnimated::Show(double number) {
    // As a real number, a round one would be written with an exponent.
    auto plain = [&] { return number == std::floor(number) ? ToText(RoundTo<int64_t>(number)) : ToText(number); };
    if (Label()) text->SetText(round ? ToStringShortened(number) : plain());
}

Text* CounterTextAnimated::Label() {
    if (!text) text = GetComponent<Text>();
    return text;
}
