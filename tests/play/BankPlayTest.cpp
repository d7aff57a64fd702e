/*
 * Plays purchases through: gems for someone who has run out, a booster, and an offer that opens by
 * itself. TestStore's buy and cancel buttons answer for the payment, and the tests read the
 * outcome from the open windows, the item counts and the widgets on the main display. One test
 * plays nothing and compares the offers' data with the looks of their window.
 */
#include "economy/boosters/ExVIP.h"
#include "engine/scene/Scenes.h"
#include "play/PlayTest.h"
#include "presentation/switching/ModeSwitcher.h"
#include "services/bank/BankBundles.h"
#include "services/bank/SpecialOffers.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "windows/offers/UISuperOfferInterface.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using BankPlay = PlayTest;

TEST_F(BankPlay, WhoLacksGemsIsLedToThemAndHasThemAfterARestart) {
    Launch(5);
    // Both counts are read before the script runs, so 30 gems become "give gems -30" and leave 0.
    // With neither wheat nor gems, the bread leads to a dialog whose button goes on to the bank.
    Play(Format("give gems -{0}\n give wheat -{1}\n tap bakery\n wait 3\n tap bakery\n wait 1", Count("gems"),
                Count("wheat")));
    Play("drag Factory/bread bakery\n wait 1\n tap Dialog/buttons\n wait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIBank"));
    Play("tap Bank/list/Bundle:2\n wait 0.5\n tap TestStore/cancel\n wait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_EQ(Count("gems"), 0);

    Play("tap money/gems\n wait 1\n tap Bank/list/Bundle:2\n wait 0.5\n tap TestStore/buy\n wait 1");
    // The purse stood at 0 after the cancelled purchase, so the 170 found on coming back are what
    // the second one brought.
    LeaveFor(60);
    EXPECT_EQ(Count("gems"), 170);
}

TEST_F(BankPlay, ABoosterShowsInTheWindowThatItServes) {
    Launch(5);
    Play("tap money/coins\n wait 1\n tap Bank/tabs/boosters\n wait 1\n tap Bank/list/Bundle:5\n wait 0.5");
    Play("tap TestStore/buy\n wait 1\n tap bakery\n wait 3\n tap bakery\n wait 1");
    EXPECT_EQ(TextOf("Factory/quickRecipes/value"), "-10%");
}

TEST_F(BankPlay, EachOfferWithABoosterHasItsOwnLookWhichTellsOfIt) {
    Launch(6);
    const auto& looks = *GUIManager::GetWindow<UISuperOfferInterface>()->GetComponent<ModeSwitcher>();
    // Looks are found by the bundle's tag. A bundle with a booster therefore needs a mode under
    // the same tag, and index 0 doesn't count as one.
    for (const OfferType* offer : Scenes::Find<SpecialOffers>()->Offers)
        for (const auto& choice : offer->BundleBySpendingTag.Values)
            if (ExVIP::GotBooster(*BankBundles::getByTag(choice.Tag))) EXPECT_GT(looks.ModeIndex(choice.Tag), 0);
}

TEST_F(BankPlay, AnOfferOpensByItselfAndGoesOnceItIsBought) {
    Launch(6);
    EXPECT_FALSE(FindWidget("MainDisplay/offer"));
    Play("skip 86400");
    ASSERT_TRUE(RunUntil([] { return !TestInterface::OpenWindows().empty(); }));
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UISuperOfferInterface"));
    // Closing the offer leaves its button on the main display, which opens it again. After the
    // purchase both the window and the button have to be gone.
    Play("wait 1\n tap Offer/close\n wait 1\n tap MainDisplay/offer\n wait 1\n tap Offer/buy\n tap TestStore/buy\n "
         "wait 1");
    EXPECT_EQ(BankBundles::BuyCount(), 1);
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_FALSE(FindWidget("MainDisplay/offer"));
}

}
