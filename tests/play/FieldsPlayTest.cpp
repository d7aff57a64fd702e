#include "play/PlayTest.h"
#include "support/TestLessons.h"

namespace {

using FieldsPlay = PlayTest;

TEST_F(FieldsPlay, WhoOpensTheSeedsInsteadOfTakingTheBasketIsSentBackToTheWheat) {
    TestLessons::arePlayed = true;
    Launch();
    ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/next"); }, 10));
    Play("tap Guide/next\nwait 1\ntap Training/ok\nwait 2\ntap field:1\nwait 1.5");
    EXPECT_EQ(TextOf("Guide/line"), "Drag the basket to the marked wheat, and on over the rest.");
    Play("tap field:4\nwait 1.5");
    EXPECT_EQ(TextOf("Guide/line"), "Some wheat is left. Tap it!");
    Play("tap field:2\nwait 1.5");
    EXPECT_EQ(TextOf("Guide/line"), "Drag the basket to the marked wheat, and on over the rest.");
}

}
