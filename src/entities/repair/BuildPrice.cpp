/*
 * Registers the members that set the terms of one repair.
 */
#include "entities/repair/BuildPrice.h"

#include "engine/object/Fields.h"

FIELDS(BuildPrice, maxCount, repairedRequired, dialogTitleTag, useDialogMob, mobTag, mobID, startAnimation, StartPrice,
       FinalizePrice, time, Rewards)
