/*
 * Lists no fields; the opening logic is all in the header.
 */
#include "ui/windows/EntityWindowBase.h"

#include "engine/object/Fields.h"

FIELDS(EntityWindowBase)
