/*
 * Sets one shared material on the sprite renderers found below each target object, then completes.
 * A target without renderers is passed over without a warning.
 */
#include "game_steps/visuals/TutorialActionSwapMaterials.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "game_steps/visuals/TargetObjects.h"

FIELDS(TutorialActionSwapMaterials, Material)
CONSTANTS(TutorialActionSwapMaterials, Name)

void TutorialActionSwapMaterials::Begin() {
    for (const SceneObject* object : TargetObjects(*this))
        for (auto* picture : object->GetComponentsBelow<SpriteRenderer>(true)) picture->SetSharedMaterial(Material);
    Complete();
}
