/*
 * Turns towns/full.json into three sections of a new profile: land, streets and entities. Set
 * begins a new farm at the town's level, raises a flag and hooks Write to the event of a new
 * profile; Write then replaces the sections. Buildings first notes the ground that the streets and
 * the listed buildings cover. It then goes through the gathered placements: those in the way are
 * recorded as removed, and the others get work if their kind has recipes.
 */
#include "app/FullTown.h"

#include "app/NewFarm.h"
#include "core/time/Clocks.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/scene/Templates.h"
#include "engine/system/DataFiles.h"
#include "entities/producers/EntityProducer.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/EntityPlacements.h"
#include "town/roads/Highway.h"
#include "world/objects/ComponentMapObjectData.h"

namespace FullTown {

namespace {

// Raised by Set and lowered by the first Write after it, so that later new profiles stay as they
// are.
bool isWanted = false;

JsonObject Data() { return DataFiles::Read("towns/full.json").AsObject(); }
Vector2 PlaceOf(const JsonValue& pair) {
    return {pair.AsArray()[0].As<float>().value(), pair.AsArray()[1].As<float>().value()};
}
const RoadBase& Street() { return *Templates::Find("roads/Roads")->GetComponentBelow<Highway>(true); }
Rect Around(Vector2 middle, Vector2 size) { return Rect::Between(middle - size * 0.5f, middle + size * 0.5f); }

// A kind without map data gets a rectangle of no size, at its place.
Rect GroundOf(const EntityData& kind, Vector2 middle) {
    const auto* map = kind.GetData<ComponentMapObjectData>();
    return Around(middle, map ? Vector2(map->Size.x, map->Size.z) : Vector2(0));
}

// The entities' section, as a save has it.
class Buildings {
public:
    explicit Buildings(const JsonObject& town) {
        const Vector2 piece(Street().CellWidth, Street().CellHeight);
        for (const JsonValue& street : town.GetArray("streets")) taken.push_back(Around(PlaceOf(street), piece));
        int number = 0;
        for (const auto& [name, places] : town.GetObject("buildings")) {
            const EntityData* kind = EntityDatabase::Instance()[name];
            if (!kind) throw std::runtime_error(Format("The full town has no kind {0}", name));
            // The number runs on from one kind to the next, so that no two buildings share it.
            for (const JsonValue& place : places.AsArray()) Add(*kind, EntityIDs::Built(++number), PlaceOf(place));
        }
        // Must come last, since Keep compares with the ground taken above.
        for (const EntityPlacement& placement : EntityPlacements::Gather()) Keep(placement);
    }

    JsonObject Section() const { return {{"e", records}, {"d", removed}}; }

private:
    void Add(const EntityData& kind, EntityID id, Vector2 place) {
        taken.push_back(GroundOf(kind, place));
        JsonObject parts{{"MAP", JsonObject{{"px", place.x}, {"pz", place.y}}}};
        if (JsonObject work = WorkOf(kind)) parts.Set("JOB", work);
        records.Add(JsonObject{{"eId", id}, {"sId", kind.id}, {"cm", parts}});
    }

    // Kept placements don't join the taken ground, so they aren't compared with each other. One
    // that stays and has no work gets no record at all.
    void Keep(const EntityPlacement& placement) {
        const Rect ground = GroundOf(*placement.kind, {placement.Position.x, placement.Position.z});
        if (std::ranges::any_of(taken, [&](const Rect& other) { return other.Overlaps(ground); }))
            removed.Add(placement.ID());
        else if (JsonObject work = WorkOf(*placement.kind))
            records.Add(JsonObject{{"eId", placement.ID()}, {"cm", JsonObject{{"JOB", work}}}});
    }

    // Its recipes in turn, each begun at another time. A fifth of the orchard is ripe.
    JsonObject WorkOf(const EntityData& kind) {
        const auto* queue = kind.BehavesAs<EntityProducer>() ? kind.GetData<ComponentJobQueueData>() : nullptr;
        if (!queue || queue->RecipeList.empty()) return nullptr;
        // The count goes up over all kinds of entities, not for each by itself. The first to get
        // work has 1, and with three recipes takes the one at index 1 % 3 = 1.
        const ItemCraftData& recipe = *queue->RecipeList[size_t(++begun) % queue->RecipeList.size()];
        const bool isRipe = kind.Category() == DatabaseCategory("orchard") && begun % 5 == 0;
        // A quarter, half, three quarters or the whole of the time is left. For a recipe of 60,
        // the counts 1, 2, 3 and 4 leave 30, 45, 60 and 15. At least 1 remains, or a recipe of 2
        // at count 4 would round down to 0 and be done at once.
        const int64_t left = isRipe ? 0 : std::max(recipe.Time * (begun % 4 + 1) / 4, 1);
        return {{"jb", JsonArray({EntityJob(recipe, Clocks::Time() + left).Serialize()})}};
    }

    std::vector<Rect> taken;
    JsonArray records, removed;
    int begun = 0;
};

JsonObject Streets(const JsonObject& town) {
    const Vector3 origin = Street().GetObject().LocalPosition();
    JsonArray points;
    for (const JsonValue& street : town.GetArray("streets")) {
        // The file gives places on the map, but the save counts from the street's own object: with
        // that at x = 10, a street at 14 is saved as 4.
        const Vector2 point = PlaceOf(street) - Vector2(origin.x, origin.z);
        points.Add(JsonArray({point.x, point.y, false}));
    }
    return {{"highway", JsonObject{{"highway", points}}}};
}

JsonObject Land(const JsonObject& town) {
    JsonArray plots;
    for (const JsonValue& plot : town.GetArray("plots")) plots.Add(JsonObject{{"i", plot}});
    return {{"o", plots}};
}

void Write(Player&, ProfileDictionary& profile) {
    if (!std::exchange(isWanted, false)) return;
    const JsonObject town = Data();
    profile["zn"] = Land(town).ToJson();
    profile["cdt"] = Streets(town).ToJson();
    profile["en"] = Buildings(town).Section().ToJson();
}

}

void Set() {
    // A town that names no level begins at 1.
    NewFarm::BeginAt(Data().Get("level", 1));
    isWanted = true;
    Player::OnNewProfile.AddOnce<&Write>();
}

}
