/*
 * Reads and writes colour, material and sprite of unlike objects through one small value. Of
 * determines the kind once by casting, and most accessors then go by that kind. Where a kind lacks
 * a property, reading gives nothing and writing does nothing.
 */
#include "presentation/Painted.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"

Painted Painted::Of(Object* target) {
    if (auto* object = dynamic_cast<SceneObject*>(target)) {
        // A scene object with neither component leaves null here, which fails every cast below and
        // gives an empty Painted. A group isn't looked for, so it has to be passed itself.
        target = object->GetComponent<SpriteRenderer>();
        if (!target) target = object->GetComponent<Graphic>();
    }
    if (dynamic_cast<SpriteRenderer*>(target)) return {*target, Kind::SpriteRenderer};
    if (dynamic_cast<Graphic*>(target)) return {*target, Kind::Graphic};
    if (dynamic_cast<Group*>(target)) return {*target, Kind::Group};
    if (dynamic_cast<Material*>(target)) return {*target, Kind::Material};
    return {};
}

std::optional<Color> Painted::GetColor() const {
    if (auto* renderer = If<SpriteRenderer>(Kind::SpriteRenderer)) return renderer->GetColor();
    if (auto* graphic = If<Graphic>(Kind::Graphic)) return graphic->GetColor();
    // A group at alpha 0.4 reads as white with alpha 0.4, even after a red of that alpha was set.
    if (auto* group = If<Group>(Kind::Group)) return Color::White.WithAlpha(group->Alpha());
    if (auto* material = If<Material>(Kind::Material)) return material->color;
    return {};
}

void Painted::SetColor(Color value) const {
    if (auto* renderer = If<SpriteRenderer>(Kind::SpriteRenderer)) renderer->SetColor(value);
    else if (auto* graphic = If<Graphic>(Kind::Graphic)) graphic->SetColor(value);
    else if (auto* group = If<Group>(Kind::Group)) group->SetAlpha(value.a);
    else if (auto* material = If<Material>(Kind::Material)) material->color = value;
}

Material* Painted::GetMaterial() const {
    if (auto* renderer = If<SpriteRenderer>(Kind::SpriteRenderer)) return &renderer->SharedMaterial();
    if (auto* graphic = If<Graphic>(Kind::Graphic)) return &graphic->GetMaterial();
    return If<Material>(Kind::Material);
}

// For a material this exchanges the target itself and leaves the old material unchanged, which is
// why the method isn't const. Null then empties the Painted, but its kind stays, so a later
// material can be set.
void Painted::SetMaterial(Material* value) {
    if (auto* renderer = If<SpriteRenderer>(Kind::SpriteRenderer)) renderer->SetSharedMaterial(value);
    else if (auto* graphic = If<Graphic>(Kind::Graphic)) graphic->SetMaterial(value);
    else if (kind == Kind::Material) target = value;
}

Sprite* Painted::GetSprite() const {
    if (auto* renderer = If<SpriteRenderer>(Kind::SpriteRenderer)) return renderer->GetSprite();
    // An image has no kind of its own, hence the cast at run time. Other graphics, groups and
    // materials give null.
    auto* image = dynamic_cast<Image*>(target.Get());
    return image ? image->GetSprite() : nullptr;
}

void Painted::SetSprite(Sprite* value) const {
    if (auto* renderer = If<SpriteRenderer>(Kind::SpriteRenderer)) renderer->SetSprite(value);
    else if (auto* image = dynamic_cast<Image*>(target.Get())) image->SetSprite(value);
}
