#pragma once

#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"

namespace Engine {

class Sprite;

// Draws a mesh that is built at run time.
class MeshRenderer : public Renderer {
    OBJECT(MeshRenderer, Renderer)
public:
    const Mesh& GetMesh() const { return mesh; }
    // Ask anew for every change.
    Mesh& EditMesh() { return MarkChanged(), mesh; }
    // The pictures from whose Uv the mesh takes its own. Without any it shows its material's texture, or plain colours.
    void UseSprite(Sprite& sprite);
    // For one list of triangles; a list without one has the renderer's. A texture of its own replaces the pictures.
    void SetListMaterial(size_t list, Material* material);
    // Then the first list lies on top.
    void SetLastListFirst(bool value) { Change(lastListFirst, value); }
    // Tints every list, at no cost in draw calls.
    Color GetColor() const { return color; }
    void SetColor(Color value) { Change(color, value); }
    // Takes all but the mesh and the colour.
    void DrawLike(const MeshRenderer& other);

    void Draw(Batch& batch, const Camera& camera) override;
    std::optional<Bounds> WorldBounds() const override;

private:
    std::vector<Ref<Sprite>> sprites;
    std::vector<Ref<Material>> materials;
    Color color;
    bool lastListFirst = false;
    Mesh mesh;
};

}
