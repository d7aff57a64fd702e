#pragma once

#include "engine/anim/Curve.h"
#include "engine/draw/Particle.h"
#include "engine/object/Type.h"

namespace Engine {

class Sprite;

// One number, or [low, high] to draw from.
struct ParticleRange {
    void ReadData(const JsonValue& json, DataReader& reader);
    float Pick(ParticleRandom& random) const;

    float low = 0, high = 0;
};

// [time, count]
struct ParticleBurst {
    void ReadData(const JsonValue& json, DataReader& reader);

    float time = 0;
    int count = 0;
};

// Around the origin, as wide as "shapeSize". An axis of size 0 is left out: a sphere of [1, 0, 1] is a disc on the
// ground, and its shell a ring. The frame is the outline of a rectangle in x and y.
enum class ParticleShape : uint8_t { Point, Sphere, Shell, Box, Frame };
ENUM(ParticleShape, Point, Sphere, Shell, Box, Frame)

// How particles are born and how they live. Written in place, or named after a file of data/particles/:
//
//   { "duration": 0.5, "bursts": [[0, 12]], "shape": "sphere", "shapeSize": [1, 0, 1],
//     "lifetime": [0.5, 0.8], "speed": [1, 2], "drag": 3, "force": [0, 1, 0], "size": [0.4, 0.7], "spin": [-90, 90],
//     "sprites": ["cloud"], "sizeOverLife": "easeOutCubic", "colorOverLife": [[0.5, "#ffffff"], [1, "#ffffff00"]] }
//
// Lengths are in the units of the system's object, so they follow its scale: under a canvas they are the interface's.
class ParticleEffect : public Object {
    OBJECT(ParticleEffect, Object)
public:
    static Object* FindAsset(std::string_view name);

    float Duration() const { return duration; }
    bool IsLooping() const { return loop; }
    float MaxLifetime() const { return lifetime.high; }
    bool SimulatesInWorld() const { return worldSpace; }
    float Rate() const { return rate; }
    int MaxParticles() const { return maxParticles; }

    // Between two times since the start; the later one belongs to the next call.
    float EmittingSeconds(double from, double to) const;
    int BurstCount(double from, double to) const;
    bool HasEndedAt(double time) const { return !loop && time > delay + duration; }

    // In the system's own space.
    Particle Create(Vector3 shapeScale, ParticleRandom& random) const;
    // The scale turns the effect's lengths into those of the particle's space.
    void Move(Particle& particle, float seconds, float scale) const;

    float SizeOf(const Particle& particle) const { return particle.size * sizeOverLife.Evaluate(particle.Age()); }
    Color ColorOf(const Particle& particle) const { return particle.color * colorOverLife.Evaluate(particle.Age()); }
    // A place in Sprites; 0 when there are none.
    size_t SpriteOf(const Particle& particle) const;
    const std::vector<Ref<Sprite>>& Sprites() const { return sprites; }

    void OnLoaded() override;

private:
    Vector3 PickPlace(Vector3 extent, ParticleRandom& random) const;
    Vector3 PickDirection(Vector3 place, Vector3 extent, ParticleRandom& random) const;

    float delay = 0, duration = 1;
    bool loop = false;
    bool worldSpace = false;  // particles stay behind when the object moves
    float rate = 0;           // per second
    std::vector<ParticleBurst> bursts;
    int maxParticles = 500;

    ParticleShape shape = ParticleShape::Point;
    Vector3 shapeSize{1};
    std::optional<Vector3> direction;  // without one, away from the middle
    float spread = 0;                  // the most degrees that a particle strays from the direction

    ParticleRange lifetime{1, 1}, speed, size{1, 1};  // the size is the picture's width
    ParticleRange rotation, spin;
    std::vector<Color> colors;  // each particle takes one
    Vector3 force;
    float drag = 0;

    Curve sizeOverLife = Curve::Constant(1), speedOverLife = Curve::Constant(1);
    ColorCurve colorOverLife = ColorCurve::Constant(Color::White);
    std::vector<Ref<Sprite>> sprites;
    float sheetCycles = 0;  // how often a particle runs through the sprites in its life; with 0 it keeps a random one
};

}
