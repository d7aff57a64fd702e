/*
 * Lets the entity targets be tapped and completes when the map data of one reports a selection.
 * HighPriority decides which of its two events is heard.
 */
#include "game_steps/taps/TutorialStageClickEntity.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialStageClickEntity, HighPriority)
CONSTANTS(TutorialStageClickEntity, Name)

void TutorialStageClickEntity::Begin() {
    if (Targets().empty()) return Complete();
    // The permission reads the target list each time it is asked, whereas the listeners below are
    // set once, on the targets present now.
    GameCamera::Allow(this, GameCamera::Restrictions::None, {},
                      [this] { return GameCamera::Getters(Targets().begin(), Targets().end()); });
    for (const EntityBase* target : Targets()) {
        auto* map = target ? target->GetData<ComponentMapObjectData>() : nullptr;
        if (!map) continue;
        if (HighPriority) Listen<&Self::OnSelectFirst>(map->OnSelectFirst);
        else Listen<&Self::Complete>(map->OnSelectSecond);
    }
}

bool TutorialStageClickEntity::OnSelectFirst(bool isSelf) {
    Complete();
    return isSelf;
}

void TutorialStageClickEntity::End() { GameCamera::Disallow(this); }
