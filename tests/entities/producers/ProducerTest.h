/*
 * Gives the producer tests a small world of their own: a few items with known prices and pictures,
 * and a way to describe a producer from pieces of JSON. Kinds have to be described before Start,
 * which opens the map.
 */
#pragma once

#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "support/MapObjectTest.h"

// A map with bubbles and prices, and none of the village's kinds. Rye and oats are seeds.
class ProducerTest : public MapObjectTest {
protected:
    ProducerTest() {
        // Hides the shipped entity tables, so lookups by kind find only what a test describes.
        HideData("tables/entities");
        for (const char* seed : {"rye", "oats"})
            ItemKind(seed, "crops", R"("TagMask": "Seeds", "BasicPrice": 2, "icon": "wheat")");
        ItemKind("loaf", "goods", R"("TagMask": "Product", "icon": "bread")");
        ItemKind("tart", "goods", R"("TagMask": "Product", "icon": "cake")");
        ItemKind("nail");
    }

    // Of 2 × 2 cells. The queue's and the view's members are written as in their files.
    void Producer(std::string_view path, std::string_view behaviour, std::string_view queue,
                  std::string_view view = "") {
        // The queue and view texts are bare members without outer braces, but the behaviour is a
        // whole JSON value: a quoted name or an object.
        EntityKind(path, Format(R"({ "behaviour": {0}, "prefab": { "parts": ["MapObject"], {2} },
                                     "components": { "MAP": { "Size": [2, 2, 2] }, "JOB": { {1} } } })",
                                behaviour, queue, view));
    }
    void Start() { StartOnMap(R"({ "use": "services/Bubbles" }, { "parts": ["GamePricing"] })"); }

    // The tart has no components, so it can be baked from an empty storage.
    static constexpr std::string_view Baking = R"("queueSlotsBasic": 2, "queueSlotsMax": 4, "RecipeList": [
        { "Item": "loaf", "Components": { "rye": 2 }, "Time": 100 }, { "Item": "tart", "Time": 100 } ])";

    static ComponentJobQueueData& QueueOf(const EntityBase& entity) { return *entity.GetData<ComponentJobQueueData>(); }
    static ItemData* Good(std::string_view name) { return Stack(name, 1).Data(); }
    static Animator& AnimatorOf(const EntityBase& entity) { return *entity.GetViewComponentInChildren<Animator>(); }
};
