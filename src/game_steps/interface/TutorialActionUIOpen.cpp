/*
 * Finds a window by its class and opens it for an entity target or as its button would, completing
 * even when there is none.
 */
#include "game_steps/interface/TutorialActionUIOpen.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "ui/windows/EntityWindowBase.h"

FIELDS(TutorialActionUIOpen, Target, OpenForTarget)
CONSTANTS(TutorialActionUIOpen, Name)

void TutorialActionUIOpen::Begin() {
    const uint32_t begun = Phase();
    if (WindowBase* window = Target ? WindowBase::FindElement(*Target.Type()) : nullptr) {
        auto* forEntity = OpenForTarget ? dynamic_cast<EntityWindowBase*>(window) : nullptr;
        // A window that isn't made for entities falls back to the plain opening.
        if (forEntity) forEntity->Open(GetTarget<EntityBase>());
        else window->OpenFromButton();
    }
    if (IsStillIn(begun)) Complete();
}
