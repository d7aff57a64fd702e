/*
 * Presents the running special offer and starts its purchase. Everything asks OfferedGood first,
 * which gives null once no offer is active, so that neither opening, ticks nor the store's answer
 * touch an offer that is gone. From opening to closing it listens to the clock, the offer's end
 * and the store; a tick moves the time bar or closes the window.
 */
#include "windows/offers/UISuperOfferInterface.h"

#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "economy/boosters/ExVIP.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "services/bank/SpecialOffers.h"
#include "services/bank/VirtualGood.h"
#include "services/store/IAPWrapper.h"
#include "state/items/ItemData.h"
#include "ui/bars/UITimeSlider.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(UISuperOfferInterface, oldPrice, newPrice, saleText, countText, icon, slider, items, modes)
METHODS(UISuperOfferInterface, BuyOffer)

static const VirtualGood* OfferedGood() {
    return SpecialOffers::IsActive() ? SpecialOffers::Offer()->MainGood() : nullptr;
}

bool UISuperOfferInterface::TryOpen() { return OfferedGood(); }

void UISuperOfferInterface::OnOpen() {
    if (const VirtualGood* good = OfferedGood()) {
        ShowPrices(*SpecialOffers::Offer());
        ShowGoods(*good);
        ShowTimeLeft(*SpecialOffers::Offer(), true);
    }
    heard.To<&Self::ClockTick>(Clocks::OnTick);
    // By the next second he may have tapped on what is no longer offered.
    heard.To<&Self::OnOfferEnd>(SpecialOffers::OnOfferEnd);
    heard.To<&Self::OnStoreAnswered>(IAPWrapper::OnEveryLoad);
    ClockTick();
}

void UISuperOfferInterface::OnClose() { heard.Stop(); }

void UISuperOfferInterface::OnStoreAnswered() {
    // The store's answer may bring other price texts, so only the prices are written again; goods
    // and time stay as they are.
    if (OfferedGood()) ShowPrices(*SpecialOffers::Offer());
}

void UISuperOfferInterface::ShowPrices(const OfferType& offer) {
    // Without a reduction the old price and the badge are hidden, and BaseGood isn't asked for.
    const int sale = offer.SaleAmount();
    oldPrice->GetObject().SetActive(sale > 0);
    saleText->GetObject().Parent()->SetActive(sale > 0);
    if (sale > 0) {
        oldPrice->SetText(offer.BaseGood()->PriceText());
        saleText->SetText(Format("−{0}%", sale));
    }
    newPrice->SetText(offer.MainGood()->PriceText());
}

void UISuperOfferInterface::ShowGoods(const VirtualGood& good) {
    // A negative index, for a tag without a look, becomes 0, the first look.
    modes->SetMode(std::max(modes->ModeIndex(good.Tag), 0));

    // What comes with a booster stands apart from the tiles.
    ItemList tiles = good.GetItems();
    // The first item is the one that is set apart, so the order of the good's items matters. With
    // a booster and three items, the first goes to the icon and count, and the other two become
    // tiles 1 and 2.
    const bool hasApart = !tiles.empty() && ExVIP::GotBooster(good);
    countText->GetObject().SetActive(hasApart);
    icon->GetObject().SetActive(hasApart);
    if (hasApart) {
        countText->SetText(ToStringShortened(tiles.front().Count()));
        icon->SetSprite(tiles.front().Data()->icon);
        tiles.erase(tiles.begin());
    }

    items->Clear();
    for (int number = 1; const Item& item : tiles) {
        auto* tile = items->GetItem<ItemPrefab>();
        tile->index = number++;
        tile->ShowCount(item);
    }
}

void UISuperOfferInterface::ShowTimeLeft(const OfferType& offer, bool instant) {
    slider->Set(double(SpecialOffers::Timeout() - Clocks::Time()), offer.OfferTime, instant);
}

void UISuperOfferInterface::ClockTick() {
    if (OfferedGood()) ShowTimeLeft(*SpecialOffers::Offer(), false);
    else Close();
}

void UISuperOfferInterface::BuyOffer() {
    // Taken before the window closes. If the offer has ended by now it is null, and the tap only
    // closes the window and leaves a line in the log.
    const VirtualGood* good = OfferedGood();
    Close();
    if (good) IAPWrapper::Purchase(good->ShopTag());
    else Log::Error("offer is null");
}
