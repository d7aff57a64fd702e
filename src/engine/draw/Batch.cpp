/*
 * Gathers triangles in drawing order into one geometry and divides its indices into draw calls.
 * Each Add goes through Append, which copies the vertices, shifts the indices and has CallFor
 * extend the last call or open a new one. The Add with a matrix then moves and tints the copies in
 * place.
 */
#include "engine/draw/Batch.h"

#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

namespace Engine {

static constexpr Color32 NoGlow{0, 0, 0, 255};

void Batch::Add(const Geometry& geometry, Texture* texture, Material* material) {
    Append(geometry.vertices, geometry.indices, texture, material, NoGlow);
}

void Batch::Add(const Geometry& geometry, const Matrix& toWorld, Texture* texture, Material* material, Color32 tint) {
    Add(geometry.vertices, geometry.indices, toWorld, texture, material, tint);
}

void Batch::Add(std::span<const Vertex> vertices, std::span<const uint32_t> indices, const Matrix& toWorld,
                Texture* texture, Material* material, Color32 tint) {
    Color32 glow = NoGlow;
    // The whole tint becomes the call's glow, while the vertices are multiplied by its alpha only.
    // Lit pictures of different tints therefore don't share a call.
    if (material && material->shader == Shader::Lit) glow = std::exchange(tint, {255, 255, 255, tint.a});
    // Written out, since every vertex comes by here, in unoptimised builds too.
    const Vector4 &right = toWorld[0], &up = toWorld[1], &forward = toWorld[2], &origin = toWorld[3];
    bool tinted = tint != Color32();
    for (Vertex& vertex : Append(vertices, indices, texture, material, glow)) {
        float x = vertex.position.x, y = vertex.position.y, z = vertex.position.z;
        vertex.position.x = right.x * x + up.x * y + forward.x * z + origin.x;
        vertex.position.y = right.y * x + up.y * y + forward.y * z + origin.y;
        vertex.position.z = right.z * x + up.z * y + forward.z * z + origin.z;
        if (tinted) vertex.color = vertex.color * tint;
    }
}

std::span<Vertex> Batch::Append(std::span<const Vertex> vertices, std::span<const uint32_t> indices, Texture* texture,
                                Material* material, Color32 glow) {
    if (indices.empty()) return {};
    if (!material) material = &Material::Default();
    bool plain = !texture && material == &Material::Default();
    // This comes before the indices are appended, since a new call takes the current index count
    // as its firstIndex.
    CallFor(plain ? Sprite::White().GetTexture() : texture, *material, glow).indexCount += uint32_t(indices.size());

    auto first = uint32_t(all.vertices.size());
    // With 10 vertices already there, the indices 0, 1, 2 become 10, 11, 12.
    for (uint32_t index : indices) all.indices.push_back(first + index);
    all.vertices.insert(all.vertices.end(), vertices.begin(), vertices.end());
    // Points into all.vertices, so it holds only until more vertices are added.
    std::span<Vertex> added(all.vertices.data() + first, vertices.size());
    // All corners take the centre of the white sprite, so plain triangles can share a call with
    // neighbours from its texture.
    if (plain)
        for (Vector2 white = Sprite::White().Uv().Center(); Vertex & vertex : added) vertex.uv = white;
    return added;
}

Batch::Call& Batch::CallFor(Texture* texture, Material& material, Color32 glow) {
    if (!calls.empty()) {
        Call& last = calls.back();
        bool sameTexture = last.texture ? texture && last.texture->Id() == texture->Id() : !texture;
        // Only the last call is compared, as joining an earlier one would change the drawing
        // order.
        if (sameTexture && last.material.Id() == material.Id() && last.clip == clip && last.glow == glow) return last;
    }
    auto own = texture ? std::optional<Ref<Texture>>(texture) : std::nullopt;
    return calls.emplace_back(Call{own, &material, clip, glow, uint32_t(all.indices.size()), 0});
}

void Batch::Clear() {
    all.Clear();
    calls.clear();
    clip.reset();
}

}
