/*
 * Tests the dialogs about missing items, full storages and prices. The tests open them through
 * Payment, through a storage's request for room or directly with Show(), and press their buttons
 * by path. Then they look at the items, the storage and the widgets that can be seen.
 */
#include "DialogTest.h"

#include "core/language/Language.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/ui/Group.h"
#include "engine/ui/Text.h"

using TestInterface::Settle;

class DialogPresetsTest : public DialogTest {
protected:
    static ItemStorage& Barn() { return Items().GetStorage(ItemId("plank")); }
    static void AskForRoom() {
        Items().StorageRequestUpgrade(ItemId("plank"));
        Settle();
    }
    // Hidden, as there is no video to watch; none when it was never asked for.
    static SceneObject* VideoOffer() { return WidgetAt("elements").FindChild("Video"); }
};

TEST_F(DialogPresetsTest, GemsAreSpentOnAShortageOnlyWhenThePlayerAgrees) {
    Start();
    Give("gems", 100);
    Give("plank", 1);
    // One plank of three is there, so two are missing and just these are priced in gems. Agreeing
    // spends the old plank together with the two bought, which leaves 0.
    const double price = GamePricing::ItemPrice(Stack("plank", 2));
    auto pay = [&] {
        Payment::Pay(Stack("plank", 3), Note("paid"), Note("declined"));
        Settle();
    };

    pay();
    EXPECT_EQ(TextOf("Items/list/label"), "2");
    EXPECT_EQ(TextOf("Button/count"), ToText(price));
    Press("Dialog/close");
    EXPECT_EQ(TakeCalls(), Calls{"declined"});
    EXPECT_EQ(Count("gems"), 100);

    pay();
    Press("buttons/Button");
    EXPECT_EQ(TakeCalls(), Calls{"paid"});
    EXPECT_EQ(Count("gems"), 100 - price);
    EXPECT_EQ(Count("plank"), 0);
}

TEST_F(DialogPresetsTest, AVideoIsOfferedForOneOfTheFirstItemThatIsNoCurrency) {
    Start(
        R"("set": { "UIDialogPresets.Presets": [ { "is": "NeedResourcePreset", "useLabel": true, "useConfirmButton": true } ] })");
    Payment::ShowBuyDialog({Stack("coins", 5)}, {}, {}, Stack("gems", 1));
    Settle();
    EXPECT_FALSE(VideoOffer());
    EXPECT_EQ(PartsIn("elements"), (Calls{"Label", "Items"}));
    EXPECT_EQ(TextOf("elements/Label"), TextOf("Dialog/title"));
    EXPECT_FALSE(FindWidget("Items/message"));
    EXPECT_EQ(PartsIn("buttons"), Calls{"ConfirmButton"});

    // Coins are a currency, so the plank behind them is what the video offers, and one of it
    // though four are needed.
    Payment::ShowBuyDialog({Stack("coins", 5), Stack("plank", 4)}, {}, {}, Stack("gems", 1));
    ASSERT_TRUE(VideoOffer());
    EXPECT_EQ(VideoOffer()->FindChild("count")->GetComponent<Text>()->GetText(), "x1");
}

TEST_F(DialogPresetsTest, AFullStorageOffersItsUpgrade) {
    Start();
    Give("coins", 10);
    AskForRoom();
    EXPECT_EQ(TextOf("Dialog/title"), "Barn");
    EXPECT_EQ(TextOf("StorageProgress/label"), "100+50");
    EXPECT_FALSE(VideoOffer());
    Press("buttons/Button");
    // The reload shows that the upgrade was saved: 100 + 50 = 150.
    SaveAndReload();
    EXPECT_EQ(Barn().MaxCapacity(), 150);
    EXPECT_EQ(Count("coins"), 0);
    EXPECT_FALSE(IsOpen());
}

TEST_F(DialogPresetsTest, WhatAnUpgradeLacksIsBoughtAfterASecondQuestion) {
    Start();
    Give("gems", 100);
    AskForRoom();
    // There are no coins, so the first press raises a second question and the level stays 0. The
    // next press pays with gems and upgrades at once.
    Press("buttons/Button");
    EXPECT_EQ(TextOf("Dialog/title"), Language::Get("naw_title"));
    EXPECT_EQ(Barn().StorageLevel(), 0);
    Press("buttons/Button");
    EXPECT_EQ(Barn().StorageLevel(), 1);
    EXPECT_LT(Count("gems"), 100);
}

TEST_F(DialogPresetsTest, TheLargestStorageOffersNothing) {
    Start();
    // Level 3 is the last, so a floating message takes the dialog's place.
    Barn().SetStorageLevel(3);
    AskForRoom();
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(TextOf("FloatingMessage/label"), Language::Get("storage_upgrade_largest", "Barn"));
}

TEST_F(DialogPresetsTest, WhoeverCantPaySeesWhatIsMissingAndTheAgreementGreyUntilHeCan) {
    Start();
    // 231 of 250 coins leave 19 missing, and the planks are missing too. So 19 more coins change
    // nothing for the buttons; two planks then free both without the dialog being shown again. The
    // red button isn't greyed, so refusing stays possible.
    Give("coins", 231);
    Show({GUIController::AddItemsListBuy("", {Stack("coins", 250), Stack("plank", 2)}),
          GUIController::AddButtonConfirm(), GUIController::AddButtonBlue("Repair"),
          GUIController::AddButtonRed("No")});
    auto greyButtons = [] {
        Calls grey;
        for (SceneObject* button : WidgetAt("buttons").Children())
            if (button->IsActive() && button->GetComponent<Group>()->IsGrey()) grey.push_back(button->Name());
        return grey;
    };
    EXPECT_EQ(TextOf("BuyItems/bank/label"), "19 more");
    EXPECT_EQ(greyButtons(), (Calls{"ConfirmButton", "BlueButton"}));
    EXPECT_EQ(TextOf("ConfirmButton/tooDear"), Language::Get("dialog_too_dear"));
    Give("coins", 19);
    EXPECT_EQ(greyButtons().size(), 2u);
    Give("plank", 2);
    EXPECT_EQ(greyButtons(), Calls{});
    EXPECT_TRUE(FindWidget("ConfirmButton/tick") && !FindWidget("ConfirmButton/tooDear"));

    // The same button serves a question that costs nothing.
    Items().RemoveItem(ItemId("coins"), 250);
    Show({GUIController::AddButtonConfirm()});
    EXPECT_EQ(greyButtons(), Calls{});
}

TEST_F(DialogPresetsTest, ATileBuysItsOwnShortageAndTheDialogStays) {
    Start();
    Give("gems", 100);
    Show({GUIController::AddItemsListBuy("", {Stack("plank", 2)})});
    RunFor(0.5);  // the tile pops up
    Press("BuyItems/buy");
    EXPECT_EQ(Count("plank"), 2);
    EXPECT_FALSE(FindWidget("BuyItems/buy"));
    // The place of the button is kept while this dialog shows. One that opens with nothing missing
    // has no such place.
    EXPECT_TRUE(IsOpen() && FindWidget("BuyItems/buttonRoom"));
    Show({GUIController::AddItemsListBuy("", {Stack("plank", 2)})});
    EXPECT_FALSE(FindWidget("BuyItems/buttonRoom")) << "nothing is missing";
}
