/*
 * Steps a set of particles each frame and turns them into quads that face the camera. OnAnimate()
 * calls Simulate(), which moves the living, removes the dead and lets EmitDue() add bursts and the
 * steady stream; new particles come through Add(), which holds the limit. The effect decides how
 * they are made, moved, sized and coloured, while the system keeps the particles, the clock and
 * the fraction owed. Positions are in the world or in the object's space, as the effect says, and
 * SpaceToWorld() covers both for drawing and bounds.
 */
#include "engine/draw/ParticleSystem.h"

#include "engine/anim/ParticleEffect.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"

namespace Engine {

FIELDS(ParticleSystem, effect, playAutomatically, emissionRate, shapeScale, sprite)

namespace {

// Without a list of them, since some callers ask every frame.
template <class Test> bool AnySystemAtOrBelow(const SceneObject& object, const Test& test) {
    for (Component* component : object.Components())
        if (auto* system = dynamic_cast<ParticleSystem*>(component); system && test(*system)) return true;
    return std::ranges::any_of(object.Children(), [&](SceneObject* child) { return AnySystemAtOrBelow(*child, test); });
}

// By the height, which stays as it is when an object is mirrored.
float HeightScale(const Matrix& matrix) { return glm::length(Vector3(matrix[1])); }

// The picture around its pivot, for a particle of size 1.
Rect UnitRect(const Sprite& sprite) {
    // Divided by the width, so a picture of 64 by 32 pixels measures 1 by 0.5; with its pivot at
    // (0.5, 0.5) it reaches from (-0.5, -0.25) to (0.5, 0.25).
    Vector2 size = sprite.PixelSize() / sprite.PixelSize().x;
    return Rect::Between(-sprite.Pivot() * size, (1.f - sprite.Pivot()) * size);
}

}

void ParticleSystem::ForEachSystem(WithChildren children, void (*act)(ParticleSystem&)) {
    if (children == WithChildren::No) return act(*this);
    // The test answers false each time, so the search doesn't end early and reaches the whole
    // tree.
    AnySystemAtOrBelow(GetObject(), [&](ParticleSystem& system) {
        act(system);
        return false;
    });
}

void ParticleSystem::Play(WithChildren children) {
    ForEachSystem(children, [](ParticleSystem& system) {
        if (!system.effect || !system.IsActiveAndEnabled()) return;
        // A loop that already emits is left as it is; a one-shot effect starts over from time 0,
        // even in mid-run.
        if (std::exchange(system.emitting, true) && system.effect->IsLooping()) return;
        system.time = 0;
        system.owed = 0;
    });
}

void ParticleSystem::Stop(WithChildren children) {
    ForEachSystem(children, [](ParticleSystem& system) { system.emitting = false; });
}

void ParticleSystem::Clear(WithChildren children) {
    ForEachSystem(children, [](ParticleSystem& system) {
        system.particles.clear();
        system.MarkChanged();
    });
}

bool ParticleSystem::IsAlive(WithChildren children) const {
    auto lives = [](const ParticleSystem& system) { return system.emitting || !system.particles.empty(); };
    return children == WithChildren::Yes ? AnySystemAtOrBelow(GetObject(), lives) : lives(*this);
}

Particle* ParticleSystem::Add() {
    if (!effect || !IsActiveAndEnabled() || ParticleCount() >= effect->MaxParticles()) return nullptr;
    if (!random) SetRandomSeed(Random::Range(1, INT_MAX));
    Particle& particle = particles.emplace_back(effect->Create(shapeScale, *random));
    if (SimulatesInWorld()) {
        particle.position = GetObject().ToWorld(particle.position);
        // The fourth component 0 keeps the object's position out of the velocity, which is just
        // turned and scaled.
        particle.velocity = GetObject().LocalToWorld() * Vector4(particle.velocity, 0);
    }
    MarkChanged();
    return &particle;
}

void ParticleSystem::Emit(int count) {
    while (count > 0 && Add()) --count;
}

void ParticleSystem::EmitAt(Vector3 position) {
    if (Particle* particle = Add()) particle->position = position;
}

std::span<Particle> ParticleSystem::Particles() {
    MarkChanged();
    return particles;
}

void ParticleSystem::Simulate(float seconds) {
    if (!effect || !IsAlive(WithChildren::No)) return;
    if (!particles.empty()) MarkChanged();
    float scale = SimulatesInWorld() ? Scale() : 1;
    for (Particle& particle : particles) effect->Move(particle, seconds, scale);
    std::erase_if(particles, [](const Particle& particle) { return particle.remainingLifetime <= 0; });
    // New particles come after the move, or they would be moved by the whole step on top of their
    // own share in EmitDue().
    if (emitting) EmitDue(seconds);
}

void ParticleSystem::EmitDue(float seconds) {
    double from = std::exchange(time, time + seconds);
    Emit(effect->BurstCount(from, time));

    float rate = EmissionRate(), scale = SimulatesInWorld() ? Scale() : 1;
    owed += rate * effect->EmittingSeconds(from, time);
    // At a rate of 100 and a step of 0.025 seconds, owed goes from 0 to 2.5: the first particle
    // has lived (2.5 - 1) / 100 = 0.015 seconds, the second 0.005, and 0.5 is carried over. At a
    // rate of 0 owed stays below 1, so nothing is divided by it.
    for (; owed >= 1; --owed) {
        Particle* particle = Add();
        if (!particle) break;
        // Each has lived since its own moment in the frame, or a stream would come in clumps.
        effect->Move(*particle, (owed - 1) / rate, scale);
    }
    // If Add() refused, whole particles are still owed. Dropping them keeps a full system from
    // releasing a backlog once there is room.
    owed = Repeat(owed, 1);
    if (effect->HasEndedAt(time)) emitting = false;
}

float ParticleSystem::Duration() const { return effect ? effect->Duration() : 0; }

float ParticleSystem::MaxLifetime() const { return effect ? effect->MaxLifetime() : 0; }

bool ParticleSystem::SimulatesInWorld() const { return effect && effect->SimulatesInWorld(); }

float ParticleSystem::EmissionRate() const { return emissionRate >= 0 ? emissionRate : effect ? effect->Rate() : 0; }

void ParticleSystem::SetSprite(Sprite* value) { Change(sprite, Ref<Sprite>(value)); }

float ParticleSystem::Scale() const { return HeightScale(GetObject().LocalToWorld()); }

Matrix ParticleSystem::SpaceToWorld() const { return SimulatesInWorld() ? Matrix(1) : GetObject().LocalToWorld(); }

const Sprite& ParticleSystem::SpriteOf(const Particle& particle) const {
    // Needs an effect; AddQuads() and WorldBounds() check for it first.
    size_t place = effect->SpriteOf(particle);
    if (place == 0 && sprite) return *sprite;
    const Sprite* listed = effect->Sprites().empty() ? nullptr : effect->Sprites()[place].Get();
    return listed ? *listed : Sprite::White();
}

Texture* ParticleSystem::AddQuads(Geometry& geometry, const Matrix& worldToView) const {
    if (!effect) return nullptr;
    Matrix toView = worldToView * SpaceToWorld();
    // Sizes follow the object's scale even when the positions are already in the world.
    float scale = HeightScale(worldToView * GetObject().LocalToWorld());
    Texture* texture = nullptr;
    for (const Particle& particle : particles) {
        const Sprite& picture = SpriteOf(particle);
        texture = picture.GetTexture();
        picture.AddTrimmed(geometry, UnitRect(picture), effect->ColorOf(particle));

        Vector3 center = toView * Vector4(particle.position, 1);
        float angle = glm::radians(particle.rotation), size = effect->SizeOf(particle) * scale;
        // At 90 degrees and size 2, right is (0, 2, 0) and up is (-2, 0, 0), so a corner at (0.5,
        // 0.25) lands at (-0.5, 1, 0) from the center.
        Vector3 right = Vector3(std::cos(angle), std::sin(angle), 0) * size, up(-right.y, right.x, 0);
        for (Vertex& corner : std::span(geometry.vertices).last(4))
            corner.position = center + right * corner.position.x + up * corner.position.y;
    }
    return texture;
}

void ParticleSystem::Draw(Batch& batch, const Camera& camera) {
    // The camera's rotation alone, whose transpose is its inverse. The quads are built flat in
    // that turned space, and the batch gets the matrix that turns them back.
    Matrix viewToWorld = glm::mat4_cast(camera.GetObject().Rotation());
    quads.Clear();
    if (Texture* texture = AddQuads(quads, glm::transpose(viewToWorld)))
        batch.Add(quads, viewToWorld, texture, &SharedMaterial());
}

bool ParticleSystem::IsSeenBy(const Camera& camera) const { return !particles.empty() && Renderer::IsSeenBy(camera); }

std::optional<Bounds> ParticleSystem::WorldBounds() const {
    if (particles.empty() || !effect) return {};
    Vector3 low = particles[0].position, high = low;
    float reach = 0;
    for (const Particle& particle : particles) {
        low = glm::min(low, particle.position);
        high = glm::max(high, particle.position);
        // Whatever the rotation, a corner is no farther from a pivot within the picture than the
        // diagonal is long. The box grows by twice the reach, once for each side.
        reach = std::max(reach, std::abs(effect->SizeOf(particle)) * glm::length(UnitRect(SpriteOf(particle)).Size()));
    }
    Bounds bounds = Bounds::Between(low, high).Transformed(SpaceToWorld());
    bounds.size += 2 * reach * Scale();
    return bounds;
}

// A small effect takes its memory and its pictures at once, so that it can come and go in steady frames.
void ParticleSystem::OnWake() {
    constexpr int small = 64;
    Renderer::OnWake();
    if (!effect || effect->MaxParticles() > small) return;
    // A negative limit would become a huge size_t.
    const auto most = size_t(std::max(effect->MaxParticles(), 0));
    particles.reserve(most);
    quads.vertices.reserve(4 * most);
    quads.indices.reserve(6 * most);
    for (const Sprite* picture : effect->Sprites())
        if (picture) picture->GetTexture();
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (playAutomatically) Play(WithChildren::No);
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    // Without this the next Play() would take a loop for one still running and not begin anew.
    Stop(WithChildren::No);
    Clear(WithChildren::No);
}

void ParticleSystem::OnAnimate() { Simulate(Clock::Delta()); }

}
