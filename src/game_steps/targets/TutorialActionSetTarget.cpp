/*
 * Fills the entity targets from the player's entities, by kind, id or category, and puts them in
 * the chosen order. Begin selects, makes the chosen entities touchable, updates the restrictions
 * and completes. With AutoUpdate the step is then entered for its root, and each creation or end
 * of an entity makes it select again, even after it has completed.
 */
#include "game_steps/targets/TutorialActionSetTarget.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(TutorialActionSetTarget, Type, data, Order, AutoUpdate, kinds, categories)
CONSTANTS(TutorialActionSetTarget, Name)

static void SortByPlace(TargetList& list, const std::function<float(Vector3)>& key) {
    // The sort is stable, so entities with equal keys keep the order in which they were selected.
    std::ranges::stable_sort(list, {}, [&](const EntityBase* entity) { return key(entity->ViewObjectPosition()); });
}

// Sorts by how far each place lies along the direction, smallest first. With the camera's right as
// (1, 0, 0), places at x = 3, -1 and 2 come out as -1, 2, 3; the negated direction gives 3, 2, -1.
static void SortAlong(TargetList& list, Vector3 direction) {
    SortByPlace(list, [=](Vector3 place) { return glm::dot(direction, place); });
}

// Draws each entry from those left over. The upper bound isn't drawn, so the last of them is taken
// only when it is alone: with A, B, C the first draw is between A and B, and C ends up last.
static void ShuffleAllButLast(TargetList& list) {
    TargetList left = list;
    for (auto& entry : list) {
        auto drawn = left.begin() + Random::Range(0, int(left.size()) - 1);
        entry = *drawn;
        left.erase(drawn);
    }
}

// Has the entity's view created, then asks its map object for colliders. An entity without view,
// map data or map object is passed over.
static void MakeTouchable(EntityBase& entity) {
    auto* map = entity.ViewObjectCreate() ? entity.GetData<ComponentMapObjectData>() : nullptr;
    if (MapObject* object = map ? map->GetMapObject() : nullptr) object->RequestColliders();
}

// Kinds win over categories if both are given. Either replaces data entirely, including its
// default entry 0; if both are empty, Type and data stand as they are.
void TutorialActionSetTarget::OnLoaded() {
    if (!kinds.empty()) {
        Type = SortType::ByEntity;
        data.clear();
        for (const EntityData* kind : kinds)
            if (kind) data.push_back(kind->id);
    } else if (!categories.empty()) {
        Type = SortType::ByCategory;
        data.assign(categories.begin(), categories.end());
    }
}

std::string TutorialActionSetTarget::Autoname() const {
    if (data.empty()) return Base::Autoname();
    const EntityDatabase& table = EntityDatabase::Instance();
    const int first = data.front();
    std::string name = Base::Autoname() + ": ";
    if (Type == SortType::ByID) return name + ToText(first);
    if (Type == SortType::ByCategory) return name + table.GetCategoryName(first);
    return table[first] ? name + table[first]->Name() : name;
}

void TutorialActionSetTarget::GetTargets(TargetList& list, SortType type, OrderType order, std::span<const int> ids) {
    list.clear();
    const PlayerEntities* entities = PlayerEntities::Current();
    if (!entities) return;
    auto append = [&](const FoundEntities<EntityBase>& found) { list.insert(list.end(), found.begin(), found.end()); };
    for (int id : ids) {
        if (type == SortType::ByEntity) append(entities->GetEntities(EntityDatabase::Instance()[id]));
        else if (type == SortType::ByCategory) append(entities->GetEntities(DatabaseCategory(id)));
        else if (EntityBase* entity = entities->GetEntityByID(EntityID(id))) list.push_back(entity);
    }
    // Sorted once over the whole list, so the order runs across the results of different ids
    // instead of within each.
    SortTargets(list, order);
}

void TutorialActionSetTarget::SortTargets(TargetList& list, OrderType order) {
    std::erase(list, nullptr);
    if (list.size() < 2 || !GameCamera::Instance()) return;
    const SceneObject& camera = GameCamera::Instance()->GetObject();
    switch (order) {
    case OrderType::NoChanged: return;
    case OrderType::LeftToRight: return SortAlong(list, camera.Right());
    case OrderType::RightToLeft: return SortAlong(list, -camera.Right());
    case OrderType::BottomToTop: return SortAlong(list, camera.Up());
    case OrderType::TopToBottom: return SortAlong(list, -camera.Up());
    case OrderType::Random: return ShuffleAllButLast(list);
    case OrderType::Reversed: return std::reverse(list.begin(), list.end());
    case OrderType::CameraDistance:
        return SortByPlace(
            list, [centre = GameCamera::PointCamera()](Vector3 place) { return glm::distance(centre, place); });
    }
}

void TutorialActionSetTarget::Begin() {
    // What follows can run other code that moves the script on, so the phase is noted first and
    // the step completes only if it is still in it.
    const uint32_t begun = Phase();
    const Ref<TutorialBase> root = Root();
    const uint32_t run = root ? root->RunNumber() : 0;

    Select();
    // Loops over a copy, since creating a view may change the target list meanwhile.
    for (EntityBase* entity : TargetList(Targets()))
        if (entity) MakeTouchable(*entity);
    GameCamera::UpdateRestrictions(TargetsKey());
    if (IsStillIn(begun)) Complete();
    // The following steps have run by now, perhaps to the end, after which nothing would take the entry out.
    if (run && root && root->RunNumber() == run) SetListening(*root);
}

void TutorialActionSetTarget::SetListening(TutorialBase& root) {
    // A step without AutoUpdate also takes out an earlier one of the same root, which would
    // otherwise overwrite this selection at the next change.
    if (!AutoUpdate) return Listeners.Drop(root);
    Listeners[root] = this;
    EntityBase::OnEntityCreate.AddOnce<&UpdateListeners>();
    UpdateAfterOthers();
}

void TutorialActionSetTarget::UpdateAfterOthers() {
    if (!Listeners.All().empty()) EntityBase::OnEntityDestroy.AddOnce<&UpdateListeners>();
}

// Selects again for each entered step and does nothing more: such a step may have completed long
// ago, so it must not complete again.
void TutorialActionSetTarget::UpdateListeners() {
    for (const auto& [root, step] : Listeners.All())
        if (step) step->Select();
}
