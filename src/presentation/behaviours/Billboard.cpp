/*
 * Turns an object to match the camera's rotation, normally without its roll, and mirrors it if
 * asked. A component does this when enabled, again at its start if there was no camera before, and
 * whenever its parent changes while it is enabled. The work is in static functions, so objects
 * without this component can be turned too.
 */
#include "presentation/behaviours/Billboard.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"

FIELDS(Billboard, Flip, FlipWithScale, FlipRandom, InvertRotation)

static Quaternion WithoutRoll(Quaternion rotation) {
    Vector3 angles = ToEuler(rotation);
    return FromEuler({angles.x, angles.y, 0});
}

static void Mirror(SceneObject& object, bool flip, bool flipWithScale) {
    Vector3 scale = object.LocalScale();
    // Starts from the absolute scale, so repeating it doesn't toggle: (2, 3, 1) becomes (-2, 3,
    // 1), and stays so the next time.
    if (flip && flipWithScale) object.SetLocalScale(glm::abs(scale) * Vector3(-1, 1, 1));
    else if (flip) object.Rotate({0, 180, 0});
    else if (scale.x < 0) object.SetLocalScale(glm::abs(scale));
}

void Billboard::ApplyBillboardRotation(SceneObject& object, const Camera* camera, const Turn& turn) {
    const auto& [flip, flipWithScale, nullifyZ, invertRotation] = turn;
    if (!camera) camera = Camera::Main();
    if (!camera) return;
    Quaternion view = camera->GetObject().Rotation();
    object.SetRotation(invertRotation ? glm::inverse(view) : WithoutRoll(view));
    // A rotation without roll in the world can still have one relative to a tilted parent; this
    // removes the local one.
    if (nullifyZ && !invertRotation) object.SetLocalRotation(WithoutRoll(object.LocalRotation()));
    Mirror(object, flip, flipWithScale);
    // The half turn already mirrors the picture, and a negative x left from earlier would cancel
    // it.
    if (flip && !flipWithScale) object.SetLocalScale(glm::abs(object.LocalScale()));
}

void Billboard::ApplyBillboardRotation(SceneObject& object, Quaternion rotation, bool flip, bool flipWithScale) {
    object.SetRotation(WithoutRoll(rotation));
    Mirror(object, flip, flipWithScale);
}

void Billboard::Rotate(const Camera* camera) {
    if (!camera) camera = Camera::Main();
    if (!camera) return;
    // Set only once a camera was found, so that OnStart tries again after an enable without one.
    initialized = true;
    ApplyBillboardRotation(
        GetObject(), camera,
        {.flip = GetFlipped(), .flipWithScale = FlipWithScale, .nullifyZ = true, .invertRotation = InvertRotation});
}

bool Billboard::GetFlipped() const {
    if (!FlipRandom) return Flip;
    Vector3 place = GetObject().Position();
    return std::fmod(std::pow(place.x * 4172.452f, 1.8f) + std::pow(place.y * 2409.124f, 4.2f), 20.f) >= 10;
}

// The camera may stand later in the scene, and wake after it.
void Billboard::OnStart() {
    if (!initialized) Rotate();
}

void Billboard::OnDisable() {
    // Notes a mirroring found in the scale, since the next enable would otherwise make the scale
    // positive again. With FlipRandom, the place still decides.
    if (GetObject().LocalScale().x < 0) Flip = FlipWithScale = true;
}

void Billboard::OnParentChanged() {
    if (IsEnabled()) Rotate();
}
