/*
 * Builds a faint picture of an entity kind from its prefab, as a child of a given place. The copy
 * stays inactive until its parts that don't draw are disabled and its particles switched off. Then
 * its views are initialised with the kind and no entity, and its sprites are faded last.
 */
#include "game_steps/guided/KindGhost.h"

#include "engine/anim/Animator.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteRenderer.h"
#include "presentation/behaviours/Billboard.h"
#include "state/entities/EntityData.h"
#include "state/entities/IEntityView.h"

static constexpr float GhostAlpha = 0.2f;

static bool IsPicture(const Component* part) {
    return dynamic_cast<const Renderer*>(part) || dynamic_cast<const SortingGroup*>(part) ||
           dynamic_cast<const Billboard*>(part);
}

SceneObject* KindGhost::Create(EntityData& kind, SceneObject& place) {
    // A kind without a prefab has no picture, and the caller gets null.
    if (!kind.Prefab()) return nullptr;
    SceneObject& ghost = InstantiateInactive(*kind.Prefab(), &place);
    ghost.SetLocalPosition({});
    for (Component* part : ghost.GetComponentsBelow<Component>(true))
        if (!IsPicture(part)) part->SetEnabled(false);
    for (const ParticleSystem* particles : ghost.GetComponentsBelow<ParticleSystem>(true))
        particles->GetObject().SetActive(false);

    auto early = ghost.GetComponentsBelow<IEarlyEntityView>(true);
    for (IEarlyEntityView* part : early | std::views::reverse) part->InitEarly(nullptr, kind);
    ghost.SetActive(true);
    for (IEntityView* part : ghost.GetComponentsBelow<IEntityView>()) part->Init(nullptr, kind);

    // Comes after Init, so a colour that a view sets there can't undo the fade. Only the alpha is
    // replaced; tints stay.
    for (SpriteRenderer* sprite : ghost.GetComponentsBelow<SpriteRenderer>(true)) {
        Color color = sprite->GetColor();
        color.a = GhostAlpha;
        sprite->SetColor(color);
    }
    return &ghost;
}
