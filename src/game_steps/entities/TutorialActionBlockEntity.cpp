#include "game_steps/entities/TutorialActionBlockEntity.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialActionBlockEntity, BlockMode)
CONSTANTS(TutorialActionBlockEntity, Name)

static constexpr uint8_t BlockPriority = 25;

void TutorialActionBlockEntity::Begin() {
    if (Ref<TutorialBase> root = Root()) {
        root->Undo().Add(StaticType(), [root] { ClearOnEnd(root); });
        for (const EntityBase* target : TargetList(Targets())) {
            auto* map = target ? target->GetData<ComponentMapObjectData>() : nullptr;
            if (!map) continue;
            auto& decided = Maps[root.Id()];
            if (!std::count(decided.begin(), decided.end(), map)) decided.push_back(map);
            if (BlockMode == Mode::Clear) map->IsClickableReset(root);
            else map->IsClickableSet(root, BlockMode == Mode::Unblock, BlockPriority);
        }
    }
    Complete();
}

void TutorialActionBlockEntity::ClearOnEnd(Ref<TutorialBase> root) {
    auto entry = Maps.extract(root.Id());
    if (!entry) return;
    for (ComponentMapObjectData* map : entry.mapped())
        if (map) map->IsClickableReset(root);
}
