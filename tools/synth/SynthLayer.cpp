/*
 * Reads a score such as "C5 E5:2" into notes with a frequency and a place in steps, and later adds
 * them as sound to a mix. AddTo turns steps into seconds and samples and gives AddNote the stretch
 * of the mix that belongs to the note. AddNote sums sine partials, or filtered noise, sample by
 * sample, with Bend moving the pitch and Envelope the loudness. Notes are added to what is there,
 * so they may overlap.
 */
#include "SynthLayer.h"

#include "engine/object/Fields.h"

FIELDS(SynthLayer, voice, notes, at, step, repeat, length, volume, endVolume, held, attack, release, slide, formants,
       vibrato, tremolo, width)

namespace {

constexpr double Turn = 2 * std::numbers::pi;
constexpr float HighestHeard = 14000;

// "A4" and "440" are the same.
std::optional<float> FrequencyOf(std::string_view name) {
    if (auto hertz = ParseNumber<float>(name)) return *hertz > 0 && *hertz <= HighestHeard ? hertz : std::nullopt;
    // The place in the text is the number of semitones above C: D is 2, E 4, F 5, A 9.
    size_t key = name.size() < 2 ? name.npos : std::string_view("C D EF G A B").find(name[0]);
    if (key == name.npos) return {};
    int accidental = name[1] == '#' ? 1 : name[1] == 'b' ? -1 : 0;
    auto octave = ParseNumber<int>(name.substr(accidental ? 2 : 1));
    if (!octave || *octave < 0 || *octave > 8) return {};
    // Counted from A4, which is octave 4 and key 9. C5 gives 1 - 9 / 12 = 0.25 octaves, so about
    // 523.25 Hz.
    return 440 * std::exp2(float(*octave - 4) + float(int(key) + accidental - 9) / 12);
}

struct Partial {
    float ratio, level;
    float damping;  // how much sooner than the note it dies away
};

// A buzz, of which a throat or a pipe lets through what lies near its formants.
std::vector<Partial> ReedPartials(float frequency, std::span<const float> formants) {
    std::vector<Partial> partials;
    for (float ratio = 1; ratio <= 40 && ratio * frequency < 5000; ++ratio) {
        float passed = formants.empty() ? 1 : 0.1f;
        // A formant adds 1 at its own frequency and half of that 20 percent away from it.
        for (float formant : formants) passed += 1 / (1 + std::pow((ratio * frequency / formant - 1) * 5, 2.f));
        partials.push_back({ratio, passed / ratio, 0});
    }
    return partials;
}

// Each entry is a multiple of the note's frequency, its level and its damping. Noise has no
// partials, as AddNote gets its sound from Hiss.
std::vector<Partial> PartialsOf(const SynthLayer& layer, float frequency) {
    using enum SynthLayer::Instrument;
    switch (layer.voice) {
    case Sine: return {{1, 1, 0}};
    case Wood: return {{1, 1, 0}, {3.93f, 0.3f, 16}, {9.2f, 0.08f, 45}};
    case Bell: return {{1, 1, 0}, {2, 0.22f, 3}, {2.76f, 0.2f, 7}, {5.4f, 0.08f, 16}};
    case Pluck: return {{1, 1, 0}, {2, 0.45f, 3}, {3, 0.22f, 7}, {4, 0.1f, 12}, {5, 0.05f, 18}};
    case Flute: return {{1, 1, 0}, {2, 0.2f, 0}, {3, 0.07f, 0}};
    case Reed: return ReedPartials(frequency, layer.formants);
    case Noise: break;
    }
    return {};
}

// Noise around a frequency that may move; about as loud as a tone, whatever its width.
class Hiss {
public:
    // One step of a band-pass filter that keeps its state between calls, so each note needs its
    // own. The cap on the frequency keeps the tangent well below the point, at half the sample
    // rate, where it runs to infinity. A narrow or low band lets less noise power through relative
    // to its peak, which the square root evens out.
    float Next(double frequency, float width, std::minstd_rand& dice) {
        double white = double(dice()) / std::minstd_rand::max() * 2 - 1;
        double g = std::tan(Turn / 2 * std::min<double>(frequency, HighestHeard) / SynthLayer::Rate);
        double band = (g * (white - lowState) + bandState) / (1 + g * (g + width));
        bandState = 2 * band - bandState;
        lowState += 2 * g * band;
        return float(band * std::sqrt(width / g) * 0.7);
    }

private:
    double bandState = 0, lowState = 0;
};

}

// A list is read by recursion, and steps runs on from one text to the next, so the texts play one
// after another. In "C5 E5:2 - C4+G4 | 880" the notes start at 0, 1, 4, 4 and 5, and steps ends at
// 6.
void SynthLayer::Score::ReadData(const JsonValue& json, DataReader& reader) {
    if (json.IsArray()) {
        for (const JsonValue& line : json.AsArray()) ReadData(line, reader);
        return;
    }
    if (!reader.Expect(json.IsText(), json, "notes")) return;
    for (std::string_view word : Split(json.AsText(), ' ')) {
        if (word.empty() || word == "|") continue;
        size_t colon = word.find(':');
        // A length that can't be read becomes 0 and is refused by the check below.
        float lasts = colon == word.npos ? 1 : ParseNumber<float>(word.substr(colon + 1)).value_or(0);
        if (!(lasts > 0)) return reader.Error(json, Format("\"{0}\" has no length", word));
        for (std::string_view name : Split(word.substr(0, colon), '+')) {
            if (auto frequency = FrequencyOf(name)) notes.push_back({steps, lasts, *frequency});
            else if (name != "-") return reader.Error(json, Format("\"{0}\" is no note", name));
        }
        // Moves on once per word, so notes joined by + start together and a rest takes its time
        // without leaving a note.
        steps += lasts;
    }
}

void SynthLayer::AddTo(std::vector<float>& mix, std::minstd_rand& dice) const {
    for (int round = 0; round < repeat; ++round)
        for (const Score::Note& note : notes.notes) {
            float stepsBefore = float(round) * notes.steps + note.start;
            // A given length holds for every note, in seconds. Otherwise a held note gets its
            // release on top, so that it fades after its steps and not within them.
            float start = at + stepsBefore * step, seconds = length.value_or(note.steps * step + (held ? release : 0));
            // Must come before the conversion to sample counts, which a negative or huge value
            // would break. NaN fails it as well.
            if (!(start >= 0 && seconds > 0 && start + seconds <= LongestSeconds))
                throw std::runtime_error(Format("a note lies outside the first {0} seconds", LongestSeconds));
            auto first = RoundTo<size_t>(double(start) * Rate), count = RoundTo<size_t>(seconds * Rate);
            // The span is taken after this, since growing the vector may move its samples.
            mix.resize(std::max(mix.size(), first + count));
            // The volume moves over all rounds together: in the second of two rounds of 4 steps, a
            // note at step 2 stands at 6 / 8, so with endVolume 0 it has a quarter of the volume.
            float level = volume * Lerp(1.f, endVolume, stepsBefore / (float(repeat) * notes.steps));
            AddNote(std::span(mix).subspan(first, count), note.frequency, level, dice);
        }
}

void SynthLayer::AddNote(std::span<float> mix, float frequency, float level, std::minstd_rand& dice) const {
    const std::vector<Partial> partials = PartialsOf(*this, frequency);
    const float seconds = float(mix.size()) / Rate;
    Hiss hiss;
    // The phase is summed up sample by sample. Taken as time times frequency, it would jump
    // whenever the pitch bends.
    double phase = 0;
    for (size_t i = 0; i < mix.size(); ++i) {
        const float time = float(i) / Rate, now = frequency * std::exp2(Bend(time, seconds) / 12);
        // The lower limit keeps a width of 0 from silencing the noise.
        float value = voice == Instrument::Noise ? hiss.Next(now, std::max(width, 0.01f), dice) : 0;
        for (const auto& [ratio, share, damping] : partials)
            if (now * ratio < HighestHeard)
                value += float(std::sin(phase * ratio)) * share * std::exp(-damping * time / seconds);
        mix[i] += value * level * Envelope(time, seconds);
        phase += Turn * now / Rate;
    }
}

// From silence to silence, so that no note clicks.
float SynthLayer::Envelope(float time, float seconds) const {
    // A quarter of a sine, from 0 to 1. The least length of 1 ms avoids a division by zero when
    // attack or release is 0.
    auto ramp = [](float part, float whole) {
        return float(std::sin(Turn / 4 * Clamp01(part / std::max(whole, 1e-3f))));
    };
    // A held note stays full until its last release seconds. Any other dies away to about e^-5,
    // under a hundredth, and its last quarter is also ramped down to silence.
    float body = held ? ramp(seconds - time, release)
                      : std::exp(-5 * std::max(time - attack, 0.f) / seconds) * ramp(seconds - time, seconds / 4);
    // tremolo.x is the rate in Hz, tremolo.y the depth: 0.3 swings between 1 and 0.7.
    float flutter = 1 - tremolo.y * float(0.5 - 0.5 * std::cos(Turn * tremolo.x * time));
    return ramp(time, attack) * body * flutter;
}

// In semitones, so 12 is an octave. The entries of slide are spread evenly over the note: with 0,
// 12, 7 in one second, 0.25 s lies at place 0.5 and gives 6.
float SynthLayer::Bend(float time, float seconds) const {
    float semitones = vibrato.y * float(std::sin(Turn * vibrato.x * time));
    if (slide.empty()) return semitones;
    float place = time / seconds * float(slide.size() - 1);
    // Both are capped at the last entry, so a slide of one entry is a constant shift.
    size_t before = std::min(size_t(place), slide.size() - 1), after = std::min(before + 1, slide.size() - 1);
    return semitones + Lerp(slide[before], slide[after], place - float(before));
}
