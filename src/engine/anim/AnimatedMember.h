#pragma once

#include "engine/object/Type.h"

namespace Engine {

// A member of a scene object or component, read and written as four numbers.
class AnimatedMember {
public:
    // Nothing for a member of a type that can't be animated.
    static std::optional<AnimatedMember> Of(Object& target, const FieldInfo& field);

    bool Exists() const { return bool(target); }
    bool IsSameAs(const AnimatedMember& other) const { return target == other.target && address == other.address; }
    bool IsAngles() const { return kind == Kind::Rotation; }
    bool IsReference() const { return kind == Kind::Reference; }
    // There is nothing between two of its values.
    bool Jumps() const { return kind == Kind::Bool || kind == Kind::Active || kind == Kind::Enabled || IsReference(); }

    Vector4 Read();
    // Its owner hears of it only when the value is another.
    void Write(Vector4 value);
    // The number that stands for an object in a reference.
    float NumberOf(Ref<Object> object);

private:
    enum class Kind : uint8_t { Floats, Int, Bool, Reference, Position, Rotation, Scale, Active, Enabled };

    AnimatedMember(Object& target, void* address, Kind kind, int floats)
        : target(&target), address(address), kind(kind), floats(floats) {}
    template <class T> T& As() const { return *static_cast<T*>(address); }
    void Store(const void* bytes, size_t size);

    Ref<Object> target;
    void* address;
    Kind kind;
    int floats;
    std::vector<Ref<Object>> numbered;
};

}
