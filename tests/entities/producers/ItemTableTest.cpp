/*
 * Checks how finished products are laid out on a producer's icons and claimed from them, and how
 * the animated variant shows them as states instead. Most tests call Lay first, which builds an
 * oven with three icons and keeps its controller and queue. They then change the queue directly
 * and read the icons back as a line of sprite names. The last two tests build kinds of their own
 * and leave those members empty.
 */
#include "ProducerTest.h"
#include "camera/GameCamera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/BoxCollider.h"
#include "entities/producers/ItemTableController.h"

namespace {

class ItemTable : public ProducerTest {
protected:
    // Of three icons.
    void Lay(std::string_view members) {
        // The members go straight into the controller's JSON object, so an empty string gives one
        // with its defaults. The kind has to be described before Start.
        Producer("oven", R"("EntityProducer")", Baking,
                 Format(R"("itemTableController": { {0} }, "children": [
            { "parts": ["TableItem"] }, { "parts": ["TableItem"] }, { "parts": ["TableItem"] } ])",
                        members));
        Start();
        table = Create("oven").GetViewComponent<ItemTableController>();
        queue = table->Data();
    }

    // Gives one word and a space for each icon, with "-" for a hidden one. The words are sprite
    // names and not item names: loaf shows as "bread", tart as "cake" and rye as "wheat".
    std::string Pictures() const {
        std::string names;
        for (TableItem* icon : table->Icons())
            names +=
                (icon->GetObject().IsActive() ? icon->GetComponent<SpriteRenderer>()->GetSprite()->Name() : "-") + " ";
        return names;
    }
    TableItem& Icon(size_t index) const { return *table->Icons()[index]; }

    Ref<ItemTableController> table;
    Ref<ComponentJobQueueData> queue;
};

TEST_F(ItemTable, IconsKeepTheirProductsWhileOthersMoveUp) {
    Lay("");
    EXPECT_EQ(Pictures(), "- - - ");
    // Four stacks for three icons: the rye has to wait until one is free.
    queue->SetDrop({Stack("loaf", 2), Stack("tart", 1), Stack("loaf", 1), Stack("rye", 1)});
    EXPECT_EQ(Pictures(), "bread cake bread ");
    EXPECT_TRUE(Icon(0).TryClaim());
    EXPECT_EQ(Count("loaf"), 2);
    // The rye takes the icon that was emptied. The cake and the second bread stay where they are,
    // so nothing shifts under the player's finger.
    EXPECT_EQ(Pictures(), "wheat cake bread ");
    queue->ClaimDropAll({.onlyAll = true});
    EXPECT_EQ(Pictures(), "- - - ");
}

TEST_F(ItemTable, ASplitProductIsClaimedIconByIconWhileThereIsRoom) {
    Lay(R"("SplitDrop": true, "CustomProductionSprite": "apple")");
    // Leaves room for a single loaf in the storage.
    Give("nail", 99);
    queue->SetDrop({Stack("loaf", 3)});
    // The stack of three is spread over the icons one by one, so claiming the middle one takes one
    // loaf and empties that icon alone.
    EXPECT_TRUE(Icon(1).TryClaim());
    EXPECT_EQ(Pictures(), "apple - apple ");
    EXPECT_FALSE(Icon(0).TryClaim());
    // A refused claim must leave the icon tied to the drop that is still in the queue.
    EXPECT_EQ(Icon(0).Drop(), queue->FirstDrop());
    EXPECT_EQ(Count("loaf"), 1);
}

TEST_F(ItemTable, AJobGrowsOnItsIconAndMakesWayForItsProduct) {
    Lay(R"("UseGrowthAnimation": true, "GrowthFrames": ["corn", "carrot"])");
    // The job takes the first icon and the finished loaf the next. With two frames for 100
    // seconds, the picture changes at 50, and at 100 the tart appears on the icon where it grew.
    queue->AddJob(Good("tart"));
    queue->SetDrop({Stack("loaf", 1)});
    EXPECT_EQ(Pictures(), "corn bread - ");
    EXPECT_FALSE(Icon(0).TryClaim());
    Pass(50);
    EXPECT_EQ(Pictures(), "carrot bread - ");
    Pass(50);
    EXPECT_EQ(Pictures(), "cake bread - ");
}

TEST_F(ItemTable, AFriendsProductsAreNotClaimed) {
    Lay("");
    VisitFriend();
    // Created during the visit, so this oven stands on the friend's map and not on the player's
    // own.
    EntityBase& oven = Create("oven");
    QueueOf(oven).SetDrop({Stack("loaf", 1)});
    EXPECT_FALSE(oven.GetViewComponentInChildren<TableItem>()->TryClaim());
}

TEST_F(ItemTable, AClickableIconHasItsBoxAndHandsLongPressesOn) {
    Lay(R"("isClickable": true)");
    queue->SetDrop({Stack("loaf", 1)});
    SceneObject* target = &Icon(0).GetObject();
    // The box is multiplied by the icon's scale, so the area that can be tapped keeps its size
    // however large the icon is drawn.
    EXPECT_TRUE(SamePosition(target->GetComponent<BoxCollider>()->size * target->LocalScale(), {0.5f, 0.5f, 1}));
    GameCamera::CheckClickAllowed(target, false);
    EXPECT_EQ(target, &Icon(0).GetObject());
    GameCamera::CheckClickAllowed(target, true);
    EXPECT_EQ(target, &table->GetObject());
}

TEST_F(ItemTable, WaitingProductsTakeTurnsToJumpAndComeBackDown) {
    Lay(R"("Animation": "Jumping")");
    // Makes a condition for RunUntil. The index is captured by value because the parameter is gone
    // by the time the condition is called.
    auto isUp = [&](size_t index) { return [&, index] { return Icon(index).GetObject().LocalPosition().y > 0.05f; }; };
    queue->SetDrop({Stack("loaf", 1), Stack("tart", 1)});
    EXPECT_TRUE(RunUntil(isUp(1), 4));
    EXPECT_TRUE(RunUntil(isUp(0), 5));
    EXPECT_EQ(AllocationsIn([] { Frames(3); }), 0);

    // The queue is emptied while the icons are taking their jumps. They must come to rest exactly
    // at zero, or a later product would start from a shifted place.
    queue->ClearDrop();
    RunFor(4);
    EXPECT_EQ(Icon(0).GetObject().LocalPosition(), Vector3(0));
    queue->SetDrop({Stack("loaf", 1)});
    EXPECT_TRUE(RunUntil(isUp(0), 4));
}

TEST_F(ItemTable, WithoutIconsOrAQueueItSaysSoAndLeaves) {
    Producer("bare", R"("EntityProducer")", Baking, R"("itemTableController": {})");
    EntityKind("shed", R"({ "prefab": { "itemTableController": {}, "children": [{ "parts": ["TableItem"] }] } })");
    Start();
    // The first kind has a queue but no icons, the second an icon but no queue. In either case the
    // controller removes itself after one error.
    for (auto [kind, error] : {std::pair{"bare", "No icons listed"}, {"shed", "Item Table Error!"}}) {
        EXPECT_EQ(Create(kind).GetViewComponent<ItemTableController>(), nullptr);
        EXPECT_TRUE(TookOneError(error));
    }
}

TEST_F(ItemTable, TheAnimatedOnePlaysStagesAndThenCounts) {
    constexpr std::string_view animator =
        R"("animator": { "controller": { "states": { "none": null, "one": null, "many": null, "bud": null, "bloom": null } } })";
    Producer("tree", R"("EntityProducer")", Baking,
             Format(R"({0}, "itemTableAnimated": { "Anims": "#",
        "StageAnimations": ["bud", "bloom"], "DropCountAnimations": ["none", "one", "many"] })",
                    animator));
    Producer("stump", R"("EntityProducer")", Baking, Format(R"({0}, "itemTableAnimated": { "Anims": "#" })", animator));
    Start();
    EntityBase &tree = Create("tree"), &stump = Create("stump", {4, 0, 0});
    auto plays = [&](std::string_view state) { return AnimatorOf(tree).CurrentState().IsName(state); };
    // One job that yields three loaves. The tree shows its two stages for 50 seconds each, while
    // the stump has no lists and must get through the same job without them.
    for (EntityBase* plant : {&tree, &stump}) QueueOf(*plant).AddJob(100, ItemId("loaf"), 3);
    EXPECT_TRUE(plays("bud"));
    Pass(50);
    EXPECT_TRUE(plays("bloom"));
    Pass(50);
    // The count picks the state, and the last one serves for all higher counts: 3 and 2 both play
    // "many", 1 plays "one" and 0 plays "none".
    for (const char* state : {"many", "many", "one"}) {
        EXPECT_TRUE(plays(state));
        EXPECT_TRUE(tree.GetViewComponent<ITableItem>()->TryClaim());
    }
    EXPECT_TRUE(plays("none"));
    EXPECT_FALSE(tree.GetViewComponent<ITableItem>()->TryClaim());
}

}
