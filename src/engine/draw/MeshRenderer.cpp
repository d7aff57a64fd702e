#include "engine/draw/MeshRenderer.h"

#include "engine/draw/Batch.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(MeshRenderer, sprites, materials)

void MeshRenderer::UseSprite(Sprite& sprite) {
    if (std::find(sprites.begin(), sprites.end(), &sprite) != sprites.end()) return;
    sprites.push_back(&sprite);
    MarkChanged();
}

void MeshRenderer::SetListMaterial(size_t list, Material* material) {
    if (list >= materials.size()) materials.resize(list + 1);
    Change(materials[list], Ref<Material>(material));
}

void MeshRenderer::Draw(Batch& batch, const Camera&) {
    Texture* texture = nullptr;
    for (Sprite* sprite : sprites)
        if (sprite) texture = sprite->GetTexture();
    if (!texture && !sprites.empty()) return;
    for (size_t list = 0; list < mesh.ListCount(); ++list) {
        Material* material = list < materials.size() && materials[list] ? materials[list].Get() : &SharedMaterial();
        batch.Add(mesh.Vertices(), mesh.Triangles(list), GetObject().LocalToWorld(), texture, material);
    }
}

std::optional<Bounds> MeshRenderer::WorldBounds() const {
    return mesh.GetBounds().Transformed(GetObject().LocalToWorld());
}

}
