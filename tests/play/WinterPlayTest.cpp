/*
 * Plays the winter quests from start to end with scripts, leaving the farm between steps to see
 * that progress outlasts an absence. Each stage needs the one before it: the snowman is dressed
 * and then served, the snowdrift is cleared, and the creature is fed last. A second test clears
 * the fallen giant with one tool after another.
 */
#include "camera/GameCamera.h"
#include "engine/draw/SpriteRenderer.h"
#include "play/PlayTest.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "seasonal/winter/EntityGrot.h"
#include "seasonal/winter/EntitySnowman.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTouristController.h"

namespace {

class WinterPlay : public PlayTest {
protected:
    // Inside this class the name hides any other The, and finds an entity by its type instead of
    // by name.
    template <class T> static T* The() { return PlayerEntities::Current()->GetEntity<T>(); }
    // The first sprite whose object bears the name decides, and a piece that isn't found counts as
    // not worn.
    static bool Wears(std::string_view piece) {
        for (auto* part : The<EntitySnowman>()->ViewGameObject()->GetComponentsBelow<SpriteRenderer>(true))
            if (part->GetObject().Name() == piece) return part->IsEnabled();
        return false;
    }
    static void BringWhatSantaAsksFor() {
        Play("look snowman\ntap snowman\nwait 3\ndrag Customer/needs @5,-4\nwait 3");
    }
    static void TakeReward() { Play("tap quests/Button\nwait 1\ntap Quest/take\nwait 6"); }
};

// He leaves in the middle of each quest.
TEST_F(WinterPlay, SantaDressesTheSnowmanAndTheCreatureIsFed) {
    // Has to come before Launch. The one group left holds the four quests in the order in which
    // the test plays them.
    Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true, "QuestGroups": [
        { "Key": "winter", "UseQuestPending": false,
          "quests": ["bare_snowman", "snowman_wishes", "snoring_drift", "hungry_creature"] } ] } })");
    Launch(14);
    const auto& spots = The<EntityTouristController>()->Spots();
    // Exactly one snowman must be known at his spot, so a double entry fails as well.
    const auto isHis = [](const auto& spot) { return spot.Data == &Kind("snowman") && spot.Existing.size() == 1; };
    EXPECT_TRUE(std::ranges::any_of(spots, isHis)) << "tourists stroll to him";
    // One round brings the nose alone. The scarf and both socks take the two further rounds below.
    BringWhatSantaAsksFor();
    LeaveFor(100);
    EXPECT_TRUE(Wears("nose"));
    EXPECT_FALSE(Wears("scarf"));
    BringWhatSantaAsksFor();
    BringWhatSantaAsksFor();
    EXPECT_TRUE(Wears("scarf") && Wears("leftSock") && Wears("rightSock"));
    TakeReward();

    const std::string_view serve = "look snowman\ntap snowman\nwait 2\ndrag Customer/needs @20,17\nwait 4";
    Play(serve);
    LeaveFor(100);
    Play(serve);
    TakeReward();

    Play("look snowdrift\ntap snowdrift\ndrag Garbage/shovel snowdrift\nwait 6");
    LeaveFor(100);
    Play("look snowdrift\ntap snowdrift\ndrag Garbage/axe snowdrift\nwait 14");
    EXPECT_FALSE(PlayerEntities::Current()->GetEntity("snowdrift"));
    TakeReward();

    // Noted before the first feeding, as the checks below compare against these counts.
    const double potatoes = Count("potato"), cakes = Count("cake"), coins = Count("coins");
    const std::string feed = "look snow_creature\ntap snow_creature\nwait 2\ndrag FeedCreature/needs @20,17\n";
    Play(feed + "wait 1");
    LeaveFor(100);
    Play(feed + "wait 3");
    LeaveFor(100);
    EXPECT_EQ(Count("potato"), potatoes) << "it spits them out, also when nobody is there to see";
    EXPECT_EQ(Count("coins"), coins + 220);
    // Taken before the last feeding, after which the camera must be back within 0.01 of it.
    const float zoom = GameCamera::Instance()->GetZoom();
    Play(feed + "wait 16");
    EXPECT_NEAR(GameCamera::Instance()->GetZoom(), zoom, 0.01f);
    EXPECT_EQ(Count("cake"), cakes - 1);
    TakeReward();
    EXPECT_EQ(TextOf("Guide/line"), Language::Get("winter_over"));
    EXPECT_TRUE(QuestManager::Current()->IsComplete(QuestDatabase::Instance()["hungry_creature"]));
    EXPECT_FALSE(The<EntityGrot>()->Quest());
}

TEST_F(WinterPlay, TheFallenGiantTakesThreeTools) {
    Launch(14);
    for (std::string_view tool : {"saw", "axe", "shovel"}) {
        Play("look fallen_giant");
        // Taps up to three times, and stops as soon as the tool window is open.
        for (int taps = 0; taps < 3 && !FindWidget("Garbage"); ++taps)
            Play("tap fallen_giant\nwait 0.5");  // or a butterfly
        Play(Format("drag Garbage/{0} fallen_giant\nwait 8", tool));
        if (tool == "axe") LeaveFor(10);
    }
    EXPECT_FALSE(PlayerEntities::Current()->GetEntity("fallen_giant"));
}

}
