#pragma once

#include "engine/draw/DrawOrder.h"
#include "engine/ui/Graphic.h"

namespace Engine {

class SpriteRenderer;

// Shows the sprite renderers at and below its object at its place among the widgets, so that masks and groups act on
// them and later windows cover them. A unit of their world is as long as the frame's shorter side. They are taken when
// it is enabled, and all get the material of the first.
class SpriteFigure : public Graphic {
    OBJECT(SpriteFigure, Graphic)
public:
    SpriteFigure() { SetTouchable(false); }
    // Gives the object a figure whose frame covers its parent's, with the origin in the middle of the lower edge.
    static void StandInParent(SceneObject& object);

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    void Build(Geometry& geometry) override;
    Texture* GetTexture() const override;

    std::vector<Ref<SpriteRenderer>> sprites;
    std::vector<Renderer*> shown;  // only while it is built
    DrawOrder order;
    Ref<Texture> texture;
};

}
