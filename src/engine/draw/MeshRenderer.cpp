/*
 * Hands a mesh to a batch, one list of triangles at a time, with the object's matrix and one tint.
 * Sprites give the texture; materials, kept by list number, can replace the shared material and
 * that texture. The setters mark the renderer as changed, so that a camera draws it again.
 */
#include "engine/draw/MeshRenderer.h"

#include "engine/draw/Batch.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(MeshRenderer, sprites, materials, color, lastListFirst)

void MeshRenderer::UseSprite(Sprite& sprite) {
    if (std::find(sprites.begin(), sprites.end(), &sprite) != sprites.end()) return;
    sprites.push_back(&sprite);
    MarkChanged();
}

void MeshRenderer::SetListMaterial(size_t list, Material* material) {
    if (list >= materials.size()) materials.resize(list + 1);
    Change(materials[list], Ref<Material>(material));
}

void MeshRenderer::DrawLike(const MeshRenderer& other) {
    SetSortingLayer(other.GetSortingLayer());
    SetSortingOrder(other.SortingOrder());
    SetSharedMaterial(&other.SharedMaterial());
    sprites = other.sprites;
    materials = other.materials;
    lastListFirst = other.lastListFirst;
    // The three members above are assigned without Change(), so the mark is set here.
    MarkChanged();
}

void MeshRenderer::Draw(Batch& batch, const Camera&) {
    Texture* texture = nullptr;
    for (Sprite* sprite : sprites)
        if (sprite) texture = sprite->GetTexture();
    // With sprites but no texture from them nothing is drawn, rather than plain colours.
    if (!texture && !sprites.empty()) return;
    for (size_t step = 0; step < mesh.ListCount(); ++step) {
        // Of 3 lists, steps 0, 1, 2 then draw 2, 1, 0.
        const size_t list = lastListFirst ? mesh.ListCount() - 1 - step : step;
        Material* own = list < materials.size() ? materials[list].Get() : nullptr;
        batch.Add(mesh.Vertices(), mesh.Triangles(list), GetObject().LocalToWorld(),
                  own && own->texture ? nullptr : texture, own ? own : &SharedMaterial(), color);
    }
}

std::optional<Bounds> MeshRenderer::WorldBounds() const {
    return mesh.GetBounds().Transformed(GetObject().LocalToWorld());
}

}
