/*
 * Draws one row of the trader's window and turns a tap on it into a purchase, a choice of goods or
 * a payout. The methods that show something pass through Show, which keeps the item and the mode,
 * and OnTap later reads both back to decide what to do. Goods picked for sale go to Owner, which
 * loads them into the trader and shows the window again. Owner must be set before goods or slots
 * are shown, since their prices are asked through it.
 */
#include "game_economy/trader/FestivalBoxItem.h"

#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game_economy/trader/UINewFestivalInterface.h"
#include "presentation/switching/ModeSwitcher.h"
#include "windows/storage/UIStorage.h"

FIELDS(FestivalBoxItem, priceText, priceIcon, bottomText, countText, itemIcon, unloadButton, modeSwitcher, Owner)

using ItemFlagged = EntityTrader::ItemFlagged;
using ItemTimed = EntityTrader::ItemTimed;

void FestivalBoxItem::OnWake() {
    if (unloadButton) unloadButton->OnClick.Add<&FestivalBoxItem::DoUnload>(this);
}

// Showing

void FestivalBoxItem::Show(Mode mode, const Item& item) {
    StopAllRoutines();
    myItem = item;
    currentMode = mode;
    modeSwitcher->SetMode(mode);
    // One ware after the other is bought in a row, but a place takes gems.
    if (auto* costly = GetComponent<TapsAfterPause>()) costly->SetEnabled(mode == Mode::Slot);
}

void FestivalBoxItem::SetPrice(const Item& price) {
    priceText->SetText(ToStringShortened(price.Count()));
    priceIcon->SetSprite(price.Icon());
}

void FestivalBoxItem::ShowGoods() {
    itemIcon->SetSprite(myItem.Icon());
    countText->SetText(ToStringShortened(myItem.Count()));
}

void FestivalBoxItem::ShowEmpty() {
    Show(Mode::Empty, nullptr);
    bottomText->SetText(Language::Get("empty"));
}

void FestivalBoxItem::ShowLoaded(const Item& item) {
    const ItemTimed sold = ItemTimed::As(item);
    // Goods whose sale is still running stay in Selected and only lose the unload button below; a
    // timer that has run out gives Ready.
    Show(sold.TimerReached() ? Mode::Ready : Mode::Selected, item);
    ShowGoods();
    SetPrice(Owner->Trader()->GetSellPrice(item));
    // What has been taken from the player can't be given back.
    if (unloadButton) unloadButton->GetObject().SetActive(!sold.TimerStarted());
}

void FestivalBoxItem::ShowBuy(const ItemFlagged& item) {
    Show(item->IsBought ? Mode::Sold : Mode::Buy, item);
    ShowGoods();
    if (item->IsBought) bottomText->SetText(Language::Get("sold"));
    else SetPrice(Owner->Trader()->GetBuyPrice(item));
}

// The marker tells the two kinds apart when it is tapped.
void FestivalBoxItem::ShowSlotBuy(bool isSellSlot) {
    Show(Mode::Slot, isSellSlot ? Item(Item::NoKind, 0) : ItemFlagged(Item::NoKind, 0));
    const EntityTrader& trader = *Owner->Trader();
    SetPrice(isSellSlot ? trader.SellSlotPrice() : trader.BuySlotPrice());
}

// Taps

void FestivalBoxItem::OnTap() {
    EntityTrader* trader = Owner ? Owner->Trader() : nullptr;
    if (!trader) return;
    const ItemFlagged offered = ItemFlagged::As(myItem);
    switch (currentMode) {
    // ShowEmpty has left a null item, so the picker gets a fresh one with no kind and a count of
    // zero.
    case Mode::Empty: myItem = Item(Item::NoKind, 0); return PickGoods();
    case Mode::Selected:
        if (!ItemTimed::As(myItem).TimerStarted()) PickGoods();
        return;
    case Mode::Buy:
        if (!offered) throw std::logic_error("Only goods on offer can be bought");
        // Buy also returns false when it has only asked for money or space, and then the row stays
        // on offer. On success it has set IsBought, so ShowBuy paints the row as Sold.
        if (trader->Buy(offered, false, nullptr)) ShowBuy(offered);
        return;
    case Mode::Slot:
        if (offered) trader->BuyStockSlot();
        else trader->BuySellSlot();
        return Owner->Refresh(true);
    case Mode::Ready:
        if (!ItemTimed::As(myItem).TimerReached()) return;
        // Collects from each slot that is ready, not just from this row, hence the refresh of the
        // whole list.
        trader->GetReward();
        return Owner->Refresh(true);
    case Mode::Sold:
    case Mode::Timer: return;
    }
}

// Unloading is loading nothing: the null item reaches SellingLoad, which empties the place unless
// its sale has started.
void FestivalBoxItem::DoUnload() {
    const int slot = index;
    ShowEmpty();
    if (Owner) Owner->AddItem(nullptr, slot);
}

void FestivalBoxItem::PickGoods() {
    Ref<EntityTrader> trader = Owner->Trader();
    auto reopen = [this] {
        if (Owner && Owner->Trader()) Owner->Open(Owner->Trader());
    };
    // AcceptItem takes no argument, so the choice has to come back through myItem. The questions
    // hold their trader or owner by Ref and answer zero or an empty item once it is gone, as the
    // picker may still be open then.
    UIStorage::GetItem(
        myItem, {this, [this] { AcceptItem(); }}, {this, reopen},
        [trader](const ItemData& kind) { return ItemLimiter(trader, kind); },
        [trader](const Item& item) { return GetPrice(trader, item); },
        [owner = Owner](const ItemData& kind, const Item& target) { return LoadedCount(owner, kind, target); });
}

void FestivalBoxItem::AcceptItem() {
    if (Owner) Owner->AddItem(myItem, index);
}

double FestivalBoxItem::ItemLimiter(const EntityTrader* trader, const ItemData& kind) {
    return trader ? trader->GetMaxSellCount(&kind) : 0;
}

Item FestivalBoxItem::GetPrice(const EntityTrader* trader, const Item& item) {
    return trader ? trader->GetSellPrice(item) : Item();
}

double FestivalBoxItem::LoadedCount(const UINewFestivalInterface* owner, const ItemData& kind, const Item& target) {
    return owner ? owner->ItemInListCount(kind, target) : 0;
}
