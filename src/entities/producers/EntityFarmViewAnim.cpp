/*
 * Keeps a single animator and gives it the controller, scale and position listed for the item in
 * production. The choice is complete at once, so onSelect runs before SelectAnimator returns, even
 * when no entry fits.
 */
#include "entities/producers/EntityFarmViewAnim.h"

#include "core/collections/ExList.h"
#include "economy/production/EntityProduction.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/items/ItemData.h"

FIELDS(EntityFarmViewAnim, Animators)
FIELDS(EntityFarmViewAnim::JobAnimator, Item, Controller, scale, position)

void EntityFarmViewAnim::SelectAnimator(const EntityProduction* production, Callback<> onSelect) {
    if (production) {
        ItemData* item = production->AsItem();
        int index = ExList::IndexOf(Animators, [&](const JobAnimator& look) { return look.Item == item; });
        // An item that is not listed is only logged, and the animator keeps the look it had.
        if (index >= 0) Apply(Animators[size_t(index)]);
        else Log::Error("No controller found for item " + (item ? item->Name() : "null"), this);
    } else if (Anim && !Anim->Controller() && !Animators.empty()) {
        // With neither a product nor a controller the first entry serves, since SetVisualState
        // would drop even "empty" without a controller.
        Apply(Animators.front());
    }
    onSelect();
}

void EntityFarmViewAnim::Apply(const JobAnimator& look) {
    if (!Anim) return;
    Anim->SetController(look.Controller);
    Anim->GetObject().SetLocalScale({look.scale, look.scale, 1});
    Anim->GetObject().SetLocalPosition(look.position);
}
