#pragma once

#include "engine/draw/Geometry.h"
#include "engine/ui/Widget.h"

namespace Engine {

class Batch;
class Material;
class Texture;
struct Appearance;

// A widget that is seen. It keeps its triangles until one of its own members or its size changes; moving, turning,
// scaling and what an envelope does leave them as they are.
class Graphic : public Widget {
    OBJECT(Graphic, Widget)
public:
    Color GetColor() const { return color; }
    void SetColor(Color value) { Change(color, value); }
    void SetAlpha(float value) { SetColor(color.WithAlpha(value)); }
    // The default one when none is set.
    Material& GetMaterial() const;
    void SetMaterial(Material* value);
    bool TakesTouches() const override { return touchable; }
    void SetTouchable(bool value) { touchable = value; }

    // In the object's own space, after its mesh modifiers.
    const Geometry& GetGeometry();
    const Bounds& LocalBounds() { return GetGeometry(), bounds; }
    void MarkForRebuild();
    void Draw(Batch& batch, const Appearance& appearance);

    void OnResized() override { MarkForRebuild(); }
    void OnLoaded() override;
    void OnMemberAnimated() override;

protected:
    // The colour to build with: under a lit material only its alpha, since the rest is added when it is drawn.
    Color Tint() const { return IsLit() ? Color::White.WithAlpha(color.a) : color; }
    // Into an empty geometry.
    virtual void Build(Geometry& geometry) = 0;
    // Without one nothing is drawn.
    virtual Texture* GetTexture() const = 0;

    template <class Value> bool Change(Value& member, const Value& value) {
        if (member == value) return false;
        member = value;
        MarkForRebuild();
        return true;
    }

private:
    bool IsLit() const;

    Color color;
    Ref<Material> material;
    bool touchable = true;

    Geometry built;
    Bounds bounds;
    float builtForScale = 0;  // 0 while it has to be built
};

}
