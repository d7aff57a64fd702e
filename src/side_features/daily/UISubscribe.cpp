/*
 * Fills a window from the bundle whose tag is in goodForSale: one tile for each bonus of that
 * bundle's boosters, the price and the time left. TryOpen checks that there is something to show
 * and runs Init before OnOpen hooks up the buttons. While the window is open, the clock's tick
 * renews the time and a load of the store renews the price, until OnClose ends both. A return from
 * the background runs Init again.
 */
#include "side_features/daily/UISubscribe.h"

#include "core/Messages.h"
#include "core/platform/NativeTools.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "economy/boosters/ExVIP.h"
#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "services/bank/BankBundles.h"
#include "services/bank/BundleDataBilling.h"
#include "services/store/IAPWrapper.h"
#include "side_features/daily/EntityDaily.h"
#include "side_features/daily/UISubscribeItem.h"
#include "state/entities/PlayerEntities.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/hints/UIItemHint.h"

FIELDS(UISubscribe, modeSwitcher, subscribeButton, unsubscribeButton, legalHintButton, timeText, subscribeText,
       bonusItems, subscribeTag, legalTextTag, goodForSale)

static constexpr float RefillDelay = 0.05f, MessageSeconds = 3;

VirtualGood* UISubscribe::Bundle() const { return BankBundles::getByTag(goodForSale); }

bool UISubscribe::TryOpen() {
    auto isDaily = [](EntityBase* entity) { return dynamic_cast<EntityDaily*>(entity) != nullptr; };
    // Init dereferences the bundle, so it has to exist before the window is filled.
    if (!Bundle() || std::ranges::none_of(PlayerEntities::Current()->GetEntities(), isDaily)) return false;
    Init();
    return true;
}

void UISubscribe::Init() {
    // Needs a bundle: both callers check for one first.
    const VirtualGood& bundle = *Bundle();
    bonusItems->Clear();
    int index = 0;
    // The index runs on across the boosters, so one booster's tiles follow the other's: with 2 and
    // then 3 bonuses, tiles 0 to 4 are filled.
    for (const BoosterSettings* booster : ExVIP::GetBoosters(bundle))
        for (const BoosterBonus* bonus : VIP::GetBonuses(booster->BoosterType))
            bonusItems->GetItem<UISubscribeItem>(index++)->Init(*bonus);
    ShowPrice();
    modeSwitcher->SetMode("active");
    UpdateTimer();
    heard.To<&UISubscribe::UpdateTimer>(Clocks::OnTick);
    subscribeButton->GetObject().SetActive(false);
}

void UISubscribe::ShowPrice() {
    if (const VirtualGood* bundle = Bundle()) subscribeText->SetText(subscribeTag.Get(bundle->PriceText()));
}

void UISubscribe::UpdateTimer() {
    timeText->SetText(Language::SecToTime(double(VIP::GetLeftTime(BoosterType::Subscribtion))));
}

void UISubscribe::OnOpen() {
    subscribeButton->OnClick.AddOnce<&UISubscribe::Subscribe>(this);
    unsubscribeButton->OnClick.AddOnce<&UISubscribe::Unsuscribe>(this);
    legalHintButton->GetObject().SetActive(false);
    heard.To<&UISubscribe::ShowPrice>(IAPWrapper::OnEveryLoad);
}

void UISubscribe::OnClose() {
    for (Button* button : {subscribeButton.Get(), unsubscribeButton.Get(), legalHintButton.Get()})
        button->OnClick.Clear();
    // This also ends the listening to the tick, which Init and not OnOpen began; the next TryOpen
    // begins it again.
    heard.Stop();
}

// The store may have been visited meanwhile.
void UISubscribe::OnApplicationPause(bool paused) {
    if (paused || !IsOpened()) return;
    // The window may close or the bundle go during the delay, so both are looked at again when the
    // call comes.
    auto refill = [this] {
        if (IsOpened() && Bundle()) Init();
    };
    Delay::CallIn({this, refill}, RefillDelay);
}

void UISubscribe::Subscribe() {
    if (const VirtualGood* bundle = Bundle()) IAPWrapper::Purchase(bundle->ShopTag());
}

void UISubscribe::Unsuscribe() {
    if (!NativeTools::OpenURL(BundleDataBilling::StoreAppLink()))
        Messages::ShowKey("subscribe_no_store", MessageSeconds);
}

void UISubscribe::ShowHint(const UISubscribeItem& tile, std::string_view text) {
    if (UIItemHint* hint = UIItemHint::Find()) hint->Init("", text, nullptr, &tile.GetObject());
}

void UISubscribe::HideHint() {
    if (UIItemHint* hint = UIItemHint::Find()) hint->Close();
}

void UISubscribe::ShowLegalHint() {
    if (UIItemHint* hint = UIItemHint::Find())
        hint->Init("", legalTextTag.Text(), nullptr, &legalHintButton->GetObject());
}
