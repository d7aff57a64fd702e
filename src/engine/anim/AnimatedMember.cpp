/*
 * Gives members of different types one form, a Vector4, so that animation code can read, blend and
 * write them alike. Of() picks a kind for the field, and that kind decides how Read() and Write()
 * convert. Transform members, the active flag and "enabled" are written through their owner's
 * setters; the other kinds are written straight to memory by Store(), which then notifies the
 * component. References travel as places in a list that the instance keeps, so a number means
 * something only to the instance that gave it.
 */
#include "engine/anim/AnimatedMember.h"

#include "engine/scene/Component.h"

namespace Engine {

std::optional<AnimatedMember> AnimatedMember::Of(Object& target, const FieldInfo& field) {
    auto as = [&](Kind kind, int floats = 0) { return AnimatedMember(target, field.address(&target), kind, floats); };
    // A scene object offers just these four members; the rest of its fields yield nothing.
    if (dynamic_cast<SceneObject*>(&target)) {
        if (field.name == "position") return as(Kind::Position, 3);
        if (field.name == "scale") return as(Kind::Scale, 3);
        if (field.name == "rotation") return as(Kind::Rotation);
        if (field.name == "active") return as(Kind::Active);
        return {};
    }
    // This has to come before the plain bool test, which would also match and then bypass
    // SetEnabled().
    if (&field == target.DynamicType().FindField("enabled") && field.In<bool>(target)) return as(Kind::Enabled);
    if (field.isReference) return as(Kind::Reference);
    if (field.In<bool>(target)) return as(Kind::Bool);
    if (field.In<int>(target)) return as(Kind::Int);
    if (field.In<float>(target)) return as(Kind::Floats, 1);
    if (field.In<Vector2>(target)) return as(Kind::Floats, 2);
    if (field.In<Vector3>(target)) return as(Kind::Floats, 3);
    if (field.In<Vector4>(target) || field.In<Color>(target) || field.In<Rect>(target)) return as(Kind::Floats, 4);
    return {};
}

Vector4 AnimatedMember::Read() {
    // Position and scale come through here too, with a count of 3. The unused numbers stay 0,
    // because GLM is built to initialise its vectors.
    if (floats) {
        Vector4 value;
        std::memcpy(&value.x, address, floats * sizeof(float));
        return value;
    }
    switch (kind) {
    case Kind::Rotation: return {ToEuler(As<Quaternion>()), 0};
    case Kind::Int: return Vector4(float(As<int>()));
    case Kind::Reference: {
        Ref<Object> reference;  // all references are alike inside
        std::memcpy(static_cast<void*>(&reference), address, sizeof reference);
        return Vector4(NumberOf(reference));
    }
    default: return Vector4(float(As<bool>()));
    }
}

void AnimatedMember::Write(Vector4 value) {
    auto object = [&] { return static_cast<SceneObject*>(target.Get()); };
    // A blended truth value switches above the halfway mark: 0.5 is still false, 0.6 is true.
    bool on = value.x > 0.5f;
    switch (kind) {
    case Kind::Floats: return Store(&value.x, floats * sizeof(float));
    case Kind::Bool: return Store(&on, sizeof on);
    // The number must be one that NumberOf() of this instance returned, since the list is indexed
    // unchecked.
    case Kind::Reference: return Store(&numbered[size_t(value.x)], sizeof(Ref<Object>));
    case Kind::Int: {
        int whole = RoundTo(value.x);
        return Store(&whole, sizeof whole);
    }
    case Kind::Position:
        // The comparison keeps an unchanged value from going through the setter in each frame.
        if (As<Vector3>() != Vector3(value)) object()->SetLocalPosition(value);
        return;
    case Kind::Scale:
        if (As<Vector3>() != Vector3(value)) object()->SetLocalScale(value);
        return;
    case Kind::Rotation:
        if (Quaternion rotation = FromEuler(value); As<Quaternion>() != rotation) object()->SetLocalRotation(rotation);
        return;
    case Kind::Active:
        if (As<bool>() != on) object()->SetActive(on);
        return;
    case Kind::Enabled:
        if (As<bool>() != on) static_cast<Component&>(*target).SetEnabled(on);
        return;
    }
}

void AnimatedMember::Store(const void* bytes, size_t size) {
    // Bytes are compared, not values, so 0 and -0 count as a change.
    if (std::memcmp(address, bytes, size) == 0) return;
    std::memcpy(address, bytes, size);
    // The cast holds because Of() gives scene objects none of the kinds that are stored this way.
    static_cast<Component&>(*target).OnMemberAnimated();
}

// Numbers count from 0 in order of first sight: a first object gets 0, another gets 1, and the
// first again gets 0. The list only grows, so numbers already handed out, such as those in a
// running curve, stay valid.
float AnimatedMember::NumberOf(Ref<Object> object) {
    size_t place = size_t(std::ranges::find(numbered, object.Id(), &Ref<Object>::Id) - numbered.begin());
    if (place == numbered.size()) numbered.push_back(object);
    return float(place);
}

}
