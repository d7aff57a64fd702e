/*
 * Tests the windows from which a tool, fertilizer or the basket is dragged over things on the
 * farm, to clear, revive, harvest or rub them clean. A sweep begins with TapOn, which opens the
 * window; Take presses a tile and draws the finger away, PassOver or Touch lead it over the
 * things, and LetGo lifts it. Fruit is taken during the passes, while clearing and its payment
 * follow the release. Input keeps the finger between these calls, so their order matters. If
 * something is missing, NoteAskedTools records what the game wants to be paid for, and Accept
 * agrees to it.
 */
#include "PlayTest.h"

#include "camera/GameCamera.h"
#include "camera/GroundGeometry.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/system/Input.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/collectables/SwipeCleanTarget.h"
#include "entities/producers/TableItem.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipeRow.h"
#include "windows/recipes/UIFeedBase.h"

using testing::ElementsAre;
using testing::IsEmpty;
using TestInterface::OpenWindows;

namespace {

std::vector<std::string> askedTools;
// Hears each request for payment and keeps it as count and name, such as "3 axe". The callbacks
// are left alone, since the dialog does the paying.
void NoteAskedTools(const ItemList& missing, Callback<>, Callback<>, const Item&) {
    for (const Item& tool : missing) askedTools.push_back(Format("{0} {1}", tool.Count(), tool.Data()->Name()));
}

class ToolWindows : public PlayTest {
protected:
    using Things = std::vector<Ref<EntityCollectable>>;

    void Begin() {
        Launch(6);
        Payment::OnConfirmationRequested.Add<&NoteAskedTools>();
    }
    static void SetStock(std::string_view item, double count) {
        PlayerItems::Current()->GetItem(ItemData::FindAsset(item)->id).SetCount(count);
    }
    // In a row on free ground.
    static Things Lay(std::initializer_list<std::string_view> kinds) {
        Things row;
        for (std::string_view kind : kinds) {
            // The first thing stands at x = 6 and the others follow 1.5 apart, so five of them
            // reach x = 12.
            const Vector3 place(6 + 1.5f * float(row.size()), 0, -12.5f);
            row.push_back(dynamic_cast<EntityCollectable*>(EntityBase::Create(&Kind(kind), place)));
        }
        RunFor(0.2);
        return row;
    }
    static EntityPlant& Plant(EntityCollectable* thing) { return dynamic_cast<EntityPlant&>(*thing); }
    static EntityPlant& Bush() { return *PlayerEntities::Current()->GetEntity<EntityPlant>(); }
    // A Ref becomes null when its entity is destroyed, so this counts those that are left.
    static int Standing(const Things& things) { return int(things.size()) - int(std::ranges::count(things, nullptr)); }

    // The basket for no item.
    static void Take(std::string_view item) {
        SceneObject* tile = UIFeedBase::GetItemObject(item.empty() ? nullptr : ItemData::FindAsset(item), false);
        // Without this a missing tile would be dereferenced below; the exception names it instead.
        if (!tile) throw std::runtime_error(Format("There is no tile \"{0}\"", item));
        Input::Press(CenterOf(*tile));
        // The press needs its frames before the finger moves on, so that the tile is taken up
        // first.
        Frames(2);
        Leave();
    }
    // To its right, so that the way from the sheet misses it.
    static void Leave() { Input::Move({1300, 450}), Frames(2); }
    static void Touch(Vector3 point) { Input::Move(WorldTouches::ScreenPoint(point)), Frames(2); }
    static void PassOver(const EntityBase& entity) { Touch(entity.Position() + Vector3(0, 0.1f, 0)); }
    static void LetGo() { Input::Release(), RunFor(1); }
    // The first thing of the way is tapped to open the window and then passed over like the rest,
    // so the way must not be empty.
    void SweepOver(std::string_view item, const Things& way) {
        TapOn(*way.front());
        Take(item);
        for (const EntityBase* thing : way) PassOver(*thing);
        LetGo();
    }
    // The five seconds let the paid work play out before a test looks at the result.
    static void Accept() { Play("tap Dialog/buttons\nwait 5"); }
};

}

TEST_F(ToolWindows, TheAxesThatASweepLacksArePaidAtOnceOrLeaveTheirStumps) {
    Begin();
    const Things stumps = Lay({"stump", "stump", "stump", "stump", "stump"});
    SetStock("axe", 2);
    TapOn(*stumps[0]);
    Take("axe");
    PassOver(*stumps[1]);
    EXPECT_EQ(Count("axe"), 2) << "it counts from the tapped one on";
    // A butterfly may come just then.
    auto fewFrames = [] { Frames(5); };
    // The least of three runs counts, so one disturbed run doesn't fail the test.
    EXPECT_EQ(std::min({AllocationsIn(fewFrames), AllocationsIn(fewFrames), AllocationsIn(fewFrames)}), 0u);
    for (const EntityBase* stump : stumps) PassOver(*stump);
    LetGo();
    // Five stumps less two axes. Closing the dialog declines the three, but the two axes at hand
    // are still used, which leaves three stumps.
    EXPECT_THAT(askedTools, ElementsAre("3 axe"));
    Play("tap Dialog/close\nwait 5");
    EXPECT_EQ(Standing(stumps), 3);
    EXPECT_FALSE(FindWidget("StartBubble"));
    EXPECT_THAT(OpenWindows(), IsEmpty());

    const double gems = Count("gems");
    SweepOver("axe", {stumps[2], stumps[3], stumps[4]});
    Accept();
    EXPECT_EQ(Standing(stumps), 0);
    EXPECT_EQ(Count("axe"), 0);
    EXPECT_LT(Count("gems"), gems);
}

TEST_F(ToolWindows, AStumpThatHasGoneStopsTheClearingAndThePaidAxesComeBack) {
    Begin();
    const Things stumps = Lay({"stump", "stump", "stump"});
    SetStock("axe", 0);
    SweepOver("axe", stumps);
    // It goes while the dialog waits, so three axes are paid for and the second has no target any
    // more. The first stump is cleared, the work stops at the gap, and 3 - 1 = 2 axes come back.
    stumps[1]->DestroySelf();
    Accept();
    EXPECT_FALSE(stumps[0]);
    EXPECT_TRUE(stumps[2]);
    EXPECT_EQ(Count("axe"), 2);
}

TEST_F(ToolWindows, AToolClearsItsOwnKindsAndTheMultitoolAllButNothingOnLandForSale) {
    Begin();
    const Things things = Lay({"stump", "fallen_log", "stump"});
    SweepOver("axe", {things[0], things[1]});
    RunFor(4);
    // The axe took the stump and left the log.
    EXPECT_EQ(Standing(things), 2);

    const Ref<EntityBase> beyond = PlayerEntities::Current()->GetEntity<EntityBase>(
        [](EntityBase& entity) { return glm::distance(entity.Position(), Vector3(15.5f, 0, -12.5f)) < 0.1f; });
    ASSERT_TRUE(beyond);
    // The log is tapped, because the first stump is gone by now.
    TapOn(*things[1]);
    Take("multitool");
    PassOver(*things[1]);
    PassOver(*things[2]);
    Touch({13, 0, -16});  // around a tree
    PassOver(*beyond);
    LetGo();
    RunFor(4);
    EXPECT_EQ(Standing(things), 0);
    EXPECT_TRUE(beyond);
    EXPECT_EQ(Count("multitool"), 1);
}

TEST_F(ToolWindows, AWindowThatNeedsAQuestTellsSo) {
    // Has to come before Begin, so that the game launches with a window that requires a quest.
    // None asks for it here, so a message appears in its place.
    Data("templates/windows/Garbage.json", R"({ "use": "recipes/Sheet", "parts": [
        { "is": "UIGarbageInterface", "IsQuestRequired": true, "OnBlockedMessage": "clearing_no_tool" } ] })");
    Begin();
    TapOn(*Lay({"stump"})[0]);
    EXPECT_THAT(OpenWindows(), IsEmpty());
    EXPECT_TRUE(SoaringText::Instance()->IsActive());
}

TEST_F(ToolWindows, TheStatueIsRubbedCleanForOneShovel) {
    Begin();
    const Ref<EntityBase> statue = PlayerEntities::Current()->GetEntity("overgrown_statue");
    std::vector<Vector3> ivy;
    // The places are copied beforehand, so that they can be used whatever becomes of the parts
    // while they are rubbed.
    for (const CleanableTarget& part : statue->GetViewComponent<SwipeCleanTarget>()->Targets())
        ivy.push_back(part.GetGameObject()->Position());
    SetStock("shovel", 2);
    TapOn(*statue);
    Take("shovel");
    Touch(ivy.front());
    EXPECT_TRUE(statue);
    // A tuft is cleared by three swipes, as the next test counts, so three rounds suffice for all.
    // They cost one shovel together, and a clean statue takes the overgrown one's place.
    for (int round = 0; round < 3; ++round)
        for (Vector3 part : ivy) Touch(part);
    EXPECT_THAT(OpenWindows(), IsEmpty()) << "under the finger";
    LetGo();
    EXPECT_FALSE(statue);
    EXPECT_EQ(PlayerEntities::Current()->CountOf(&Kind("statue")), 1);
    EXPECT_EQ(Count("shovel"), 1);
}

TEST_F(ToolWindows, AFingerThatStaysOnATuftOfIvyCountsOnce) {
    Begin();
    const Ref<EntityBase> statue = PlayerEntities::Current()->GetEntity("overgrown_statue");
    Play("turn\nwait 1\nzoom 1\nlook overgrown_statue\nwait 1\ntap overgrown_statue\nwait 1");
    const CleanableTarget& ivy = statue->GetViewComponent<SwipeCleanTarget>()->Targets()[3];
    const Vector2 middle = WorldTouches::ScreenPoint(ivy.GetGameObject()->Position());
    Take("shovel");
    auto moveTo = [&](float x) {
        Input::Move(middle + Vector2(x, 0));
        Frames(2);
    };
    // The finger comes from 200 pixels away and then goes to and fro within 15 of the middle. As
    // it doesn't leave the tuft meanwhile, numswap grows by one in a round.
    for (int swipes = 1; swipes <= 3; ++swipes) {
        moveTo(200);
        for (float x : {15, -15, 15}) moveTo(x);
        EXPECT_EQ(ivy.numswap, swipes);
    }
    EXPECT_TRUE(ivy.IsCleared());
}

TEST_F(ToolWindows, TheThirdAttemptAtRubbingPassesAndAMissingMultitoolIsAskedFor) {
    Begin();
    const Ref<EntityBase> statue = PlayerEntities::Current()->GetEntity("overgrown_statue");
    SetStock("shovel", 0);
    SetStock("multitool", 0);
    TapOn(*statue);
    // Asks the window anew at each call, since the tile changes while the window stays open: one
    // shovel given is enough to make it active.
    auto offersShovel = [] { return UIFeedBase::CurrentFeedWindow()->RecipeItems().Tiles().at(0)->Active(); };
    EXPECT_FALSE(offersShovel());
    Play("give shovel 1\nwait 0.1");
    EXPECT_TRUE(offersShovel());
    // Two attempts that rub nothing. The lost finger below is not counted, so the last Take makes
    // the third, which passes without any rubbing and asks for the missing multitool.
    for (int attempt = 0; attempt < 2; ++attempt) Take("multitool"), LetGo();
    Take("multitool");
    Input::LoseFingers();
    RunFor(1);
    EXPECT_THAT(askedTools, IsEmpty()) << "a lost finger is no attempt";
    EXPECT_THAT(OpenWindows(), ElementsAre("UIGarbageInterface"));
    Take("multitool");
    LetGo();
    EXPECT_THAT(askedTools, ElementsAre("1 multitool"));
    Accept();
    EXPECT_FALSE(statue);
}

TEST_F(ToolWindows, TheBasketTakesAFruitWithEachPassAndFirstTheOneUnderIt) {
    Begin();
    Lay({"blueberry_bush"});
    TapOn(Bush());
    EXPECT_THAT(OpenWindows(), ElementsAre("UIProgressInterface"));
    // Longer than the bush's job of five minutes, so its fruit is ripe.
    Skip(400);
    RunFor(1.1);
    SetStock("blueberry", 0);
    TableItem& third = *Bush().ViewGameObject()->GetComponentsBelow<TableItem>().at(2);
    WorldTouches::Tap(third.GetObject().Position());
    RunFor(1);
    Take("");
    // The map moves, so that no leaves come under the finger before.
    const Vector3 fruit = GroundGeometry::PointScreen2World(WorldTouches::ScreenPoint(third.GetObject().Position()));
    // Shifts the view by the way from the finger's ground point to the fruit. If the fruit lies 2
    // to the left of it, the view moves 2 to the left, and the fruit comes to lie under the
    // resting finger.
    GameCamera::Instance()->ShowInstant(GameCamera::PointCamera() + fruit - GroundGeometry::PointMouse());
    Frames(2);
    EXPECT_FALSE(third.Drop());
    RunFor(1);
    // Once the fruit has flown and its indicator has left. Passers-by greet each other all the time, so only a few
    // frames in a row are quiet.
    EXPECT_TRUE(RunUntil([] { return AllocationsIn([] { Frames(10); }) == 0; }, 8));
    WorldTouches::LookAt(Bush().Position());
    PassOver(Bush());
    Leave();
    EXPECT_EQ(Count("blueberry"), 1);
    RunFor(0.5);
    PassOver(Bush());
    EXPECT_EQ(Count("blueberry"), 2);
}

TEST_F(ToolWindows, APlantIsHarvestedToDeathAndBearsAgainWithFertilizer) {
    Begin();
    Lay({"blueberry_bush"});
    SetStock("blueberry", 0);
    // A bush has four lives with four fruits each, hence the 16 berries below. The finger leaves
    // after each fruit, because a new one takes a new pass.
    for (int life = 0; life < 4; ++life) {
        Skip(400);
        RunFor(1.1);
        TapOn(Bush());
        Take("");
        for (int fruit = 0; fruit < 4; ++fruit) PassOver(Bush()), Leave(), RunFor(0.55);
        LetGo();
    }
    EXPECT_EQ(Count("blueberry"), 16);
    ASSERT_TRUE(Bush().IsDead());
    SweepOver("fertilizer", {&Bush()});
    EXPECT_EQ(Count("fertilizer"), 2);
    // The revived bush also grows while the game is left, and 400 seconds exceed its job.
    LeaveFor(400);
    RunFor(1.1);
    EXPECT_TRUE(Bush().GotDrop());
}

TEST_F(ToolWindows, WhatDeadPlantsLackIsPricedByTheDraggedTile) {
    Begin();
    const Things plants = Lay({"blueberry_bush", "blueberry_bush", "blueberry_bush"});
    for (EntityCollectable* plant : plants) plant->ForceLivesRemove();
    for (std::string_view item : {"axe", "multitool", "fertilizer"}) {
        SetStock(item, 0);
        SweepOver(item, plants);
        // After the fertilizer the dialog stays open, as it is accepted further down.
        if (item != "fertilizer") Tidy();
    }
    EXPECT_THAT(askedTools, ElementsAre("3 axe", "3 multitool", "3 fertilizer"));

    // Unlike a stump that has gone, the missing plant doesn't stop the work: the other two revive,
    // and one of the three paid fertilizers comes back.
    plants[0]->DestroySelf();
    Accept();
    EXPECT_FALSE(Plant(plants[1]).IsDead() || Plant(plants[2]).IsDead());
    EXPECT_EQ(Count("fertilizer"), 1);

    // Now one plant is dead and the other alive. The axe passes over both and fells the dead one.
    plants[1]->ForceLivesRemove();
    SweepOver("axe", {plants[1], plants[2]});
    Accept();
    EXPECT_FALSE(plants[1]);
    EXPECT_TRUE(plants[2]) << "it lives";
}
