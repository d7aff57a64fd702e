/*
 * Runs the roulette window from paying for a spin to taking the prize. DoRoll chooses between a
 * spin, a video and buying a chip; the wheel answers through its events, and StopRolling stores
 * the prize in the building, where it waits. State is derived from that stored prize and isRoll,
 * and CheckState fits the buttons to it, so it has to run after either changes. Taking the prize
 * draws new ones, and the event of that draw shows them and brings the window back to the start.
 */
#include "side_features/roulette/UIRoulette.h"

#include "economy/pricing/Payment.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "entities/repair/Repairs.h"
#include "presentation/effects/AudioController.h"
#include "presentation/switching/ModeSwitcher.h"
#include "presentation/tweens/CounterTextAnimated.h"
#include "services/ads/AdsVostek.h"
#include "side_features/roulette/CasinoController.h"
#include "side_features/roulette/EntityCasino.h"
#include "side_features/roulette/PriceItemView.h"
#include "side_features/roulette/RouletteBarbViewController.h"
#include "state/items/PlayerItems.h"
#include "ui/fonts/FontColorSettings.h"
#include "ui_widgets/buttons/UIVideoButton.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/ClickableItemPrefab.h"

FIELDS(UIRoulette, barbViewController, rollButton, closeButton, rewardButton, rollButtonMode, rouletteMode, videoCount,
       bonusButton, soundTakeReward, rewardIcon, rewardCount, takeLabel, doubleLabel, pattern, priceItem)

void UIRoulette::OnWake() {
    prizeCount = Barb().GetPrizesCount();
    closeButton->OnClick.AddOnce<&WindowBase::CloseAll>(this);
    rollButton->OnClick.AddOnce<&UIRoulette::DoRoll>(this);
    rewardButton->OnClick.AddOnce<&UIRoulette::TakeOnce>(this);
    // A new level takes a waiting prize just as the button does. With none waiting, TakeReward
    // returns false and nothing happens.
    Player::OnLevelUp.AddOnce<&UIRoulette::OnLevelUp>(this);
    CasinoController::OnGenerateRewards.AddOnce<&UIRoulette::OnGenerateRewards>(this);
    AdsVostek::OnVideoReady.AddOnce<&UIRoulette::OnVideoReady>(this);
}

// A load makes a new one.
EntityCasino* UIRoulette::Owner() const {
    if (!_owner) _owner = EntityCasino::Of(Player::Current());
    return _owner;
}

IBarbViewController& UIRoulette::Barb() const { return *barbViewController; }

UIRoulette::RouletteState UIRoulette::State() const {
    // A waiting prize goes before isRoll, so a window opened again with a prize left from earlier
    // starts at taking it.
    if (Owner() && Owner()->CurrentReward) return RouletteState::GetPrize;
    return isRoll ? RouletteState::Rolling : RouletteState::Idle;
}

UIRoulette::ButtonState UIRoulette::ButtonMode() const { return ButtonState(rollButtonMode->Mode()); }
void UIRoulette::SetButtonMode(ButtonState value) { rollButtonMode->SetMode(value); }

bool UIRoulette::CanPay() const { return PlayerItems::Current()->CanRemoveItem(Owner()->RollPrice()); }
// A video is offered only to a player who can't pay, so chips are used up first.
bool UIRoulette::AdsEnabled() const { return !CanPay() && AdsVostek::RewardVideoReady(Owner()->AdTag()); }

// Opening and closing

bool UIRoulette::TryOpen() { return Owner() && Owner()->IsUsable() && Repairs::IsAtHome(*Owner()); }

// By kind and count, since a load makes two stacks of the won one and its sector's.
static int SectorOf(const ItemList& prizes, const Item& won) {
    // Searched from the end, so of several equal prizes the last sector is chosen.
    for (size_t i = prizes.size(); i-- > 0;)
        if (prizes[i] == won && prizes[i].Count() == won.Count()) return int(i);
    return -1;
}

void UIRoulette::OnOpen() {
    if (!Owner()) return Close();
    isRoll = false;
    RefreshPrizes();
    const Item won = Owner()->CurrentReward;
    // A won prize that is no longer in the list falls back to sector 0, which is where ShowPrizes
    // puts it. With nothing won the wheel starts at a random sector.
    SetBarbSector(won ? std::max(SectorOf(Owner()->CurrentPrizes, won), 0) : Random::Range(0, prizeCount));
    RefreshReward(won ? won : Barb().GetReward());
    if (won) ShowDoubled(won);
    // These go through heard, so that OnClose can drop them all at once. The wheel is set up
    // before, so none of them runs for the opening position.
    heard.To<&UIRoulette::StopRolling>(Barb().OnFinish);
    heard.To<&UIRoulette::RefreshReward>(Barb().OnChangeReward);
    heard.To<&UIRoulette::OnBarbRoll>(Barb().OnStart);
    heard.To<&UIRoulette::RefreshPrice>(Barb().OnStart);
    // A chip may come from elsewhere.
    heard.To<&UIRoulette::RefreshPrice>(PlayerItems::Current()->ItemsUpdatedEvent);
}

void UIRoulette::OnClose() {
    // Closing takes a waiting prize undoubled, so it isn't left behind. TryClose refuses while the
    // wheel spins.
    TakeReward(1);
    heard.Stop();
}

// What it shows

void UIRoulette::RefreshPrizes() {
    // Prizes are drawn anew when there are none, when their number doesn't fit the wheel's
    // sectors, or when the first one is empty.
    const ItemList& prizes = Owner()->CurrentPrizes;
    // Drawing them shows them too.
    if (prizes.empty() || int(prizes.size()) != prizeCount || !prizes.front())
        CasinoController::GenerateRewards(*Owner(), prizeCount);
    else ShowPrizes();
}

void UIRoulette::OnGenerateRewards(EntityCasino& ent) {
    if (&ent == Owner()) ShowPrizes();
}

// A prize that was won on another day is still on the wheel until it is taken.
void UIRoulette::ShowPrizes() {
    // This is a copy: the won prize replaces the first sector's only on the wheel, not in the
    // building's own list.
    ItemList prizes = Owner()->CurrentPrizes;
    const Item won = Owner()->CurrentReward;
    if (won && SectorOf(prizes, won) < 0) prizes.front() = won;
    Barb().SetRewards(prizes);
    RefreshReward(won ? won : Barb().GetReward());
    RefreshPrice();
    CheckState();
}

void UIRoulette::RefreshReward(const Item& item) {
    // A count still running from ShowDoubled would otherwise write over the text and colour set
    // here.
    if (auto* counter = rewardCount->GetComponent<CounterTextAnimated>()) counter->StopAllRoutines();
    rewardCount->SetColor(FontColorSettings::StandartColor());
    rewardIcon->SetSprite(item.Icon());
    rewardCount->SetText(Format(pattern, item.Count()));
}

// The chip is still there until the prize is taken.
void UIRoulette::RefreshPrice() {
    if (!Owner()) return;  // another profile is being loaded
    const Item& price = Owner()->RollPrice();
    double stock = PlayerItems::Current()->ItemCount(price.Id());
    // During a spin, and while a prize waits, the price is shown as already paid: 3 chips at a
    // price of 1 read "2". It stops at 0, since the stock can be smaller than the price.
    if (State() != RouletteState::Idle) stock = std::max(stock - price.Count(), 0.0);
    const Color color = stock >= price.Count() ? FontColorSettings::GoodColor() : FontColorSettings::BadColor();
    priceItem->Init(price.Data(), color, PriceItemView::Label(stock, price.Count()));
    if (State() == RouletteState::Idle) RefreshRollButton();
}

void UIRoulette::CheckState() {
    rouletteMode->SetMode(State());
    rollButton->GetObject().SetActive(State() != RouletteState::Rolling);
    if (State() != RouletteState::GetPrize) return RefreshRollButton();
    // The 2 is for the video and comes on top of VIPBonus, which TakeReward applies itself.
    auto takeDoubled = [this] {
        TakeReward(2);
        Close();
    };
    bonusButton->Init({this, takeDoubled}, Owner()->AdTagDB());
    // These must match what TakeReward pays: for a prize of 50 the labels say 100 and, with the
    // video, 200.
    const double gain = Owner()->CurrentReward.Count() * VIPBonus;
    takeLabel->SetText(Language::Get("wheel_take", gain));
    doubleLabel->SetText(Language::Get("wheel_take", gain * 2));
    // Sent each time this runs with a prize waiting, so listeners may hear of the same prize more
    // than once.
    OnRolled(Owner()->CurrentReward);
}

void UIRoulette::RefreshRollButton() {
    const bool forVideo = AdsEnabled();
    SetButtonMode(forVideo ? ButtonState::Watch : ButtonState::Roll);
    const std::string& tag = Owner()->AdTag();
    if (forVideo) videoCount->SetText(Format("{0}/{1}", AdsVostek::GetLeftCount(tag), AdsVostek::GetPoolSize(tag)));
}

void UIRoulette::OnVideoReady() {
    // During a spin or with a prize waiting the button is left alone; CheckState sets it again
    // once the window is idle.
    if (IsOpened() && Owner() && State() == RouletteState::Idle) RefreshRollButton();
}

void UIRoulette::SetBarbSector(int sector) { Barb().SetCurrentSector(sector); }

// The spin

void UIRoulette::DoRoll() {
    if (isRoll || !IsOpened() || !Owner()) return;
    // With a prize waiting the button only closes the window, and OnClose takes the prize.
    if (State() == RouletteState::GetPrize) return Close();
    if (AdsEnabled()) return SpinForVideo();
    if (!CanPay()) return BuyChip();
    RefreshPrice();
    Barb().Run();
    CheckState();
    RefreshPrice();
}

void UIRoulette::SpinForVideo() {
    auto onEnd = [this, chip = Owner()->RollPrice()](bool watched) {
        if (watched) {
            // The video pays with a chip, after which DoRoll finds that the player can pay and
            // spins in the ordinary way. If the window is no longer open, DoRoll does nothing and
            // the chip stays with the player.
            PlayerItems::Current()->AddItem(chip, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
            return DoRoll();
        }
        SoaringText::ShowTag("ads_skipped");
        Close();
    };
    AdsVostek::ShowRewardVideo({this, onEnd}, Owner()->AdTag());
}

void UIRoulette::BuyChip() {
    auto spin = [this] {
        // The window is closed for the purchase, and DoRoll returns at once unless it is open, so
        // it has to be opened first.
        Open();
        DoRoll();
    };
    Payment::PurchaseShortage(Owner()->RollPrice(), {this, spin});
    Close();
}

void UIRoulette::OnBarbRoll() {
    isRoll = true;
    OnRoll();
}

void UIRoulette::StopRolling(const Item& item) {
    // Cleared first, because TryClose would refuse the Close below while it is set.
    isRoll = false;
    if (!Owner()) return Close();  // another profile is being loaded
    // Stored before CheckState, which reads the prize through State and the owner.
    Owner()->CurrentReward = item;
    CheckState();
    ShowDoubled(item);
}

void UIRoulette::ShowDoubled(const Item& item) {
    auto* counter = rewardCount->GetComponent<CounterTextAnimated>();
    // Without an animated counter the plain amount stays on show; what is paid doesn't depend on
    // it.
    if (!counter) return;
    auto pulse = [](const Component& shown) {
        constexpr float fadeSeconds = 0.1f;
        if (auto* animator = shown.GetComponent<Animator>()) animator->CrossFade("pulse", fadeSeconds);
    };
    auto onEnd = [this, pulse](Text& count) {
        count.SetColor(FontColorSettings::GoodColor());
        // The counter leaves a bare number, so the sign is put before it: a prize of 50 ends as
        // "x100".
        count.SetText("x" + count.GetText());
        pulse(count);
        pulse(*rewardIcon);
    };
    counter->Set(RoundTo<int64_t>(item.Count()), RoundTo<int64_t>(item.Count() * VIPBonus), {this, onEnd});
}

// The prize

bool UIRoulette::TakeReward(int multiplier) {
    EntityCasino* owner = Owner();
    // On a visit, his own farm isn't saved: the prize would be there again.
    if (!owner || !owner->CurrentReward || !Repairs::IsAtHome(*owner)) return false;
    // The count is changed on a clone, because the building's prize must keep its own amount if it
    // can't be paid out and has to wait on.
    const Item taken = owner->CurrentReward.Clone();
    taken.SetCount(taken.Count() * multiplier * VIPBonus);
    // Both factors are passed together: 2 without the video, 4 with it.
    if (!CasinoController::TakeReward(*owner, multiplier * VIPBonus)) return false;
    AudioController::Play(soundTakeReward);
    OnTakeReward(taken);
    CasinoController::GenerateRewards(*owner, prizeCount);
    return true;
}
