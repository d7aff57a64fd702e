/*
 * Registers the sample types' fields by name; Chimney and SecretRecipe add none.
 */
#include "EntitySamples.h"

#include "engine/object/Fields.h"

namespace samples {

FIELDS(ComponentOven, fuel)
FIELDS(ComponentOvenSettings, heat)
FIELDS(Recipe, product)
FIELDS(SecretRecipe)
FIELDS(ComponentOvenData, recipes)
FIELDS(EntityBakery, sign)
FIELDS(Chimney)

}
