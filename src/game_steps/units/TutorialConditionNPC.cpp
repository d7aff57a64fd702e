/*
 * Gathers the characters among the targets for the derived conditions, which must return at once
 * on false.
 */
#include "game_steps/units/TutorialConditionNPC.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/characters/EntityNPC.h"

FIELDS(TutorialConditionNPC)

bool TutorialConditionNPC::FindCustomers() {
    std::vector<EntityNPC*> found = GetTargets<EntityNPC>();
    // Reversed: targets A, B, C become customers C, B, A.
    customers.assign(found.rbegin(), found.rend());
    if (!customers.empty()) return true;
    Log::Error(Targets().empty() ? "No targets selected. Can't select a quest" : "No customers selected! Aborting!",
               this);
    Complete();
    return false;
}
