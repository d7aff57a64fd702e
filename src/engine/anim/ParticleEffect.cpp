/*
 * Gives particles their starting values and moves them, while the effect itself stays unchanged:
 * what varies lives in the particle and in the random source that callers pass in. EmittingSeconds
 * and BurstCount tell how much falls due between two times, Create makes one particle, and Move
 * and SpriteOf then work from its age. The random helpers give points in a unit shape, which
 * PickPlace stretches to the wanted extent. OnLoaded must have run first, since the division by
 * the duration and the cone around the direction rely on what it corrects.
 */
#include "engine/anim/ParticleEffect.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(ParticleEffect, delay, duration, loop, worldSpace, rate, bursts, maxParticles, shape, shapeSize, direction,
       spread, lifetime, speed, size, rotation, spin, colors, force, drag, sizeOverLife, speedOverLife, colorOverLife,
       sprites, sheetCycles)

namespace {

// BurstCount divides by the duration, so it may not be 0.
constexpr float ShortestDuration = 0.01f;

// 1 for each axis that has a size and 0 for a flat one, so that flat axes take no part in the
// distance test of InBall.
Vector3 AxesOf(Vector3 extent) { return Vector3(glm::notEqual(extent, Vector3())); }

// From -1 to 1 along the given axes, and 0 along the others.
Vector3 InCube(Vector3 axes, ParticleRandom& random) {
    return axes * Vector3{random.Between(-1, 1), random.Between(-1, 1), random.Between(-1, 1)};
}

// Draws from the cube until a point lies within the ball, which keeps the density even. With all
// axes flat the first point is 0 and ends the loop.
Vector3 InBall(Vector3 axes, ParticleRandom& random) {
    Vector3 point;
    do point = InCube(axes, random);
    while (glm::dot(point, point) > 1);
    return point;
}

// Long sides get as many particles for their length as short ones.
Vector3 OnFrame(Vector2 extent, ParticleRandom& random) {
    float along = random.Between(-1, 1), side = Sign(random.Between(-1, 1));
    // An extent of (3, 1) picks the horizontal sides 3 times out of 4.
    bool horizontal = random.Between(0, std::abs(extent.x) + std::abs(extent.y)) < std::abs(extent.x);
    return horizontal ? Vector3(along, side, 0) : Vector3(side, along, 0);
}

// Evenly over the cone.
Vector3 Stray(Vector3 direction, float degrees, ParticleRandom& random) {
    // Equal steps of the cosine cover equal areas of a sphere, so drawing the angle itself would
    // crowd the middle. The direction must have length 1.
    float ahead = random.Between(std::cos(glm::radians(degrees)), 1);
    float aside = std::sqrt(std::max(0.f, 1 - ahead * ahead)), around = glm::radians(random.Between(0, 360));
    // The cross product with a parallel axis would be zero, so steep directions use the other
    // axis.
    Vector3 right = Normalized(glm::cross(direction, std::abs(direction.y) < 0.9f ? AxisUp : AxisRight));
    return direction * ahead + (right * std::cos(around) + glm::cross(direction, right) * std::sin(around)) * aside;
}

}

void ParticleRange::ReadData(const JsonValue& json, DataReader& reader) {
    Vector2 ends(low, high);
    ReadInto(ends, json, reader);
    // The ends may come in either order: [5, 2] becomes 2 to 5. MaxLifetime relies on high being
    // the larger one.
    low = std::min(ends.x, ends.y);
    high = std::max(ends.x, ends.y);
}

float ParticleRange::Pick(ParticleRandom& random) const { return random.Between(low, high); }

void ParticleBurst::ReadData(const JsonValue& json, DataReader& reader) {
    JsonArray parts = json.AsArray();
    // Anything but two parts leaves the burst as it was, which for a new one means a count of 0.
    if (!reader.Expect(parts.Count() == 2, json, "a burst, as [time, count]")) return;
    ReadInto(time, parts[0], reader);
    ReadInto(count, parts[1], reader);
}

Object* ParticleEffect::FindAsset(std::string_view name) { return Assets::Load<ParticleEffect>("particles", name); }

void ParticleEffect::OnLoaded() {
    // Comes before the bursts, which are clamped to the corrected duration.
    duration = std::max(duration, ShortestDuration);
    for (ParticleBurst& burst : bursts) burst.time = Clamp(burst.time, 0, duration);
    if (direction) direction = Normalized(*direction);
}

// The overlap of the two times with the emitting stretch, which has no end in a loop. With delay 1
// and duration 2, from 2.5 to 3.5 gives 0.5 seconds.
float ParticleEffect::EmittingSeconds(double from, double to) const {
    double end = loop ? to : std::min(to, double(delay + duration));
    return float(std::max(0.0, end - std::max(from, double(delay))));
}

int ParticleEffect::BurstCount(double from, double to) const {
    double count = 0;
    for (const ParticleBurst& burst : bursts) {
        auto timesBefore = [&](double time) {
            // How often the burst fired strictly before that time. In a loop of 2 seconds with a
            // burst at 0.5, time 2.5 gives 1 and time 2.6 gives 2, so the second firing falls
            // between them.
            double rounds = std::max(0.0, std::ceil((time - (delay + burst.time)) / duration));
            return loop ? rounds : std::min(rounds, 1.0);
        };
        count += burst.count * (timesBefore(to) - timesBefore(from));
    }
    return RoundTo(count);
}

Vector3 ParticleEffect::PickPlace(Vector3 extent, ParticleRandom& random) const {
    switch (shape) {
    case ParticleShape::Sphere: return extent * InBall(AxesOf(extent), random);
    case ParticleShape::Shell: return extent * Normalized(InBall(AxesOf(extent), random));
    case ParticleShape::Box: return extent * InCube(AxesOf(extent), random);
    case ParticleShape::Frame: return extent * OnFrame(extent, random);
    default: return {};
    }
}

Vector3 ParticleEffect::PickDirection(Vector3 place, Vector3 extent, ParticleRandom& random) const {
    // A particle in the very middle has no way outward and takes a random one, along the axes that
    // have a size.
    Vector3 main = direction ? *direction : Normalized(place == Vector3() ? InBall(AxesOf(extent), random) : place);
    return spread > 0 ? Stray(main, spread, random) : main;
}

Particle ParticleEffect::Create(Vector3 shapeScale, ParticleRandom& random) const {
    Vector3 extent = shapeSize * shapeScale / 2.f;
    Particle particle{.position = PickPlace(extent, random)};
    // Needs the position already picked, because without a set direction it points away from the
    // middle.
    particle.velocity = PickDirection(particle.position, extent, random);
    particle.velocity *= speed.Pick(random);
    particle.remainingLifetime = particle.startLifetime = lifetime.Pick(random);
    particle.size = size.Pick(random);
    particle.rotation = rotation.Pick(random);
    particle.spin = spin.Pick(random);
    if (!colors.empty()) particle.color = colors[random.Below(colors.size())];
    if (sprites.size() > 1) particle.sprite = random.Below(sprites.size());
    return particle;
}

void ParticleEffect::Move(Particle& particle, float seconds, float scale) const {
    Vector3 before = particle.velocity;
    // The exponential makes drag independent of the frame rate: two half steps slow a particle as
    // much as one whole step.
    particle.velocity = (before + force * (scale * seconds)) * std::exp(-drag * seconds);
    // Uses the mean of the old and new velocity. The curve scales only the distance covered, so it
    // doesn't build up in the velocity from frame to frame.
    particle.position += (before + particle.velocity) * (0.5f * seconds * speedOverLife.Evaluate(particle.Age()));
    particle.rotation += particle.spin * seconds;
    particle.remainingLifetime -= seconds;
}

size_t ParticleEffect::SpriteOf(const Particle& particle) const {
    if (sprites.empty()) return 0;
    // With 4 sprites and 2 cycles, age 0.6 gives 4.8, so place 4, which wraps round to sprite 0.
    size_t place = sheetCycles > 0 ? FloorTo<size_t>(particle.Age() * sheetCycles * sprites.size()) : particle.sprite;
    return place % sprites.size();
}

}
