/*
 * Buys things in the game's own village the way a player does, from the shop's tabs to what stands
 * on the map afterwards. Start waits for the farm, adds coins and points the camera at FreeGround;
 * a test then opens the shop at a kind and drags its card out. A drag is PressRow, Slide and Lift,
 * so a test can stop halfway; DragOut does all three. The row helpers see just the rows the window
 * holds at the moment, so the right tab must be open and scrolled to the kind.
 */
#include "camera/GameCamera.h"
#include "economy/shop/ComponentShopData.h"
#include "economy/shop/NewsReport.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityYard.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/main_display/UIMainInterface.h"
#include "windows/shop/ShopItemInfo.h"
#include "windows/shop/ShopWindow.h"

namespace {

// The game's own village and interface.
class Shop : public MapObjectTest {
protected:
    // Nothing stands here at the start, so whatever StandingAt finds here later was put down by
    // the test.
    static constexpr Vector3 FreeGround{-8, 0, -4};

    void Start() {
        StartGame();
        // The game loads over many frames; the coins and the camera must wait until both the
        // profile and the entities are there.
        ASSERT_TRUE(RunUntil([] { return Player::Current() && Me().Loaded() && !Entities().IsLoading(); }));
        // This comes on top of what the farm already has, so tests compare with Coins() and not
        // with a fixed sum.
        Give("coins", 250);
        TestInterface::Settle();
        WorldTouches::LookAt(FreeGround);
    }

    static ShopWindow& Window() { return *ShopWindow::Instance(); }
    static void OpenAt(std::string_view kind) {
        GUIController::ShowShop(&Kind(kind));
        RunFor(0.4);
    }
    static void TapTabOf(std::string_view kind) {
        // The path is used unchecked, so the kind must be one the shop sells (the barn, for one,
        // has no path), and the shop must be open for its tab to exist.
        TapWidget(Window().GetCategoryObject(*Window().GetItemPath(&Kind(kind)))->GetObject());
        RunFor(0.3);
    }

    static ShopItem* RowInSight(std::string_view kind) {
        // Null when the kind belongs to another tab or its row is scrolled away.
        auto row = std::ranges::find(Window().AllItems(), &Kind(kind), &ShopItem::Entity);
        return row == Window().AllItems().end() ? nullptr : row->Get();
    }
    static SceneObject& PartOf(std::string_view kind, std::string_view path) {
        // An ASSERT can't be used in a function that returns a value; the exception fails the test
        // and names the kind, where a null row would crash it.
        if (!RowInSight(kind)) throw std::runtime_error(Format("The row of {0} is not in sight", kind));
        return *RowInSight(kind)->GetObject().FindChild(path);
    }
    // Empty while it is hidden.
    static std::string Caption(std::string_view kind, std::string_view path) {
        const Text& text = *PartOf(kind, path).GetComponent<Text>();
        return text.IsActiveAndEnabled() ? text.GetText() : "";
    }
    // Grows one for one as the finger pulls the list towards greater y.
    static float Scrolled() { return WidgetAt<ScrollView>("Shop/rows").Content()->AnchoredPosition().y; }

    static Vector2 PressRow(std::string_view kind) {
        // The point is returned so that a test can slide by an offset from where the finger went
        // down.
        Vector2 point = CenterOf(PartOf(kind, "card"));
        Input::Press(point);
        Frames();
        return point;
    }
    static void Slide(Vector2 to) {
        const Vector2 from = Input::PointerPosition();
        // Twenty small moves with a frame each, because the shop tells scrolling from dragging out
        // by how the finger travels; one jump would skip that. It starts from the present
        // position, so slides can follow one another, and the last step ends exactly at the
        // target.
        for (int step = 1; step <= 20; ++step) {
            Input::Move(Lerp(from, to, float(step) / 20));
            Frames();
        }
    }
    static void Lift() {
        Input::Release();
        RunFor(0.5);
    }
    static void DragOut(std::string_view kind, Vector3 to) {
        PressRow(kind);
        // The target is a place on the map, so it must be in the camera's view already.
        Slide(WorldTouches::ScreenPoint(to));
        Lift();
    }

    static double Coins() { return Count("coins"); }
};

int listLoads = 0;
// A plain function, because OnCategoryChanged takes its handler as a template argument.
void CountLoad() { ++listLoads; }

void RefuseOaks(EntityData& kind, bool& canBuy, std::string& message) {
    // Every other kind keeps the answer it came with.
    if (kind.Name() != "oak") return;
    canBuy = false;
    message = "FailNotBuyable";
}

}

TEST_F(Shop, ACottageIsBoughtPlacedBuiltAndSaved) {
    Start();
    const double coins = Coins();
    TapWidget("MainDisplay/shop");
    RunFor(0.4);
    TapTabOf("cottage");
    EXPECT_EQ(TextOf("Shop/title/label"), "Houses");
    EXPECT_EQ(Caption("cottage", "card/price/amount"), "60");
    EXPECT_EQ(Caption("cottage", "card/foot/count"), "1/2");

    PressRow("cottage");
    Slide(WorldTouches::ScreenPoint(FreeGround));
    EXPECT_FALSE(Window().IsOpened());
    EXPECT_TRUE(Window().GetObject().IsActive()) << "It is seen leaving";
    EXPECT_TRUE(Map::IsDragging());
    // The shop closes as soon as the cottage is over the map, but nothing is paid until the finger
    // lifts; then the price on the card, 60, is taken.
    EXPECT_EQ(Coins(), coins);
    Lift();
    EXPECT_EQ(Coins(), coins - 60);
    // A Ref turns empty when its entity is gone, which is how the wait below learns that the site
    // has made way for the cottage.
    Ref<EntityBuilder> site = dynamic_cast<EntityBuilder*>(StandingAt(FreeGround));
    ASSERT_TRUE(site);
    EXPECT_FALSE(Window().IsOpened()) << "That was the last one of this level";

    // Long enough for the building to finish. It still stands as a site until it is tapped.
    Pass(11);
    RunFor(0.5);
    EXPECT_TRUE(site->IsComplete());
    WorldTouches::Tap(site->Position());
    EXPECT_TRUE(RunUntil([&] { return !site; }));
    SaveAndReload();
    ASSERT_TRUE(StandingAt(FreeGround));
    EXPECT_EQ(&StandingAt(FreeGround)->OwnEntityData(), &Kind("cottage"));
    // One cottage was there before, as the card's 1/2 said, and this is the second.
    EXPECT_EQ(Entities().CountOf(&Kind("cottage")), 2);
}

TEST_F(Shop, ComesBackWhileOneMoreCanBeBought) {
    Start();
    OpenAt("field");
    DragOut("field", FreeGround);
    ASSERT_TRUE(Window().IsOpened());
    // The farm starts with six fields, so the first purchase makes 7 of 8 and the shop returns for
    // one more. The second reaches the limit: the shop stays shut and a text names the level that
    // brings more.
    EXPECT_EQ(Caption("field", "card/foot/count"), "7/8");

    DragOut("field", {-7, 0, -1});
    EXPECT_EQ(Entities().CountOf(&Kind("field")), 8);
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_FALSE(Window().IsOpened());
    EXPECT_TRUE(SoaringText::Instance()->Shows(SoaringText::Named("field", Language::Get("shop_more_at_level", 2))));
}

TEST_F(Shop, WhatIsLetGoOverFreeGroundLiesThere) {
    Start();
    // A tall, narrow screen.
    Screen::SetSize({900, 1600});
    RunFor(1);
    // It is carried so high above the finger that there it lies over its neighbours.
    for (Vector3 besideOthers : {Vector3(-7, 0, -1), Vector3(-7, 0, 1)}) {
        WorldTouches::LookAt(besideOthers);
        OpenAt("field");
        DragOut("field", besideOthers);
        EXPECT_TRUE(StandingAt(besideOthers)) << besideOthers.z;
        EXPECT_FALSE(Map::IsDragging());
        // The shop comes back after the first field, so it is shut before the camera turns to the
        // next place.
        Window().CloseNow();
    }
}

TEST_F(Shop, AfterAPurchaseTheCardsKeepTheirPlaces) {
    Start();
    Me().SetLevel(3);
    const Vector3 pasture = Find("cow_pasture").Position();
    WorldTouches::LookAt(pasture);
    OpenAt("cow");
    // AllItems need not be in the order seen on the screen, so the cards are sorted by position,
    // greatest y first. The two names at the top are compared; at() throws if there are fewer.
    auto kinds = [] {
        std::vector<std::pair<float, std::string>> cards;
        for (const ShopItem* card : Window().AllItems())
            cards.emplace_back(-card->GetObject().Position().y, card->Entity()->Name());
        std::ranges::sort(cards);
        return std::pair(cards.at(0).second, cards.at(1).second);
    };
    const auto before = kinds();
    DragOut("cow", pasture);
    // Time for the shop to return and for any late reordering to show itself.
    RunFor(3);
    ASSERT_TRUE(Window().IsOpened());
    EXPECT_EQ(kinds(), before);
}

TEST_F(Shop, WithoutTheCoinsNothingIsPlacedAndTheBankOpens) {
    Start();
    // Leaves exactly 5 coins, whatever the farm had, which is less than a field costs.
    Items().RemoveItem(Item::CoinID(), Coins() - 5);
    OpenAt("field");
    DragOut("field", FreeGround);
    RunFor(1);
    EXPECT_FALSE(StandingAt(FreeGround));
    EXPECT_EQ(Coins(), 5);
    EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre("UIBank"));
}

TEST_F(Shop, ACowIsDraggedOntoItsPasture) {
    Start();
    const Vector3 pasture = Find("cow_pasture").Position();
    WorldTouches::LookAt(pasture);
    OpenAt("cow");
    DragOut("cow", pasture);
    // Two cows live there from the start; the bought one joins them as the third.
    EXPECT_EQ(Find<EntityYard>("cow_pasture").Units().size(), 3u);
}

TEST_F(Shop, AShortPullScrollsAndSpringsBack) {
    Start();
    Me().SetLevel(12);
    OpenAt("greengrocer");
    const float scrolled = Scrolled();
    Frame& card = Frame::Of(PartOf("greengrocer", "card"));
    // The pull goes equally far both ways. The list takes up the upward part, while the card gives
    // way by only 39.9 sideways and 10 upwards for a pull of 100, so it hasn't come loose and
    // returns to zero when let go.
    Slide(PressRow("greengrocer") + Vector2(100, 100));
    EXPECT_NEAR(card.AnchoredPosition().x, 39.9, 0.1);
    EXPECT_NEAR(card.AnchoredPosition().y, 10, 0.1);
    EXPECT_GT(Scrolled(), scrolled + 50);
    Lift();
    EXPECT_EQ(card.AnchoredPosition(), Vector2(0));
    EXPECT_TRUE(Window().IsOpened());
}

TEST_F(Shop, ScrollingAtTheRowsEdgeBuysNothingOnAnyScreen) {
    Start();
    OpenAt("oak");
    for (Vector2Int size : {Vector2Int(900, 1600), {768, 1024}, {1024, 768}}) {
        Screen::SetSize(size);
        RunFor(1);
        // Measured anew for each size, since the layout changes with the screen.
        const Rect card = Frame::Of(PartOf("fir", "card")).ScreenRect();
        // One pixel inside the card's edge, so the ten pixels sideways carry the finger off the
        // card. The pull is still mostly vertical and must count as scrolling.
        const Vector2 edge(card.Max().x - 1, card.Center().y);
        Drag(edge, edge + Vector2(10, -60));
        EXPECT_TRUE(Window().IsOpened()) << size.x;
    }
}

TEST_F(Shop, TheListGoesOnWhenThePressedRowScrollsOutOfSight) {
    Start();
    Me().SetLevel(12);
    OpenAt("farm_stand");
    // The second row is taken so that the pull moves the list; its name is read before it scrolls
    // away.
    const ShopItem* pressed = Window().AllItems()[1];
    const Vector2 start = PressRow(pressed->Entity()->Name());
    Slide(start + Vector2(0, 330));
    const float scrolled = Scrolled();
    Slide(start + Vector2(0, 400));
    // The finger went from 330 to 400, so the list must follow by 70 although the row that took
    // the press is no longer shown.
    EXPECT_NEAR(Scrolled(), scrolled + 70, 1);
    // Leaving sideways must not pull out a card any more, and lifting must still end the list's
    // drag.
    Slide({800, 450});
    Lift();
    EXPECT_TRUE(Window().IsOpened());
    EXPECT_FALSE(WidgetAt<ScrollView>("Shop/rows").IsDragged());
}

TEST_F(Shop, LockedAndRestrictedRowsStayInTheList) {
    Start();
    OpenAt("apple_tree");
    // This kind is still locked, so dragging its card out neither buys it nor closes the shop.
    DragOut("apple_tree", FreeGround);
    EXPECT_TRUE(Window().IsOpened());

    // A guide allows only the card: the touch gets through, but the row is not what it allows.
    GameCamera::Block(&Window(), GameCamera::Restrictions::UI);
    GameCamera::Allow(&Window(), {}, PartOf("field", "card"));
    DragOut("field", FreeGround);
    EXPECT_FALSE(StandingAt(FreeGround));

    GameCamera::Allow(&Window(), {}, RowInSight("field")->GetObject());
    // The same drag as before, but now the row itself is allowed, so the purchase goes through.
    // One more field could be bought, which outside a guide would bring the shop back.
    DragOut("field", FreeGround);
    EXPECT_TRUE(StandingAt(FreeGround));
    EXPECT_FALSE(Window().IsOpened()) << "It doesn't come back in the middle of a guided step";
}

TEST_F(Shop, ListsWhatCanBeBoughtFirst) {
    // With a maximum of 0 this kind is at its limit from the start, so it ranks behind even those
    // locked by level.
    EntityKind("full", R"({ "id": 12, "components": { "SHOP": { "shopPacks": [{ "maxSelfCount": 0 }] } } })");
    EntityKind("later", R"({ "id": 40, "components": { "SHOP": { "shopPacks": [{ "level": 4 }] } } })");
    EntityKind("newer", R"({ "id": 41, "components": { "SHOP": { "shopPacks": [{ "level": 3 }] } } })");
    EntityKind("older", R"({ "id": 42, "components": { "SHOP": { "shopPacks": [{ "level": 1 }] } } })");
    EntityKind("packless", R"({ "id": 43, "components": { "SHOP": {} } })");
    StartPlayer();
    Me().SetLevel(3);
    std::vector<std::string> names;
    // At level 3, "older" and "newer" can be bought and go by their levels, 1 before 3, although
    // their ids run the other way. Level 4 is still locked. The kind without packs, the barn and
    // the id 77 give no row at all.
    for (const ShopItem::Info& row : ShopWindow::FillItems(std::array{12, 40, 41, 42, 43, Kind("barn").id, 77}))
        names.push_back(row.Data->Name());
    EXPECT_EQ(names, (std::vector<std::string>{"older", "newer", "later", "full"}));
}

TEST_F(Shop, RowsTellWhyTheyAreLocked) {
    Start();
    Me().SetLevel(2);
    ComponentShopData::OnCanBuy.Add<&RefuseOaks>();
    using enum ShopItem::Modes;
    // The mode is coarser than the reason: a missing coop counts as NeedLevel just like a level,
    // and BoughtOut covers both a reached limit and a refusal by a handler such as RefuseOaks. The
    // bakery shows its count even while it is locked.
    const struct {
        const char* kind;
        ShopItem::Modes mode;
        const char *reason, *count;
    } rows[] = {
        {"fir", Ready, "", ""},
        {"workshop", NeedLevel, "Level 4", ""},
        {"bakery", NeedLevel, "Level 8", "1/1"},
        {"chicken", NeedLevel, "Needs: Chicken coop", ""},
        {"grocery", BoughtOut, "Already bought", ""},
        {"oak", BoughtOut, "Not for sale", ""},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.kind);
        // Shut first, so that every kind gets a fresh opening that goes to its row.
        Window().CloseNow();
        OpenAt(row.kind);
        EXPECT_EQ(Caption(row.kind, "card/reason"), row.reason);
        EXPECT_EQ(Caption(row.kind, "card/foot/count"), row.count);
        EXPECT_EQ(RowInSight(row.kind)->Mode(), row.mode);
    }

    // A coop that is still being built changes the reason but doesn't unlock the chicken.
    ASSERT_TRUE(EntityBuilder::CreateStatic(Kind("chicken_coop"), FreeGround, true));
    Window().CloseNow();
    OpenAt("chicken");
    EXPECT_EQ(Caption("chicken", "card/reason"), "Being built: Chicken coop");
    EXPECT_EQ(RowInSight("chicken")->Mode(), NeedLevel);

    // The next cow needs a second pasture.
    Me().SetLevel(6);
    // Created directly, past the shop's checks and prices, just to use up the room in the pasture.
    for (int cow = 0; cow < 4; ++cow) EntityBase::Create(&Kind("cow"), FreeGround);
    Window().CloseNow();
    OpenAt("cow");
    EXPECT_EQ(Caption("cow", "card/reason"), "Full: Cow pasture");
}

TEST_F(Shop, OpensAtAKindOnceAndThenWhereItWasLeft) {
    Start();
    ShopWindow::OnCategoryChanged.Add<&CountLoad>();
    // Not OpenAt, because its longer wait could miss the floating text checked next.
    GUIController::ShowShop(&Kind("gift_shop"));
    RunFor(0.2);
    EXPECT_EQ(TextOf("FloatingMessage/label"), Language::Get("Level_needed", 11));
    // The card's parent swells for a moment to point out the kind the shop was opened for.
    auto isPumped = [] { return PartOf("gift_shop", "card").Parent()->LocalScale().x > 1.05f; };
    EXPECT_TRUE(RunUntil(isPumped, 1.5));

    TapTabOf("oak");
    TapTabOf("gift_shop");
    // Coming back by a tap on the tab doesn't scroll to the kind a second time.
    EXPECT_FALSE(RowInSight("gift_shop"));
    // One change for the opening and one for each of the two tabs.
    EXPECT_EQ(listLoads, 3);

    TapWidget("Shop/close");
    TestInterface::Settle();
    TapWidget("MainDisplay/shop");
    // Opened without a kind, the shop returns to the last tab. A kind or a whole category, as
    // below, overrides that.
    EXPECT_EQ(TextOf("Shop/title/label"), "Trade");

    Window().CloseNow();
    OpenAt("barn");
    EXPECT_EQ(TextOf("Shop/title/label"), "Farm");
    Window().CloseNow();
    GUIController::ShowShop(DatabaseCategory("houses"));
    EXPECT_EQ(TextOf("Shop/title/label"), "Houses");
}

TEST_F(Shop, AnotherLanguageReachesItsRowsAndTheDisplay) {
    Start();
    OpenAt("field");
    // The shop is open at this point, so its rows must change their texts in place.
    Language::SwitchLanguage(LanguageCode::RU);
    RunFor(0.1);
    EXPECT_EQ(TextOf("Shop/title/label"), "Ферма");
    EXPECT_EQ(Caption("field", "card/name"), "Поле");
    EXPECT_EQ(TextOf("MainDisplay/shop/caption"), "Магазин");
}

TEST_F(Shop, NewsGoWithTheTabsThatWereSeen) {
    Start();
    Me().SetLevel(2);
    NewsReport::CurrentReport().NewEntities = {&Kind("chicken_coop"), &Kind("chicken"), &Kind("flower_bed")};
    NewsReport::CurrentReport().IncreasedCapacity = {{&Kind("field"), 2}};
    UIMainInterface::Refresh();
    // Three new kinds and one with a raised limit make 4. The two extra fields count as one piece
    // of news, or it would be 5.
    EXPECT_EQ(TextOf("MainDisplay/news/label"), "4");

    OpenAt("field");
    EXPECT_EQ(TextOf("Shop/title/news/label"), "4");
    EXPECT_TRUE(PartOf("field", "card/new").IsActive());
    TapWidget(PartOf("field", "card"));
    EXPECT_FALSE(PartOf("field", "card/new").IsActive());

    TapTabOf("chicken");
    // Leaving the first tab uses up the news about the field: 4 - 1 = 3. Shutting the shop on the
    // chicken's tab takes two more and leaves 1.
    EXPECT_EQ(TextOf("Shop/title/news/label"), "3");
    EXPECT_EQ(TextOf("MainDisplay/news/label"), "3");
    TestInterface::PressBack();
    EXPECT_EQ(TextOf("MainDisplay/news/label"), "1");
}

TEST_F(Shop, ShowsAGuideTheWayToAKind) {
    Start();
    const auto path = Window().GetItemPath(&Kind("inn"));
    ASSERT_TRUE(path);
    EXPECT_FALSE(Window().GetItemPath(&Kind("barn")));
    EXPECT_EQ(Window().GetItemPath(DatabaseCategory("businesses"))->Subcategory, path->Subcategory);
    // A path can be had before the shop was ever opened, but its tab has no object yet; asking for
    // it gives null and logs an error, which the next line takes.
    EXPECT_FALSE(Window().GetCategoryObject(*path));
    EXPECT_TRUE(TookOneError("GetCategoryObject returned null value!"));

    OpenAt("field");
    EXPECT_FALSE(Window().GetItemObject(*path));
    TapTabOf("inn");
    EXPECT_TRUE(Window().IsCategorySelected(*path));
    EXPECT_FALSE(Window().GetSubcategoryObject(*path));
    EXPECT_FALSE(RowInSight("inn"));
    // This call does more than look: it scrolls to the row, which wasn't in sight a line earlier.
    // So it must come before the comparison with RowInSight.
    const ShopItem* row = Window().GetItemObject(*path);
    ASSERT_TRUE(row);
    EXPECT_EQ(row, RowInSight("inn"));
}

TEST_F(Shop, TheHintListsProductsUntilTheNextTap) {
    Start();
    OpenAt("dairy");
    auto tapInfo = [](std::string_view kind) {
        TapWidget(PartOf(kind, "card/info"));
        RunFor(0.6);
    };
    tapInfo("dairy");
    EXPECT_EQ(TextOf("Shop/hint/name"), Caption("dairy", "card/name"));
    EXPECT_EQ(WidgetAt<GUIList>("Shop/hint/icons").Count(), 3);
    EXPECT_FALSE(FindWidget("Shop/hint/related"));
    // A second tap on the same button closes the hint.
    tapInfo("dairy");
    EXPECT_FALSE(FindWidget("Shop/hint"));

    tapInfo("dairy");
    // So does a tap elsewhere in the window.
    TapWidget("Shop/advice");
    RunFor(0.6);
    EXPECT_FALSE(FindWidget("Shop/hint"));

    tapInfo("dairy");
    // Here the shop is left with the hint showing. The next opening must start without it, and the
    // first tap must show it again instead of counting as the one that closes it.
    TestInterface::PressBack();
    OpenAt("dairy");
    EXPECT_FALSE(FindWidget("Shop/hint"));
    tapInfo("dairy");
    EXPECT_TRUE(FindWidget("Shop/hint"));
}

TEST_F(Shop, TheHintOfABusinessTellsWhatItBuys) {
    Start();
    OpenAt("grocery");
    TapWidget(PartOf("grocery", "card/info"));
    RunFor(0.6);
    // What the business buys has a list of its own, beside the icons that a producer's hint also
    // fills.
    EXPECT_EQ(WidgetAt<GUIList>("Shop/hint/goods").Count(), 2);
    EXPECT_EQ(WidgetAt<GUIList>("Shop/hint/icons").Count(), 1);
}

TEST_F(Shop, TheHintOfWhatMakesNothingTellsMoreThanItsName) {
    Start();
    OpenAt("oak");
    TapWidget(PartOf("oak", "card/info"));
    RunFor(0.6);
    EXPECT_EQ(TextOf("Shop/hint/description"), "A shady spot for hot days.");
}

TEST_F(Shop, TheHintLinksAnimalAndYard) {
    Start();
    Me().SetLevel(8);
    OpenAt("sheep");
    // The two rounds form a circle: the link in the sheep's hint leads to the pen, and the second
    // round starts from there without opening the shop again. The pen's link leads back.
    for (auto [kind, text, related] : {std::array{"sheep", "Build its home first: Sheep pen", "sheep_pen"},
                                       std::array{"sheep_pen", "Has room for 4 of these", "sheep"}}) {
        TapWidget(PartOf(kind, "card/info"));
        RunFor(0.4);
        EXPECT_EQ(TextOf("Shop/hint/description"), text);
        TapWidget("Shop/hint/related");
        RunFor(0.7);
        // PartOf throws unless the row is in sight, so this checks both that the list has scrolled
        // to the related kind and that its card swells.
        EXPECT_TRUE(RunUntil([related] { return PartOf(related, "card").Parent()->LocalScale().x > 1.05f; }, 1));
        // Lets the swelling end before the next tap.
        RunFor(0.5);
    }
}

TEST_F(Shop, StaysShutOnAFriendsFarm) {
    Start();
    VisitFriend();
    // The same call that opens the shop at home must do nothing during a visit.
    GUIController::ShowShop();
    EXPECT_FALSE(Window().IsOpened());
}

TEST_F(Shop, RowsThatScrollBackAllocateNothing) {
    // Only the shop's window is loaded and not the whole village, so the count below isn't blurred
    // by the rest of the game.
    StartPlayer(TestInterface::With(R"({ "use": "windows/Shop" })"));
    TestInterface::Settle();
    OpenAt("farm_stand");
    // The view is looked up once, outside the part that is measured.
    auto scrollDownAndUp = [&view = WidgetAt<ScrollView>("Shop/rows")] {
        // The absolute value runs from 60 down to 0 and up again, so the position goes from 1 to 0
        // and back to 1 in 121 frames.
        for (int step = -60; step <= 60; ++step) {
            view.SetNormalizedPosition(AxisY, float(std::abs(step)) / 60);
            Frames();
        }
    };
    // Until each view has held each row's texts.
    for (int round = 0; round < 8; ++round) scrollDownAndUp();
    EXPECT_EQ(AllocationsIn(scrollDownAndUp), 0u);
}
