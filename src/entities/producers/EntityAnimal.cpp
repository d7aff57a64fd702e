/*
 * Ties an animal to a yard and its state to its production queue. Init finds the queue and
 * subscribes to it, Start joins the nearest suitable yard or destroys the animal, and OnDestroy
 * signs it off. NearestYard serves both Start and the placement check that Install adds to the
 * map. While the view is enabled, clicks on the animal can be redirected to its yard.
 */
#include "entities/producers/EntityAnimal.h"

#include "camera/InputRestrictions.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "entities/producers/EntityYard.h"
#include "state/entities/PlayerEntities.h"
#include "town/units/Unit.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(EntityAnimal, Mode, ExtraDropData, ExtraDropChance, PassAllClicksToYard)

namespace {

EntityYard* NearestYard(const PlayerEntities& entities, const EntityData* kind, Vector3 position) {
    // Yards that do not take the kind drop out before distances are compared, so a nearer
    // unsuitable one cannot hide a farther suitable one.
    auto yards = entities.GetEntities<EntityYard>([&](EntityYard& yard) { return yard.Takes(kind); }).ToVector();
    auto distance = [&](EntityYard* yard) { return glm::distance(yard->Position(), position); };
    return yards.empty() ? nullptr : std::ranges::min(yards, {}, distance);
}

EntityBase* EntityOf(IMapObject* object) {
    auto* mapObject = dynamic_cast<MapObject*>(object);
    return mapObject ? mapObject->Entity() : nullptr;
}

}

void EntityAnimal::Install() {
    // Removing first keeps a single registration however often this is called.
    Map::IsNodeAvailable.Remove<&EntityAnimal::IsNodeAvailable>();
    Map::IsNodeAvailable.Add<&EntityAnimal::IsNodeAvailable>();
}

bool EntityAnimal::IsNodeAvailable(IMapObject& object, Node& node) {
    EntityBase* placed = EntityOf(&object);
    // Objects that are not animals get no objection from this check.
    if (!placed || !placed->GetEntityData().BehavesAs<EntityAnimal>()) return true;
    EntityData* kind = &placed->GetEntityData();
    if (!FindYard(kind, placed->Position())) return false;
    // The construction site of a yard only stands for one, and is none yet.
    auto isInTheWay = [&](const Node::NodeElement& element) {
        // The object itself is skipped, or an animal being moved would be blocked by the node it
        // already stands on.
        if (!element.IsGroundLevel() || !element.Object || element.Object == &object) return false;
        auto* yard = dynamic_cast<EntityYard*>(EntityOf(element.Object));
        // Only a yard for this very kind may lie under the animal; anything else on the ground,
        // another kind's yard included, blocks the node.
        return !yard || yard->UnitType() != kind;
    };
    return std::ranges::none_of(node.Objects(), isInTheWay);
}

EntityYard* EntityAnimal::FindYard(const EntityData* kind, Vector3 worldPosition) {
    return NearestYard(*PlayerEntities::Current(), kind, worldPosition);
}

EntityYard* EntityAnimal::FindYard() const { return NearestYard(*Controller(), &GetEntityData(), Position()); }

EntityYard* EntityAnimal::Yard() const { return yard; }

void EntityAnimal::Init() {
    EntityBase::Init();
    jobs = GetData<ComponentJobQueueData>();
    // Later code uses the queue without a null check, here and in the animal's view and bubble, so
    // an animal without one must not get past this point.
    if (!jobs) throw std::runtime_error(Format("The animal {0} has no production queue", Name()));
    jobs->OnProduceBegin.AddOnce<&EntityAnimal::OnProduceBegin>(this);
    jobs->OnProduceFinish.AddOnce<&EntityAnimal::OnProduceFinish>(this);
    jobs->OnDropClaimed.AddOnce<&EntityAnimal::OnDropClaimed>(this);
    map = GetData<ComponentMapObjectData>();
    if (map) map->IsDynamic = true;
}

void EntityAnimal::Start() {
    EntityBase::Start();
    if (yard || IsDestroyed()) return;
    // The flag is handed over and cleared in one step, so that the yard is told only once that the
    // animal is new.
    if (EntityYard* found = FindYard()) found->UnitAdd(this, std::exchange(isNewEntity, false));
    else Destroy();
}

void EntityAnimal::OnDestroy(bool) {
    if (yard) yard->UnitRemove(this);
}

void EntityAnimal::OnDropClaimed() {
    // Drawn first, so that listeners of OnCollected run after the extra drop.
    DrawExtraDrop(*this);
    OnCollected();
}

SceneObject* EntityAnimal::ViewObjectInstantiate(EntityData& kind) {
    SceneObject* object = EntityBase::ViewObjectInstantiate(kind);
    // AnimalViewController looks for a Unit in the view and gives up without one, so it is added
    // if the template has none.
    if (object) object->GetOrAddComponent<Unit>();
    return object;
}

void EntityAnimal::OnViewEnable() { InputRestrictions::ClickTransfer.AddOnce<&EntityAnimal::PassToYard>(this); }
void EntityAnimal::OnViewDisable() { InputRestrictions::ClickTransfer.Remove<&EntityAnimal::PassToYard>(this); }

void EntityAnimal::PassToYard(SceneObject*& target, bool isLongPress) {
    if (!yard || !(isLongPress || PassAllClicksToYard)) return;
    // The target is a reference, so this assignment redirects the click for whoever raised the
    // event; clicks outside this animal's view are left alone.
    if (target->IsChildOf(*ViewGameObject())) target = yard->ViewGameObject();
}
