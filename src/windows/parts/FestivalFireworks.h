#pragma once

#include "engine/scene/Component.h"

// Fireworks over the windows: each show sets them off one after another at random places, and clears them when they
// have burnt out. They are made once and reused.
class FestivalFireworks : public Component {
    OBJECT(FestivalFireworks, Component)
public:
    static FestivalFireworks* Instance();
    // Opens that one.
    static void Play();

    // Not while a farm or its scene is fresh: what opens then has not just happened. Another show may still be running.
    void Open();
    bool TryOpen() const;
    void Close();
    // In the interface's units, from the middle.
    Vector2 NewFireworkTransform();

    void OnWake() override;
    void OnDisable() override;

private:
    Routine Show();
    SceneObject& MakeFirework();
    void Launch(SceneObject& firework);
    void HideFireworks();

    static inline Ref<FestivalFireworks> instance;

    std::vector<Ref<SceneObject>> fireworkPrefab;
    int fireworkCount = 0;

    std::vector<Ref<SceneObject>> fireworks;
    Vector2 fireworkTransform{0};
    int showsRunning = 0;
};
