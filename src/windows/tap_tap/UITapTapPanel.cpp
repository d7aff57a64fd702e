/*
 * Spends one unit of an item per tap to run the callback that the last Init stored, and offers a
 * refill when the stock is empty. For a queue that callback shortens the current job; otherwise it
 * is the caller's own action. Both ways end in RefreshButton, which picks the visible button from
 * the stock and the use for a tap. Items received while no callback is set open the panel as a
 * mere gift display, which a timer closes unless an Init takes the panel over. Closing drops the
 * callback, the queue and both timers.
 */
#include "windows/tap_tap/UITapTapPanel.h"

#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/production/ComponentJobQueueDataHelper.h"
#include "engine/anim/Animator.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/drops/DropAnimator.h"
#include "presentation/effects/Effects.h"
#include "presentation/switching/Materials.h"
#include "presentation/tweens/TweenColor.h"
#include "services/ads/AdsVostek.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "state/player/StartingLevel.h"
#include "ui/counters/ResourceIndicator.h"
#include "ui/windows/WindowBackground.h"
#include "ui/windows/WindowBody.h"
#include "ui_widgets/buttons/PriceButton.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/progress/UIProgressInterface.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(UITapTapPanel, MinLevel, TapMagicItem, TapMagicMaxValue, HardPrice, DialogBubble, DialogText, MessageTap,
       MessageNoMagic, MessageVideo, TapTapButton, VideoButton, BuyButton, priceLabel, CharAnimator, Indicator,
       MaxTapIndicator, TapEffect, BarImage, BarEffect, RiseAlone, RiseBesideSheet)

namespace {

constexpr std::string_view Magic = "magic", Failed = "failed", Happy = "happy";
constexpr std::string_view RefillVideoTag = "tap-tap";
constexpr float GiftSeconds = 3, RefillEffectDelay = 0.5f;
// A finger that is still tapping must not hit the button that buys.
constexpr float EmptySeconds = 2;

// An empty list is caught first, as there would be no line to draw.
std::string AnyOf(const std::vector<StringLocale>& lines) {
    return lines.empty() ? "" : lines[size_t(Random::Range(0, int(lines.size())))].Text();
}

}

UITapTapPanel* UITapTapPanel::Find() { return FindElement<UITapTapPanel>(); }

void UITapTapPanel::OnWake() {
    BarEffect->AddOnFinished(EventDelegate::Of<&UITapTapPanel::OnBarEffectFinished>(this));
    PlayerItems::ItemUpdatedEventEndGlobal.Add<&UITapTapPanel::OnItemsShown>(this);
    DropAnimator::OverrideIndicator.Add<&UITapTapPanel::OfferIndicator>(this);
    Indicator->SetMax(TapMagicMaxValue);
    Indicator->OnAnimationFinish.Add<&UITapTapPanel::ExtendCloseTimer>(this);
    TapTapButton->OnClick.Add<&UITapTapPanel::OnTapClick>(this);
    VideoButton->OnClick.Add<&UITapTapPanel::OnVideoClick>(this);
    BuyButton->OnClick.Add<&UITapTapPanel::OnBuyClick>(this);
    // EndGift acts only while the gift timer runs, so a panel that an Init has taken over for
    // tapping stays open at these events.
    Map::OnBeforeClick.Add<&UITapTapPanel::EndGift>(this);
    OnOpening.Add<&UITapTapPanel::EndGift>(this);
    StartingLevel::OnReached.Add<&UITapTapPanel::FillForLevel>(this);
}

double UITapTapPanel::Stock() const { return PlayerItems::Current()->ItemCount(TapMagicItem->id); }

// Answers for the tap item alone; for other ids the choice made so far stays.
void UITapTapPanel::OfferIndicator(int itemId, ResourceIndicator*& chosen) const {
    if (itemId == TapMagicItem->id) chosen = Indicator;
}

// Opening and closing

bool UITapTapPanel::TryOpen() { return Player::Current() && Player::Current()->Level() >= MinLevel; }

void UITapTapPanel::OnOpen() {
    MakeRoom();
    // No button shows until an Init has said what a tap does.
    HideControls();
    // A stock above the cap is cut for good before the indicator reads it: with a cap of 20, 23
    // become 20.
    if (Stock() > TapMagicMaxValue) PlayerItems::Current()->GetItem(TapMagicItem->id).SetCount(TapMagicMaxValue);
    Indicator->Init(Stock());
    ShowStock();
}

// Without OnTap, the next items received take the gift path again. The background listener goes
// too, or a click could close a later opening that is meant for tapping.
void UITapTapPanel::OnClose() {
    HideControls();
    ResetTriggers();
    EndFlash();
    closeTimer.Stop();
    pendingRefresh.Stop();
    OnTap = nullptr;
    Serve(nullptr);
    WindowBackground::OnClick.Remove<&UITapTapPanel::ForceClose>(this);
}

void UITapTapPanel::Init(ComponentJobQueueData* jobs) {
    if (!jobs) return Log::Error("Jobs is null", this), Close();
    Serve(jobs);
    const auto* onMap = jobs->Entity()->GetData<ComponentMapObjectData>();
    // Zero for an entity without map data; the puff of TapProducer then appears right at the
    // entity's position.
    footprint = onMap ? onMap->MapSize() : Vector3(0);
    OnTap = nullptr;
    // For an idle queue OnTap stays empty, and RefreshButton then offers neither a tap nor a
    // refill.
    if (jobs->GotJob()) OnTap = {this, [this] { TapProducer(); }};
    Init();
}

void UITapTapPanel::Init(Callback<> action) {
    // Emptying the targets first makes HasUseForTap ask for the action alone.
    Serve(nullptr);
    OnTap = std::move(action);
    Init();
}

// Beside an animals' sheet the progress window stands higher, where she would hide its buttons, or her words would.
void UITapTapPanel::MakeRoom() {
    const WindowBase* progress = FindElement(UIProgressInterface::StaticType());
    besideSheet = progress && progress->IsOpened() && progress->Has(WindowSettings::Secondary);
    GetComponent<WindowBody>()->SetPortraitRise(besideSheet ? RiseBesideSheet : RiseAlone);
}

void UITapTapPanel::Init() {
    // A panel that is already open doesn't pass through OnOpen again, so its place is chosen anew
    // here.
    MakeRoom();
    // This turns a gift display into a panel for tapping, which must not close by itself.
    closeTimer.Stop();
    if (!RefreshButton()) SetTrigger(Failed);
}

void UITapTapPanel::Serve(ComponentJobQueueData* jobs) {
    // The old queue's events are dropped first, so that only the queue now served can redraw the
    // buttons.
    production.Stop();
    served = jobs;
    targets.clear();
    if (!jobs) return;
    targets.push_back(jobs->Entity());
    production.To<&Self::OnQueueChanged>(jobs->OnProduceBegin);
    production.To<&Self::OnQueueChanged>(jobs->OnProduceFinish);
}

// For a queue the callback alone isn't enough: the job may have ended since Init stored it, and a
// tap would cost a unit for nothing.
bool UITapTapPanel::HasUseForTap() const { return OnTap && (!ServesProducer() || (served && served->GotJob())); }

// Drawing

bool UITapTapPanel::RefreshButton() {
    // This call does what a waiting refresh would have done later.
    pendingRefresh.Stop();
    // At most one button shows. With 3 units and a running job it is the tap button; with none and
    // a callback, the video button if a video is ready, else the one that buys. A refill asks only
    // for a callback, not for a running job.
    const bool hasStock = Stock() > 0, offersRefill = !hasStock && OnTap;
    const bool offersTap = hasStock && HasUseForTap();
    const bool byVideo = offersRefill && AdsVostek::RewardVideoReady(RefillVideoTag);
    TapTapButton->GetObject().SetActive(offersTap);
    VideoButton->GetObject().SetActive(byVideo);
    BuyButton->GetObject().SetActive(offersRefill && !byVideo);
    priceLabel->SetPrice(RoundTo(HardPrice.Count()));

    const auto* guide = FindElement<UITutorialInterface>();
    DialogBubble->SetActive(false);
    // She is silent when no button is offered and while the guide is open; an interface without a
    // guide counts as one whose guide is closed.
    if ((offersTap || offersRefill) && !besideSheet && !(guide && guide->IsOpened())) {
        DialogText->SetText(AnyOf(hasStock ? MessageTap : byVideo ? MessageVideo : MessageNoMagic));
        DialogBubble->SetActive(true);
    }
    MaxTapIndicator->SetActive(Stock() >= TapMagicMaxValue);
    // This tells of the stock and not of the button, so Init doesn't play the failure for an idle
    // queue while units are left.
    return hasStock;
}

void UITapTapPanel::OnQueueChanged() {
    // During the pause after the last unit, a queue event would bring the refill button back too
    // early; RefreshLater draws the result anyway.
    if (!pendingRefresh) RefreshButton();
}

void UITapTapPanel::HideControls() {
    DialogBubble->SetActive(false);
    for (Button* button : {TapTapButton, VideoButton, BuyButton}) button->GetObject().SetActive(false);
}

void UITapTapPanel::ShowStock() {
    MaxTapIndicator->SetActive(Stock() >= TapMagicMaxValue);
    Indicator->SetValue(Stock(), /*setTargetValue*/ true);
}

void UITapTapPanel::ResetTriggers() {
    for (std::string_view trigger : {Magic, Failed, Happy}) CharAnimator->ResetTrigger(trigger);
}

void UITapTapPanel::SetTrigger(std::string_view trigger) {
    // Leaves at most one of the three pending, so that quick taps don't pile up outdated gestures.
    ResetTriggers();
    CharAnimator->SetTrigger(trigger);
}

void UITapTapPanel::FlashBar() {
    BarImage->SetMaterial(Materials::Get(MaterialType::UIAdditive));
    // Starting from 0 lets a quick second tap flash anew, even in the middle of the last flash.
    BarEffect->SetTweenFactor(0);
    BarEffect->PlayForward();
}

// The flash runs there and back: the first finish turns it round, the second restores the bar.
void UITapTapPanel::OnBarEffectFinished() {
    if (BarEffect->GetDirection() == AnimationOrTween::Direction::Forward) BarEffect->PlayReverse();
    else EndFlash();
}

// OnClose calls this too, perhaps halfway through a flash, so the colour is set back as well as
// the material.
void UITapTapPanel::EndFlash() {
    BarEffect->SetEnabled(false);
    BarImage->SetMaterial(nullptr);
    BarImage->SetColor(Color::White);
}

// Tapping

void UITapTapPanel::OnTapClick() {
    // The button can be older than the state behind it. In that case nothing is taken and the
    // controls are redrawn.
    if (!HasUseForTap()) return void(RefreshButton());
    // The unit is taken before the action runs, so a refused removal never gives a free tap.
    if (!PlayerItems::Current()->RemoveItem(TapMagicItem->id, 1, nullptr, DisplayType::DoNotShow)) {
        SetTrigger(Failed);
        return void(RefreshButton());
    }
    TapEffect->Play();
    FlashBar();
    ShowStock();
    // A copy is called because Init and OnClose replace OnTap, which would otherwise happen to the
    // callable while it runs.
    const Callback<> action = OnTap;  // it may close the panel, or turn it to another producer
    action();
    // OnClose has already reset the triggers and hidden the controls; going on would set them
    // again.
    if (!IsOpened()) return;

    // The count is a double, so a remainder below 0.1 is treated as empty here.
    if (Stock() >= 0.1) return SetTrigger(Magic);
    SetTrigger(Failed);
    HideControls();
    StartRoutine(pendingRefresh, RefreshLater());
}

Routine UITapTapPanel::RefreshLater() {
    co_await Seconds(EmptySeconds);
    RefreshButton();
}

// Takes seconds off the current job, read afresh at each tap. If 30 seconds are left and a tap is
// worth 40, this tap ends the job, so a successor is looked up beforehand and selected afterwards.
void UITapTapPanel::TapProducer() {
    const Ref<ComponentJobQueueData> queue = served;
    const EntityJob* job = queue ? queue->GetCurrentJob() : nullptr;
    if (!job) return;
    const EntityBase& entity = *queue->Entity();
    // A job of an old profile doesn't know its length.
    const int seconds = GamePricing::TapSpeedUpTime(std::max(job->Length(), job->Timer()), &entity.GetEntityData());
    // Asked first: the job goes with its end, and may take its entity along.
    const Ref<EntityBase> next =
        seconds >= job->Timer() ? ComponentJobQueueDataHelper::GetNextByCategory(entity, true, job->ID()) : nullptr;

    // Picks a random point in the object's box: with a height of 2, y lies 0 to 2 above its
    // position. This comes before the speed-up, after which the entity may be gone.
    Vector3 spot = entity.ViewObjectWorldPosition() + Vector3(0, footprint.y / 2, 0);
    for (int axis = 0; axis < 3; ++axis) spot[axis] += footprint[axis] * Random::Range(-0.5f, 0.5f);
    queue->SpeedUpSeconds(seconds);
    Effects::Play(spot, "PuffOrangeTiny");
    // There is no successor unless this tap ended the job, so ordinary taps leave the selection
    // alone.
    if (auto* onMap = next ? next->GetData<ComponentMapObjectData>() : nullptr) onMap->OnObjectSelect();
}

// Refilling

void UITapTapPanel::OnVideoClick() {
    auto onAnswer = [this](bool watched) { watched ? Refill() : SoaringText::ShowTag("ads_skipped"); };
    AdsVostek::ShowRewardVideo({this, onAnswer}, RefillVideoTag);
}

// The price is the same whatever is missing, but RefreshButton shows this button only for an empty
// stock.
void UITapTapPanel::OnBuyClick() {
    Payment::Pay(HardPrice, {this, [this] { Refill(); }}, {}, &BuyButton->GetObject());
}

void UITapTapPanel::Refill() {
    // The effects of the addition are collected up to EffectDelayEnd and released half a second
    // later.
    PlayerItems::EffectDelayBegin();
    // Measured only now, since the stock may have grown during the payment or the video; a full
    // one gets nothing.
    if (const double missing = TapMagicMaxValue - Stock(); missing > 0)
        PlayerItems::Current()->AddItem(TapMagicItem->id, missing, &Indicator->Target(), ProcessMethod::NoCheck);
    PlayerItems::EffectDelayExecute(PlayerItems::EffectDelayEnd(), RefillEffectDelay);
    SetTrigger(Happy);
    RefreshButton();
}

// Gifts

// What a box still hides shows itself when it flies out; what a profile begins with is no gift.
void UITapTapPanel::OnItemsShown(Player&, int id, double difference, SceneObject*, DisplayType display, bool) {
    // Removals end here as well, such as the unit that a tap takes.
    if (id != TapMagicItem->id || difference <= 0 || display == DisplayType::Hidden) return;
    if (!Player::Current()->Loaded()) return;
    // A panel in use for tapping only redraws its buttons, and no close timer starts.
    if (IsOpened() && OnTap) RefreshButton();
    else ShowGift(difference);
    SetTrigger(Happy);
}

void UITapTapPanel::ShowGift(double count) {
    // The items are already in the stock, so 12 after a gift of 5 means 7 before. It is taken
    // before the opening, because OnOpen may cut the stock.
    const double before = Stock() - count;
    if (OpenForced()) {
        // With a cap of 20 and a gift of 3 on top of 22, OnOpen cuts 25 to 20; the smaller value
        // keeps the count from starting above the stock.
        Indicator->Init(std::min(before, Stock()));
        Indicator->SetTargetValue(Stock(), 0);  // the gift is on its way already
    }
    WindowBackground::OnClick.AddOnce<&UITapTapPanel::ForceClose>(this);
    // The running timer is also the mark of a gift display: EndGift and ExtendCloseTimer do
    // nothing without it.
    StartRoutine(closeTimer, CloseLater());
}

Routine UITapTapPanel::CloseLater() {
    co_await Seconds(GiftSeconds);
    Close();
}

// Counts the three seconds anew from the end of the indicator's animation, so that a long count
// isn't cut off.
void UITapTapPanel::ExtendCloseTimer() {
    if (closeTimer) StartRoutine(closeTimer, CloseLater());
}

// Without another window, the map is its background. One that opens now would be covered.
void UITapTapPanel::EndGift() {
    if (closeTimer) Close(/*forced*/ true);
}

// As the gifts of the levels so far would have.
void UITapTapPanel::FillForLevel(int level) {
    // With a cap of 20, a stock of 8 gets 12.
    if (level >= MinLevel) StartingLevel::Give(TapMagicItem->id, TapMagicMaxValue - Stock());
}
