/*
 * Fills an area with clicker objects from the prefab groups that it serves. Activate turns a
 * group's members into entries, then either tries a random one of them or starts Fill, which goes
 * round all entries with pauses until the area is full. Both rely on TrySpawn, which tests the
 * group and the profile, draws a box and a place, and lists the new object before its Init.
 * Deactivate and Clear take objects off that list.
 */
#include "tourists/clickers/ClickerArea.h"

#include "core/collections/ExList.h"
#include "core/geometry/ExBounds.h"
#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "tourists/clickers/ClickerManager.h"
#include "tourists/clickers/ClickerObject.h"
#include "world/areas/AreaManager.h"

FIELDS(ClickerArea::Box, center, size)
FIELDS(ClickerArea::ClickerGroup, groupIndex, Colliders, SpawnOnVisiblePoint, DisabledArea)
FIELDS(ClickerArea, index, MaxCount, Groups)

// Until then the counts are missing, and the land is that of the farm before.
static bool IsProfileRead() { return Player::Active() && Player::Active()->LoadingPhase() >= Player::LoadPhase::Load; }

// Without a list of them: an area that finds none asks again in every frame.
static const Area* DrawOpenArea(const AreaManager& land, int disabledIndex) {
    const Area* drawn = nullptr;
    int met = 0;
    // Only areas that qualify raise met. With Range leaving out its upper end, the n-th of them
    // replaces the draw with a chance of 1 in n, so of three each is drawn with 1/3: the second,
    // for instance, with 1/2 times 2/3.
    for (Area* area : land.AreasUnlocked)
        if (area->Mode != Area::AreaMode::Frozen && area->Index() != disabledIndex && Random::Range(0, ++met) == 0)
            drawn = area;
    return drawn;
}

PrefabGroup* ClickerArea::ClickerGroup::Group() const {
    // A lookup that fails is not remembered, and the next call tries again.
    if (!cached && owner && owner->Owner()) cached = owner->Owner()->FindGroup<PrefabGroup>(groupIndex);
    return cached;
}

void ClickerArea::ClickerGroup::SetGroup(PrefabGroup* group) {
    groupIndex = group ? group->Index() : -1;
    // Otherwise Group would go on giving the one of the former index.
    cached = nullptr;
}

std::optional<Bounds> ClickerArea::ClickerGroup::GetCollider() const {
    constexpr float pointSize = 0.5f;
    // Own colliders go before everything else, then a small box at a visible point, then the
    // border of a random open area. An empty result only means no spawn this time.
    if (!Colliders.empty()) return ExList::GetRandom(Colliders);
    const AreaManager* land = AreaManager::Instance();
    if (!land || land->AreasUnlocked.empty()) return {};
    if (SpawnOnVisiblePoint) return Bounds{AreaManager::GetVisiblePoint(), Vector3(pointSize)};
    const Area* area = DrawOpenArea(*land, DisabledArea);
    return area ? std::optional(area->ZoneBorder()) : std::nullopt;
}

ClickerManager* ClickerArea::Owner() const { return owner; }

int ClickerArea::Index() {
    if (index == -1 && owner) index = owner->GetNextId();
    return index;
}

int ClickerArea::Count() const {
    // Handles can turn null while they are listed, so the list's size may be too high.
    return int(std::ranges::count_if(objects, [](const Spawned<ClickerObject>& object) { return bool(object); }));
}

void ClickerArea::Activate(int groupIndex, bool singleAttempt) {
    if (Groups.empty()) return;
    objects.reserve(size_t(std::max(MaxCount, 0)));
    // Entries stay once they are added, so activating a group again doesn't double its chances.
    if (EntriesOf(groupIndex).empty()) AddEntriesOf(groupIndex);
    if (IsFull()) return;

    if (singleAttempt) {
        TrySpawn(ExList::GetRandom(EntriesOf(groupIndex)));
    } else {
        // This mixes the entries of all groups activated so far, and Fill serves them all, not
        // only this group.
        ExList::Shuffle(info);
        StartRoutine(activationRoutine, Fill());
    }
}

std::vector<ClickerArea::ParsedInfo> ClickerArea::EntriesOf(int groupIndex) const {
    std::vector<ParsedInfo> entries;
    for (const ParsedInfo& entry : info)
        if (entry.Group && entry.Group->GroupIndex() == groupIndex) entries.push_back(entry);
    return entries;
}

void ClickerArea::AddEntriesOf(int groupIndex) {
    for (const ClickerGroup* served : Groups)
        if (served->GroupIndex() == groupIndex && served->Group())
            for (const ClickerObjectInfo* member : served->Group()->Clickers) info.push_back({served, member});
}

Routine ClickerArea::Fill() {
    co_await Seconds(Random::Range(0.5f, 2.f));
    for (size_t turn = 0; !info.empty() && !IsFull(); turn = (turn + 1) % info.size()) {
        // A failed try costs one frame before the next entry has its turn; only a success earns
        // the long pause.
        const Wait wait = TrySpawn(info[turn]) ? Seconds(Random::Range(2.f, 5.f)) : NextFrame();
        co_await wait;
    }
}

bool ClickerArea::TrySpawn(ParsedInfo entry) {
    PrefabGroup* group = entry.Group && entry.Info ? entry.Group->Group() : nullptr;
    if (!group || group->AvailableCount() < 1) return false;
    // The entries and the filling outlast a load, and the next profile may not have come so far.
    if (!IsProfileRead() || !ClickerManager::ConditionsHold(*group)) return false;
    // The entry's own template goes before the common default. With neither, no box is drawn and
    // nothing spawns.
    const ClickerObject* original = entry.Info->Template() ? entry.Info->Template() : group->Owner->DefaultObject.Get();
    const std::optional<Bounds> box = original ? entry.Group->GetCollider() : std::nullopt;
    if (!box) return false;

    const SceneObject& model = original->GetObject();
    Spawned<> spawned =
        Pool::Get(ClickerObjectBase::PoolName).Spawn(model, DrawPlace(*box), model.LocalRotation(), &GetObject());
    if (!spawned) return false;
    // Booked first: a listener of the spawn may collect it.
    auto* object = spawned->GetComponent<ClickerObject>();
    ++group->Usages;
    objects.push_back(object);
    object->Init(group, entry.Info, this, *box);
    return true;
}

Vector3 ClickerArea::DrawPlace(const Bounds& box) const {
    auto isCrowded = [&](Vector3 point) {
        return std::ranges::any_of(objects, [&](const ClickerObject* other) {
            return other && glm::distance(other->GetObject().Position(), point) <= 1;
        });
    };
    Vector3 point = ExBounds::GetRandomPoint(box);
    // After four more draws a crowded point is accepted. In the box at a visible point no draw
    // could help: its diagonal is about 0.87, so one object inside crowds all of it.
    for (int retries = 4; retries > 0 && isCrowded(point); --retries) point = ExBounds::GetRandomPoint(box);
    return point;
}

void ClickerArea::Deactivate(const ClickerObject& object) {
    // Null handles are swept out along with the object.
    std::erase_if(objects, [&](const ClickerObject* held) { return !held || held == &object; });
}

void ClickerArea::Clear() {
    // The member is emptied first: should a despawn lead back to Deactivate, that doesn't change
    // the list being walked here.
    const std::vector<Spawned<ClickerObject>> leaving = std::exchange(objects, {});
    for (ClickerObject* object : leaving | std::views::reverse)
        if (object) object->Despawn();
}
