#pragma once

#include "engine/object/Type.h"

#include <random>

// One instrument's part in a clip. The README of data/tables/sounds tells what the members mean.
struct SynthLayer {
    RECORD(SynthLayer)
    static constexpr int Rate = 44100;
    static constexpr float LongestSeconds = 300;

    enum class Instrument { Sine, Wood, Bell, Pluck, Flute, Reed, Noise };

    // "C5 E5:2 - C4+G4 | 880", or a list of such texts.
    struct Score {
        struct Note {
            float start, steps, frequency;
        };
        std::vector<Note> notes;
        float steps = 0;

        void ReadData(const JsonValue& json, DataReader& reader);
    };

    Instrument voice = Instrument::Sine;
    Score notes;
    float at = 0, step = 0.1f;
    int repeat = 1;
    std::optional<float> length;
    float volume = 1, endVolume = 1;
    bool held = false;
    float attack = 0.003f, release = 0.05f;
    std::vector<float> slide, formants;
    Vector2 vibrato, tremolo;
    float width = 1;

    // The mix grows as far as its notes reach.
    void AddTo(std::vector<float>& mix, std::minstd_rand& dice) const;

private:
    void AddNote(std::span<float> mix, float frequency, float level, std::minstd_rand& dice) const;
    float Envelope(float time, float seconds) const;
    float Bend(float time, float seconds) const;
};
ENUM(SynthLayer::Instrument, Sine, Wood, Bell, Pluck, Flute, Reed, Noise)
