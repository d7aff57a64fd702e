/*
 * Takes over the drawing of a particle system while it is enabled and gives it back afterwards.
 * The quads are built in the object's own space, flattened and tinted.
 */
#include "engine/ui/ParticleGraphic.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/draw/Texture.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(ParticleGraphic)

void ParticleGraphic::OnEnable() {
    Graphic::OnEnable();
    system = GetComponent<ParticleSystem>();
    if (system) system->SetDrawnElsewhere(true);
    MarkForRebuild();
}

void ParticleGraphic::OnDisable() {
    Graphic::OnDisable();
    if (system) system->SetDrawnElsewhere(false);
}

void ParticleGraphic::OnLateFrame() {
    bool hasParticles = system && system->ParticleCount() > 0;
    // One more rebuild after the last particle clears its quad. The exchange must stand first, or
    // the short circuit would skip it and hadParticles would stay false.
    if (std::exchange(hadParticles, hasParticles) || hasParticles) MarkForRebuild();
}

void ParticleGraphic::Build(Geometry& geometry) {
    texture = system ? system->AddQuads(geometry, GetObject().WorldToLocal()) : nullptr;
    Color32 tint = Tint();
    for (Vertex& vertex : geometry.vertices) {
        vertex.position.z = 0;
        vertex.color = vertex.color * tint;
    }
}

Texture* ParticleGraphic::GetTexture() const { return texture; }

}
