/*
 * Lists the version that the packs share among their fields.
 */
#include "state/player/VCReactor.h"

#include "engine/object/Fields.h"

FIELDS(VCPackBase, UpdateTo)
