#include "entities/construction/FieldRows.h"
#include "play/PlayTest.h"
#include "state/entities/EntityBase.h"
#include "support/TestLessons.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

namespace {

using FieldsPlay = PlayTest;

TEST_F(FieldsPlay, AFieldThatIsDraggedBesideAnotherJoinsItsRow) {
    Launch(3);
    const Vector3 neighbour(8, 0, -13);
    EntityBase::Create(&Kind("field"), neighbour);
    EntityBase* dragged = EntityBase::Create(&Kind("field"), neighbour + Vector3(3, 0, 0));
    RunFor(0.5);
    auto& view = *dragged->GetData<ComponentMapObjectData>()->GetMapObject();
    const std::pair<Vector3, Vector3> places[] = {
        {{1, 0, 2}, {0, 0, 2}}, {{-1, 0, 2}, {0, 0, 2}}, {{0, 0, 2}, {0, 0, 2}}, {{2, 0, 1}, {2, 0, 0}},
        {{3, 0, 1}, {3, 0, 1}},  // he may leave a gap
    };
    for (const auto& [finger, place] : places) {
        SCOPED_TRACE(Format("{0}, {1}", finger.x, finger.z));
        EXPECT_LT(glm::distance(FieldRows::Join(view, neighbour + finger), neighbour + place), 0.01f);
    }
}

TEST_F(FieldsPlay, WhoOpensTheSeedsInsteadOfTakingTheBasketIsSentBackToTheWheat) {
    TestLessons::arePlayed = true;
    Launch();
    ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/next"); }, 10));
    Play("tap Guide/next\nwait 2\ntap field:1\nwait 1.5");
    EXPECT_EQ(TextOf("Guide/line"), "Drag the basket to the marked wheat, and on over the rest.");
    Play("tap field:4\nwait 1.5");
    EXPECT_EQ(TextOf("Guide/line"), "Some wheat is left. Tap it!");
    Play("tap field:2\nwait 1.5");
    EXPECT_EQ(TextOf("Guide/line"), "Drag the basket to the marked wheat, and on over the rest.");
}

}
