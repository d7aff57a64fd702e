/*
 * Holds the field list of Envelope, which names no fields.
 */
#include "engine/ui/Envelope.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Envelope)

}
