/*
 * Drags an item tile with a simulated finger and checks what it reports, what it shows and where
 * its icon ends up. A listener on the tile's shared drag events writes them down as one string,
 * which Told returns and clears, so a whole drag is compared at once. Each test first gives the
 * tile something to show, through Init or ShowRecipe. The remaining tests cover locks, counts,
 * colours and the countdown.
 */
#include "TileTest.h"
#include "core/time/Clocks.h"
#include "economy/boosters/VIP.h"
#include "economy/production/ItemCraftData.h"
#include "engine/draw/Sprite.h"
#include "engine/system/Input.h"
#include "engine/ui/Image.h"
#include "ui/bars/UIValueSlider.h"
#include "ui_widgets/tiles/DragItemPrefab.h"

namespace {

using Mode = DragItemPrefab::ItemMode;

// Turns the three drag events into text. At the end of a drag it also checks that the icon is
// already back in its tile, second among the children and not displaced, so that whoever hears of
// the drop finds the tile whole.
struct DragListener : Object {
    void OnStart(int id) { told += Format("start {0}; ", id); }
    void OnEnd(int id, bool isCanceled) {
        told += Format("{0} {1}; ", isCanceled ? "cancel" : "drop", id);
        EXPECT_EQ(tile->ClickTarget->Parent(), &tile->GetObject());
        EXPECT_EQ(tile->ClickTarget->SiblingIndex(), 1);
        EXPECT_EQ(tile->ClickTarget->LocalPosition(), Vector3());
    }
    void OnAfterEnd(int, bool) { told += "after"; }

    Ref<DragItemPrefab> tile;
    std::string told;
};

class DragTile : public TileTest {
protected:
    void SetUp() override {
        StartWith("DragTile");
        listener->tile = tile = &WidgetAt<DragItemPrefab>("left");
        DragItemPrefab::OnAfterDragEnd.Add<&DragListener::OnAfterEnd>(listener.Get());
        DragItemPrefab::OnDragEnd.Add<&DragListener::OnEnd>(listener.Get());
        DragItemPrefab::OnDragStart.Add<&DragListener::OnStart>(listener.Get());
    }
    // Refills the same recipe object each time. An index of -1 shows the product, 0 the one
    // component, and a higher index finds no component.
    void ShowRecipe(std::string_view product, const Item& component, int index, std::optional<bool> forced = {}) {
        recipe->Item = Stack(product, 1);
        recipe->Components = {component};
        tile->Init(recipe.Get(), nullptr, true, index, forced);
    }
    std::string Told() { return std::exchange(listener->told, {}); }
    // The full story of one drag: Whole("drop", -1) gives "start -1; drop -1; after". A doubled or
    // missing event makes the comparison fail.
    static std::string Whole(std::string_view verdict, int id) {
        return Format("start {1}; {0} {1}; after", verdict, id);
    }
    static void MoveTo(Vector2 point) { Input::Move(point), Frames(); }
    // Leaves the finger down, so the test decides how the drag ends.
    void Grab() {
        Input::Press(CenterOf("left"));
        Frames();
        MoveTo({800, 700});
    }

    Owned<DragListener> listener = Make<DragListener>();
    Owned<ItemCraftData> recipe = Make<ItemCraftData>();
    Ref<DragItemPrefab> tile;
};

TEST_F(DragTile, ADropNearThePressIsCancelled) {
    tile->Init(Good("milk"), "", true, true);
    // The limit is a distance of 64 from the press: 63.9 still cancels, while exactly 64 counts as
    // a drop.
    DragWidget("left", Vector2(63.9f, 0));
    EXPECT_EQ(Told(), Whole("cancel", ItemId("milk")));
    DragWidget("left", Vector2(64, 0));
    EXPECT_EQ(Told(), Whole("drop", ItemId("milk")));

    // A tile that shows a bare picture has no item to name and reports -1.
    tile->Init(&Sprite::Get("shared_basket"), nullptr, true);
    DragWidget("left", Vector2(0, 200));
    EXPECT_EQ(Told(), Whole("drop", -1));
    tile->Draggable = false;
    DragWidget("left", Vector2(0, 200));
    EXPECT_EQ(Told(), "");
}

TEST_F(DragTile, TheHintComesAtThePressAndLeavesWithTheDrag) {
    ShowRecipe("bread", Stack("wheat", 3), -1);
    TapWidget("left");
    RunFor(0.3);
    EXPECT_EQ(HintTitle(), "Bread");
    EXPECT_EQ(TextOf("components/label"), "0/3");
    TapWidget("left");

    ShowRecipe("bread", Stack("wheat", 3), 0);
    TestInterface::LookBeforeTouching(CenterOf("left"));
    // The finger stays down here, so the hint has to open at the press itself, and moving away
    // must then close it.
    Input::Press(CenterOf("left"));
    Frames();
    EXPECT_EQ(HintTitle(), "Wheat");
    MoveTo({800, 700});
    EXPECT_FALSE(Hint().IsOpened());
}

TEST_F(DragTile, TheIconAndItsCountFollowTheFingerWithoutAllocating) {
    Give("cow_feed", 2);
    ShowRecipe("milk", Stack("cow_feed", 2), 0);
    EXPECT_EQ(tile->Image->GetSprite(), Good("cow_feed")->icon.Get());
    EXPECT_EQ(tile->Mode(), Mode::Enough);

    Grab();
    // Takes one of the two away in mid-drag. The recipe needs 2, so the count under the finger
    // must turn to 1, in the bad colour, without a new Init.
    Items().RemoveItem(Stack("cow_feed", 1));
    MoveTo({900, 600});
    EXPECT_LT(glm::distance(CenterOf(*tile->ClickTarget), Vector2(900, 600)), 0.5f);
    EXPECT_EQ(tile->Text->GetText(), "1");
    EXPECT_EQ(tile->Text->GetColor(), GUIItem::BadColor());
    EXPECT_EQ(tile->Mode(), Mode::NotEnough);

    PointerEvent move{.position = {850, 620}};
    // Calls the tile directly, so that the allocations of the input system are not counted.
    EXPECT_EQ(AllocationsIn([&] { tile->Drag(move); }), 0u);
}

TEST_F(DragTile, ADragEndsExactlyOnceWhateverHappensOnTheWay) {
    const int milk = ItemId("milk");
    tile->Init(Stack("milk", 3), true, true, true);
    Grab();
    // Neither a changed stock nor a hidden and reshown object may end the drag, and a tile that is
    // switched off during it still reports the drop.
    Give("milk", 1);
    tile->GetObject().SetActive(false);
    tile->GetObject().SetActive(true);
    MoveTo({900, 600});
    EXPECT_TRUE(tile->IsDragging());
    tile->SetActive(false);
    Input::Release();
    Frames(2);
    EXPECT_EQ(Told(), Whole("drop", milk));

    tile->SetActive(true);
    Grab();
    // Ends the drag from code while the finger is still down. Later moves must not carry the icon
    // along, and the release must not report a second end.
    tile->EndDrag(nullptr);
    MoveTo({900, 600});
    EXPECT_EQ(tile->ClickTarget->LocalPosition(), Vector3());
    Input::Release();
    Frames(2);
    EXPECT_EQ(Told(), Whole("cancel", milk));

    Grab();
    Input::LoseFingers();
    Frames();
    EXPECT_EQ(Told(), Whole("cancel", milk)) << "nobody has let go of it there";
}

TEST_F(DragTile, AWindowThatClosesUnderTheFingerTakesTheIconHomeAndForgetsTheDrag) {
    tile->Init(Good("milk"), "", true, true);
    Grab();
    GUIManager::CloseAllWindows();
    TestInterface::Settle();
    EXPECT_EQ(tile->ClickTarget->Parent(), &tile->GetObject());
    Input::Release();
    Frames(2);
    // Throws away what was told so far, so that the last check covers just the drag in the new
    // window.
    Told();

    GUIManager::OpenWindow<WindowBase>();
    TestInterface::Settle();
    tile->SetActive(false);
    DragWidget("left", Vector2(0, 200));
    EXPECT_EQ(Told(), "");
}

TEST_F(DragTile, ARecipeIsLockedBelowItsLevelUnlessForced) {
    recipe->Level = 4;
    ShowRecipe("bread", Stack("wheat", 3), -1);
    EXPECT_EQ(TextOf("left/level"), "4");
    EXPECT_TRUE(Shown("left/star"));
    EXPECT_EQ(tile->Mode(), Mode::Inactive);
    DragWidget("left", Vector2(0, 200));
    EXPECT_EQ(Told(), "");

    // Forcing opens the recipe although the level is still too low, and hides both the number and
    // the star.
    ShowRecipe("bread", Stack("wheat", 3), -1, true);
    EXPECT_FALSE(Shown("left/level") || Shown("left/star"));
    DragWidget("left", Vector2(0, 200));
    EXPECT_EQ(Told(), Whole("drop", ItemId("bread")));

    Me().SetLevel(4);
    // With the level reached, a forced value of false does not lock the recipe again.
    ShowRecipe("bread", Stack("wheat", 3), -1, false);
    EXPECT_TRUE(tile->Active());
}

TEST_F(DragTile, AComponentThatTheRecipeLacksShowsTheProduct) {
    Give("bread", 2);
    // The recipe has one component, so index 1 lies past its end. The tile falls back to the
    // product and counts the 2 loaves in stock.
    ShowRecipe("bread", Stack("wheat", 3), 1);
    EXPECT_EQ(tile->Image->GetSprite(), Good("bread")->icon.Get());
    EXPECT_EQ(TextOf("left/label"), "2");
}

TEST_F(DragTile, ANoteAndAProgressDoNotOutliveTheirRecipe) {
    ShowRecipe("bread", Stack("wheat", 3), -1);
    tile->SetInactiveText("Soon");
    // More than full is cut to 1.
    tile->SetProgress(1.5f);
    EXPECT_EQ(TextOf("left/level"), "Soon");
    EXPECT_EQ(WidgetAt<UIValueSlider>("left/cooldown").RealValue(), 1);

    ShowRecipe("bread", Stack("wheat", 3), -1);
    EXPECT_FALSE(Shown("left/level") || Shown("left/cooldown"));
    EXPECT_NE(tile->Mode(), Mode::Inactive);
}

TEST_F(DragTile, SeedsThatCostNothingAreShownInTheWarningColour) {
    // Sets the tile up again for each check, so the text and colour come from the current stock
    // and boosters.
    auto expectSeeds = [&](std::string_view text, Color color) {
        ShowRecipe("wheat", Stack("wheat", 1), 0);
        EXPECT_EQ(TextOf("left/label"), text);
        EXPECT_EQ(tile->Text->GetColor(), color);
    };
    expectSeeds("1", GUIItem::WarningColor());
    Give("wheat", 3);
    expectSeeds("3", GUIItem::StandartColor());
    VIP::BoosterAddLevel(BoosterType::FreeSeeds);
    expectSeeds("3", GUIItem::WarningColor());
}

TEST_F(DragTile, ACountdownDrainsThenEndsOnceATickLater) {
    int ended = 0;
    auto start = [&] { tile->StartTimer(Clocks::Time() + 10, 20, {tile, [&] { ++ended; }}); };
    start();
    // Nine of the ten seconds pass while the tile is hidden, and the countdown must have kept up
    // when it returns.
    tile->GetObject().SetActive(false);
    Skip(9);
    tile->GetObject().SetActive(true);
    Skip(1);
    EXPECT_EQ(WidgetAt<UIValueSlider>("left/cooldown").RealValue(), 0);
    // The bar is empty at the end time, but the callback waits for the next tick. The further tick
    // after that must not run it again.
    EXPECT_EQ(ended, 0);
    Skip(1);
    Skip(1);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(Shown("left/cooldown"));

    start();
    // A new Init drops the running countdown, so 30 seconds later the count is still 1.
    tile->Init(Good("milk"), "", true, true);
    Skip(30);
    EXPECT_EQ(ended, 1);
}

}
