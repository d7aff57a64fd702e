/*
 * Shows the trader's window with one tab for buying his stock and one for selling to him. Refresh
 * is the centre: it sets the texts and buttons for the current mode, then starts one routine that
 * fills the rows and, where there is something to wait for, another that keeps the time. While the
 * window is open, events of the trader and the player's saves lead back to Refresh. Open has to
 * set trader first, since OnOpen subscribes to it and the rows read it.
 */
#include "game_economy/trader/UINewFestivalInterface.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "core/language/LanguageReciever.h"
#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game_economy/trader/FestivalBoxItem.h"
#include "quests/orders/TaskData.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/TabItem.h"
#include "ui/windows/GUIManager.h"
#include "windows/progress/UIProgressInterface.h"
#include "windows/storage/UIStorage.h"

FIELDS(UINewFestivalInterface, title, header, bottomMessage, timePanel, timeMessage, actionButton, buttonText,
       buttonItemPanel, buttonIconCount, requestButton, requestButtonText, requestPricePanel, requestPriceIcon,
       requestPriceText, bubbleMessage, bubbleIcon, itemList, tabs, tabImages)

static void Say(Text* text, std::string_view key) { text->SetText(Language::Get(key)); }

// Opening and closing

void UINewFestivalInterface::OnWake() {
    instance = this;
    Base::OnWake();
    actionButton->OnClick.Add<&UINewFestivalInterface::DoAction>(this);
    requestButton->OnClick.Add<&UINewFestivalInterface::DoRequest>(this);
    LanguageReciever::OnLanguageChanged.Add<&UINewFestivalInterface::OnLanguageChanged>(this);
}

void UINewFestivalInterface::OnStart() {
    // A tab without an image of its own gets null. The index handed back is used as the Mode, so
    // the tabs must stand in the order of that enum.
    for (int i = 0; i < int(tabs.size()); ++i)
        tabs[size_t(i)]->Init(i < int(tabImages.size()) ? tabImages[size_t(i)].Get() : nullptr, "", i == int(mode), i,
                              {this, [this](int index) { OnTabClicked(index); }});
}

bool UINewFestivalInterface::Open(EntityBase* entity) {
    auto* asked = dynamic_cast<EntityTrader*>(entity);
    if (!asked) {
        Log::Error("[UINewFestivalInterface] Trader is not set", this);
        return false;
    }
    // Closing first drops the subscriptions to the former trader; otherwise his events would go on
    // refreshing this window.
    if (IsOpened() && trader != asked) Close();
    trader = asked;
    // One that is only on its way home is shown here: there is nothing left to wait for or to speed up.
    if (asked->SellAsPack && !asked->IsAvailable() && asked->IsSaleRunning()) {
        // Held by Ref, because the trader may be gone by the time the progress window calls back.
        Ref<EntityTrader> away = asked;
        auto hurry = [this, away] {
            if (!away) return;
            away->SellSpeedup(true);
            // Without the gems the bank has opened, and would be closed at once.
            if (!away->IsSaleRunning()) Open(away);
        };
        if (auto* progress = GUIManager::GetWindow<UIProgressInterface>())
            progress->Open(asked->SaleEnd(), asked->NextAvailableDuration(),
                           ExLocalization::CapitalLocalize(asked->Name()), {this, hurry},
                           [away] { return away ? away->SellSpeedUpPrice() : 0; });
        // False because the progress window is shown in place of this one.
        return false;
    }
    // For a window that is already open the call goes on and serves as a refresh, which AddItem
    // relies on.
    if (!WindowBase::Open() && !IsOpened()) return false;
    Refresh(false);
    return true;
}

void UINewFestivalInterface::OnOpen() {
    Base::OnOpen();
    RefreshTabs();
    if (!trader) return;
    heard.To<&Self::OnAvailable>(trader->OnAvailable);
    heard.To<&Self::RefreshSlots>(trader->OnRewardReady);
    heard.To<&Self::RefreshSlots>(trader->OnSend);
    heard.To<&Self::RefreshSlots>(trader->OnItemUpdate);
    heard.To<&Self::OnSaved>(Player::OnSaved);
}

void UINewFestivalInterface::OnClose() {
    Base::OnClose();
    StopAllRoutines();
    // A text set through SetText lasts until the window closes; from then on RefreshRequest may
    // write the bubble again.
    IsTextFixed = false;
    heard.Stop();
}

void UINewFestivalInterface::RefreshSlots() {
    // Sales don't change the stock, so the buying tab isn't painted again for them.
    if (mode == Mode::Sell) Refresh(true);
}

// A save may have renewed the stock, and the rows still show the goods that are gone.
void UINewFestivalInterface::OnSaved() {
    if (mode == Mode::Buy) Refresh(true);
}

void UINewFestivalInterface::OnTabClicked(int index) {
    if (index == int(mode)) return;
    mode = Mode(index);
    RefreshTabs();
    Refresh(false);
}

void UINewFestivalInterface::RefreshTabs() {
    for (int i = 0; i < int(tabs.size()); ++i) tabs[size_t(i)]->Reset(i == int(mode), 0);
}

// What it shows

void UINewFestivalInterface::Refresh(bool instant) {
    // The old countdown must end first, or it would go on writing its time and price over the new
    // texts.
    timerRoutine.Stop();
    if (!IsActiveAndEnabled() || !trader) return;
    // An instant refresh writes over the rows in place; otherwise the list is emptied and fills up
    // row by row.
    if (!instant) itemList->Clear();
    RefreshRequest();
    if (mode == Mode::Sell) RefreshSelling();
    else RefreshBuying();
    StartRoutine(loadingRoutine, LoadingRoutine(instant));
}

void UINewFestivalInterface::RefreshRequest() {
    // The price is empty while a request is open, as changing it is free, and also when no prices
    // are set. The panel is hidden then.
    const Item price = trader->GetRequestPrice();
    requestPricePanel->SetActive(bool(price));
    if (price) {
        requestPriceIcon->SetSprite(price.Icon());
        requestPriceText->SetText(ToStringShortened(price.Count()));
    }
    // Only the bubble and the button are left alone for a fixed text; the price above is still
    // brought up to date.
    if (IsTextFixed) return;
    const ItemData* requested = trader->ItemRequested();
    requestButton->GetObject().SetActive(true);
    Say(bubbleMessage, requested ? "fair_request_item" : "fair_request_info");
    Say(requestButtonText, requested ? "fair_request_switch" : "fair_request_ask");
    bubbleIcon->GetObject().SetActive(requested);
    if (requested) bubbleIcon->SetSprite(requested->icon);
}

void UINewFestivalInterface::SetText(const std::string& text, Sprite* icon) {
    IsTextFixed = true;
    bubbleMessage->SetText(text);
    bubbleIcon->GetObject().SetActive(icon);
    if (icon) bubbleIcon->SetSprite(icon);
    requestButton->GetObject().SetActive(false);
}

void UINewFestivalInterface::ShowAction(std::string_view key, std::optional<double> price) {
    actionButton->GetObject().SetActive(true);
    Say(buttonText, key);
    // It matters whether a price is given, not its value: a price of 0 is shown, and nullopt hides
    // the panel.
    buttonItemPanel->SetActive(bool(price));
    if (price) ShowPrice(*price);
}

void UINewFestivalInterface::ShowPrice(double price) { buttonIconCount->SetText(ToStringShortened(price)); }

void UINewFestivalInterface::ShowTime(std::string_view time) {
    timePanel->SetActive(!time.empty());
    timeMessage->SetText(time);
}

// The stock that an hour brings comes here, not with the next save: until then the player could pay for a new one, and
// that save would throw it away.
void UINewFestivalInterface::RefreshBuying() {
    trader->RestockIfDue();
    Say(title, "fair_import");
    Say(header, "fair_import_text");
    Say(bottomMessage, "fair_import_time");
    ShowAction("speed_up", trader->BuySpeedupPrice());
    StartRoutine(timerRoutine, RefreshImport(Clocks::GetClosestHour(trader->RestockHours)));
}

void UINewFestivalInterface::RefreshSelling() {
    Say(title, "fair_export");
    Say(header, "fair_export_text");
    if (trader->SellAsPack) return RefreshPack();

    ShowTime("");
    const double price = trader->SellSpeedUpPrice();
    // A price of zero means there is nothing to speed up, so the button goes.
    if (price > 0) ShowAction("speed_up", price);
    else actionButton->GetObject().SetActive(false);
    if (trader->IsSaleRunning()) StartRoutine(timerRoutine, RefreshSellTimer());
    else Say(bottomMessage, "fair_export_time");
}

void UINewFestivalInterface::RefreshPack() {
    const EntityTrader::SellingSlots goods = trader->GetItemsSelling();
    // There are three cases. While the goods are away, a running sale shows the countdown and the
    // speed-up, and one that is over shows only the return. With the trader back and no goods
    // loaded there is no button. With goods loaded, the wait they would take is shown next to the
    // button that sends them.
    if (!trader->IsSold()) {
        const bool isReturning = !trader->IsSaleRunning();
        Say(bottomMessage, isReturning ? "traderSellReturning" : "traderSellBottom");
        ShowAction("traderSellSpeedup", trader->SellSpeedUpPrice());
        // Has to follow ShowAction, which switches the button on.
        actionButton->GetObject().SetActive(!isReturning);
        ShowTime("");
        if (!isReturning) StartRoutine(timerRoutine, RefreshExport(trader->SaleEnd()));
    } else if (goods.empty()) {
        Say(bottomMessage, "traderSellEmpty");
        ShowTime("");
        actionButton->GetObject().SetActive(false);
    } else {
        Say(bottomMessage, "traderSellTime");
        ShowTime(Language::SecToTime(trader->GetWaitTime(goods)));
        ShowAction("traderDoSell", std::nullopt);
    }
}

// Rows

FestivalBoxItem& UINewFestivalInterface::Row(int index) {
    auto& row = *itemList->GetItem<FestivalBoxItem>(index);
    // Set before the row shows anything, because its Show methods ask for prices through Owner.
    row.Owner = this;
    return row;
}

Routine UINewFestivalInterface::LoadingRoutine(bool instant) {
    constexpr float rowSeconds = 0.1f;
    const bool isBuying = mode == Mode::Buy;
    // Counted again for each row, since the stock may change or the trader vanish during a pause.
    // Without a trader it is zero, which ends the loop.
    auto count = [&] { return !trader ? 0 : isBuying ? int(trader->Items().size()) : trader->MaxSellItems(); };
    int row = 0;
    for (;; ++row) {
        if (!instant) co_await Seconds(rowSeconds);
        if (row >= count()) break;
        if (isBuying) Row(row).ShowBuy(trader->Items()[size_t(row)]);
        else ShowSlot(row);
    }
    if (!trader) co_return;
    // The row after the last one offers a further place. With 3 slots, rows 0 to 2 hold them, row
    // 3 is the offer, and Clear(4) removes what an earlier, longer list has left.
    Row(row).ShowSlotBuy(!isBuying);
    itemList->Clear(row + 1);
    co_await NextFrame();
    loadingRoutine = {};
}

void UINewFestivalInterface::ShowSlot(int slot) {
    // Comes before the slot is read, so that a row doesn't show more than the player still has.
    trader->SellingAdjust(slot);
    const EntityTrader::ItemTimed goods = trader->SellingGetItem(slot);
    // Asked first, because goods whose coins wait have a count too and would otherwise pass as
    // loaded.
    if (goods.TimerReached()) Row(slot).ShowCoin(goods);
    else if (goods && goods.Count() > 0) Row(slot).ShowLoaded(goods);
    else Row(slot).ShowEmpty();
}

void UINewFestivalInterface::AddItem(const Item& item, int index) {
    if (!trader) return;
    trader->SellingLoad(index, item);
    Open(trader);
}

// Counts what the other slots have already claimed of a kind. The stack being changed is left out:
// with 5 and 3 loaded, changing the 5 gives 3. Goods on sale aren't counted, as they have left the
// storage.
double UINewFestivalInterface::ItemInListCount(const ItemData& kind, const Item& except) const {
    double count = 0;
    if (trader)
        for (const Item& goods : trader->GetItemsSelling())
            if (goods.Id() == kind.id && !goods.IsSameStack(except)) count += goods.Count();
    return count;
}

// Timers

Routine UINewFestivalInterface::RefreshImport(int closestHour) {
    ShowTime(Language::HourToString(closestHour));
    while (trader && !trader->IsRestockDue()) co_await Seconds(1);
    // The refresh leads to RefreshBuying, which brings in the stock that is now due.
    Refresh(true);
}

Routine UINewFestivalInterface::RefreshExport(int64_t targetTime) {
    while (trader && Clocks::Time() < targetTime) {
        ShowTime(Language::SecToTime(double(targetTime - Clocks::Time())));
        // The price can fall with the time left, so it is written again each second.
        ShowPrice(trader->SellSpeedUpPrice());
        co_await Seconds(1);
    }
    co_await NextFrame();
    Refresh(true);
}

Routine UINewFestivalInterface::RefreshSellTimer() {
    // The end is read anew on each pass, since a speed-up can move it. No refresh follows the
    // loop; the trader's events bring it.
    while (trader && trader->IsSaleRunning()) {
        const double left = double(trader->SaleEnd() - Clocks::Time());
        bottomMessage->SetText(Language::Get("time_to_sell") + " " + Language::SecToTime(left));
        ShowPrice(trader->SellSpeedUpPrice());
        co_await Seconds(1);
    }
}

// Buttons

// What he has just paid for would go to make room for the next.
void UINewFestivalInterface::DoAction() {
    if (!trader) return;
    EventSystem::Renew(GetObject());
    if (mode == Mode::Buy) {
        trader->BuySpeedup();
    } else if (trader->IsSold()) {
        // Sell returns false when it has to ask about a shortage, and then the window stays open
        // with its goods.
        if (!trader->GetItemsSelling().empty() && trader->Sell(false)) Close();
        return;
    } else {
        trader->SellSpeedup(true);
    }
    Refresh(false);
}

void UINewFestivalInterface::DoRequest() {
    TaskData* generator = trader ? trader->Generator() : nullptr;
    if (!generator) return;
    ItemList kinds;
    for (const ItemData* kind : generator->RequestList.GetItems()) {
        // Rounded down so that only whole pieces are shown. Entries of one kind get the same
        // count, so the comparison below finds duplicates.
        const Item listed(kind, std::floor(PlayerItems::Current()->ItemCount(kind->id)));
        // He would ask in vain for what no order could bring him now.
        if (kind->CanBeProduced(*Player::Current()) && !std::ranges::count(kinds, listed)) kinds.push_back(listed);
    }
    // The picker puts its choice into this item. The copy held by ask must see it, so both have to
    // share their data.
    const Item wanted(Item::NoKind, 0);
    auto ask = [this, wanted] {
        // Request returns false when the player can't afford it, and then the window isn't opened
        // again over the payment.
        if (trader && trader->Request(wanted.Data())) Open(trader);
    };
    UIStorage::GetItemData(wanted, {this, ask}, {}, std::move(kinds));
}
