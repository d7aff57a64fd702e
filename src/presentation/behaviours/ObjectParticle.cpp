/*
 * Moves, spins and fades its object frame by frame. Bounce reports whether the floor was hit in
 * this frame, and without a Life only a hit that leaves the object slow ends the component, while
 * the object stays.
 */
#include "presentation/behaviours/ObjectParticle.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(ObjectParticle, Life, AngleSpeed, Speed, Gravity, Drag, UseBounce, BounseKoef, FloorLevel)

static constexpr float RestingSpeed = 0.1f, FloorDepth = 0.005f;

void ObjectParticle::OnWake() {
    auto found = GetObject().GetComponentsBelow<SpriteRenderer>();
    sprites.assign(found.begin(), found.end());
}

void ObjectParticle::OnStart() { FloorLevel = std::min(FloorLevel, GetObject().Position().y); }

void ObjectParticle::OnFrame() {
    SceneObject& object = GetObject();
    float delta = Clock::Delta();
    object.SetLocalPosition(object.LocalPosition() + Speed * delta);
    object.Rotate(AngleSpeed * delta);
    Speed = (Speed + Gravity * delta) * Drag;
    bool bounced = Bounce();
    Fade();

    if (Life > 0) {
        if (age > Life) Destroy(&object);
        age += delta;
    } else if (bounced && glm::length(Speed) < RestingSpeed) {
        Destroy(this);
    }
}

bool ObjectParticle::Bounce() {
    Vector3 place = GetObject().LocalPosition();
    // A rising object is left alone, so one that has just bounced isn't turned down again.
    if (!UseBounce || place.y > FloorLevel || Speed.y >= 0) return false;
    GetObject().SetLocalPosition({place.x, FloorLevel - FloorDepth, place.z});
    Speed *= BounseKoef;
    return true;
}

void ObjectParticle::Fade() {
    // With a Life of 2 the alpha is 4 - 4 * 1.5 / 2 = 1 at age 1.5 and 0 at age 2.
    Color color = Color::White.WithAlpha(Life > 0 ? Clamp01(4 - 4 * age / Life) : 1);
    for (SpriteRenderer* sprite : sprites)
        if (sprite) sprite->SetColor(color);
}
