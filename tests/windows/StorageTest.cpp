/*
 * Plays the storage window as a player would, by tapping widgets, and reads back titles, tiles,
 * counters and the capacity bar. Storage builds the window from JSON and shares the helpers that
 * tap, wait and read; GoodsPicker adds a fixed stock and a record of callback answers for picks
 * that other code requests. A test calls Start or StartGame before it gives goods or opens the
 * window. The window carries state from one opening to the next, so several tests reopen it and
 * check what was kept and what was dropped.
 */
#include "engine/system/DataFiles.h"
#include "state/items/ItemDatabase.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "ui/bars/UIValueSlider.h"
#include "ui/lists/GUIList.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/tiles/ItemPrefab.h"
#include "windows/storage/UIStorage.h"

using TestInterface::Settle;

namespace {

using Names = std::vector<std::string>;

Names offered;
void NoteOffer(ItemStorage& storage, const Item&, SceneObject*, const GUIController::ExtendStorage&) {
    offered.push_back(storage.StorageName());
}
bool Refuse() { return false; }

// With the village's goods and tabs.
class Storage : public EntityTest {
protected:
    // Takes a list of JSON objects without the enclosing brackets. The item hint window is added
    // because a tap on a tile opens it while browsing.
    void Start(std::string_view window = R"({ "use": "windows/Storage" })") {
        StartPlayer(TestInterface::With(Format(R"({0}, {1})", window, R"({ "use": "windows/ItemHint" })"),
                                        R"({ "use": "display/MainDisplay" })"));
        Settle();
    }
    static UIStorage& Window() { return *GUIManager::GetWindow<UIStorage>(); }
    static void Show(std::string_view storage) {
        UIStorage::Show(&Items().GetStorage(storage));
        Settle();
    }
    static void Close() {
        TapWidget("Storage/close");
        Settle();
    }
    static void TapAndSettle(SceneObject& widget) {
        TapWidget(widget);
        RunFor(0.3);
    }
    static void TapTab(int index) { TapAndSettle(WidgetAt<GUIList>("Storage/tabs")[index]->GetObject()); }
    static void TapTile(int index) { TapAndSettle(WidgetAt<GUIList>("Storage/list")[index]->GetObject()); }
    // Keeps the order of the list, so a comparison checks that too. The unchecked cast holds as
    // long as the list is filled with ItemPrefab tiles alone.
    static Names Tiles() {
        Names names;
        for (GUIItem& tile : WidgetAt<GUIList>("Storage/list"))
            names.push_back(static_cast<ItemPrefab&>(tile).ItemKind()->Name());
        return names;
    }
    static UIValueSlider& Bar() { return WidgetAt<UIValueSlider>("capacity/bar"); }
};

class GoodsPicker : public Storage {
protected:
    void SetUp() override {
        Start();
        Give("milk", 30);
        Give("bread", 4);
    }
    Callback<> Note(std::string text) {
        return Callback<>([this, text] { answers.push_back(text); });
    }
    // Uses picked both ways: a kind and count set beforehand are the preselection, and sending
    // overwrites them with the choice.
    void Pick(UILoadGoods::ItemLimiter limiter = {}, UILoadGoods::PriceCalculator price = {},
              UILoadGoods::LoadedCount loaded = {}) {
        UIStorage::GetItem(picked, Note("selected"), Note("canceled"), limiter, price, loaded);
        Settle();
    }
    static std::string Counter() { return TextOf("picker/chosen") + TextOf("picker/most"); }

    Item picked{Item::NoKind, 0};
    Names answers;
};

}

TEST_F(Storage, CounterOpensTheBarnAndTabsSortWhatIsHeld) {
    Start();
    // Wheat belongs to the silo and the cheese is taken out again, which leaves 2 + 2 + 2 = 6 in
    // the barn and no tile for a kind whose count fell to zero.
    for (auto name : {"wheat", "milk", "bread", "timber", "cheese"}) Give(name, 2);
    Items().RemoveItem(ItemId("cheese"), 2);
    TapWidget("top/storage");
    Settle();
    EXPECT_EQ(TextOf("Storage/title/label"), "Barn");
    EXPECT_EQ(TextOf("capacity/bar/label"), "6 / 100");
    EXPECT_EQ(Tiles(), (Names{"milk", "bread", "timber"}));
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);

    TapTab(3);
    EXPECT_EQ(Tiles(), Names{"timber"});
    TapTile(0);
    EXPECT_EQ(TestInterface::OpenWindows(), (Names{"UIStorage", "UIItemHint"}));
}

TEST_F(Storage, ArrowsGoRoundAndTheWalletShowsFindsButNoMoney) {
    Start();
    Give("wheat", 3);
    Give("coins", 5);
    Give("old_photo", 1);
    Show("barn");
    EXPECT_TRUE(FindWidget("nothing/held"));
    // The storages form a ring of barn, silo and wallet. Going back from the barn wraps round to
    // the wallet, where the photo is listed and the five coins are not.
    const struct {
        const char *arrow, *title;
        Names tiles;
    } steps[] = {{"previous", "Wallet", {"old_photo"}},
                 {"previous", "Silo", {"wheat"}},
                 {"previous", "Barn", {}},
                 {"next", "Silo", {"wheat"}}};
    for (const auto& step : steps) {
        TapAndSettle(WidgetAt(step.arrow));
        EXPECT_EQ(TextOf("Storage/title/label"), step.title);
        EXPECT_EQ(Tiles(), step.tiles);
        // The barn has tabs and is the one empty storage in the table, so a row without tiles is
        // the row that must show tabs.
        EXPECT_EQ(!FindWidget("Storage/tabs"), !step.tiles.empty()) << "one category needs no tabs";
    }
    // Returns from the silo to the barn. The three storages have the indexes 0 to 2, so 3 and -1
    // must change nothing.
    TapAndSettle(WidgetAt("previous"));
    Window().SwitchStorage(3);
    Window().SwitchStorage(-1);
    EXPECT_EQ(UIStorage::TargetStorage().StorageName(), "barn");

    Show("wallet");
    EXPECT_EQ(Window().LimitMode(), StorageLimitMode::Unlimited);
    EXPECT_FALSE(FindWidget("extend"));
}

TEST_F(Storage, BarCountsFromWhereItStoodAtClosing) {
    Start();
    Give("milk", 10);
    UIStorage::Show();
    EXPECT_EQ(Bar().Value(), 10);
    Settle();
    Close();

    Give("milk", 40);
    // The window closed at 10 and now holds 50, so the bar climbs over about two seconds: near the
    // middle value 30 after one, at 50 after 2.1.
    UIStorage::Show();
    EXPECT_EQ(Bar().Value(), 10);
    RunFor(1);
    EXPECT_NEAR(Bar().Value(), 30, 6);
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);
    RunFor(1.1);
    EXPECT_EQ(Bar().Value(), 50);

    Window().ShowUpdateAnimation(60, 100);
    EXPECT_EQ(TextOf("capacity/bar/label"), "50 / 60");
    RunFor(3.1);
    EXPECT_EQ(TextOf("capacity/bar/label"), "50 / 100");

    // Leaves an animation towards 50 running while the window turns to the empty silo.
    Window().ShowFillAnimation(20, 50);
    TapAndSettle(WidgetAt("next"));
    EXPECT_EQ(Bar().Value(), 0) << "the barn's count must not run on in the silo's bar";
}

TEST_F(Storage, OffersTheUpgradeOfTheStorageThatWasShownOrIsFull) {
    Start();
    GUIController::OnStorageUpgradeRequested.Add<&NoteOffer>();
    Show("silo");
    TapWidget("extend");
    EXPECT_FALSE(Window().IsOpened());

    // The empty barn takes 100, so a stack of exactly 100 fits and offers nothing, while 101 asks
    // for the barn's upgrade.
    UIStorage::Extend(Stack("milk", 100));
    UIStorage::Extend(Stack("milk", 101));
    EXPECT_EQ(offered, (Names{"silo", "barn"}));
    EXPECT_FALSE(Window().IsOpened());
}

TEST_F(Storage, BuildingsOfTheVillageOpenTheirStorageAndAreEnlargedThere) {
    StartGame();
    ASSERT_TRUE(RunUntil([] { return Player::Current() && Me().Loaded() && !Entities().IsLoading(); }));
    Give("coins", 20);
    Settle();
    for (auto name : {"silo", "barn"}) {
        const Vector3 place = Find(name).ViewGameObject()->Position();
        WorldTouches::LookAt(place);
        WorldTouches::Tap(place);
        Settle();
        EXPECT_EQ(UIStorage::TargetStorage().StorageName(), name);
        TapWidget("Storage/extend");
        Settle();
        TapWidget("Dialog/buttons/Button");
        Settle();
    }
    SaveAndReload();
    for (auto name : {"silo", "barn"}) {
        Show(name);
        EXPECT_EQ(TextOf("capacity/bar/label"), "0 / 150");
    }
}

TEST_F(Storage, FiltersWorkWithAllThirtyTwoTags) {
    JsonObject table = DataFiles::Read("tables/items/_table.json").AsObject();
    // Filled up below to 32 entries named by their index; Tag31 is then the last and needs the
    // highest bit of a 32-bit mask.
    JsonArray tags = table.GetArray("Tags");
    while (tags.Count() < 32) tags.Add(Format("Tag{0}", tags.Count()));
    Data("tables/items/_table.json", table.ToJson());
    ItemKind("last", "goods", R"("TagMask": "Tag31")");
    ItemKind("both", "goods", R"("TagMask": "Tag31|Feed")");
    ItemKind("plain");
    // The second category drops the kind called both because of its Feed tag. The third bars
    // Tag31, which removes the two tagged kinds and leaves plain.
    Start(R"({ "use": "windows/Storage", "set": { "UIStorage.Categories": [
        { "Filters": [{ "ItemFilter": ["goods"] }] },
        { "Filters": [{ "ItemFilter": ["goods"], "ItemTagInclude": "Tag31", "ItemTagExclude": "Feed" }] },
        { "Filters": [{ "ItemFilter": ["crops"] },
                      { "ItemFilter": ["goods"], "ItemTagExclude": "Tag31", "IncludeUntagged": true }] } ] } })");
    for (auto name : {"last", "both", "plain"}) Give(name, 1);
    Show("barn");
    EXPECT_EQ(Tiles(), (Names{"last", "both"}));
    TapTab(1);
    EXPECT_EQ(Tiles(), Names{"last"});
    TapTab(2);
    EXPECT_EQ(Tiles(), Names{"plain"});
}

TEST_F(GoodsPicker, HandsOverKindAndCountOnce) {
    Pick();
    EXPECT_TRUE(GUIManager::IsUIHidden("Main"));
    EXPECT_EQ(TextOf("picker/name"), "Pick an item");
    EXPECT_FALSE(FindWidget("send") || FindWidget("picker/count") || FindWidget("extend"));

    TapTile(0);
    EXPECT_EQ(TextOf("picker/name"), "Milk");
    EXPECT_EQ(Counter(), "1/30");
    // Presses at both ends: the downs start at 1, max goes to 30, up stays there and the last down
    // gives 29.
    for (auto button : {"down", "down", "max", "up", "down"}) TapWidget(button);
    EXPECT_EQ(Counter(), "29/30");
    EXPECT_EQ(TextOf("price/amount"), ToText(29 * int(Stack("milk", 1).Data()->BasicPrice)));
    // The 29 chosen for milk carries over and is cut to the 4 loaves held.
    TapTile(1);
    EXPECT_EQ(Counter(), "4/4");

    TapWidget("send");
    TapWidget("send");
    EXPECT_EQ(picked.Name(), "bread");
    EXPECT_EQ(picked.Count(), 4);
    Close();
    EXPECT_EQ(answers, Names{"selected"});

    Show("barn");
    EXPECT_FALSE(GUIManager::IsUIHidden("Main"));
    TapTile(0);
    EXPECT_EQ(TestInterface::OpenWindows().back(), "UIItemHint");
}

TEST_F(GoodsPicker, CallerLimitsPricesAndHoldsBack) {
    auto fiveMilk = [](const ItemData& kind) { return kind.Name() == "milk" ? 5 : 0; };
    auto twoGemsEach = [](const Item& item) { return Stack("gems", 2 * item.Count()); };
    // Milk held is 30 and the limiter allows 5, so the most is the smaller of 5 and 30 minus what
    // is held back: 5, then 3, and 0 where 40 exceeds the stock.
    for (auto [heldBack, most] : {std::pair{0, 5}, {27, 3}, {40, 0}}) {
        SCOPED_TRACE(heldBack);
        // Wishes for more than the limits allow, so the counter opens at the most, and a result of
        // 0 has to be written by the window.
        picked = Stack("milk", 20);
        Pick(fiveMilk, twoGemsEach, [heldBack](const ItemData&, const Item&) { return heldBack; });
        EXPECT_EQ(Tiles(), Names{"milk"});
        EXPECT_EQ(Counter(), Format("{0}/{0}", most));
        EXPECT_EQ(TextOf("price/amount"), ToText(2 * most));
        for (auto button : {"max", "up", "send"}) TapWidget(button);
        EXPECT_EQ(picked.Count(), most);
        Close();
    }
}

TEST_F(GoodsPicker, KindAloneComesFromTheAllowedOnesHeldOrNot) {
    // The allowed list decides what is shown: cheese gets a tile although none is held.
    UIStorage::GetItemData(picked, Note("selected"), Note("canceled"), {Stack("cheese", 0), Stack("bread", 4)});
    Settle();
    EXPECT_EQ(Tiles(), (Names{"cheese", "bread"}));
    TapTile(0);
    EXPECT_FALSE(FindWidget("picker/count") || FindWidget("picker/price"));
    TapWidget("send");
    EXPECT_EQ(picked.Name(), "cheese");
    Close();
    Show("barn");
    EXPECT_EQ(Tiles(), (Names{"milk", "bread"}));

    Give("old_photo", 1);
    UIStorage::GetItemData(picked, {}, {}, {Stack("bread", 4), Stack("wheat", 0)});
    Settle();
    // One step back from the barn is the wallet, whose photo is not among the allowed kinds; the
    // next step reaches the silo, where wheat is allowed at a count of 0.
    TapAndSettle(WidgetAt("previous"));
    EXPECT_EQ(Tiles(), Names());
    EXPECT_TRUE(FindWidget("nothing/fitting")) << "the wallet isn't empty";
    TapAndSettle(WidgetAt("previous"));
    EXPECT_EQ(Tiles(), Names{"wheat"});
}

TEST_F(GoodsPicker, CallerThatClosesTheWindowIsNotCanceled) {
    // The pick must count as answered before the callback runs, since the callback itself closes
    // the window.
    UIStorage::GetItem(Stack("milk", 1), Callback<>([] { Window().Close(); }), Note("canceled"));
    Settle();
    TapWidget("send");
    EXPECT_FALSE(Window().IsOpened());
    EXPECT_EQ(answers, Names{});
}

TEST_F(GoodsPicker, ReplacedClosedAndRefusedPicksAreCanceledOnce) {
    Pick();
    UIStorage::GetItem(Stack("wheat", 1), Note("second selected"), Note("second canceled"));
    Settle();
    EXPECT_EQ(answers, Names{"canceled"});
    EXPECT_EQ(TextOf("Storage/title/label"), "Silo");
    TestInterface::PressBack();
    Settle();
    EXPECT_EQ(answers, (Names{"canceled", "second canceled"}));

    answers.clear();
    // With opening refused, the pick is canceled although no window appeared. Its limiter allows
    // nothing, so the tiles after OpenForced show that the limiter was dropped with the pick.
    Window().CanOpen.Add<&Refuse>();
    Pick([](const ItemData&) { return 0; });
    EXPECT_EQ(answers, Names{"canceled"});
    Window().OpenForced();
    Settle();
    EXPECT_EQ(Window().Mode(), StorageMode::Browsing);
    EXPECT_EQ(Tiles(), (Names{"milk", "bread"}));
    Close();
    EXPECT_EQ(answers, Names{"canceled"});
}

TEST_F(GoodsPicker, CancelMayBeginTheNextPick) {
    // The next pick starts from inside the closing of the first, so the window must let go of the
    // old request before it calls back, or the new one would be lost.
    UIStorage::GetItem(picked, {}, Callback<>([this] { UIStorage::GetItem(Stack("milk", 2), Note("again"), {}); }));
    Settle();
    Close();
    EXPECT_EQ(Counter(), "2/30");
    TapWidget("send");
    EXPECT_EQ(answers, Names{"again"});
}
