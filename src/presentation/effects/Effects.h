#pragma once

#include "engine/object/Event.h"

// Where features ask for a visual effect. A request that nobody hears is dropped.
class Effects {
public:
    using EffectRequestDelegate = Event<Vector3, std::string_view>;
    static inline EffectRequestDelegate OnEffectRequested;

    static void Play(Vector3 position, std::string_view effectName = "Puff") {
        OnEffectRequested(position, effectName);
    }
};
