/*
 * Repairs run-down buildings by tapping through the whole course: paying in the dialog, speeding
 * up the work and unpacking the result. Coins, gems, materials and experience are compared with
 * what was there before. Whether a building is whole is read from its view on the map and not from
 * its saved state.
 */
#include "economy/experience/PlayerExperience.h"
#include "economy/production/ComponentJobQueue.h"
#include "play/PlayTest.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"

namespace {

class RepairPlay : public PlayTest {
protected:
    // A view without the picture counts as not whole, the same as one whose picture is switched
    // off. The kind itself must exist on the farm, because its entity is used straight away.
    static bool LooksWhole(std::string_view kind) {
        SceneObject* picture = PlayerEntities::Current()->GetEntity(kind)->ViewGameObject()->FindChild("body/picture");
        return picture && picture->IsActive();
    }
};

TEST_F(RepairPlay, TheTowerIsPaidWithAShortageBoughtSpedUpAndUnpacked) {
    Launch(8);
    EXPECT_TRUE(LooksWhole("gazebo") && LooksWhole("manor") && !LooksWhole("clock_tower"));
    EXPECT_EQ(ComponentJobQueue::Instance().GetProducer(Item::ExperienceID()), nullptr);
    // Leaves a single brick, so the tower can't be paid from stock. The second dialog then fills
    // the gap with gems, while the coins still fall by exactly 900.
    PlayerItems::Current()->RemoveItem(ItemDatabase::Instance()["brick"]->id, Count("brick") - 1);
    const double coins = Count("coins"), gems = Count("gems"), experience = Count("experience");

    Play("look clock_tower\ntap clock_tower\ntap Dialog/BlueButton\nwait 1\ntap Dialog/buttons\nwait 1");
    EXPECT_EQ(Count("coins"), coins - 900);
    EXPECT_EQ(Count("brick"), 0);
    EXPECT_LT(Count("gems"), gems);
    Play("tap Progress/one\nwait 1\ntap clock_tower\nwait 5");
    EXPECT_TRUE(LooksWhole("clock_tower"));
    EXPECT_EQ(Count("experience"), experience + 120);
}

TEST_F(RepairPlay, TheSecondGazeboCostsMoreThanTheFirst) {
    Launch(4);
    const double coins = Count("coins");
    Play("look gazebo\ntap gazebo\ntap Dialog/buttons\nwait 1");
    EXPECT_EQ(Count("coins"), coins - 50);
    Play("tap gazebo\ntap Progress/one\nwait 1\ntap gazebo\nwait 1");
    EXPECT_TRUE(LooksWhole("gazebo"));
    Play("look gazebo:2\ntap gazebo:2\ntap Dialog/buttons\nwait 1");
    // Both sums are measured from the start: 50 for the first gazebo and 150 for the two, so the
    // second costs 100.
    EXPECT_EQ(Count("coins"), coins - 150);
}

TEST_F(RepairPlay, TheManorTellsItsLevelAndOpensAtIt) {
    Launch(6);
    Play("look manor\ntap manor\nwait 0.5");
    EXPECT_EQ(TextOf("FloatingMessage/label"), "Manor\nReach level 7 first");
    EXPECT_FALSE(LooksWhole("manor"));
    // This experience lifts the farm from level 6 to the level 7 that the message named, and the
    // manor becomes whole without any repair being tapped.
    Play(Format("give experience {0}\nwait 5", PlayerExperience::MaxExp()));
    EXPECT_TRUE(FindWidget("LevelUp") && LooksWhole("manor"));
}

TEST_F(RepairPlay, TheMinesWheelTurnsOnceItIsRepairedAndOnlyWhileThereIsATool) {
    Launch(8);
    auto useUp = [](const char* tool) {
        PlayerItems::Current()->RemoveItem(ItemDatabase::Instance()[tool]->id, Count(tool));
    };
    // All three tools are used up before the repair, so that the wheel has nothing to turn for
    // once the mine is whole.
    for (const char* tool : {"pickaxe", "dynamite", "bomb"}) useUp(tool);
    Play("look mine\ntap mine\ntap Dialog/BlueButton\nwait 1\ntap mine\ntap Progress/one\nwait 1\ntap mine\nwait 5");
    ASSERT_TRUE(LooksWhole("mine"));
    SceneObject& view = *PlayerEntities::Current()->GetEntity("mine")->ViewGameObject();
    // The wheel is looked up anew for each reading, and the two are half a second apart. A wheel
    // at rest keeps exactly the same rotation, so a plain comparison is enough.
    auto turns = [&] {
        const Quaternion before = view.FindChild("body/picture/wheel")->LocalRotation();
        RunFor(0.5);
        return before != view.FindChild("body/picture/wheel")->LocalRotation();
    };
    EXPECT_FALSE(turns());
    Play("give pickaxe 1");
    EXPECT_TRUE(turns());
    // Taking the tool away again shows that the wheel follows the stock all the time, and doesn't
    // just start with the first tool.
    useUp("pickaxe");
    EXPECT_FALSE(turns());
}

}
