#pragma once

#include "presentation/effects/GlobalParticleSpawner.h"

// Keeps one copy of each ambient effect, and now and then plays it at one of that effect's spawn points. So an effect
// needs "worldSpace", or what it has emitted would jump along, and must not play automatically.
class GlobalParticleManager : public Component {
    OBJECT(GlobalParticleManager, Component)
public:
    struct SystemSettings {
        RECORD(SystemSettings)
        Ref<ParticleSystem> System;
        Vector2 Intervals{0.8f, 2};  // the least and the greatest pause
        float IntervalKoef = 0;      // at 1 the pause is divided by the number of spawn points

        const GlobalParticleSpawner::List* Spawners = nullptr;
        Ref<ParticleSystem> Instance;
    };

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void CheckSystem(ParticleSystem& system);
    // Gives the pause until the next time.
    static float PlayOnce(const SystemSettings& entry);

    std::vector<SystemSettings> systems;  // a template without an authored entry gets the usual one
    std::vector<double> timers;           // when each is due
    double timer = 0;
};
