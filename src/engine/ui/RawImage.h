#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

// A texture over its whole frame: a picture that was loaded or computed. Once that is gone it shows nothing.
class RawImage : public Graphic {
    OBJECT(RawImage, Graphic)
public:
    Texture* GetTexture() const override;
    void SetTexture(Texture* value);
    Rect Uv() const { return uv; }

protected:
    void Build(Geometry& geometry) override { geometry.AddQuad(GetFrame().GetRect(), uv, GetColor()); }

private:
    Ref<Texture> texture;
    Rect uv{0, 0, 1, 1};
};

}
