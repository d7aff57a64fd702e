#include "game_steps/targets/TutorialActionSetClickable.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialActionSetClickable, IsClickable, Priority)
CONSTANTS(TutorialActionSetClickable, Name)

void TutorialActionSetClickable::Begin() {
    if (Ref<TutorialBase> root = Root()) {
        root->Undo().Add(StaticType(), [root] { ClearOnEnd(root); });
        for (const EntityBase* entity : TargetList(Targets()))
            if (auto* map = entity ? entity->GetData<ComponentMapObjectData>() : nullptr) Vote(*root, *map);
    }
    Complete();
}

void TutorialActionSetClickable::Vote(TutorialBase& root, ComponentMapObjectData& map) const {
    auto& voted = users[root.Id()];
    std::erase(voted, &map);
    if (IsClickable == ClickType::Reset) return map.IsClickableReset(&root);
    voted.push_back(&map);
    map.IsClickableSet(&root, IsClickable == ClickType::Yes, Priority);
}

void TutorialActionSetClickable::ClearOnEnd(Ref<TutorialBase> root) {
    auto entry = users.extract(root.Id());
    if (!entry) return;
    for (ComponentMapObjectData* map : entry.mapped())
        if (map) map->IsClickableReset(root);
}
