/*
 * Cuts the entity targets down to one at most.
 */
#include "game_steps/targets/TutorialActionDropSecondaryTargets.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionDropSecondaryTargets)
CONSTANTS(TutorialActionDropSecondaryTargets, Name)

void TutorialActionDropSecondaryTargets::Begin() {
    // Nulls go first, or the resize could keep one and drop a living entity behind it.
    std::erase(Targets(), nullptr);
    if (Targets().size() > 1) Targets().resize(1);
    InputRestrictions::UpdateRestrictions(TargetsKey());
    Complete();
}
