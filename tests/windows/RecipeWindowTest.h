/*
 * Drives recipe windows by touch on an empty map: producers are placed, tapped, and fed by
 * dragging tiles over them. Start must come first, since it builds the map and the windows the
 * other helpers act on. Sweep presses a tile and leaves the pointer down, so a test can look at
 * the state in the middle of a gesture; Drop and LetGo end it. Tiles reads the current feed window
 * through a pointer it doesn't test, so one has to be open by then.
 */
#pragma once

#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/system/Input.h"
#include "entities/producers/EntityProducer.h"
#include "state/items/ItemData.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipeRow.h"
#include "windows/recipes/UIFeedBase.h"

// The village's kinds on an empty map, with the recipe windows, the dialog, and the game's own links.
class RecipeWindowTest : public MapObjectTest {
protected:
    using Names = std::vector<std::string>;

    // moreWindows is further JSON entries without a leading comma, because the comma already
    // stands before {0}.
    void Start(std::string_view moreWindows = "") {
        const std::string windows = Format(R"({ "use": "windows/Produce" }, { "use": "windows/Factory" },
            { "use": "windows/Dialog" }, {0})",
                                           moreWindows);
        StartOnMap(Format(R"({ "use": "services/Pricing" }, { "use": "services/Bubbles" }, {0},
            { "entityGUIManager": { "BehaviourLinks": [ { "Behaviour": "EntityFarm", "Type": "UIProduceInterface" },
                { "Behaviour": "EntityHouse", "Type": "UIProduceInterface" },
                { "Behaviour": "EntityProducer", "Type": "UIFactory" } ] } })",
                          TestInterface::Alone(windows, "", R"({ "use": "ui/FloatingMessage" })")));
        TestInterface::Settle();
    }

    static EntityProducer& Place(std::string_view kind, float x = 0, float z = 0) {
        return Create<EntityProducer>(kind, {x, 0, z});
    }
    static void TapOn(const EntityBase& entity) {
        // The camera moves first, so that the entity is on the screen when the touch lands.
        WorldTouches::LookAt(entity.Position());
        WorldTouches::Tap(entity.Position());
        RunFor(1);
    }

    // Takes a tile, or the basket for no item, and passes over these, and over what lies between.
    static void Sweep(std::string_view item, std::initializer_list<const EntityBase*> way) {
        // The stack of zero only turns the item's name into its Data; null asks for the basket.
        SceneObject* tile = UIFeedBase::GetItemObject(item.empty() ? nullptr : Stack(item, 0).Data(), false);
        ASSERT_TRUE(tile) << item;
        Input::Press(CenterOf(*tile));
        Frames(2);
        for (const EntityBase* entity : way) {
            Input::Move(WorldTouches::ScreenPoint(entity->Position()));
            // Without frames between the moves, the pointer would be at the last entity before the
            // game had seen the earlier ones.
            Frames(2);
        }
    }
    static void Drop(std::string_view item, std::initializer_list<const EntityBase*> way) {
        Sweep(item, way);
        LetGo();
    }
    static void LetGo() {
        Input::Release();
        RunFor(1);
    }

    static UIFeedBase* Window() { return UIFeedBase::CurrentFeedWindow(); }
    static bool Shown(std::string_view path) { return FindWidget(path) != nullptr; }
    // One that can't be dragged stands in brackets.
    static Names Tiles() {
        Names names;
        // A tile without an entry is the basket, so one that can't be dragged reads "(basket)".
        for (const DragItemPrefab* tile : Window()->RecipeItems().Tiles())
            names.push_back(Format(tile->Active() ? "{0}" : "({0})", tile->Entry() ? tile->Entry()->Name() : "basket"));
        return names;
    }
    static int JobsOf(const EntityProducer& producer) { return int(producer.Jobs()->GetJobs().size()); }
};
