#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Material;
class Sprite;
}

// Whatever has a colour, behind one face: a sprite renderer, an interface graphic or group, a material.
// Without any, and once that is gone, it reads nothing and takes nothing.
class Painted {
public:
    Painted() = default;
    // A part or a material; of a scene object, its sprite renderer or else its graphic.
    static Painted Of(Object* target);

    explicit operator bool() const { return bool(target); }
    // A group is white, and takes only the alpha.
    std::optional<Color> GetColor() const;
    void SetColor(Color value) const;
    Material* GetMaterial() const;
    void SetMaterial(Material* value);
    Sprite* GetSprite() const;
    void SetSprite(Sprite* value) const;

private:
    enum class Kind : uint8_t { None, SpriteRenderer, Graphic, Group, Material };

    Painted(Object& target, Kind kind) : target(&target), kind(kind) {}
    template <class T> T* If(Kind wanted) const { return kind == wanted ? static_cast<T*>(target.Get()) : nullptr; }

    Ref<Object> target;
    Kind kind = Kind::None;
};
