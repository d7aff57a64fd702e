#include "game_steps/entities/TutorialActionPackEntity.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityYard.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialActionPackEntity)
CONSTANTS(TutorialActionPackEntity, Name)

void TutorialActionPackEntity::Begin() {
    for (EntityBase* target : TargetList(Targets()))
        if (target) Pack(*target);
    Complete();
}

void TutorialActionPackEntity::Pack(EntityBase& entity) const {
    // A site is listed under the kind that it builds, and is packed as it is.
    if (dynamic_cast<EntityBuilder*>(&entity)) return;
    // They would lose their home, and the next load might not find them another.
    if (auto* yard = dynamic_cast<EntityYard*>(&entity); yard && !yard->Units().empty())
        return Log::Error(Format("{0} has animals, and can't be packed", entity.Name()), this);

    const Vector3 position = entity.ViewObjectWorldPosition();
    const JsonObject record = entity.Serialize();
    auto* map = entity.GetData<ComponentMapObjectData>();
    const bool isFlipped = map && map->IsFlipped();
    EntityData& kind = entity.GetEntityData();
    entity.Destroy();
    EntityBuilder* site = EntityBuilder::CreateStatic(kind, position, false);
    if (!site) return;
    site->BuildTimerComplete();
    // The building takes over the site's.
    site->GetData<ComponentMapObjectData>()->SetFlipped(isFlipped);
    site->SetJSONData(record);
}
