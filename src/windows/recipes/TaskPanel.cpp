/*
 * Draws a production queue and lets the player hurry its running job or buy a place. Init stores
 * how places are sold, follows the queue and redraws all; after that the queue's ticks renew only
 * the time, the progress and the price. Follow keeps the listeners to the queue in step with
 * jobData, which is null before Init and after Close, so what can be called at such times checks
 * for it.
 */
#include "windows/recipes/TaskPanel.h"

#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "services/ads/AdsVostek.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "ui/bars/Slider.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/recipes/TaskItem.h"
#include "windows/recipes/UIFactory.h"

FIELDS(TaskPanel, SpeedUpButton, titleText, CurrentJobImage, CurrentJobCountText, TimerText, EmptyText, boostPrice,
       SlotItemsList, SpeedupPriceIcon, adsSpeedUpButton, adsSpeedButtonPanel, adsTag, bonusColor, bonusEffect,
       bonusText, progress)

static constexpr BoosterType QuickRecipes = BoosterType::ReduceRecipeTime;

static Sprite* IconOf(const EntityJob& job) { return Item(job.ID(), job.Count).Icon(); }

static void SetShown(const Component* part, bool shown) {
    if (part) part->GetObject().SetActive(shown);
}

// Kept because ShowRunningJob overwrites the colour while the booster is unlocked.
void TaskPanel::OnLoaded() {
    if (TimerText) timerColor = TimerText->GetColor();
}

// These last while the panel is enabled. Those to the queue are held apart, in production, and
// last until Close or another queue.
void TaskPanel::OnEnable() {
    heard.To<&Self::RefreshTimer>(GamePricing::PriceCalculationModified);
    heard.To<&Self::ShowVideoOffer>(AdsVostek::OnVideoReady);
    heard.To<&Self::SpeedUp>(SpeedUpButton->OnClick);
    if (adsSpeedUpButton) heard.To<&Self::SpeedUpByVideo>(adsSpeedUpButton->OnClick);
}

void TaskPanel::OnDisable() { heard.Stop(); }

void TaskPanel::Open() {
    shownPrice.Forget();
    GetObject().SetActive(true);
}

// With no queue followed, a payment or video that ends later finds nothing to redraw.
void TaskPanel::Close() {
    GetObject().SetActive(false);
    Follow(nullptr);
}

// Both functions are stored even when empty, so those of an earlier queue don't linger, and before
// Refresh, which asks canBuySlot.
void TaskPanel::Init(ComponentJobQueueData& queue, std::function<bool()> canBuy, Callback<> onPurchase) {
    canBuySlot = std::move(canBuy);
    onSlotPurchase = std::move(onPurchase);
    Follow(&queue);
    Refresh();
}

void TaskPanel::Follow(ComponentJobQueueData* queue) {
    // The same queue keeps its listeners, so Init may be called again and again.
    if (jobData == queue) return;
    jobData = queue;
    production.Stop();
    if (!queue) return;
    production.To<&Self::ClockTick>(queue->OnProduceUpdate);
    production.To<&Self::PlayBonusEffect>(queue->OnProduceBegin);
}

void TaskPanel::Refresh() {
    if (!jobData) return;
    titleText->SetText(Language::Get(jobData->Entity()->GetEntityData().Name()));
    ShowRunningJob();
    ShowPlaces();
}

EntityJob* TaskPanel::RunningJob() const { return jobData ? jobData->GetCurrentJob() : nullptr; }

void TaskPanel::ShowVideoOffer() {
    if (adsSpeedButtonPanel) adsSpeedButtonPanel->SetActive(RunningJob() && AdsVostek::RewardVideoReady(adsTag));
}

void TaskPanel::ShowRunningJob() {
    ShowVideoOffer();
    EntityJob* job = RunningJob();
    // Stores the new job and compares it with the old one in one step: the button is renewed when
    // the job changes, not at each refresh.
    if (std::exchange(shownJob, job) != job) EventSystem::Renew(SpeedUpButton->GetObject());
    SetShown(SpeedUpButton, job);
    SetShown(CurrentJobImage, job);
    SetShown(progress, job);
    SetShown(CurrentJobCountText, job && job->Count > 1);
    SetShown(EmptyText, !job);
    TimerText->SetEnabled(job);
    if (!job) return;

    CurrentJobImage->SetSprite(IconOf(*job));
    CurrentJobCountText->SetText("x" + ToStringShortened(job->Count));
    TimerText->SetColor(VIP::BoosterIsUnlocked(QuickRecipes) ? bonusColor : timerColor);
    SetTimer();
}

// The running job has one of the places.
void TaskPanel::ShowPlaces() {
    const auto& jobs = jobData->GetJobs();
    // Jobs may outnumber the slots, and then each still gets a place. With 3 slots and 2 jobs,
    // place 1 shows the waiting job and place 2 is empty; place 0 is the running one.
    const int places = std::max(jobData->GetQueueSlots(), int(jobs.size()));
    SlotItemsList->Clear();
    for (int place = 1; place < places; ++place) {
        Sprite* icon = place < std::ssize(jobs) ? IconOf(*jobs[size_t(place)]) : nullptr;
        SlotItemsList->GetItem<TaskItem>(place - 1)->Init(icon);
    }
    // A given canBuySlot decides alone; otherwise a price above zero means that there is one more
    // place to sell.
    if (canBuySlot ? canBuySlot() : NextSlotPrice() > 0) InitSlotUp();
}

// The time, and speeding it up

void TaskPanel::SetTimer() {
    if (!jobData) return;
    const EntityJob* job = RunningJob();
    const int seconds = jobData->Timer();
    // The text is only ever switched off here; ShowRunningJob switches it on again before it calls
    // this.
    if (seconds >= 1) TimerText->SetText(Language::SecToTime(seconds));
    else TimerText->SetEnabled(false);
    // With 30 of 120 seconds left the bar stands at 0.75. A job without length shows 0, which
    // avoids a division by zero.
    if (progress && job) progress->SetValue(job->Length() > 0 ? 1 - float(seconds) / float(job->Length()) : 0);
    shownPrice.Show(SpeedUpPrice(), SpeedupPriceIcon->GetObject(), *boostPrice);
}

void TaskPanel::RefreshTimer() {
    if (RunningJob()) SetTimer();
}

double TaskPanel::SpeedUpPrice() const { return jobData->SpeedUpPrice(); }

Callback<> TaskPanel::FinishingOfRunningJob() {
    // The queue's function is fetched now, when the payment or video starts, and not when it ends.
    return {this, [this, finish = jobData->FinishingOfCurrentJob()] {
                finish();
                Refresh();
            }};
}

void TaskPanel::SpeedUp() {
    if (!RunningJob()) return;
    // What costs nothing is finished at once, without going through Payment.
    if (SpeedUpPrice() <= 0) {
        jobData->SpeedUp();
        return Refresh();
    }
    Payment::Pay(Item(Item::GemID(), SpeedUpPrice()), FinishingOfRunningJob(), {}, jobData->Entity()->ViewGameObject());
}

void TaskPanel::SpeedUpByVideo() {
    if (!RunningJob()) return;
    auto onEnd = [finish = FinishingOfRunningJob()](bool watched) {
        if (watched) finish();
        else SoaringText::ShowTag("ads_skipped");
        // The factory window closes whether the video was watched or skipped.
        auto* factory = WindowBase::FindElement<UIFactory>();
        if (factory && factory->IsOpened()) factory->Close();
    };
    AdsVostek::ShowRewardVideo({this, onEnd}, adsTag);
}

void TaskPanel::PlayBonusEffect(ComponentJobQueueData& queue, EntityJob& job) {
    const int saved = queue.SecondsSaved(job);
    // A job that saves no time gets no effect, even with the booster.
    if (!VIP::BoosterIsUnlocked(QuickRecipes) || saved == 0) return;
    bonusText->SetText("-" + Language::SecToTime(saved));
    bonusEffect->Play("bonusOn", 0, 0.f);
}

// Buying a place

int TaskPanel::NextSlotPrice() const { return jobData->SlotPrice(jobData->GetQueueSlots() + 1); }

// Runs after the waiting places are listed. The price is that of the place after the present ones:
// with 2 slots, of the third.
void TaskPanel::InitSlotUp() {
    SlotItemsList->GetItem<TaskItem>()->Init({this, [this] { BuySlot(); }}, NextSlotPrice());
}

void TaskPanel::BuySlot() {
    // A given function replaces the whole default sale, with its redraw and its way to the bank.
    if (onSlotPurchase) onSlotPurchase();
    else OnBuySlotDefault();
}

void TaskPanel::OnBuySlotDefault() {
    if (!jobData) return;
    if (jobData->SlotPurchase()) Refresh();
    else Payment::ShowBank(Item::GemID());
}
