/*
 * Checks two kinds of view that react to work: a producer's parts, which follow its job queue, and
 * a vehicle's sprite, which changes material between travelling and standing. Both are built from
 * small JSON prefabs made for the test, and each is compared before, during and after the activity
 * to show that it returns to its first state.
 */
#include "TouristsTest.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "town/vehicles/VehicleMaterialSwapper.h"

namespace {

// A producer whose view has all the parts that follow its work.
TEST_F(TouristsTest, AnEntertainersViewFollowsItsQueue) {
    // The lamp is on while a job runs, and the sign the other way round through DisableOnJob. The
    // animator starts with "on" false, so a true value must come from the controller.
    EntityKind("circus", R"({ "behaviour": "EntityProducer", "components": { "MAP": { "Size": [2, 2, 2] },
        "JOB": { "queueSlotsBasic": 1, "queueSlotsMax": 1 } }, "prefab": { "use": "village/Building",
        "attractionViewController": { "anim": "#body" },
        "children": [
            { "name": "body", "animator": { "controller": { "parameters": { "on": false }, "states": { "Rest": null } } } },
            { "name": "lamp" }, { "name": "sign" },
            { "viewEnableOnJob": { "ActivationList": ["#lamp"] } },
            { "viewEnableOnJob": { "ActivationList": ["#sign"], "DisableOnJob": true } } ] } })");
    StartTrains();
    EntityBase& circus = Create("circus", {0, 0, -8});
    // Finds the parts anew on each call and packs their states into one string, so a single
    // comparison covers all three.
    auto look = [&] {
        SceneObject& view = *circus.ViewGameObject();
        return Format("{0} {1} {2}", view.FindChild("body")->GetComponent<Animator>()->GetBool("on"),
                      view.FindChild("lamp")->IsActive(), view.FindChild("sign")->IsActive());
    };
    std::string rests = look();
    circus.GetData<ComponentJobQueueData>()->AddJob(10, ItemId("plum"), 1);
    std::string works = look();
    // The expected text goes through the same Format, so the test does not depend on how a bool is
    // written.
    EXPECT_EQ(rests, Format("{0} {1} {2}", false, false, true));
    EXPECT_EQ(works, Format("{0} {1} {2}", true, true, false));
    // Eleven goes past the job's length of 10, after which the view must look as it did at rest.
    Skip(11);
    RunFor(1);
    EXPECT_EQ(look(), rests);
}

TEST_F(TouristsTest, AVehiclesPicturesChangeTheirMaterialWhileItTravels) {
    auto& swapper = Build<VehicleMaterialSwapper>(R"({ "parts": [ "SpriteRenderer",
        { "is": "VehicleMaterialSwapper", "MaterialMoving": "UIPostDraw", "MaterialIdle": "GrayscalePost",
          "Renderers": ["#"] } ] })");
    auto& picture = *swapper.GetComponent<SpriteRenderer>();
    Vehicle::PathData path(std::vector<Vector3>{{}, {1, 0, 0}}, true);
    swapper.PathBegin(path);
    // Materials are compared by address: the second journey must bring back the very same shared
    // material, not an equal copy.
    Material* moving = &picture.SharedMaterial();
    swapper.PathDone(path);
    EXPECT_NE(&picture.SharedMaterial(), moving);
    swapper.PathBegin(path);
    EXPECT_EQ(&picture.SharedMaterial(), moving);
}

}
