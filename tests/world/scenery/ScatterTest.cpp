/*
 * Checks that sprites are scattered over an area except for its clearings, and in the same places
 * whenever the same settings are built.
 */
#include "engine/draw/SpriteRenderer.h"
#include "engine/system/Random.h"
#include "support/GameTest.h"

class Scattering : public GameTest {
protected:
    // Four squares each way, of which the middle four are cleared.
    std::vector<Vector3> Places() {
        SceneObject& woods = Build(R"({ "scatter": { "area": [-4, -4, 8, 8], "spacing": 2,
            "clearings": [[-2, -2, 4, 4]], "sprites": ["oak", "fir"] } })");
        Frames();
        std::vector<Vector3> places;
        for (SpriteRenderer* picture : woods.GetComponentsBelow<SpriteRenderer>())
            places.push_back(picture->GetObject().Position());
        return places;
    }
};

TEST_F(Scattering, FillsTheAreaButForItsClearings) {
    std::vector<Vector3> places = Places();
    // The area's 16 squares lose 4 to the clearing.
    EXPECT_EQ(places.size(), 12u);
    for (Vector3 place : places)
        EXPECT_THAT(std::max(std::abs(place.x), std::abs(place.z)), testing::AllOf(testing::Gt(2), testing::Lt(4)));
}

TEST_F(Scattering, ChoosesTheSamePlacesInEveryRun) {
    std::vector<Vector3> first = Places();
    // A new seed for the shared generator must make no difference to the places.
    Random::Seed(77);
    EXPECT_EQ(Places(), first);
}
