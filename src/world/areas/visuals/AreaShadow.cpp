#include "world/areas/visuals/AreaShadow.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"

FIELDS(AreaShadow, Targets)

void AreaShadow::Init(EntityBase* entity, EntityData&) {
    if (!entity) return;
    Lighten();
    Area* area = AreaManager::FindArea(entity->Position());
    if (!area || area->Unlocked()) return;

    if (Targets.empty())
        for (SpriteRenderer* renderer : GetObject().GetComponentsBelow<SpriteRenderer>(true))
            Targets.push_back(renderer);
    Paint(ColorShadow);
    isDark = true;
    heard.To<&Self::OnUnlocked>(area->OnUnlocked);
    heard.To<&Self::OnPickUp>(Map::OnValidateDragObject);
}

void AreaShadow::OnUnlocked(bool unlocked) {
    if (unlocked) Lighten();
}

// What is bought while the camera looks at locked land first appears there. This comes before the drag notes the
// colours that it gives back at its end.
void AreaShadow::OnPickUp(IMapObject* object) {
    if (object && GetObject().IsChildOf(object->GetSceneObject())) Lighten();
}

void AreaShadow::Lighten() {
    if (!std::exchange(isDark, false)) return;
    heard.Stop();
    Paint(Color::White);
}

void AreaShadow::Paint(Color color) {
    for (SpriteRenderer* target : Targets)
        if (target) target->SetColor(color);
}
