/*
 * Holds the texture that the quad shows, and repaints whenever one is set.
 */
#include "engine/ui/RawImage.h"

#include "engine/draw/Texture.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(RawImage, texture, uv)

Texture* RawImage::GetTexture() const { return texture; }

void RawImage::SetTexture(Texture* value) {
    texture = value;
    Repaint();
}

}
