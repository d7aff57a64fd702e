/*
 * Renders a clip by letting its layers add their notes to one buffer, then adding echoes, folding
 * the tail of a loop back, and scaling the whole to its peak. The order matters: echoes lengthen
 * the buffer, folding sums samples, and only then is the highest one known.
 */
#include "SynthClip.h"

#include "engine/object/Fields.h"

FIELDS(SynthClip, layers, peak, room, loop)

// Dull echoes between walls at odd distances.
static void AddRoom(std::vector<float>& mix, float share) {
    constexpr double dieAway = 0.9;  // seconds to a thousandth
    constexpr std::array<size_t, 6> distances{1117, 1301, 1559, 1811, 2083, 2383};
    mix.resize(mix.size() + size_t(dieAway * SynthLayer::Rate));
    // Every echo line is fed from this copy, not from what the lines before it have added.
    const std::vector<float> dry = mix;
    for (size_t distance : distances) {
        // The share that survives one trip: for 1117 samples, about 0.82.
        const auto kept = float(std::pow(1e-3, double(distance) / SynthLayer::Rate / dieAway));
        std::vector<float> onItsWay(distance);
        float dulled = 0;
        for (size_t i = 0; i < mix.size(); ++i) {
            // A ring: the cell holds what went in one distance ago, and is read before it is
            // overwritten.
            float& echo = onItsWay[i % distance];
            dulled = Lerp(dulled, echo, 0.6f);
            mix[i] += dulled * share / 3;
            echo = dry[i] + dulled * kept;
        }
    }
}

// What rings on past the end sounds over the beginning, as it would in the next round: so the join can't be heard.
static void WrapAround(std::vector<float>& mix, size_t length) {
    // The remainder lets a tail longer than the loop go round several times. A mix shorter than
    // the loop is filled up with silence.
    for (size_t i = length; i < mix.size(); ++i) mix[i % length] += mix[i];
    mix.resize(length);
}

static void TrimTail(std::vector<float>& mix, float silence) {
    while (!mix.empty() && std::abs(mix.back()) < silence) mix.pop_back();
    // 220 samples, 5 ms; the very last is multiplied by 0.
    const size_t fade = std::min<size_t>(mix.size(), SynthLayer::Rate / 200);
    for (size_t i = 0; i < fade; ++i) mix[mix.size() - 1 - i] *= float(i) / float(fade);
}

std::vector<float> SynthClip::Render() const {
    // Written as a negation so that NaN is refused too.
    if (!(peak > 0 && peak <= 1)) throw std::runtime_error("its peak must lie between 0 and 1");
    if (loop > SynthLayer::LongestSeconds) throw std::runtime_error("its loop is too long");
    std::vector<float> mix;
    // Seeded alike each time and shared by the layers in turn, so their order decides what noise
    // each gets.
    std::minstd_rand dice;
    for (const SynthLayer& layer : layers) layer.AddTo(mix, dice);
    if (room > 0) AddRoom(mix, room);
    const auto round = RoundTo<size_t>(loop * SynthLayer::Rate);
    if (round > 0) WrapAround(mix, round);

    float highest = 0;
    for (float value : mix) highest = std::max(highest, std::abs(value));
    if (!(highest > 0) || !std::isfinite(highest)) throw std::runtime_error("it makes no sound");
    for (float& value : mix) value *= peak / highest;
    // A loop keeps its exact length and is not trimmed.
    if (round == 0) TrimTail(mix, peak / 500);
    return mix;
}
