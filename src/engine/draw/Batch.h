#pragma once

#include "engine/draw/Geometry.h"
#include "engine/object/Ref.h"

namespace Engine {

class Material;
class Texture;

// What one camera shows, back to front. Neighbours of one texture, material and clip become one draw call; all
// pictures of art/ and all letters lie in one texture.
class Batch {
public:
    struct Call {
        std::optional<Ref<Texture>> texture;  // none: the material's
        Ref<Material> material;
        std::optional<Rect> clip;
        Color32 glow;  // what a lit material adds
        uint32_t firstIndex, indexCount;
    };

    // Triangles in the world. Without a material the default one; without a texture the material's, or plain white.
    void Add(const Geometry& geometry, Texture* texture, Material* material = nullptr);
    // Triangles in an object's own space, their colours multiplied by the tint; a lit material adds it instead.
    void Add(const Geometry& geometry, const Matrix& toWorld, Texture* texture, Material* material = nullptr,
             Color32 tint = {});
    void Add(std::span<const Vertex> vertices, std::span<const uint32_t> indices, const Matrix& toWorld,
             Texture* texture, Material* material = nullptr, Color32 tint = {});
    // What is added from now on shows only inside this rectangle of screen pixels. Each renderer begins without one.
    void SetClip(std::optional<Rect> pixels) { clip = pixels; }

    void Clear();
    const Geometry& GetGeometry() const { return all; }
    const std::vector<Call>& Calls() const { return calls; }

private:
    std::span<Vertex> Append(std::span<const Vertex> vertices, std::span<const uint32_t> indices, Texture* texture,
                             Material* material, Color32 glow);
    Call& CallFor(Texture* texture, Material& material, Color32 glow);

    Geometry all;
    std::vector<Call> calls;
    std::optional<Rect> clip;
};

}
