/*
 * Turns each call of Play into an event: one form carries the id and a volume, the other a world
 * position as well. Which sound an id stands for is up to the subscribers, as nothing here looks
 * it up.
 */
#pragma once

#include "engine/object/Event.h"

// Where features ask for a sound. A request that nobody hears is dropped.
class AudioController {
public:
    static constexpr std::string_view SoundUITap = "tap";

    using AudioRequestDelegate2D = Event<std::string_view, float>;
    using AudioRequestDelegate3D = Event<std::string_view, Vector3, float>;
    static inline AudioRequestDelegate2D OnAudioRequested2D;
    static inline AudioRequestDelegate3D OnAudioRequested3D;

    static void Play(std::string_view audioId, float volume = 1) { OnAudioRequested2D(audioId, volume); }
    static void Play(std::string_view audioId, Vector3 worldPosition, float volume = 1) {
        OnAudioRequested3D(audioId, worldPosition, volume);
    }
};
