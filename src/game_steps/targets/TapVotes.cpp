/*
 * Records which map data each script root has voted on, so that Withdraw can find and reset those
 * votes later.
 */
#include "game_steps/targets/TapVotes.h"

#include "quests/steps/TutorialStage.h"
#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

void TapVotes::Cast(TutorialStage& step, std::optional<bool> clickable, uint8_t priority) {
    TutorialBase* root = step.Root();
    if (!root) return;
    Maps& voted = votes[*root];
    for (const EntityBase* target : step.Targets()) {
        auto* map = target ? target->GetData<ComponentMapObjectData>() : nullptr;
        if (!map) continue;
        // Taking the old entry out first keeps one for each entity, however often it is voted on.
        std::erase(voted, map);
        if (!clickable) {
            map->IsClickableReset(root);
            continue;
        }
        voted.push_back(map);
        map->IsClickableSet(root, *clickable, priority);
    }
}

void TapVotes::Withdraw(TutorialBase& root, Maps& maps) {
    // An entry is null if its map data has gone since the vote.
    for (ComponentMapObjectData* map : maps)
        if (map) map->IsClickableReset(&root);
}
