/*
 * Checks that ground cover is laid over the map regions with its tag, whichever of the two is
 * built first.
 */
#include "engine/draw/SpriteRenderer.h"
#include "support/GameTest.h"

using GroundCovering = GameTest;

TEST_F(GroundCovering, LiesOnTheRegionsOfItsTagWhetherItStartsBeforeTheMapOrAfter) {
    const std::string cover = R"({ "groundCover": { "regionsOf": ["Sidewalk"], "sprite": "paving" } })";
    SceneObject& early = Build(cover);
    Build(R"({ "use": "world/Map", "map": { "size": [10, 10], "regions": [
        { "Rect": [1, 6, 3, 2], "Tags": "Sidewalk" }, { "Rect": [5, 0, 2, 10], "Tags": "Road" } ] } })");
    Frames();
    SceneObject& late = Build(cover);
    Frames();
    for (SceneObject* covering : {&early, &late}) {
        auto pieces = covering->GetComponentsBelow<SpriteRenderer>();
        ASSERT_EQ(pieces.size(), 1u);
        // Rects count from the map's corner at (-5, -5), so [1, 6, 3, 2] spans x -4 to -1 and z 1
        // to 3.
        EXPECT_TRUE(SamePosition(pieces[0]->WorldBounds()->Min(), {-4, 0, 1}));
        EXPECT_TRUE(SamePosition(pieces[0]->WorldBounds()->Max(), {-1, 0, 3}));
    }
}
