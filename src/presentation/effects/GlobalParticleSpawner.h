#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class ParticleSystem;
}

// While it is enabled, a place at which GlobalParticleManager may play an ambient effect:
//     { "name": "butterflies", "position": [0, 0.5, 0], "globalParticleSpawner": { "System": "ambience/Butterflies" } }
class GlobalParticleSpawner : public Component {
    OBJECT(GlobalParticleSpawner, Component)
public:
    using List = std::vector<Ref<GlobalParticleSpawner>>;
    struct Listing {
        Ref<ParticleSystem> System;
        List Spawners;
    };

    // The first time that a template is seen.
    static inline Event<ParticleSystem&> OnSystemRegistered;
    // The enabled ones of a template. The list is live, and stays where it is for good.
    static const List& Get(ParticleSystem& system) { return Register(system); }
    // Of all templates, in the order in which they were seen.
    static const std::deque<Listing>& Get() { return EnabledSpawners; }

    Vector3 Position() const { return GetObject().Position(); }

    void OnEnable() override;
    void OnDisable() override;

private:
    static List* Find(const ParticleSystem& system);
    static List& Register(ParticleSystem& system);

    static inline std::deque<Listing> EnabledSpawners;

    Ref<ParticleSystem> System;  // a template
};
