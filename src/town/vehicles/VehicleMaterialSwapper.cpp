/*
 * Puts one shared material on all the listed renderers, and skips entries that are empty.
 */
#include "town/vehicles/VehicleMaterialSwapper.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"

FIELDS(VehicleMaterialSwapper, MaterialMoving, MaterialIdle, Renderers)

void VehicleMaterialSwapper::Show(Material* material) {
    for (SpriteRenderer* renderer : Renderers)
        if (renderer) renderer->SetSharedMaterial(material);
}
