/*
 * Checks the hint that describes an item, a recipe or an entity kind: where it opens, when it
 * closes and what each form of content shows. The fixture fills a left and a right tile. A test
 * then taps a tile or calls Hint().Init itself, lets time run and reads the widgets by their
 * paths. The last test follows the button "ItemHint/show" to its outcomes, which arrive as events
 * or as a floating pointer. Kinds and texts of its own are registered by a test before Start.
 */
#include "TileTest.h"
#include "camera/GameCamera.h"
#include "core/Messages.h"
#include "core/time/Clocks.h"
#include "economy/boosters/BonusItem.h"
#include "economy/boosters/VIP.h"
#include "economy/production/ItemCraftData.h"
#include "engine/system/Input.h"
#include "engine/ui/Frame.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/tiles/ItemPrefab.h"

namespace {

class ItemHint : public TileTest {
protected:
    // Only the left item can be chosen, for the test that brings its own item kind; the right tile
    // begins with milk.
    void Start(std::string_view left = "wheat") {
        StartWith("ItemTile");
        WidgetAt<ItemPrefab>("left").Init(Stack(left, 1), false, true, true);
        WidgetAt<ItemPrefab>("right").Init(Stack("milk", 1), false, true, true);
    }
    // The 0.4 seconds let the hint finish opening or closing, so that the checks measure it at
    // rest.
    static void TapAndSettle(std::string_view path) {
        TapWidget(path);
        RunFor(0.4);
    }
    static Rect RectOf(std::string_view path) { return Frame::Of(WidgetAt(path)).ScreenRect(); }
};

TEST_F(ItemHint, OpensTowardsTheMiddleWithItsArrowAtTheTile) {
    Start();
    TapAndSettle("left");
    EXPECT_EQ(HintTitle(), "Wheat");
    // The body lies wholly to the right of the left tile, while the arrow starts at that tile's
    // right edge, within 4 units. For the right tile below, the same checks are mirrored.
    EXPECT_GT(RectOf("ItemHint/body").Min().x, RectOf("left").Max().x);
    EXPECT_NEAR(RectOf("arrow").Min().x, RectOf("left").Max().x, 4);
    EXPECT_NEAR(CenterOf("arrow").y, CenterOf("left").y, 1);

    TapAndSettle("right");
    EXPECT_EQ(HintTitle(), "Milk");
    EXPECT_LT(RectOf("ItemHint/body").Max().x, RectOf("right").Min().x);
    EXPECT_NEAR(RectOf("arrow").Max().x, RectOf("right").Min().x, 4);
}

TEST_F(ItemHint, PointsAtAnObjectOfTheWorld) {
    Start();
    RunFor(3);  // the camera's opening zoom
    SceneObject& well = SceneObject::Create("well");
    // The object is placed under the screen point (1200, 300), so the arrow can be checked against
    // the same two numbers. A camera still zooming would move the object away from that point
    // after the conversion.
    well.SetPosition(GameCamera::PointScreen2World({1200, 300}));
    Hint().Init(Good("milk"), &well);
    RunFor(0.4);
    EXPECT_NEAR(RectOf("arrow").Max().x, 1200, 4);
    EXPECT_NEAR(CenterOf("arrow").y, 300, 1);
}

TEST_F(ItemHint, ClosesAtTheNextFullTapAtItsTileAndWithItsWindow) {
    Start();
    TapAndSettle("left");
    // The press alone must not close the hint, even when held for 0.2 seconds. Only the release
    // completes the tap, and three frames later the hint has to be closed.
    Input::Press(CenterOf("Host/title"));
    RunFor(0.2);
    EXPECT_TRUE(Hint().IsOpened());
    Input::Release();
    Frames(3);
    EXPECT_FALSE(Hint().IsOpened());

    TapAndSettle("left");
    EXPECT_TRUE(Hint().IsOpened());
    TapAndSettle("left");
    EXPECT_FALSE(Hint().IsOpened());

    TapAndSettle("left");
    // No frame runs between this call and the check, so the hint has to close together with the
    // window that holds its tile.
    GUIManager::CloseWindow<WindowBase>();
    EXPECT_FALSE(Hint().IsOpened());

    Hint().Init(Good("milk"), nullptr);
    EXPECT_TRUE(Hint().IsOpened());
    EXPECT_EQ(Hint().Owner(), nullptr);
}

TEST_F(ItemHint, ShowsNothingOfTheFormBefore) {
    Start();
    auto recipe = Make<ItemCraftData>(Stack("bread", 1));
    recipe->Components = {Stack("wheat", 3)};
    recipe->Time = 45;

    // The milk hint comes first so that the recipe has something to clear: its description and its
    // source button must not stay visible.
    TapAndSettle("right");
    Hint().Init(recipe.Get(), &WidgetAt("left"), false);
    EXPECT_EQ(TextOf("components/label"), "0/3");
    EXPECT_EQ(TextOf("duration"), "45s");
    EXPECT_FALSE(Shown("description") || Shown("ItemHint/show"));

    Hint().Init("Chest", ToLabeledIcons(ItemList{Stack("milk", 4)}), "", nullptr);
    // The recipe form counted wheat. If it still listened, this gift would write "1/3" into the
    // label that now belongs to the four milk.
    Give("wheat", 1);
    EXPECT_EQ(TextOf("components/label"), Stack("milk", 4).Label());

    Hint().Init("Offer", "", nullptr, &WidgetAt("right"));
    EXPECT_EQ(HintTitle(), "Offer");
    EXPECT_FALSE(Shown("components") || Shown("ItemHint/time") || Shown("description"));
}

TEST_F(ItemHint, DescribesAnEntityKind) {
    EntityKind("mill", "{}");
    // The title is the text under the kind's name with its first letter made a capital, the
    // description the text under that name plus "_info".
    Data("languages/en/test.json", R"({ "mill": "mill", "mill_info": "It grinds." })");
    Start();
    WidgetAt<ItemPrefab>("left").Init(&Kind("mill"), "", true, true);
    TapAndSettle("left");
    EXPECT_EQ(HintTitle(), "Mill");
    EXPECT_EQ(TextOf("description"), "It grinds.");
    EXPECT_FALSE(Shown("ItemHint/show"));
}

TEST_F(ItemHint, GrowsWithTheLettersOfItsText) {
    Start();
    auto widthFor = [](int letters) {
        std::string text;
        // Every sixth character is a space, so the text can wrap. The letter takes two bytes in
        // UTF-8: the 249 characters below are 208 letters and 41 spaces, or 457 bytes, so a limit
        // counted in bytes would be passed too early.
        for (int i = 0; i < letters; ++i) text += i % 6 == 5 ? " " : "я";
        Hint().Init("", text, nullptr, nullptr);
        Frames();
        return Frame::Of(WidgetAt("description")).Size().x;
    };
    const float usual = widthFor(100);
    EXPECT_EQ(widthFor(249), usual);
    // From 250 characters on the width grows by the root of 1.5, about 1.22: a usual width of 400
    // would become about 490.
    EXPECT_NEAR(widthFor(250), usual * std::sqrt(1.5f), 1);
}

TEST_F(ItemHint, OffersNoSourceForUniqueItemsOrWhileTheInterfaceIsRestricted) {
    Start();
    Hint().Init(Good("saw"), nullptr);
    EXPECT_FALSE(Shown("ItemHint/show"));
    // Milk is the counterexample: with the same null owner the button does show, so its absence
    // for the saw comes from the item.
    Hint().Init(Good("milk"), nullptr);
    EXPECT_TRUE(Shown("ItemHint/show"));
    // The block is set before the next Init, which is where the hint decides whether to show the
    // button.
    InputRestrictions::Block(&Hint(), InputRestrictions::Restrictions::UI);
    Hint().Init(Good("wheat"), nullptr);
    EXPECT_FALSE(Shown("ItemHint/show"));
}

TEST_F(ItemHint, CountsDownToARefill) {
    Start();
    VIP::BoosterAddLevel(BoosterType::Multitool);
    const auto& bonus = *VIP::GetBonusInfo<BonusItem>(BoosterType::Multitool);
    Items().RemoveItem(bonus.Item->id, bonus.Count());
    Skip(1);
    Hint().Init(bonus.Item.Get(), nullptr);
    // Skips to five seconds before the refill. With the timer at 100 and the clock at 40, it skips
    // 55 seconds and leaves 5.
    Skip(double(bonus.NextTimer() - Clocks::Time() - 5));
    EXPECT_EQ(TextOf("duration"), "5s");
    Skip(5);
    EXPECT_FALSE(Shown("ItemHint/time"));
}

struct Answers : Object {
    void OnShop(const GUIController::ShopTarget& target) {
        // std::get throws when the target holds another type, so only a call for an entity is
        // noted as a shop answer.
        told.push_back("shop " + std::get<EntityData*>(target)->Name());
    }
    void OnMessage(const std::string&, float) { told.push_back("message"); }
    std::vector<std::string> told;
};

TEST_F(ItemHint, LeadsToTheShopElseToAnOwnedProducerElseSaysSo) {
    ItemKind("jam");
    Data("languages/en/test.json", R"({ "jam": "Jam", "jammery": "Jammery" })");
    EntityKind("jammery", R"({ "prefab": {}, "components": { "JOB": { "RecipeList": [{ "Item": "jam", "Time": 5 }] },
        "SHOP": { "shopPacks": [{ "level": 2, "maxSelfCount": 1, "Item": "coins" }] } } })");
    Start("jam");
    auto answers = Make<Answers>();
    GUIController::CallShop.Add<&Answers::OnShop>(answers.Get());
    Messages::OnMessageShowRequested.Add<&Answers::OnMessage>(answers.Get());
    // Each round opens the window anew, because following the button has to close every window. An
    // empty result means that neither event was raised.
    auto ask = [&] {
        GUIManager::OpenWindow<WindowBase>();
        TestInterface::Settle();
        TapAndSettle("left");
        TapAndSettle("ItemHint/show");
        EXPECT_TRUE(TestInterface::OpenWindows().empty());
        // The exchange empties the list for the next round. The conditional yields a std::string
        // of its own, copied before the temporary vector is gone.
        return answers->told.empty() ? "" : std::exchange(answers->told, {}).front();
    };

    // The only shop pack asks for level 2 and no jammery stands yet, so a message is all that is
    // left.
    EXPECT_EQ(ask(), "message");
    Me().SetLevel(2);
    EXPECT_EQ(ask(), "shop jammery");
    EntityBase& jammery = Create("jammery");
    // With a jammery on the map neither event comes; the floating pointer is set on its view
    // instead.
    EXPECT_EQ(ask(), "");
    EXPECT_EQ(FloatingGUI::GetTarget(GameCamera::Instance()), jammery.ViewGameObject());
}

}
