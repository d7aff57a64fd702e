/*
 * Registers the common base of the placement rules, which has no fields.
 */
#include "world/checkers/NodeCheckerBase.h"

#include "engine/object/Fields.h"

FIELDS(NodeCheckerBase)
