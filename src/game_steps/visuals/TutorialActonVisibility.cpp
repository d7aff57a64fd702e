#include "game_steps/visuals/TutorialActonVisibility.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/PlayerEntities.h"

FIELDS(TutorialActonVisibility, IsVisible, Forced)
CONSTANTS(TutorialActonVisibility, Name)

static bool StaysHidden(EntityBase&) { return false; }

void TutorialActonVisibility::Begin() {
    const uint32_t begun = Phase();
    const uint64_t root = Root() ? Root()->Id() : 0;
    if (Root()) Root()->Undo().Add(StaticType(), [root] { ClearOnEnd(root); });
    for (EntityBase* entity : TargetList(Targets())) {
        if (!entity) continue;
        if (Forced && root) {
            TargetList& held = users[root];
            std::erase(held, entity);
            if (!IsVisible) held.push_back(entity);
            if (held.empty()) users.erase(root);
            RefreshVeto(*entity);
        }
        if (IsVisible) entity->ViewObjectCreate();
        else entity->ViewObjectDestroy();
    }
    if (IsStillIn(begun)) Complete();
}

void TutorialActonVisibility::RefreshVeto(EntityBase& entity) {
    entity.OnThisVisibilityConfirm.Remove<&StaysHidden>();
    if (std::ranges::any_of(users, [&](const auto& user) { return std::ranges::count(user.second, Ref(&entity)) > 0; }))
        entity.OnThisVisibilityConfirm.Add<&StaysHidden>();
}

void TutorialActonVisibility::ClearOnEnd(uint64_t root) {
    auto entry = users.extract(root);
    if (!entry) return;
    for (EntityBase* entity : entry.mapped()) {
        if (!entity) continue;
        RefreshVeto(*entity);
        // The script may be ending with the whole scene.
        if (entity->Controller() && entity->Controller()->GetObject().IsActiveInScene()) entity->ViewObjectCreate();
    }
}
