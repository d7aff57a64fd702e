/*
 * Creates or destroys the views of the entity targets. When forced, it also records hidden
 * entities under the running script in heldHidden, from which RefreshVeto decides whether
 * StaysHidden refuses to show them.
 */
#include "game_steps/visuals/TutorialActonVisibility.h"

#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"

FIELDS(TutorialActonVisibility, IsVisible, Forced)
CONSTANTS(TutorialActonVisibility, Name)

static bool StaysHidden(EntityBase&) { return false; }

void TutorialActonVisibility::Begin() {
    const uint32_t begun = Phase();
    for (EntityBase* entity : TargetList(Targets())) {
        if (!entity) continue;
        if (Forced && Root()) {
            TargetList& held = heldHidden[*Root()];
            // Erased first, so that hiding an entity twice lists it once.
            std::erase(held, entity);
            if (!IsVisible) held.push_back(entity);
            // Must precede ViewObjectCreate, or a veto no longer needed would still refuse the
            // view.
            RefreshVeto(*entity);
        }
        if (IsVisible) entity->ViewObjectCreate();
        else entity->ViewObjectDestroy();
    }
    if (IsStillIn(begun)) Complete();
}

void TutorialActonVisibility::RefreshVeto(EntityBase& entity) {
    // Removed first, so there is at most one veto however many scripts hold the entity.
    entity.OnThisVisibilityConfirm.Remove<&StaysHidden>();
    auto isHeld = [&](const TargetList& held) { return std::ranges::count(held, Ref(&entity)) > 0; };
    if (std::ranges::any_of(heldHidden.All() | std::views::values, isHeld))
        entity.OnThisVisibilityConfirm.Add<&StaysHidden>();
}

void TutorialActonVisibility::ShowAgain(TutorialBase&, TargetList& held) {
    for (EntityBase* entity : held) {
        if (!entity) continue;
        RefreshVeto(*entity);
        // The script may be ending with the whole scene.
        if (entity->Controller() && entity->Controller()->GetObject().IsActiveInScene()) entity->ViewObjectCreate();
    }
}
