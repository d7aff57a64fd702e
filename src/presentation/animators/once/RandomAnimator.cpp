/*
 * Registers a variant of RandomAnimator that adds no fields of its own.
 */
#include "presentation/animators/once/RandomAnimator.h"

#include "engine/object/Fields.h"

namespace once {

FIELDS(RandomAnimator)

}
