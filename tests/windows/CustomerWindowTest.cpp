/*
 * Plays a customer's order from the tap on him to delivery, refusal or departure, and checks the
 * window, his walking, the camera's zoom and the stock along the way. Customer makes a citizen
 * with an order, TapOn opens the window, and DragOut pulls a needed tile out to hand the goods
 * over. When something is missing, the offer reaches KeepOffer, which stores the purchase in
 * buyMissing until a test calls it. So the order can change or vanish between the offer and the
 * purchase.
 */
#include "camera/GameCamera.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "support/TestInterface.h"
#include "support/TownsfolkTest.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/customers/UIMobsInterface.h"
#include "windows/storage/UIStorage.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::IsEmpty;

// Somebody whose order another window shows.
class Guest : public EntityCitizen {
    OBJECT(Guest, EntityCitizen)
};
FIELDS(Guest)

namespace {

// Stands in for the dialog that sells what is missing.
Payment::Action buyMissing;
// Nothing is bought here: an empty buyMissing means that no offer came, and calling it plays the
// player's consent at a moment the test picks.
void KeepOffer(const ItemList&, Payment::Action onAccept, Payment::Action, const Item&) { buyMissing = onAccept; }

class CustomerWindow : public TownsfolkTest {
protected:
    using Names = std::vector<std::string>;

    CustomerWindow() {
        Citizen("guest", "Guest");
        // The links decide which window a citizen leads to: a Guest to the storage, an EntityNPC
        // to the customer window.
        StartTown(Alone(R"({ "use": "windows/Customer" }, { "use": "windows/Storage" })") + R"(,
            { "entityGUIManager": { "BehaviourLinks": [
                { "Behaviour": "Guest", "Type": "UIStorage" }, { "Behaviour": "EntityNPC", "Type": "UIMobsInterface" }] } })");
        Settle();
        WorldTouches::LookAt({});
        Create("hut", {-20, 0, -20});
        Payment::OnConfirmationRequested.Add<&KeepOffer>();
    }
    // The action is global and outlives the town, so a leftover would make a later test believe
    // that an offer had come.
    ~CustomerWindow() override { buyMissing = nullptr; }

    // Each wish is for two pieces. The rewards differ in visibility: the pay list shows a tile for
    // the 7 pips, while the 9 coins and the plum are paid without one.
    static EntityCitizen& Customer(Vector3 position, std::initializer_list<const char*> wishes) {
        EntityCitizen& citizen = Ann(position);
        auto order = std::make_shared<QuestInfo>();
        for (const char* wish : wishes) order->Tasks.emplace_back(ItemId(wish), 2);
        order->Rewards = {{ItemId("coins"), 9, QuestRewardVisibility::Hidden},
                          {ItemId("pip"), 7, QuestRewardVisibility::Normal},
                          {ItemId("plum"), 1, QuestRewardVisibility::Mystery}};
        Book().AddQuest(order);
        citizen.GiveQuest(order);
        return citizen;
    }
    static void TapOn(const EntityBase& entity) {
        WorldTouches::Tap(entity.Position() + Vector3(0, 0.5f, 0));
        Settle();
    }
    static void DragOut() {
        DragWidget("needs/tile", Vector2(0, 300));
        Settle();
    }
    // A tile that can't be dragged stands in brackets.
    static Names Tiles(std::string_view list) {
        Names texts;
        for (GUIItem& entry : WidgetAt<GUIList>(list)) {
            auto& tile = dynamic_cast<ItemPrefab&>(entry);
            texts.push_back(Format(tile.Active() ? "{0}" : "({0})", tile.Text->GetText()));
        }
        return texts;
    }
    static bool IsShown() { return GUIManager::GetOpened<UIMobsInterface>(); }
    static bool Walks(const EntityCitizen& citizen) { return citizen.GetUnit()->IsMoving(); }
    static float Zoom() { return GameCamera::Instance()->ZoomTarget(); }
};

}

TEST_F(CustomerWindow, ATapShowsTheOrderAndADraggedTileFillsIt) {
    EntityCitizen& ann = Customer({1, 0, 1}, {"plum", "wheat"});
    const float zoomBefore = Zoom();
    TapOn(ann);
    EXPECT_FALSE(Walks(ann));
    EXPECT_EQ(Zoom(), GameCamera::Instance()->GetZoomValue(GameCamera::ZoomLevel::Close));
    EXPECT_THAT(Tiles("Customer/needs"), ElementsAre("0/2", "0/2"));
    EXPECT_THAT(Tiles("Customer/pay"), ElementsAre("7"));

    // Six seconds let the opening finish, so that the forty counted frames are those of a window
    // at rest.
    RunFor(6);
    EXPECT_EQ(AllocationsIn([] { Frames(40); }), 0u);

    Give("plum", 5);
    Give("wheat", 2);
    // A pull of 20 is too short to deliver, unlike the 300 of DragOut.
    DragWidget("needs/tile", Vector2(0, 20));
    EXPECT_TRUE(IsShown());
    DragOut();
    EXPECT_FALSE(IsShown() || ann.Quest());
    // One tile delivers the whole order: 5 plums less 2 plus the mystery plum make 4, and 2 wheat
    // less 2 make 0.
    EXPECT_EQ(std::tuple(Count("plum"), Count("wheat"), Count("pip"), Count("coins")), std::tuple(4, 0, 7, 9));
    EXPECT_TRUE(Walks(ann));
    EXPECT_EQ(Zoom(), zoomBefore);
}

TEST_F(CustomerWindow, NextGoesAroundAndPassesOverWhoWantsNothingAnyMore) {
    // The orders hold three, two and one wishes, so the number of tiles tells whose order the
    // window shows.
    EntityCitizen &first = Customer({1, 0, 1}, {"plum", "wheat", "pip"}),
                  &second = Customer({-2, 0, 3}, {"plum", "pip"}), &third = Customer({4, 0, -2}, {"plum"});
    TapOn(first);
    third.TryRejectQuest();
    TapWidget("Customer/next");
    EXPECT_EQ(Tiles("Customer/needs").size(), 2u);
    // Going on to the second customer doesn't release the first: both stand until the window is
    // left.
    EXPECT_FALSE(Walks(second) || Walks(first));
    TapWidget("Customer/wait");
    EXPECT_TRUE(Walks(second) && Walks(first));

    RunFor(1);
    WorldTouches::LookAt(first.Position());
    TapOn(first);
    TapWidget("Customer/next");
    TapWidget("Customer/next");
    EXPECT_EQ(Tiles("Customer/needs").size(), 3u);
    // With the second gone and the third's order rejected, there is nobody else to go to, so the
    // window stays with the first and loses its button.
    second.Destroy();
    TapWidget("Customer/next");
    EXPECT_EQ(Tiles("Customer/needs").size(), 3u);
    EXPECT_FALSE(FindWidget("Customer/next"));
}

TEST_F(CustomerWindow, NextLeadsToNobodyWithAWindowOfHisOwn) {
    EntityCitizen& ann = Customer({1, 0, 1}, {"plum"});
    // The guest must really hold an order, or the missing button would prove nothing.
    ASSERT_TRUE(Create<Guest>("guest", {-2, 0, 3}).Quest());
    TapOn(ann);
    EXPECT_TRUE(IsShown());
    EXPECT_FALSE(FindWidget("Customer/next"));
}

TEST_F(CustomerWindow, EveryWayOutLetsHimWalkOnAndGivesTheZoomBack) {
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"wait", [] { TapWidget("Customer/wait"); }},
        {"close", [] { TapWidget("Customer/close"); }},
        {"back", [] { PressBack(); }},
        {"the map",
         [] {
             RunFor(1), Tap({100, 600});
         }},
        {"a window", [] { GUIManager::OpenWindow<UIStorage>(); }},
    };
    EntityCitizen& ann = Customer({1, 0, 1}, {"plum"});
    const float zoomBefore = Zoom();
    for (const auto& [name, leave] : ways) {
        // From the second round on he has walked away, so the camera has to find him again before
        // the tap.
        WorldTouches::LookAt(ann.Position());
        TapOn(ann);
        ASSERT_TRUE(IsShown()) << name;
        leave();
        EXPECT_FALSE(IsShown()) << name;
        EXPECT_TRUE(Walks(ann)) << name;
        EXPECT_EQ(Zoom(), zoomBefore) << name;
        GUIManager::CloseAllWindows();
        RunFor(1.2);
    }

    WorldTouches::LookAt(ann.Position());
    // Tapped without TapOn, whose settling would let the early moment pass: after 0.2 seconds the
    // refuse button does nothing yet, after 0.8 it works.
    WorldTouches::Tap(ann.Position() + Vector3(0, 0.5f, 0));
    RunFor(0.2);
    TapWidget("Customer/refuse");
    EXPECT_TRUE(IsShown() && ann.Quest()) << "the tap was on its way to the map";
    RunFor(0.6);
    TapWidget("Customer/refuse");
    EXPECT_FALSE(IsShown() || ann.Quest());
    EXPECT_EQ(Zoom(), zoomBefore);
    RunFor(4);
    EXPECT_FALSE(Walks(ann)) << "he rejoices first";
    RunFor(1.5);
    EXPECT_TRUE(Walks(ann));

    TapOn(Customer({1, 0, 1}, {"plum"}));
    ASSERT_TRUE(IsShown());
    SaveAndReload();
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(Zoom(), zoomBefore);
}

TEST_F(CustomerWindow, WhatCannotBeDeliveredBoughtOrRefusedLooksSo) {
    EntityCitizen& ann = Customer({1, 0, 1}, {"plum"});
    ann.Quest()->IsBuyable = ann.Quest()->IsSkipable = false;
    TapOn(ann);
    EXPECT_THAT(Tiles("Customer/needs"), ElementsAre("(0/2)"));
    EXPECT_FALSE(FindWidget("Customer/refuse"));
    DragOut();
    // Reports the end of a drag in spite of the locked tile, so the window itself has to turn down
    // what the stock can't fill.
    DragItemPrefab::CallDragEnd(ItemId("plum"), false);
    EXPECT_TRUE(IsShown() && ann.Quest() && !buyMissing);
    Give("plum", 2);
    Frames(2);
    DragOut();
    EXPECT_FALSE(IsShown() || ann.Quest());
}

TEST_F(CustomerWindow, AnOrderThatGoesWhileTheShortageIsOfferedCostsNoGoods) {
    Give("gems", 100);
    Give("plum", 1);
    EntityCitizen& ann = Customer({1, 0, 1}, {"plum"});
    TapOn(ann);
    DragOut();
    ASSERT_TRUE(buyMissing);
    const SharedOrder other = std::make_shared<QuestInfo>();
    ann.GiveQuest(other);
    buyMissing();
    // The purchase goes through, 1 plum held plus 1 bought, but the order it was meant for has
    // been replaced, so nothing is delivered or paid.
    EXPECT_EQ(Count("plum"), 2);
    EXPECT_EQ(Count("pip"), 0);
    EXPECT_EQ(ann.Quest(), other);
    Frames(1);
    EXPECT_THAT(OpenWindows(), IsEmpty());

    EntityCitizen& leaving = Customer({-2, 0, 3}, {"plum", "wheat"});
    WorldTouches::LookAt(leaving.Position());
    TapOn(leaving);
    DragOut();
    leaving.Destroy();
    buyMissing();
    // The 2 wheat bought for the vanished customer stay in stock beside the 2 plums.
    EXPECT_EQ(std::tuple(Count("plum"), Count("wheat"), Count("pip")), std::tuple(2, 2, 0));
    Frames(1);
    EXPECT_FALSE(IsShown());

    EntityCitizen& served = Customer({-2, 0, 3}, {"plum", "pip"});
    TapOn(served);
    DragOut();
    buyMissing();
    // This time the order is still there: 2 plums less 2 plus the mystery one make 1, and the 2
    // bought pips go out while 7 come in.
    EXPECT_EQ(std::tuple(Count("plum"), Count("pip")), std::tuple(1, 7));
    EXPECT_FALSE(IsShown() || served.Quest());
}
