/*
 * Names no fields for the abstract wrapper, which has no instance data.
 */
#include "online/social/SocialWrapper.h"

#include "engine/object/Fields.h"

FIELDS(SocialWrapper)
