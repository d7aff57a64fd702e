/*
 * Plays the field lesson with scripted taps and checks that a player who strays is led back to it.
 * SetUp must switch the lessons on before Launch, and it ends where the ripe wheat is waiting.
 */
#include "play/PlayTest.h"
#include "support/TestLessons.h"

namespace {

class FieldsPlay : public PlayTest {
protected:
    void SetUp() override {
        TestLessons::arePlayed = true;
        Launch();
        ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/next"); }, 10));
        Play("tap Guide/next\nwait 1\ntap Training/ok\nwait 2");
    }
};

TEST_F(FieldsPlay, WhoOpensTheSeedsInsteadOfTakingTheBasketIsSentBackToTheWheat) {
    for (const char* ripe : {"field:1", "field:2"}) {
        // Field 4 isn't one of the ripe ones, so this tap is the mistake that has to be undone.
        Play("tap field:4\nwait 1.5");
        EXPECT_FALSE(FindWidget("Produce/prompt")) << "he couldn't close it";
        EXPECT_EQ(TextOf("Guide/line"), "Some wheat is left. Tap it!");
        Play(Format("tap {0}\nwait 1.5", ripe));
        EXPECT_EQ(TextOf("Guide/line"), "Drag the basket to the marked wheat, and on over the rest.");
    }
}

TEST_F(FieldsPlay, WhoLooksAtWhatHeHasJustSownIsSentBackToTheBareSoil) {
    for (const char* ripe : {"field:1", "field:2", "field:3"})
        Play(Format("tap {0}\nwait 1\ndrag Produce/tile {0}\nwait 2", ripe));
    // Field 4 is sown and then tapped again, which would normally show its progress.
    Play("wait 1\ntap Training/ok\nwait 2\ntap field:4\nwait 1\ndrag Produce/wheat field:4\nwait 2\n"
         "tap field:4\nwait 1.5");
    EXPECT_FALSE(FindWidget("Progress/close")) << "he couldn't press it";
    EXPECT_EQ(TextOf("Guide/line"), "Now we sow again. Tap the bare soil!");
}

}
