/*
 * Puts what a player has into lines of text, so that tests can compare it before and after a load
 * or a visit. Goods, Buildings and Work read the living game, while Profile and Told go through
 * the sections as they are saved. What changes by itself is left out, or the comparison would fail
 * without a fault. The questions about what is due tell a test that something may change within
 * moments, and Faults gathers what should not be so at any time.
 */
#include "app/Holdings.h"

#include "core/time/Clocks.h"
#include "economy/production/ComponentJobQueueData.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityYard.h"
#include "quests/lines/QuestActions.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "state/player/PlayerStored.h"
#include "tourists/clickers/EntityClicker.h"
#include "tourists/tourists/EntityTouristController.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

#include <regex>

namespace Holdings {

namespace {

// Collectables come by themselves, also with a load.
std::vector<EntityBase*> Property() {
    auto isOwned = [](EntityBase& entity) { return !entity.IsTemporary() && !dynamic_cast<EntityClicker*>(&entity); };
    return PlayerEntities::Current()->GetEntities(isOwned).ToVector();
}

// Animals don't know their yard here, so each yard is asked for the animal. Null when none has it,
// which counts as a fault.
EntityYard* YardOf(const EntityAnimal& animal) {
    return PlayerEntities::Current()->GetEntity<EntityYard>([&](EntityYard& yard) { return yard.UnitExist(&animal); });
}

// Where an entity stands as far as the farm is concerned. One that is being dragged still counts
// at the place and turn it had when the drag began.
struct Place {
    explicit Place(const EntityBase& entity) {
        const auto& onMap = *entity.GetData<ComponentMapObjectData>();
        bool isDragged = onMap.GetMapObject() && onMap.GetMapObject()->IsDragged();
        centre = isDragged ? Map::DraggedObjectPositionOrigin() : entity.Position();
        isFlipped = isDragged ? Map::DraggedObjectFlipOrigin() : onMap.IsFlipped();
        // The size is asked for unflipped and then turned by the flip chosen above, which may
        // differ from the present one during a drag.
        size = Map::Flipped(onMap.GetSize(false), isFlipped);
    }

    // The gap is the distance of the centres less half of both sizes. Two of size 3 whose centres
    // are 3 apart get 0 and only touch; at 2 apart they get -1 and overlap. It has to be negative
    // in x and in z, and the 0.01 forgives rounding. Height doesn't count.
    bool Overlaps(const Place& other) const {
        Vector3 gap = glm::abs(centre - other.centre) - (size + other.size) * 0.5f;
        return gap.x < -0.01f && gap.z < -0.01f;
    }

    Vector3 centre, size;
    bool isFlipped;
};

// It has no place of its own.
bool Strolls(const EntityBase& entity) { return entity.GetData<ComponentMapObjectData>()->IsDynamic; }

std::string Describe(const EntityBase& entity) {
    // Has to come before the places: an animal is told by its yard, not by where it happens to be.
    if (auto* animal = dynamic_cast<const EntityAnimal*>(&entity))
        return Format("{0} of {1}", entity.Name(), YardOf(*animal) ? Describe(*YardOf(*animal)) : "no yard");
    if (Strolls(entity)) return entity.Name();
    Place place(entity);
    // Rounded to hundredths, so that 2.3456 and 2.3512 both read 2.35 and a tiny shift makes no
    // difference.
    return Format("{0}{1}{2} at {3}, {4}", place.isFlipped ? "flipped " : "", entity.GetEntityData().Name(),
                  dynamic_cast<const EntityBuilder*>(&entity) ? " site" : "", RoundTo(place.centre.x * 100) / 100.0,
                  RoundTo(place.centre.z * 100) / 100.0);
}

std::string Describe(const EntityProduction& product) {
    return product.AsItem() ? Format("{0} {1}", product.Count, product.AsItem()->Name()) : "nothing";
}

// Boosters top these up as time passes.
bool IsRefilled(const ItemData& kind) { return kind.Name() == "multitool" || kind.Name() == "fertilizer"; }

// Where a profile tells of what comes and goes with time: videos, customers, offers, boosters, what is or was shown,
// the land's timers; townsfolk, animals and work (in the entities), collectables, days played, and what servers said.
// Nor does a storage's level stay: a load enlarges one that is too full.
bool PassesWithTime(const std::string& way) {
    // Built once, since it is asked for every value of a profile.
    static const std::regex passing(
        "(cdt/(ads|interad|cswn|offers|bstr|vote|lvup)|zn/o/.*/tc?$|en/|cms/|ac/|rm/|sm/|it/s/[0-9]+/l).*");
    // The whole way has to match, which is why the pattern ends in ".*": with "en/" everything
    // below that section is passed over too.
    return std::regex_match(way, passing);
}

// Goes down to the single values and makes one line of each: {"a":{"b":5}} under "it" becomes
// "it/a/b: 5". Empty objects and lists leave no line.
void Tell(const std::string& way, const JsonValue& value, Lines& lines) {
    if (PassesWithTime(way)) return;
    if (value.IsObject()) {
        for (const JsonMember& member : value.AsObject()) Tell(way + "/" + member.key, member.value, lines);
    } else if (value.IsArray()) {
        const JsonArray list = value.AsArray();
        for (size_t i = 0; i < list.Count(); ++i) {
            // An entry whose "n" is an item's id is named after the item and not after its index,
            // so the order of the stacks doesn't matter. Without an "n" the 0 stands in, and the
            // index is used when no item is found.
            const ItemData* item = ItemDatabase::Instance()[list[i]["n"].As<int>().value_or(0)];
            if (!item) Tell(way + "/" + ToText(i), list[i], lines);
            else if (!IsRefilled(*item)) Tell(way + "/" + item->Name(), list[i], lines);
        }
    } else lines.insert(way + ": " + value.ToJson());
}

// Each entity is compared only with those before it, so a pair that overlaps is told once.
void FindFaultsOfPlaces(Lines& faults) {
    std::vector<std::pair<EntityBase*, Place>> standing;
    for (EntityBase* entity : Property()) {
        if (auto* animal = dynamic_cast<EntityAnimal*>(entity)) {
            if (!YardOf(*animal)) faults.insert(Describe(*animal));
            continue;
        }
        if (Strolls(*entity)) continue;
        Place place(*entity);
        for (const auto& [other, taken] : standing)
            if (place.Overlaps(taken)) faults.insert(Format("{0} stands on {1}", Describe(*entity), Describe(*other)));
        // Added before the view is looked at, so that what is out of sight still takes its place.
        standing.emplace_back(entity, place);

        MapObject* view = entity->GetData<ComponentMapObjectData>()->GetMapObject();
        // What opens only at a later level isn't there yet.
        if (!view || !view->GetObject().IsActiveInScene() || Map::IsDragging()) continue;
        // Snapping has to leave the centre where it is; if it moves, the entity stood between the
        // grid's steps.
        if (!SamePosition(Map::SnapToNavGrid(place.centre, place.size, false), place.centre))
            faults.insert(Describe(*entity) + " is off the grid");
        // The map has to agree with the entity: each node under it must list its view and be of
        // the normal kind.
        for (Node* node : Map::Instance()->GetNodesInArea(Map::GetBoundingBox(view)))
            if (!node->Contains(*view, true) || node->Tags() != Node::Tag::Normal)
                faults.insert(Describe(*entity) + " doesn't hold plain ground");
    }
}

}

ProfileDictionary Profile() {
    ProfileDictionary profile;
    for (PlayerStoredBase* section : Player::Current()->Sections())
        if (section->CanSave()) {
            const JsonObject json = section->Serialize();
            // An empty section is kept as an empty text, which Told then passes over.
            profile[std::string(section->GetNameShort())] = json ? json.ToJson() : "";
        }
    return profile;
}

// The slash is added to the key so that a whole section such as "en" meets the pattern "en/".
// Sections whose text isn't an object, such as a bare number, are left out.
Lines Told(const ProfileDictionary& profile) {
    Lines lines;
    for (const auto& [key, text] : profile)
        if (text.starts_with('{') && !PassesWithTime(key + '/')) Tell(key, JsonObject::FromJson(text), lines);
    return lines;
}

// Empty stacks are skipped, so one that was used up equals one that was never there.
Lines Goods() {
    Lines lines{Format("level {0}", Player::Current()->Level())};
    for (const auto& storage : PlayerItems::Current()->Storages()) {
        for (const Item& stack : storage->GetItems())
            if (stack.Count() != 0 && !IsRefilled(*stack.Data()))
                lines.insert(Format("{0}: {1}", stack.Data()->Name(), stack.Count()));
    }
    return lines;
}

Lines Buildings() {
    Lines lines;
    for (EntityBase* entity : Property()) lines.insert(Describe(*entity));
    return lines;
}

Lines Work() {
    Lines lines;
    for (EntityBase* entity : Property()) {
        auto* queue = entity->GetData<ComponentJobQueueData>();
        // Trains come by themselves.
        if (!queue || dynamic_cast<EntityTouristController*>(entity)) continue;
        std::string line = Format("{0}: {1} places", Describe(*entity), queue->GetQueueSlots());
        // The ending time is told and not the time left, which would differ with every moment.
        for (const auto& job : queue->GetJobs())
            line += Format(", makes {0} until {1}", Describe(*job), job->endingTime);
        for (EntityDrop* product : queue->GetDrop()) line += ", has " + Describe(*product);
        lines.insert(line);
    }
    return lines;
}

// A timer of up to 1 counts as well, since such a job may end while the test is still loading.
bool IsAJobDue() {
    return std::ranges::any_of(Property(), [](EntityBase* entity) {
        auto* queue = entity->GetData<ComponentJobQueueData>();
        return queue && queue->GotJob() && queue->Timer() <= 1;
    });
}

// A site that is complete but can't be dragged yet.
bool IsATentOpening() {
    return PlayerEntities::Current()->GetEntity<EntityBuilder>([](EntityBuilder& site) {
        return site.IsComplete() && !site.GetData<ComponentMapObjectData>()->IsDraggable();
    });
}

bool IsLandCleared() {
    // What is cleared within the second that the load takes counts too.
    return std::ranges::any_of(AreaManager::Instance()->Areas(), [](const Area* area) {
        // With the clock at 100, finish times above 0 and up to 101 count. A 0 doesn't, and 102 is
        // too late.
        return area->UnlockFinishTime() > 0 && area->UnlockFinishTime() <= Clocks::Time() + 1;
    });
}

// A line of quests needs both room for another and a next one to give.
bool IsAQuestDue() {
    return std::ranges::any_of(QuestManager::Current()->AllQuests(),
                               [](const QuestList* line) { return line->HasRoom() && line->GetNext(); });
}

// Looks in two places: active quests that are complete, and pending rewards whose present stage is
// complete. Empty references are passed over in both.
bool IsARewardDue() {
    const auto isClaimed = [](const Ref<QuestActionsOrder>& quest) { return quest && quest->IsComplete; };
    if (std::ranges::any_of(QuestManager::Current()->ActiveQuests(), isClaimed)) return true;
    return std::ranges::any_of(QuestManager::Current()->GetRewardsPending(), [](const Ref<QuestActionsOrder>& quest) {
        const QuestActions* stage = quest ? quest->Active() : nullptr;
        return stage && stage->IsComplete();
    });
}

Lines Faults() {
    Lines faults;
    // Written as "not at least 0" because a count that is not a number fails every comparison, and
    // "less than 0" would let it through.
    for (const Item& stack : PlayerItems::Current()->GetItems([](const Item& stack) { return !(stack.Count() >= 0); }))
        faults.insert(Format("{0} of {1}", stack.Count(), stack.Data()->Name()));
    FindFaultsOfPlaces(faults);
    return faults;
}

}
