/*
 * Fills the bank window with the bundles of one page and hands a purchase to the store. A request
 * for a page goes through ShowPage, unless the running offer takes its place. ShowPage notes the
 * page in the shared curPage, then refills an open window or opens a closed one, and OnOpen does
 * the filling. The rows are built by a routine over several frames, so filling a page first stops
 * the routine of the one before.
 */
#include "windows/bank/UIBank.h"

#include "economy/pricing/Payment.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Text.h"
#include "services/bank/BankBundles.h"
#include "services/bank/SpecialOffers.h"
#include "services/store/IAPWrapper.h"
#include "state/items/ItemData.h"
#include "ui/lists/GUIItemAnimDelay.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/TabItem.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "windows/bank/BankItem.h"
#include "windows/offers/UISuperOfferInterface.h"

FIELDS(BankPage, pageName, titleLocaleKey, button, itemId, icon)
FIELDS(UIBank, items, titleText, pages)

int BankPage::ItemId() const { return itemId ? itemId->id : Item::NoKind; }

void UIBank::OnWake() {
    // An opening that names no page falls back on curPage, so it needs a value before the first
    // request.
    if (!pages.empty()) curPage = pages.front();
    Payment::OnBankWindowRequested.Add<&UIBank::OnBankWindowRequested>(this);
    GUIController::CallBank.Add<static_cast<void (UIBank::*)(int)>(&UIBank::ShowPage)>(this);
    IAPWrapper::OnEveryLoad.Add<&UIBank::OnStoreAnswered>(this);
}

// Lessons open windows by their class alone, without asking for a page.
void UIBank::OnOpen() {
    if (curPage) Fill(curPage->ItemId());
}

void UIBank::OnClose() { adsSticker = false; }

void UIBank::Buy(const VirtualGood* good) {
    if (!good) return Log::Error("Bundle do not exists");
    GUIManager::CloseWindow<UIBank>();
    IAPWrapper::Purchase(good->ShopTag());
}

// Who lacks what the running offer brings is shown that first.
void UIBank::OnBankWindowRequested(int itemId) {
    const VirtualGood* offered = SpecialOffers::IsActive() ? SpecialOffers::Offer()->MainGood() : nullptr;
    if (offered && offered->Contains(itemId)) GUIManager::OpenWindow<UISuperOfferInterface>();
    else ShowPage(itemId, false);
}

void UIBank::ShowBankPage(int itemId) {
    if (UIBank* bank = GUIManager::GetWindow<UIBank>()) bank->ShowPage(itemId);
}

void UIBank::ShowPage(int itemId, bool withAdsSticker) {
    const auto asked = std::ranges::find(pages, itemId, &BankPage::ItemId);
    if (asked != pages.end()) curPage = *asked;
    adsSticker = withAdsSticker;
    // OnOpen fills from curPage and the rows read adsSticker, so both are set before Open. If
    // opening is refused, OnClose won't come to clear the sticker, and it is taken back here.
    if (IsOpened()) Fill(itemId);
    else if (!Open()) adsSticker = false;
}

// An id that no page has leaves the rows as they are.
void UIBank::Fill(int itemId) {
    for (BankPage* page : pages | std::views::reverse) {
        const bool isAsked = page->ItemId() == itemId;
        page->button->Init(page->icon, page->pageName, isAsked, page->ItemId(),
                           {this, [this](int tab) { ShowPage(tab); }});
        // Every tab is set up anew so that its mark is right, but only the page asked for brings
        // rows and a title.
        if (!isAsked) continue;
        LoadItems(page->pageName);
        titleText->SetText(page->titleLocaleKey.Text());
    }
}

void UIBank::LoadItems(std::string_view pageName) {
    std::vector<Ref<VirtualGood>> goods;
    for (VirtualGood* good : BankBundles::list())
        if (good && good->Page == pageName) goods.push_back(good);
    // A routine still at work on the last page would go on writing into the same list.
    StopAllRoutines();
    StartRoutine(FillRows(std::move(goods)));
}

void UIBank::OnStoreAnswered() {
    // Rows that are already built are refreshed in place, without starting the routine again.
    for (BankItem* row : items->GetObject().GetComponentsBelow<BankItem>()) row->ShowTerms();
}

Routine UIBank::FillRows(std::vector<Ref<VirtualGood>> goods) {
    items->Clear();
    items->Clear(int(goods.size()), true);
    co_await NextFrame();
    float shownAt = 0;
    for (int i = 0; i < std::ssize(goods); ++i) {
        items->GetItem<BankItem>(i)->Init(*goods[size_t(i)], curPage->icon, adsSticker);
        const float turn = GUIItemAnimDelay::GetDelayForIndex(i);
        // The delays count from the start of the list, so each wait is only the step from the last
        // one: delays of 0.1, 0.2 and 0.3 give three waits of 0.1.
        co_await Seconds(turn - std::exchange(shownAt, turn));
    }
}
