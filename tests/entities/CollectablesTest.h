/*
 * Sets up the data for tests about things that are cleared off the map, and finds those things
 * again afterwards. A test first defines its kinds with Collectable, then starts the game on a map
 * made of Placed and further pieces of JSON, and reaches what was placed through Number, by its
 * position in the row.
 */
#pragma once

#include "entities/collectables/EntityCollectable.h"
#include "support/MapObjectTest.h"

// A map with the tools "axe" (from level 3) and "saw", of which only the axe has an animation.
class CollectablesTest : public MapObjectTest {
protected:
    using enum CollectResult;
    static constexpr std::string_view toolAnimations = R"({ "entityCollectableAnimations": { "Animations": [
        { "Data": "saw" }, { "Data": "axe", "Prefab": "test/Axe" } ] } },)";
    // The closing comma lets more members follow. It also stays when none do, so the data relies
    // on a trailing comma being accepted.
    static constexpr std::string_view dropsTimber = R"("DroppedItems": [ { "item": "timber", "count": 2 } ],)";

    CollectablesTest() {
        ItemKind("axe", "goods", R"("Level": 3)");
        ItemKind("saw");
        Data("templates/test/Axe.json",
             R"({ "animator": { "controller": { "states": { "chop": { "clip": { "length": 4 } } } } } })");
    }

    // A kind of one cell that needs the axe, unless the members say otherwise.
    void Collectable(std::string_view name, std::string_view behaviour, std::string_view members,
                     std::string_view components = "", std::string_view view = "") {
        // A plain text search: naming itemRequired in the members, even as null, keeps the axe
        // from being added.
        const bool namesTool = members.find("itemRequired") != members.npos;
        EntityKind(name, Format(R"({ "icon": "timber", "behaviour": { "is": "{0}", {1} {2} },
            "components": { "MAP": { "Size": [1, 1, 1] }, {3} },
            "prefab": { "use": "world/Standing", "set": { "picture/SpriteRenderer.sprite": "timber" }, {4} } })",
                                behaviour, namesTool ? "" : R"("itemRequired": "axe",)", members, components, view));
    }

    // In a row, numbered from 1.
    static std::string Placed(std::vector<std::string_view> kinds) {
        std::string list;
        for (int number = 0; std::string_view kind : kinds) {
            ++number;
            list += Format(R"({ "number": {0}, "kind": "{1}", "Position": [{0}.5, 0, 0.5] },)", number, kind);
        }
        return Format(R"({ "entityPlacements": { "placements": [ {0} ] } },)", list);
    }
    // Null once the entity is gone, and also for one that isn't an EntityCollectable, such as a
    // building.
    static EntityCollectable* Number(int number) {
        return dynamic_cast<EntityCollectable*>(Entities().GetEntityByID(EntityIDs::Authored(number)));
    }
};
