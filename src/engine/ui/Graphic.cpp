#include "engine/ui/Graphic.h"

#include "engine/draw/Batch.h"
#include "engine/object/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/MeshModifier.h"

namespace Engine {

FIELDS(Graphic, color, material, touchable)

Material& Graphic::GetMaterial() const { return material ? *material : Material::Default(); }

void Graphic::SetMaterial(Material* value) {
    if (std::exchange(material, value) != value) MarkForRebuild();
}

bool Graphic::IsLit() const { return GetMaterial().shader == Shader::Lit; }

void Graphic::MarkForRebuild() {
    builtForScale = 0;
    Repaint();
}

const Geometry& Graphic::GetGeometry() {
    if (std::exchange(builtForScale, Canvas::ScaleFactor()) == Canvas::ScaleFactor()) return built;
    built.Clear();
    Build(built);
    for (Component* component : GetObject().Components())
        if (auto* modifier = dynamic_cast<MeshModifier*>(component); modifier && modifier->IsActiveAndEnabled())
            if (!built.IsEmpty()) Guarded(modifier, [&] { modifier->Modify(built); });
    bounds = built.GetBounds();
    return built;
}

void Graphic::Draw(Batch& batch, const Appearance& appearance) {
    const Geometry& geometry = GetGeometry();
    Texture* texture = geometry.IsEmpty() ? nullptr : GetTexture();
    if (!texture) return;
    const Matrix& toWorld = GetObject().LocalToWorld();
    batch.Add(geometry, appearance.shift ? *appearance.shift * toWorld : toWorld, texture,
              appearance.grey ? &Material::Of(Shader::Grey) : &GetMaterial(),
              (IsLit() && !appearance.grey ? color : Color::White).WithAlpha(appearance.alpha));
}

void Graphic::OnLoaded() {
    Widget::OnLoaded();
    MarkForRebuild();
}

void Graphic::OnMemberAnimated() {
    Widget::OnMemberAnimated();
    MarkForRebuild();
}

}
