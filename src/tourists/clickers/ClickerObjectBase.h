#pragma once

#include "engine/scene/Pool.h"

namespace Engine {
class BoxCollider;
}
struct ScaleStages;

// The base of the small things on the map that are collected by a tap: how they appear, take taps, and leave.
class ClickerObjectBase : public Component, public ISpawnable {
    OBJECT(ClickerObjectBase, Component)
public:
    static constexpr std::string_view PoolName = "clickers";

    // Its collider is enabled exactly while this holds.
    bool IsClickable() const { return isClickable; }
    void SetIsClickable(bool value);
    void MakeItClickableAgain() { SetIsClickable(true); }

    // Plays the appearance, during which it takes no taps.
    virtual void Init() { OnInit(); }
    // For an object that is made in code: finds or adds its parts.
    virtual void Reset();
    // At once; one that came from no pool of collectables is destroyed.
    void Despawn();

    void PlayPuff() { PlayPuff(GetObject().Position()); }
    // Plays an effect of the pool "particles", to which it returns by itself. None for an unknown name.
    static Spawned<> PlayPuff(Vector3 position, std::string_view effectName = "Puff");

    void OnWake() final { OnObjectCreated(); }
    // Whatever its last user has changed goes back to how it woke.
    void OnDespawned() override;

protected:
    virtual void OnObjectCreated();
    virtual void OnInit();
    // It hops, puffs and goes.
    virtual void OnCollected();

    // For good: also when its appearance is still to end.
    void StopTakingTaps();
    // Through these multiples of its scale; the puff comes at their end.
    void Leave(ScaleStages stages, float seconds, float secondsUntilGone);

    Ref<BoxCollider> cldr;  // else the first at or below its object

private:
    Pool* OwnPool() const;

    bool isClickable = true;

    Vector3 initialScale{1};
    bool wokeClickable = true;
};
