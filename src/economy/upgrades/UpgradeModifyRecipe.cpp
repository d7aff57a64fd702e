/*
 * Passes the owner's job queue to the subclass's change on activation and deactivation alike, and
 * does nothing if there is no queue.
 */
#include "economy/upgrades/UpgradeModifyRecipe.h"

#include "engine/object/Fields.h"

FIELDS(UpgradeModifyRecipe)

void UpgradeModifyRecipe::Apply() {
    if (ComponentJobQueueData* jobs = Jobs()) SetForJob(*jobs, IsActive());
}
