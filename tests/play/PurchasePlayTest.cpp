#include "PlayTest.h"
#include "camera/GameCamera.h"
#include "economy/boosters/VIP.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Scenes.h"
#include "services/bank/BankBundles.h"
#include "services/bank/PlayerValue.h"
#include "services/bank/SpecialOffers.h"
#include "services/store/StandInStore.h"
#include "state/entities/PlayerEntities.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

namespace {

using PurchasePlay = PlayTest;

TEST_F(PurchasePlay, ABundleIsBoughtOnTheSheetAndIsThereAfterARestart) {
    Launch(5);
    // The expected sum is worked out before the purchase from the bundle's own amount, so it
    // follows a change of that amount.
    const double gems = Count("gems") + BankBundles::getByTag("bundle_better_pay")->Amount();
    EntityBase::Create(&Kind("fountain"), {8, 0, 16});  // where the gift would go

    Play("buy bundle_better_pay\n wait 0.2");
    EXPECT_EQ(TextOf("TestStore/price"), "$3.99");
    Play("tap TestStore/buy\n wait 3");
    EXPECT_FALSE(FindWidget("TestStore/buy"));
    EntityBase* cup = PlayerEntities::Current()->GetEntity(&Kind("golden_cup"));
    ASSERT_TRUE(cup);
    const Vector3 place = cup->ViewObjectWorldPosition();
    EXPECT_TRUE(Map::CheckFreeSpace(cup->GetData<ComponentMapObjectData>()->GetMapObject(), place));
    // Viewport coordinates run from 0 to 1, so the cup has to stand within a tenth of the middle
    // of the view, although the fountain holds the first choice of place.
    EXPECT_LT(glm::distance(Vector2(Camera::Main()->WorldToViewport(place)), Vector2(0.5f)), 0.1f);

    LeaveFor(60);
    EXPECT_EQ(Count("gems"), gems);
    EXPECT_EQ(VIP::BoosterGetLevel(BoosterType::IncreaseBoardReward), 1);
    // Exactly one: coming back must neither lose the cup nor hand it out a second time.
    EXPECT_EQ(PlayerEntities::Current()->CountOf(&Kind("golden_cup")), 1);
    EXPECT_EQ(BankBundles::BuyCount(), 1);
    // The sum is kept in cents, so $3.99 counts as 399.
    EXPECT_EQ(PlayerValue::Current()->GetBuySum("bundle_better_pay"), 399);
}

TEST_F(PurchasePlay, TheSheetCoversTheGameAndCanAlwaysBeLeftWithoutBuying) {
    Launch(5);
    // The tap on the price leaves the sheet open. The next one aims at the shop button behind it,
    // but only closes the sheet, so no window opens.
    Play("buy gems_pouch\n tap TestStore/price\n tap MainDisplay/shop\n wait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), testing::IsEmpty());
    EXPECT_FALSE(FindWidget("TestStore/buy")) << "a tap beside it only closes it";
    Play("buy gems_pouch\n tap TestStore/cancel\n tap MainDisplay/shop\n wait 1\n buy gems_pouch\n wait 0.2\n back\n "
         "wait 1");
    EXPECT_FALSE(FindWidget("TestStore/buy"));
    // After a cancel the shop button works again and opens this window. The back step then closes
    // the second sheet alone and leaves the shop standing.
    EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre("ShopWindow"));

    // With all input of the game blocked, the sheet still has to take the tap on cancel.
    InputRestrictions::Block(Player::Current(), InputRestrictions::Restrictions::Everything);
    Play("buy gems_pouch\n tap TestStore/cancel");
    EXPECT_FALSE(FindWidget("TestStore/buy"));
    EXPECT_EQ(BankBundles::BuyCount(), 0);
}

TEST_F(PurchasePlay, TheTestStoreDeliversAgainWhatTheGameCouldNotTake) {
    Launch(5);
    const double gems = Count("gems") + BankBundles::getByTag("gems_pouch")->Amount();
    Player::Current()->Save();
    Play("buy gems_pouch\n wait 0.2");
    // The sheet is already open when this load fails, so the purchase meets a game that can't take
    // it, and the count stays at 0. The save made before is what the player comes back to.
    Player::Current()->Load({{"ltv", "damaged"}});
    RunFor(1);
    EXPECT_TRUE(TookOneError("did not load"));
    TapWidget("TestStore/buy");
    EXPECT_EQ(BankBundles::BuyCount(), 0);

    LeaveFor(60);
    EXPECT_EQ(Count("gems"), gems);
    // Once the gems have arrived, nothing may be left unconfirmed in the store's own file.
    EXPECT_THAT(*Disk::Read(Disk::SaveFolder() / StandInStore::FileName), testing::HasSubstr(R"("unconfirmed":{})"));
}

TEST_F(PurchasePlay, AllThatBoostersAndOffersNameIsSold) {
    Launch(6);
    for (const VirtualGood* good : BankBundles::list()) {
        SCOPED_TRACE(good->Tag);
        // If two bundles shared a tag, the lookup would give the same one for both, and one of
        // them would fail here.
        EXPECT_EQ(BankBundles::getByTag(good->Tag), good);
        EXPECT_TRUE(good->Image && good->Amount() > 0 && std::ssize(good->BundleContent) <= good->MaxItems);
    }
    for (const BoosterSettings* booster : VIP::Instance()->Settings)
        for (const std::string& tag : booster->containedInBundles) EXPECT_TRUE(BankBundles::getByTag(tag)) << tag;

    // That is a whole day: 24 times 3600 seconds.
    Play("skip 86400");
    ASSERT_TRUE(RunUntil(SpecialOffers::IsActive));
    auto expectDiscounts = [] {
        for (const OfferType* offer : Scenes::Find<SpecialOffers>()->Offers)
            EXPECT_TRUE(offer->SaleAmount() > 0 && offer->MaxBuyCount > 0) << offer->OfferName();
    };
    expectDiscounts();
    Play(Format("buy {0}\n tap TestStore/buy", SpecialOffers::Offer()->OfferName()));
    EXPECT_FALSE(SpecialOffers::IsActive());
    // The offers are checked again because the purchase has just ended the one that was running.
    expectDiscounts();
}

}
