/*
 * Switches the sprites of a snowman according to his state and the items brought in. During
 * UPGRADE, Dress shows just the links whose item is in the owner's ItemsAcquired, with their
 * building sprites. When that state ends, WearEverything turns all renderers on with the sprites
 * recorded in OnWake. Both walk mods and their links in the same order, which must not change in
 * between.
 */
#include "seasonal/winter/EntitySnowmanView.h"

#include "core/collections/ExList.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "presentation/effects/Effects.h"
#include "seasonal/winter/EntitySnowman.h"

FIELDS(EntitySnowmanView::SpriteLink, Renderer, Sprite)
FIELDS(EntitySnowmanView::ItemModifier, ItemID, Links)
FIELDS(EntitySnowmanView, Anim, Idle, Build, mods)

void EntitySnowmanView::Init(EntityBase* entity, EntityData&) {
    Owner = dynamic_cast<EntitySnowman*>(entity);
    if (!Anim) Anim = GetObject().GetComponentBelow<Animator>(true);
    // The view may have been enabled before it had an owner, and OnEnable does nothing then.
    // Running it again subscribes now.
    OnEnable();
}

void EntitySnowmanView::OnWake() {
    for (const ItemModifier& mod : mods)
        for (const SpriteLink& link : mod.Links)
            authoredSprites.push_back(link.Renderer ? link.Renderer->GetSprite() : nullptr);
}

void EntitySnowmanView::OnEnable() {
    // Ends earlier subscriptions, so that Init and a later enabling don't make each event count
    // twice.
    heard.Stop();
    if (!Owner) return;
    heard.To<&Self::OnStateChanged>(Owner->OnStateChangedEvent);
    heard.To<&Self::OnItemAcquired>(Owner->OnItemAcquired);
    // Catches up with the state that he already has, for which no event will come.
    OnStateChanged(*Owner, Owner->CurrentEntityState());
}

void EntitySnowmanView::OnStateChanged(EntityBase&, EntityState state) {
    const bool isBeingBuilt = state == EntityState::UPGRADE;
    // The flag is set by Dress alone. A snowman who was never seen being built therefore keeps his
    // renderers untouched.
    if (isBeingBuilt) Dress();
    else if (std::exchange(renderersDisabled, false)) WearEverything();
    if (Anim) Anim->Play(isBeingBuilt ? Build : Idle);
}

bool EntitySnowmanView::Wears(const ItemModifier& mod) const {
    return ExList::Contains(Owner->ItemsAcquired, mod.ItemID);
}

void EntitySnowmanView::Dress() {
    renderersDisabled = true;
    // All renderers go off before any goes on, as links may share one. If items 3 and 5 share a
    // renderer and just 3 is there, a single pass would show it for 3 and hide it again for 5.
    for (const ItemModifier& mod : mods)
        for (const SpriteLink& link : mod.Links)
            if (link.Renderer) link.Renderer->SetEnabled(false);
    for (const ItemModifier& mod : mods) {
        if (!Wears(mod)) continue;
        for (const SpriteLink& link : mod.Links) {
            if (!link.Renderer) continue;
            link.Renderer->SetEnabled(true);
            link.Renderer->SetSprite(link.Sprite);
        }
    }
}

void EntitySnowmanView::WearEverything() {
    auto authored = authoredSprites.begin();
    for (const ItemModifier& mod : mods)
        for (const SpriteLink& link : mod.Links) {
            // Advances before the check for a renderer. With links A, an empty one and B, the list
            // holds three entries, and skipping the second would give B the wrong sprite.
            Sprite* own = *authored++;
            if (!link.Renderer) continue;
            link.Renderer->SetEnabled(true);
            link.Renderer->SetSprite(own);
        }
}

void EntitySnowmanView::OnItemAcquired(const ItemList&) {
    for (const ItemModifier& mod : mods)
        if (Wears(mod))
            for (const SpriteLink& link : mod.Links)
                if (link.Renderer) Effects::Play(link.Renderer->GetObject().Position());
    Dress();
}
