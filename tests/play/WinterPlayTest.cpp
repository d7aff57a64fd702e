#include "engine/draw/SpriteRenderer.h"
#include "play/PlayTest.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "seasonal/entities/EntityComplexCollectable.h"
#include "seasonal/winter/EntityGrot.h"
#include "seasonal/winter/EntitySnowman.h"
#include "services/ads/AdMediation.h"
#include "state/entities/PlayerEntities.h"

namespace {

class WinterPlay : public PlayTest {
protected:
    template <class T> static T* The() { return PlayerEntities::Current()->GetEntity<T>(); }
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

TEST_F(WinterPlay, SantaDressesTheSnowmanAndTheCreatureIsFed) {
    Launch(14);
    AdMediation::Current = nullptr;
    RunFor(25);
    BringWhatSantaAsksFor();
    EXPECT_TRUE(Wears("nose"));
    EXPECT_FALSE(Wears("scarf"));

    LeaveFor(100);
    AdMediation::Current = nullptr;
    RunFor(25);
    EXPECT_TRUE(Wears("nose"));
    EXPECT_FALSE(Wears("scarf"));
    BringWhatSantaAsksFor();
    EXPECT_TRUE(Wears("scarf"));
    BringWhatSantaAsksFor();
    EXPECT_TRUE(Wears("leftSock") && Wears("rightSock"));
    TakeReward();

    for (int i = 0; i < 2; ++i) Play("look snowman\ntap snowman\nwait 2\ndrag Customer/needs @20,17\nwait 4");
    TakeReward();

    Play(R"(look snowdrift
            tap snowdrift
            drag Garbage/shovel snowdrift
            wait 10
            tap snowdrift
            drag Garbage/axe snowdrift
            wait 14)");
    EXPECT_FALSE(The<EntityComplexCollectable>()->GetEntityData().Name() == "snowdrift");
    TakeReward();

    const double potatoes = Count("potato"), cakes = Count("cake");
    for (int i = 0; i < 3; ++i)
        Play("look snow_creature\ntap snow_creature\nwait 2\ndrag FeedCreature/needs @20,17\nwait 10");
    EXPECT_EQ(Count("potato"), potatoes) << "it has spat them out";
    EXPECT_EQ(Count("cake"), cakes - 1);
    RunFor(5);
    TakeReward();
    EXPECT_TRUE(QuestManager::Current()->IsComplete(QuestDatabase::Instance()["hungry_creature"]));
    EXPECT_FALSE(The<EntityGrot>()->Quest());
}

TEST_F(WinterPlay, TheFallenGiantTakesThreeTools) {
    Launch(14);
    AdMediation::Current = nullptr;
    for (std::string_view tool : {"saw", "axe", "shovel"}) {
        Play(Format("look fallen_giant\ntap fallen_giant\ndrag Garbage/{0} fallen_giant\nwait 8", tool));
        if (tool == "axe") LeaveFor(10);
    }
    EXPECT_FALSE(PlayerEntities::Current()->GetEntity("fallen_giant"));
}

TEST_F(WinterPlay, AnInterstitialBringsTwoGemsOnce) {
    Launch(14);
    RunFor(25);
    Skip(4000);
    RunFor(2);
    const double before = Count("gems");
    Play("tap MainDisplay/shop\nwait 1\ntap Shop/close\nwait 2\ntap TestAds/card/close\nwait 2\nback\nwait 3");
    EXPECT_EQ(Count("gems"), before + 2);
}

}
