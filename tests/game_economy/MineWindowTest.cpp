/*
 * Plays the mine window through simulated presses, drags and taps, and checks it against the grid
 * of the mine it shows. The fixture opens the window on a repaired mine, often with a ground drawn
 * as rows of letters. A test drops tools on tiles, waits until the window takes input again, and
 * then compares the rows and the views with the mine. The window isn't interactable while its
 * animation queue plays, so that wait has to come before the next drag or tap.
 */
#include "camera/sound/Sound.h"
#include "core/Messages.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/Image.h"
#include "game_economy/MineTest.h"
#include "game_economy/mine/UIMine.h"
#include "game_economy/mine/UIMineItem.h"
#include "game_economy/mine/UIMineToolAnimation.h"
#include "support/TestCounters.h"
#include "support/TestInterface.h"
#include "ui/counters/ResourceIndicator.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"

using testing::ElementsAre;
using testing::IsEmpty;
using TestInterface::OpenWindows;
using TestInterface::Settle;
using Type = UIMineTile::HighlightType;

namespace {

// The top row comes first: "e" can be dug, "." is open and "b" is bedrock. Column 2 is open in
// rows 3 and 4, which gives dynamite its hole and lets a loosened ore fall. Row 7 lies below the
// seven rows that Glowing reads.
const std::vector<std::string> someGround{"eeeeeee", "eeeeeee", "eeeeeee", "ee.eeee",
                                          "ee.eeee", "eeeeeee", "eeeeeee", "bbbbbbb"};

class MineWindow : public MineTest {
protected:
    // Without lines the ground stays as the mine made it. Given lines are laid before the window
    // opens, so its views are built from them. Each tool is handed out five times, hence the 4
    // that a test expects after one use.
    EntityMine& Start(const Lines& lines = {}, std::string_view hud = "") {
        StartOnMap(R"({ "use": "services/Pricing" }, )" +
                   TestInterface::Alone(R"({ "use": "windows/Mine" }, { "use": "windows/Dialog" })", hud));
        Settle();
        auto& mine = Create<EntityMine>("mine");
        mine.SetIsRepaired(true);
        if (!lines.empty()) Lay(mine, lines);
        for (const char* tool : {"pickaxe", "dynamite", "bomb"}) Give(tool, 5);
        EXPECT_TRUE(Window().Open(&mine));
        Settle();
        return mine;
    }
    // The masks are renewed in a pass of their own, after Ground has laid every line, so that none
    // is worked out from a half-laid ground.
    static void Lay(EntityMine& mine, const Lines& lines) {
        Ground(mine, lines);
        for (const auto& tile : mine.Tiles | std::views::join) tile->UpdateTileMask(), tile->UpdateShadowMask();
    }
    // The name must be one of the ore types in the mine's settings, since the result of the search
    // is dereferenced as it is. Only the tile's field is set; a view that is already built isn't
    // redrawn here.
    static void HideOre(EntityMine& mine, int x, int y, std::string_view name) {
        mine.Get(x, y)->Ore =
            *std::ranges::find(mine.Settings().OreTypes, name, [](OreType* kind) { return kind->Name; });
    }

    static UIMine& Window() { return *GUIManager::GetWindow<UIMine>(); }
    // The place is an index into the tool list: 0 is the pickaxe, 1 the dynamite and 2 the bomb.
    static SceneObject& ToolWidget(int place) { return (*WidgetAt<GUIList>("Mine/list")[place]).GetObject(); }
    static Vector2 Middle(int x, int row) { return CenterOf(Window().GetTile(x, row)->GetObject()); }
    // The row counts from the top of the window, not from the top of the mine, so the same row
    // means other ground after a descent.
    static void DropTool(int place, int x, int row) { Drag(CenterOf(ToolWidget(place)), Middle(x, row)); }
    // The two frames let the queue begin; before that the window still counts as interactable and
    // the wait would end at once. A failed ASSERT leaves just this helper, and the test that
    // called it goes on.
    static void Finish() {
        Frames(2);
        ASSERT_TRUE(RunUntil([] { return Window().IsInteractable(); }, 60));
        RunFor(3);  // what the queue doesn't wait for
    }
    // Writes column, then row, then a space for each glowing tile, row by row from the top: "03 13
    // " means columns 0 and 1 of row 3.
    static std::string Glowing() {
        std::string tiles;
        for (int row = 0; row < 7; ++row)
            for (int x = 0; x < 7; ++x)
                if (SceneObject* glow = Window().GetTile(x, row)->GetObject().FindChild("highlight"); glow->IsActive())
                    tiles += Format("{0}{1} ", x, row);
        return tiles;
    }
    template <class T> static size_t CountOf() { return Window().GetObject().GetComponentsBelow<T>(true).size(); }
    static size_t Effects() { return Window().EffectsLayout().Children().size(); }

    // What each part of a tile shows.
    static std::string LookOf(const UIMineTile& view) {
        // Gives pairs such as "ore:coal ". Inactive parts are left out, so a part that is wrongly
        // shown or hidden changes the text as much as a wrong sprite does.
        std::string look;
        for (Image* part : view.GetObject().GetComponentsBelow<Image>(true))
            if (part->GetObject().IsActive())
                look += part->GetObject().Name() + ":" + (part->GetSprite() ? part->GetSprite()->Name() : "") + " ";
        return look;
    }
    static void ExpectViewsShow(const EntityMine& mine) {
        for (int row = 0; row < mine.Settings().FloorLevel; ++row) {
            for (int x = 0; x < mine.Settings().GridWidth; ++x) {
                UIMineTile* view = Window().GetTile(x, row);
                ASSERT_EQ(view->Target(), mine.Get(x, row));
                EXPECT_EQ(view->GetObject().LocalPosition(), Window().GetGridPosition(x, row, true));
                // The look that the animations left behind is kept, then the view is set up afresh
                // from its tile. Both must agree, or an animation ended in a state that the ground
                // doesn't have. The check thus also redraws each view it passes.
                const std::string shown = LookOf(*view);
                view->Init(mine.Get(x, row));
                ASSERT_EQ(shown, LookOf(*view)) << x << ", " << row;
            }
        }
        // Equal numbers, together with a view found for each ore below, rule out views that
        // outlive their ore.
        ASSERT_EQ(Window().OreViews().size(), mine.Ores.size());
        for (const auto& ore : mine.Ores) {
            const UIMineItem* view = Window().OreFind(ore);
            ASSERT_TRUE(view);
            EXPECT_LT(glm::distance(view->GetObject().LocalPosition(), Window().GetGridPosition(ore->X, ore->Y)),
                      0.01f);
        }
        EXPECT_EQ(TextOf("Mine/number"), ToText(mine.Depth()));
    }
};

}

TEST_F(MineWindow, EachToolGlowsWhereItWouldHitAndStrikesWhereItIsDropped) {
    EntityMine& mine = Start(someGround);
    struct Use {
        int tool, x, row;
        std::string_view item, glow;
        Lines after;
    };
    // The uses build on one another, as the ground isn't laid again. Dynamite in the hole at
    // column 2 takes the rest of row 3, so 23 is missing from its glow. The bomb around 11 doesn't
    // light 11, which the pickaxe has already opened.
    for (const Use& use :
         {Use{0, 1, 1, "pickaxe", "11 ", {"eeeeeee", "e.eeeee", "eeeeeee", "ee.eeee"}},
          Use{1, 2, 3, "dynamite", "03 13 33 43 53 63 ", {"eeeeeee", "e.eeeee", "eeeeeee", "......."}},
          Use{2, 1, 1, "bomb", "00 10 20 01 21 02 12 22 ", {"...eeee", "...eeee", "...eeee", "......."}}}) {
        Input::Press(CenterOf(ToolWidget(use.tool)));
        Frames(2);
        // Tile 66 is visited first, so a glow that stayed behind there would turn up in the text
        // compared below.
        Input::Move(Middle(6, 6));
        Frames(2);
        Input::Move(Middle(use.x, use.row));
        RunFor(0.3);
        EXPECT_EQ(Glowing(), use.glow);
        EXPECT_EQ(AllocationsIn([] { Frames(20); }), 0u);
        Input::Release();
        Frames(3);
        EXPECT_FALSE(Window().IsInteractable());
        EXPECT_EQ(Count(use.item), 4);
        Finish();
        Lines drawn = Drawn(mine);
        // None of the three uses reaches below row 3, so the top four lines are enough.
        drawn.resize(4);
        EXPECT_EQ(drawn, use.after);
        EXPECT_EQ(Glowing(), "");
        ExpectViewsShow(mine);
    }
    EXPECT_EQ(Effects(), 0u);
    EXPECT_EQ(AllocationsIn([] { Frames(20); }), 0u);
}

TEST_F(MineWindow, OnAnUprightScreenTheToolsLieBelowTheGround) {
    EntityMine& mine = Start(someGround);
    for (const bool isUpright : {true, false}) {
        Screen::SetSize(isUpright ? Vector2Int(900, 1600) : Vector2Int(1600, 900));
        Frames(3);
        // Screen y grows upwards, so a smaller y than that of row 6 means below the ground. On a
        // wide screen the tools lie to the right of column 6 instead.
        EXPECT_EQ(CenterOf(ToolWidget(2)).y < Middle(0, 6).y, isUpright);
        EXPECT_EQ(CenterOf(ToolWidget(2)).x > Middle(6, 0).x, !isUpright);
        // Each layout digs one tile of its own, column 1 upright and column 2 wide. Both gaps in
        // "e..eeee" show that a drop finds its tile after either change of size.
        DropTool(0, isUpright ? 1 : 2, 0);
        Finish();
    }
    EXPECT_EQ(Drawn(mine)[0], "e..eeee");
}

TEST_F(MineWindow, AToolIsKeptWhereItCanDoNothing) {
    EntityMine& mine = Start({"beeeeee", "...eeee", "b.beeee", "b.beeee", "bbbbbbb", "eeeeeee", "eeeeeee"});
    // A tile the player can't see gives no reason when a tool is dropped on it, which is the last
    // case below.
    mine.Get(6, 0)->IsVisible = false;
    const Lines before = Drawn(mine);
    // Static because the handler is a template argument and can't capture anything.
    static std::string said;
    Messages::OnMessageShowRequested.Add<[](const std::string& text, float) { said = text; }>();
    struct Use {
        int tool, x, row;
        std::string_view reason;
    };
    // In the fourth case the dynamite lies in a hole with bedrock on both sides. The earth in
    // columns 3 to 6 of that row doesn't count, as the blast would have to pass the bedrock.
    for (const Use& use : {Use{0, 0, 0, "mine_bedrock"},
                           {0, 1, 1, "mine_needs_block"},
                           {1, 1, 0, "mine_needs_hole"},
                           {1, 1, 2, "mine_needs_block"},
                           {0, 6, 0, ""}}) {
        said.clear();
        DropTool(use.tool, use.x, use.row);
        EXPECT_EQ(said, use.reason.empty() ? "" : Language::Get(use.reason));
    }
    Drag(CenterOf(ToolWidget(0)), {40, 40});
    EXPECT_EQ(Drawn(mine), before);
    EXPECT_EQ(Count("pickaxe") + Count("dynamite"), 10);

    Input::Press(CenterOf(ToolWidget(0)));
    // Bedrock glows under the pickaxe although it can't be struck; the unseen tile at column 6
    // doesn't.
    for (auto [x, glow] : {std::pair(0, "00 "), {6, ""}}) {
        Input::Move(Middle(x, 0));
        RunFor(0.5);
        EXPECT_EQ(Glowing(), glow);
    }
    Input::Release();
    Frames(2);
}

TEST_F(MineWindow, ATapSendsAnOreOrWhatWasInAChestToTheCart) {
    EntityMine& mine = Start();
    Lay(mine, someGround);
    HideOre(mine, 2, 2, "coal");
    HideOre(mine, 5, 0, "chest");
    // Ground and ores were changed behind an open window, so it is opened again to build its views
    // from them.
    Window().CloseNow();
    Window().Open(&mine);
    Settle();
    EXPECT_THAT(LookOf(*Window().GetTile(2, 2)), testing::HasSubstr("ore:coal"));
    // The coal let go in row 2 falls through the open rows 3 and 4 and rests on row 5, which is
    // why the taps go to row 4. The chest has earth below it and stays in row 0.
    DropTool(0, 2, 2);
    Frames(3);
    Tap(Middle(2, 4));  // not while the queue plays
    EXPECT_EQ(Count("coal"), 0);
    Finish();
    DropTool(0, 5, 0);
    Finish();
    ExpectViewsShow(mine);
    ASSERT_EQ(mine.Ores.size(), 2u);
    // Copied before the chest is gathered, and compared by difference, because the mine chose the
    // contents and the player may own some already. The chest was dug out last, so it is at the
    // back.
    const ItemList inside = mine.Ores.back()->Container;
    const double owned = Items().ItemCount(inside.at(0).Id());

    Tap(Middle(2, 4));
    RunFor(0.5);
    // Half a second after the tap the coal's view still exists beside the chest's, yet the window
    // takes input: an ore on its way to the cart holds nothing up.
    EXPECT_EQ(CountOf<UIMineItem>(), 2u);
    EXPECT_TRUE(Window().IsInteractable());
    Tap(Middle(5, 0));
    RunFor(5);
    EXPECT_EQ(Count("coal"), 1);
    EXPECT_EQ(Items().ItemCount(inside.at(0).Id()), owned + inside.at(0).Count());
    EXPECT_EQ(CountOf<UIMineItem>(), 0u);
}

// No frame runs between GatherOre and the reading of the counter, so the coins have to be shown
// within the call itself. The contents are replaced by 40 coins to make the figure known.
TEST_F(MineWindow, CoinsFromAChestAreSeenAtOnce) {
    EntityMine& mine = Start(someGround, TestCounters);
    HideOre(mine, 1, 0, "chest");
    mine.Hit(1, {mine.Get(1, 0)});
    ASSERT_EQ(mine.Ores.size(), 1u);
    mine.Ores[0]->Container = {Stack("coins", 40)};
    ASSERT_TRUE(mine.GatherOre(mine.Ores[0]));
    EXPECT_EQ(WidgetAt<ResourceIndicator>("CoinCounter").Value(), 40);
}

TEST_F(MineWindow, AMissingToolIsOfferedAndStrikesOnceItIsBought) {
    EntityMine& mine = Start(someGround);
    Items().RemoveItem(ItemId("pickaxe"), 5);
    Give("gems", 100);
    const Lines before = Drawn(mine);
    DropTool(0, 4, 1);
    Settle();
    TapWidget("Dialog/close");
    Settle();
    EXPECT_EQ(Drawn(mine), before);
    EXPECT_EQ(Count("gems"), 100);
    EXPECT_THAT(OpenWindows(), ElementsAre("UIMine"));

    // The bought pickaxe strikes the tile it was dropped on and is used up at once. In the second
    // round the window is closed while the dialog is still open; the purchase must strike all the
    // same and leave the window open again.
    for (const bool isClosed : {false, true}) {
        const int x = isClosed ? 5 : 4;
        DropTool(0, x, 1);
        Settle();
        if (isClosed) Window().CloseNow();
        TapWidget("Dialog/buttons");
        Settle();
        EXPECT_TRUE(mine.Get(x, 1)->Transparent());
        EXPECT_EQ(Count("pickaxe"), 0);
        EXPECT_THAT(OpenWindows(), ElementsAre("UIMine"));
        Finish();
        ExpectViewsShow(mine);
    }
    EXPECT_LT(Count("gems"), 100);
}

// Random uses go straight to the tool logic, without drags, and the views are compared after each
// one. Every fourth use also gathers the newest ore before the hit's animations have run, so both
// overlap.
TEST_F(MineWindow, HoweverOneDigsTheViewsEndUpAsTheGroundIs) {
    EntityMine& mine = Start();
    int mostLines = 0;
    for (int use = 0; use < 120; ++use) {
        const int depth = mine.Depth();
        // Sometimes a shaft is open below, and one hit goes down by several lines.
        if (use % 10 == 9)
            for (int row : {7, 8})
                for (const auto& tile : mine.Tiles[size_t(row)]) tile->HP = tile->IsDestructable() ? 0 : tile->HP;
        // The row rises by one after every nine tries, from 6 for tries 0 to 8 up to 0 for tries
        // 54 to 59. Starting at the bottom keeps the mine going down.
        for (int tries = 0; tries < 60; ++tries) {
            ToolLogic& logic = mine.Settings().Tools[size_t(Random::Range(0, 3))]->Logic();
            const EntityMine::SharedTile tile = mine.Get(Random::Range(0, 7), 6 - tries / 9);
            if (tile->IsVisible && logic.CanBePlaced(tile.get()) && logic.Use(*tile)) break;
        }
        mostLines = std::max(mostLines, mine.Depth() - depth);
        if (use % 4 == 0 && !mine.Ores.empty()) mine.GatherOre(mine.Ores.back());
        Frames(2);
        ASSERT_TRUE(RunUntil([] { return Window().IsInteractable(); }, 60));
        ExpectViewsShow(mine);
        // The comparison's ASSERT ends just the helper, so the test stops by itself at the first
        // difference.
        if (HasFatalFailure()) return;
    }
    // Proves that the run did meet a descent of more than one line, without which it would say
    // little.
    EXPECT_GT(mostLines, 1);
    RunFor(5);
    // Once the effects are over, the layout holds one child for each ore still lying in the mine.
    EXPECT_EQ(Effects(), mine.Ores.size());
}

TEST_F(MineWindow, AWallThatWouldEndTheShaftIsSeenToOpen) {
    EntityMine& mine =
        Start({"eeeeeee", "eeeeeee", "eeeeeee", "bbbbbbb", "eeeeeee", "eeeeeee", "eeeeeee", "eeeeeee", "eeeeeee"});
    DropTool(0, 3, 6);
    Finish();
    // Opening a tile in row 6 takes the mine down a line, so the bedrock of row 3 is now row 2. An
    // "e" there means the wall no longer goes all the way across.
    EXPECT_THAT(Drawn(mine)[2], testing::HasSubstr("e"));
    ExpectViewsShow(mine);
}

TEST_F(MineWindow, ClosedInADescentItShowsTheEndAtTheNextOpening) {
    EntityMine& mine =
        Start({"eeeeeee", "eeeeeee", "eeeeeee", "eeeeeee", "eeeeeee", "eeeeeee", "eeeeeee", "eeeeeee", "eeeeeee"});
    HideOre(mine, 3, 4, "gold");
    DropTool(0, 3, 4);
    Finish();
    DropTool(0, 3, 6);
    ASSERT_TRUE(RunUntil([] { return !Sound::GetPlayingSoundObjects("MineDescend").empty(); }, 5));
    RunFor(0.2);
    Window().Close();
    RunFor(1);
    EXPECT_THAT(Sound::GetPlayingSoundObjects("MineDescend"), IsEmpty());
    EXPECT_EQ(Effects(), 0u);
    EXPECT_TRUE(Window().Open(&mine));
    // Checked without a frame in between: opening has to show the end state at once and not play
    // the rest of the descent.
    EXPECT_TRUE(Window().IsInteractable());
    ExpectViewsShow(mine);
    Settle();
    EXPECT_THAT(Sound::GetPlayingSoundObjects("MineDescend"), IsEmpty());

    ASSERT_EQ(mine.Ores.size(), 1u);
    // YLocal gives the row within the window, which is what Middle needs after the mine has gone
    // down.
    Tap(Middle(mine.Ores[0]->X, mine.Ores[0]->YLocal()));
    RunFor(0.3);
    EXPECT_EQ(CountOf<UIMineItem>(), 1u);
    Window().Close();
    RunFor(1);
    EXPECT_EQ(CountOf<UIMineItem>(), 0u);
}

TEST_F(MineWindow, TheQueueGoesByPriorityAndKnowsTheSameAnimation) {
    Start();
    static std::string played;
    played.clear();
    static constexpr char key = 0;
    auto add = [](char name, int priority, const void* reference = nullptr, bool isOverride = false) {
        Window().AddAnimation({.Priority = priority, .Action = [name] { played += name; }, .Reference = reference},
                              isOverride);
    };
    // Lower priorities play first and equal ones in the order they were added: b, d, c, f, a. The
    // e would come first with 99, but is dropped because c already waits with the same reference.
    add('a', 102), add('b', 100), add('c', 101, &key), add('d', 100), add('e', 99, &key), add('f', 101);
    Frames(1);
    EXPECT_EQ(played, "");
    Frames(2);
    EXPECT_EQ(played, "bdcfa");
    played.clear();
    // With the override, c takes the place of a, which has the same reference, but it queues up
    // anew behind b.
    add('a', 100, &key), add('b', 100), add('c', 100, &key, true);
    Frames(4);
    EXPECT_EQ(played, "bc");
    EXPECT_TRUE(Window().IsInteractable());
}

TEST_F(MineWindow, TheDarkFitsWhatIsSeenAround) {
    for (auto [mask, pieces] : {std::pair(0, std::array{5, 9, 13, 17}),
                                {255, {7, 11, 15, 19}},
                                {255 - 2, {0, 11, 15, 19}},
                                {255 - 1, {4, 11, 15, 18}},
                                {255 - 4, {6, 8, 15, 19}},
                                {255 - 128, {7, 11, 15, 3}}})
        for (int corner = 0; corner < 4; ++corner)
            EXPECT_EQ(UIMineTile::Patterns[size_t(mask)] >> 5 * corner & 31, pieces[size_t(corner)]) << mask;
}

TEST_F(MineWindow, ItOpensOnlyForTheOwnRepairedMineAndKeepsItWhileItIsOpen) {
    EntityMine& mine = Start();
    EntityMine& ruin = Create<EntityMine>("mine", {8, 0, 8});
    EXPECT_FALSE(Window().Open(&ruin));
    EXPECT_EQ(Window().Target(), &mine);
    Window().CloseNow();
    EXPECT_FALSE(Window().Open(&ruin));
    EXPECT_FALSE(Window().Open(nullptr));

    // The friend's town is made from the player's own save, so its mine is repaired too and
    // ownership alone is left as the reason to refuse.
    VisitFriend({{"en", SavedSection("en").ToJson()}});
    auto& theirs = *PlayerEntities::Active()->GetEntity<EntityMine>();
    EXPECT_TRUE(theirs.IsRepaired());
    EXPECT_FALSE(Window().Open(&theirs));
    ReturnHome();
    EXPECT_TRUE(Window().Open(&Find<EntityMine>("mine")));
    SaveAndReload();
    EXPECT_THAT(OpenWindows(), IsEmpty());
}
