#pragma once

#include "engine/draw/Geometry.h"
#include "engine/draw/Particle.h"
#include "engine/draw/Renderer.h"

namespace Engine {

class ParticleEffect;
class Sprite;
class Texture;

// Whether a call also reaches the systems of the objects below.
enum class WithChildren : bool { No, Yes };

// Runs a ParticleEffect, as pictures that face the camera. Hiding the object stops and clears it.
//
//   "particleSystem": { "effect": "Sparks", "playAutomatically": false }
//
// Over the whole interface it needs the layer and the sorting layer "UI", and an order above the canvas's. For a place
// among the widgets there is ParticleGraphic.
class ParticleSystem : public Renderer {
    OBJECT(ParticleSystem, Renderer)
public:
    ParticleSystem() { SetSortingLayer(SortingLayer::Effects); }

    // Begins anew beside the living particles; a loop that is playing goes on. Nothing happens on a hidden object.
    void Play(WithChildren children = WithChildren::Yes);
    // The living ones finish.
    void Stop(WithChildren children = WithChildren::Yes);
    void Clear(WithChildren children = WithChildren::Yes);
    bool IsEmitting() const { return emitting; }
    // It emits, or has living particles.
    bool IsAlive(WithChildren children = WithChildren::Yes) const;

    // Whether it plays or not; the position is in the space in which it simulates.
    void Emit(int count);
    void EmitAt(Vector3 position);
    int ParticleCount() const { return int(particles.size()); }
    // The oldest first. They may be changed; the span holds until the next emission or step.
    std::span<Particle> Particles();
    // One step, as a frame takes it.
    void Simulate(float seconds);
    void SetRandomSeed(uint32_t seed) { random.emplace(seed); }

    float Duration() const;
    float MaxLifetime() const;
    bool SimulatesInWorld() const;
    // Particles per second; the effect's until one is set.
    float EmissionRate() const;
    void SetEmissionRate(float value) { emissionRate = value; }
    // Multiplies the effect's "shapeSize".
    Vector3 ShapeScale() const { return shapeScale; }
    void SetShapeScale(Vector3 value) { shapeScale = value; }
    // Shown in place of the effect's first one.
    void SetSprite(Sprite* value);

    // The living ones, flat in the x-y plane of a view. Gives their texture, which an effect's pictures must share.
    Texture* AddQuads(Geometry& geometry, const Matrix& worldToView) const;

    void Draw(Batch& batch, const Camera& camera) override;
    bool IsSeenBy(const Camera& camera) const override;
    std::optional<Bounds> WorldBounds() const override;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnAnimate() override;

private:
    void ForEachSystem(WithChildren children, void (*act)(ParticleSystem&));
    void EmitDue(float seconds);
    Particle* Add();
    float Scale() const;
    Matrix SpaceToWorld() const;
    const Sprite& SpriteOf(const Particle& particle) const;

    Ref<ParticleEffect> effect;
    bool playAutomatically = true;  // whenever the object is shown
    float emissionRate = -1;
    Vector3 shapeScale{1};
    Ref<Sprite> sprite;

    std::vector<Particle> particles;
    std::optional<ParticleRandom> random;
    Geometry quads;  // kept for its memory
    double time = 0;
    float owed = 0;  // the part of a particle that the rate has earned so far
    bool emitting = false;
};

}
