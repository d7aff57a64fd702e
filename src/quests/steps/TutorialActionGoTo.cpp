/*
 * Hands control to the owner of the target step from within Begin, unless the limit of jumps is
 * used up.
 */
#include "quests/steps/TutorialActionGoTo.h"

#include "engine/object/Fields.h"

FIELDS(TutorialActionGoTo, Target, MostJumps)
CONSTANTS(TutorialActionGoTo, Name)

void TutorialActionGoTo::Begin() {
    // With MostJumps 2, the first two beginnings jump and the third completes instead.
    if (MostJumps > 0 && ++jumps > MostJumps) return Complete();
    if (Target && Target->Owner()) Target->Owner()->StateChange(Target);
}

std::string TutorialActionGoTo::Autoname() const {
    if (std::exchange(isNaming, true)) return TutorialAction::Autoname();
    Finally named([this] { isNaming = false; });
    return TutorialAction::Autoname() + " " + (Target ? Target->GetName() : "NULL");
}
