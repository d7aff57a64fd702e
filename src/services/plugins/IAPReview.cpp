/*
 * Registers IAPReview, which has no fields; its methods are in the header.
 */
#include "services/plugins/IAPReview.h"

#include "engine/object/Fields.h"

FIELDS(IAPReview)
