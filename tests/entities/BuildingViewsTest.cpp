/*
 * Checks how buildings show their state: a barn its fill and its enlargement, a star port its
 * running jobs. ShowKind defines an entity kind named "shown" with a real prefab, the game is
 * started, and the tests then change items or jobs and look at the parts and animator states of
 * the view. Time has to run in between, because the parts follow the game state with a delay. One
 * test leaves the view aside and checks what loading does to an overfull storage.
 */
#include "entities/producers/EntityBusiness.h"
#include "entities/producers/ProducerTest.h"
#include "entities/storages/StorageViewController.h"

namespace {

class BuildingViews : public ProducerTest {
protected:
    // Has to come before Start. A given queue begins with a comma, since it is placed behind the
    // MAP entry.
    void ShowKind(std::string_view prefab, std::string_view behaviour, std::string_view queue = "") {
        EntityKind("shown", Format(R"({ "behaviour": "{1}", "prefab": "{0}",
                                        "components": { "MAP": { "Size": [3, 2, 3] } {2} } })",
                                   prefab, behaviour, queue));
    }
    // Looked up anew at each call, so no reference to an older view is kept.
    static SceneObject& Part(std::string_view path) { return *Find("shown").ViewGameObject()->FindChild(path); }
    static bool Plays(std::string_view part, std::string_view state) {
        return Part(part).GetComponent<Animator>()->CurrentState().IsName(state);
    }
};

}

TEST_F(BuildingViews, AStorageShowsItsFillAndHopsWhenItIsEnlarged) {
    ShowKind("village/barn", "EntityBase");
    Start();
    Create("shown");
    auto& view = *Find("shown").GetViewComponent<StorageViewController>();
    EXPECT_EQ(view.Fill(), 0);
    EXPECT_FALSE(Part("body/whole/crateLeft").IsActive());
    Give("nail", 50);
    // The barn holds 100 at first, so 50 nails fill one half, enough for the left crate but not
    // for the top one.
    EXPECT_EQ(view.Fill(), 0.5f);
    RunFor(0.1);
    EXPECT_TRUE(Part("body/whole/crateLeft").IsActive() && !Part("body/whole/crateTop").IsActive());
    const int nail = ItemId("nail");
    EXPECT_EQ(AllocationsIn([=] { PlayerItems::ItemsUpdatedEventGlobal(Me(), nail, 1); }), 0u);

    Give("coins", 10);
    ItemStorage& barn = *Items().Storages().front();
    ASSERT_TRUE(barn.TryUpgrade());
    // The same 50 nails now lie in a storage for 150.
    EXPECT_FLOAT_EQ(view.Fill(), 1 / 3.f);
    RunFor(0.3);
    EXPECT_GT(Part("body/whole").LocalPosition().y, 0.1f);
}

TEST_F(BuildingViews, ALoadEnlargesOnlyAStorageThatIsFarTooFull) {
    StartPlayer(R"({ "parts": ["StorageChecker"] })");
    // Each call starts from the level that the previous one saved, so the counts have to rise.
    auto levelWith = [](double count) {
        Give("nail", count - Count("nail"));
        SaveAndReload();
        return Items().Storages().front()->StorageLevel();
    };
    // 119 in a storage for 100 is still accepted; from 120 on the load enlarges it.
    EXPECT_EQ(levelWith(119), 0);
    EXPECT_EQ(levelWith(120), 1);
    EXPECT_EQ(levelWith(200), 3);
    EXPECT_EQ(levelWith(1000), 3);
}

TEST_F(BuildingViews, TheSaucerWorksThroughTwoJobsInARowAndThenRests) {
    ShowKind("village/star_port", "EntityBusiness", Format(R"(, "JOB": { {0} })", Baking));
    Start();
    auto& port = Create<EntityBusiness>("shown");
    RunFor(0.1);
    EXPECT_TRUE(Plays("body/saucer", "off") && !Part("body/box").IsActive());

    port.StartJob(Good("tart")), port.StartJob(Good("tart"));
    RunFor(3.5);
    EXPECT_TRUE(Plays("body/saucer", "korob") && !Part("body/box").IsActive());
    // The flights in their order; the first returns at the end, which shows that the round
    // repeats. The box is carried throughout.
    for (const char* flight : {"right_down", "left_up", "right_up", "left_down", "right_down"}) {
        EXPECT_TRUE(RunUntil([&] { return Plays("body/saucer", flight); }, 7)) << flight;
        EXPECT_TRUE(Part("body/box").IsActive());
    }

    // The second begins while the first is still being cleared away.
    ASSERT_TRUE(RunUntil([&] { return QueueOf(port).GetJobs().size() == 1; }, 100));
    EXPECT_TRUE(RunUntil([&] { return Plays("body/saucer", "korob"); }, 1));
    for (int second = 0; second < 90; ++second) {
        RunFor(1);
        // Checked every second, so even a short rest between or during the jobs would be found.
        ASSERT_FALSE(Plays("body/saucer", "off") || Plays("body/saucer", "stay")) << second;
    }
    ASSERT_TRUE(RunUntil([&] { return port.GetDrop().size() == 2; }, 20));
    RunFor(7);
    EXPECT_TRUE(Plays("body/saucer", "off") && !Part("body/box").IsActive());
}
