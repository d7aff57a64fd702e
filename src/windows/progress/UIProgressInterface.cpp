/*
 * Runs a window with a countdown bar, either for a running job of a queue or for a plain timer
 * with a finish second, and offers its early end. The Open overloads for entities lead to the one
 * for queues, which subscribes first, then opens, then draws through JobBegin; after that the
 * chosen queue's signals drive the bar. A plain timer has no firstJob and is driven by the RTimer
 * routine. Both ways meet in SetProgress, which draws time, bar and price. OnClose drops the
 * queues, the callbacks and the routine, so whatever is needed after closing must be copied
 * before.
 */
#include "windows/progress/UIProgressInterface.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "core/language/LanguageReciever.h"
#include "core/time/Clocks.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/production/ComponentJobQueueDataHelper.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Text.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/producers/EntityFarm.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "ui/bars/Slider.h"
#include "ui/fonts/FontColorSettings.h"
#include "ui/windows/GUIManager.h"
#include "windows/collections/CollectionBonusController.h"
#include "windows/progress/MassSpeedUpOffer.h"
#include "windows/recipes/UIFeedAnimalInterface.h"
#include "windows/tap_tap/TapTapOffer.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(UIProgressInterface, titleText, titlePanel, mainPanel, secondaryPosition, portraitPosition,
       portraitSecondaryPosition, bonusEffect, bonusText, slider, timeText, speedUpButton, priceIcon, priceText,
       massSpeedupPanel, tapTapOffer, collectionLabel)

namespace {

using Queues = UIProgressInterface::Queues;

// Shorter than the second between RTimer's steps, so one movement of the bar ends before the next
// begins.
constexpr float BarStepTime = 0.5f;

// Takes null, so empty places in a list and a firstJob that is gone can be passed straight in.
bool IsBusy(const ComponentJobQueueData* queue) { return queue && queue->GotJob(); }

// With soonest, timers of 90, 30 and 60 seconds give the second queue; without it the first busy
// one stays chosen. The comparison is strict, so of equal timers the earlier in the list wins.
// Null when none is busy.
ComponentJobQueueData* ChooseFirst(const Queues& queues, bool soonest) {
    ComponentJobQueueData* chosen = nullptr;
    for (ComponentJobQueueData* queue : queues)
        if (IsBusy(queue) && (!chosen || (soonest && queue->Timer() < chosen->Timer()))) chosen = queue;
    return chosen;
}

// A field goes by its crop. A construction site's kind is the one that it builds. An animal's name is on the
// sheet beside this window already.
std::string TitleOf(const ComponentJobQueueData& queue) {
    // A job without an item leaves animals and fields with the entity's own name.
    const ItemData* product = queue.GetCurrentJob()->AsItem();
    if (product && dynamic_cast<EntityAnimal*>(queue.Entity()))
        return Language::Get("progress_product", ExLocalization::CapitalLocalize(product->Name()));
    const ItemData* crop = dynamic_cast<EntityFarm*>(queue.Entity()) ? product : nullptr;
    return ExLocalization::CapitalLocalize(crop ? crop->Name() : queue.Entity()->Name());
}

// Null or another sort of entity passes through all three casts without a match and gives none. A
// booster that isn't unlocked counts as none too.
std::optional<BoosterType> HeldBoosterFor(const EntityBase* entity) {
    std::optional<BoosterType> booster;
    if (dynamic_cast<const EntityBuilder*>(entity)) booster = BoosterType::ReduceConstructionTime;
    if (dynamic_cast<const EntityFarm*>(entity)) booster = BoosterType::ReducePlantsTime;
    if (dynamic_cast<const EntityAnimal*>(entity)) booster = BoosterType::ReduceAnimalTime;
    return booster && VIP::BoosterIsUnlocked(*booster) ? booster : std::nullopt;
}

}

void UIProgressInterface::OnWake() {
    speedUpButton->OnClick.Add<&UIProgressInterface::OnSpeedUpClick>(this);
    // The panel's place in the scene becomes its landscape position without another window.
    // PlacePanel reckons its moves from presentPosition, so this must come before its first call.
    normalPosition = presentPosition = mainPanel->AnchoredPosition();
    // CallOpenWith replaces the settings for one opening, and OnClose puts these back.
    defaultWindowSettings = Settings();

    GUIController::CallProgress.Add<&UIProgressInterface::CallOpen>(this);
    GUIController::CallProgressFull.Add<&UIProgressInterface::CallOpenTimer>(this);
    GUIController::CallProgressForFeed.Add<&UIProgressInterface::CallOpenQueues>(this);
    GUIController::CallProgressForFeedCustom.Add<&UIProgressInterface::CallOpenWith>(this);
    GUIController::CallProgressBonusEffect.Add<&UIProgressInterface::CallBonusEffect>(this);
    GamePricing::PriceCalculationModified.Add<&UIProgressInterface::RefreshTimer>(this);
    LanguageReciever::OnLanguageChanged.Add<&UIProgressInterface::OnLanguageChanged>(this);
    GUIManager::OnDimentionChangeGlobal.Add<&UIProgressInterface::PlacePanel>(this);
}

// JobBegin returns at once for a plain timer, whose title stays as its caller gave it.
void UIProgressInterface::OnLanguageChanged() {
    if (IsOpened()) JobBegin();
}

// Opening and closing

bool UIProgressInterface::Open(EntityBase* entity) { return entity && Open(std::vector{entity}, true); }

bool UIProgressInterface::Open(const std::vector<EntityBase*>& entities, bool autoMain) {
    Queues queues;
    for (EntityBase* entity : entities) queues.push_back(entity ? entity->GetData<ComponentJobQueueData>() : nullptr);
    return Open(queues, autoMain);
}

bool UIProgressInterface::Open(const Queues& asked, bool autoMain) {
    if (asked.empty()) return false;

    // Before the opening, whose listeners ask for the targets.
    autoMainTarget = autoMain;
    // This also picks firstJob, on which the checks below rest. In a window that is already open
    // it moves the listening to the new queues.
    Subscribe(asked);
    if (!firstJob) Log::Info("No job data found", this);
    else if (!IsOpened()) Open();
    // The opening may have been refused, and its listeners may have ended the job or closed the window.
    if (!firstJob || !IsOpened()) {
        // Closing unsubscribes through OnClose. The call below is for a window that didn't open,
        // and a repeat finds the list already empty.
        if (IsOpened()) Close();
        Unsubscribe();
        return false;
    }

    // If the window was showing a plain timer, RTimer would go on drawing over the job and close
    // the window at its own end.
    StopAllRoutines();
    PlacePanel();
    ShowBooster(firstJob->Entity());
    speedUpButton->GetObject().SetActive(true);
    tapTapOffer->Offer(firstJob.Get());
    JobBegin();
    return true;
}

bool UIProgressInterface::Open(int64_t finishTime, int length, const std::string& name, const Callback<>& action,
                               const GUIController::SpeedUpPrice& price) {
    // A finish time equal to the present second still passes: RTimer then shows zero and closes a
    // frame later. The fields are set after the opening, so that a refused call leaves the timer
    // of an open window untouched.
    if (finishTime < Clocks::Time() || !Open() || !IsOpened()) return false;
    finishTimeCached = finishTime;
    max = length;
    onSpeedUp = action;
    speedUpPrice = price;

    PlacePanel();
    ShowTitle(name);
    ShowBooster(nullptr);
    speedUpButton->GetObject().SetActive(bool(action));
    tapTapOffer->Offer(nullptr);
    StartRoutine(RTimer());
    return true;
}

void UIProgressInterface::CallOpenWith(const Queues& queues, WindowSettings custom, bool autoMain) {
    const WindowSettings former = Settings();
    // Must come before Open, whose PlacePanel reads the Secondary flag.
    SetSettings(custom);
    // An empty list fails without touching an open window, which gets its former settings back. A
    // window that is closed by now gets the defaults.
    if (!Open(queues, autoMain)) SetSettings(IsOpened() ? former : defaultWindowSettings);
    else if (custom != former) RefreshWindowBackground();
}

void UIProgressInterface::CallOpenTimer(Object*, int64_t finishTime, int length, const std::string& name,
                                        const Callback<>& action, const GUIController::SpeedUpPrice& price,
                                        const GUIController::TapTapSpeedUp&) {
    Open(finishTime, length, name, action, price);
}

// What it shows stays as it is while it leaves.
void UIProgressInterface::OnClose() {
    Unsubscribe();
    tapTapOffer->Withdraw();
    onSpeedUp = nullptr;
    speedUpPrice = nullptr;
    StopAllRoutines();
    SetSettings(defaultWindowSettings);

    // Not out from under the player's finger, as when a job ends while he feeds the others.
    auto* feeding = FindElement<UIFeedAnimalInterface>();
    if (feeding && feeding->IsOpened() && !feeding->IsDragging()) feeding->Close();
}

// What it follows

std::vector<Ref<EntityBase>> UIProgressInterface::GetTargets() const {
    std::vector<Ref<EntityBase>> entities;
    for (const ComponentJobQueueData* queue : jobsData)
        if (queue && !queue->Entity()->IsDestroyed()) entities.push_back(queue->Entity());
    return entities;
}

void UIProgressInterface::Subscribe(const Queues& queues) {
    // The offer may hand back fewer queues than were asked for, so firstJob is chosen from what it
    // returns and belongs to those that the offer covers.
    jobsData = massSpeedupPanel->Offer(queues);
    RefreshFirstJob();
}

void UIProgressInterface::Unsubscribe() {
    massSpeedupPanel->Withdraw();
    jobsData.clear();
    RefreshFirstJob();
}

// Follows a single queue at a time. If the choice is unchanged, its subscriptions stay; if not,
// those of the former queue are stopped first, or two queues would draw on one bar. A cleared list
// gives null, which is how Unsubscribe ends the listening.
void UIProgressInterface::RefreshFirstJob() {
    ComponentJobQueueData* chosen = ChooseFirst(jobsData, autoMainTarget);
    if (firstJob == chosen) return;
    firstJob = chosen;
    EventSystem::Renew(GetObject());
    production.Stop();
    if (!chosen) return;
    production.To<&Self::JobBegin>(chosen->OnProduceBegin);
    production.To<&Self::JobUpdate>(chosen->OnProduceUpdate);
    production.To<&Self::JobFinish>(chosen->OnProduceFinish);
    // Its job would never end, and the window would stand still.
    production.To<&Self::CloseAll>(chosen->Entity()->OnThisEntityDestroy);
}

// Serves as the full redraw, called by Open as well as by the queue's signal. The choice is made
// again, since another queue may end sooner by now. After it firstJob is busy or null, so past the
// second check the current job can be used freely.
void UIProgressInterface::JobBegin() {
    if (!firstJob) return;
    RefreshFirstJob();
    if (!firstJob) return Close();

    massSpeedupPanel->ShowKind(firstJob->Entity()->GetEntityData());
    ShowTitle(TitleOf(*firstJob));
    // A job of an old profile doesn't know its length.
    max = std::max(firstJob->GetCurrentJob()->Length(), firstJob->Timer());
    RefreshTimer();
}

void UIProgressInterface::JobUpdate() {
    if (IsBusy(firstJob)) SetProgress(firstJob->Timer(), false);
}

// Jumps without the bar's animation, since a changed price is no step in time. A plain timer isn't
// redrawn here; its price follows with RTimer's next second.
void UIProgressInterface::RefreshTimer() {
    if (IsBusy(firstJob)) SetProgress(firstJob->Timer(), true);
}

void UIProgressInterface::JobFinish() {
    if (!firstJob) return;
    // Not SetProgress, which would ask a price of a queue whose job is over.
    ShowTime(0, true);
    Close();
}

// Reads the seconds left from the game clock at every step instead of counting down, so late
// frames don't add up to an error. The wait of a frame before the loop keeps Close out of the
// opening call even when no time is left.
Routine UIProgressInterface::RTimer() {
    auto secondsLeft = [this] { return TruncateTo(double(finishTimeCached - Clocks::Time())); };
    SetProgress(secondsLeft(), true);
    co_await NextFrame();
    while (secondsLeft() > 0) {
        SetProgress(secondsLeft(), false);
        co_await Seconds(1);
        if (max > 0) finishTimeCached = Clocks::Bounded(finishTimeCached, max);
    }
    Close();
}

// Drawing

// By the difference, since the window is sliding in meanwhile.
void UIProgressInterface::PlacePanel() {
    const Vector2 beside = Screen::IsPortrait() ? portraitSecondaryPosition : secondaryPosition;
    const Vector2 alone = Screen::IsPortrait() ? portraitPosition : normalPosition;
    const Vector2 wanted = Has(WindowSettings::Secondary) ? beside : alone;
    // If the panel has slid to -300 on its way to 0 and 200 is wanted, it moves to -300 + 200 - 0
    // = -100 and is as far from its goal as before. A repeated call with the same goal adds
    // nothing.
    mainPanel->SetAnchoredPosition(mainPanel->AnchoredPosition() + wanted - std::exchange(presentPosition, wanted));
}

void UIProgressInterface::ShowTitle(const std::string& title) {
    titlePanel->SetActive(!title.empty());
    titleText->SetText(title);
}

// Null, as for a plain timer, gives the standard colour. The collection label is optional; below
// it, a bonus label is enabled when its bonus is the booster found here.
void UIProgressInterface::ShowBooster(const EntityBase* entity) {
    const std::optional<BoosterType> booster = HeldBoosterFor(entity);
    timeText->SetColor(booster ? FontColorSettings::GoodColor() : FontColorSettings::StandartColor());
    if (!collectionLabel) return;
    for (auto* label : collectionLabel->GetComponentsBelow<CollectionBonusController>(true))
        label->SetEnable(label->Bonus() == booster);
}

void UIProgressInterface::ShowTime(int seconds, bool instant) {
    timeText->SetText(Language::SecToTime(seconds));
    // With a max of 60 and 45 seconds left, 15 / 60 fills a quarter. The casts keep the fraction,
    // which whole numbers would cut to 0. A max of zero can't be divided by and shows a full bar.
    const float done = max > 0 ? float(max - seconds) / float(max) : 1;
    slider->SetAnimated(done, instant ? 0 : BarStepTime, EaseType::EaseOutElastic);
}

void UIProgressInterface::SetProgress(int seconds, bool instant) {
    ShowTime(seconds, instant);
    shownPrice.Show(SpeedUpPrice(seconds), *priceIcon, *priceText);
    massSpeedupPanel->Refresh();
}

// A job's own price goes before a price function that an earlier timer may have left. The seconds
// count only when there is neither.
double UIProgressInterface::SpeedUpPrice(int seconds) const {
    if (firstJob) return firstJob->SpeedUpPrice();
    return speedUpPrice ? speedUpPrice() : GamePricing::SpeedUpPrice(seconds);
}

void UIProgressInterface::PlayBonusEffect(EntityBase* entityForEffect) {
    if (entityForEffect && std::ranges::count(GetTargets(), Ref(entityForEffect))) PlayBonusEffect();
}

void UIProgressInterface::PlayBonusEffect() {
    if (!IsBusy(firstJob)) return;
    const int saved = firstJob->SecondsSaved(*firstJob->GetCurrentJob());
    if (saved == 0) return;
    bonusText->SetText("-" + Language::SecToTime(saved));
    bonusEffect->Play("bonusOn", 0, 0.f);
}

// Speeding up. Closing forgets what was offered, and comes first: the speed-up may open the window again.

void UIProgressInterface::OnSpeedUpClick() {
    // Both are copied because OnClose clears them. Without a queue the action is there to call,
    // since a plain timer shows the button only when it has one.
    const Ref<ComponentJobQueueData> queue = firstJob;
    const Callback<> action = onSpeedUp;
    Close();
    if (!queue) action();
    else if (!TrySpeedUp(queue)) Payment::ShowBank(Item::GemID());
}

bool UIProgressInterface::TrySpeedUp(ComponentJobQueueData* queue) {
    // A job that ended before the click counts as done, so the player isn't sent to the bank for
    // it.
    if (!IsBusy(queue) || !queue->Entity()) return true;
    // Looked up before the speed-up, since the search needs the ID of the job that is about to
    // end.
    const Ref<EntityBase> next =
        ComponentJobQueueDataHelper::GetNextByCategory(*queue->Entity(), true, queue->GetCurrentJob()->ID());
    if (!queue->SpeedUp()) return false;
    if (auto* onMap = next ? next->GetData<ComponentMapObjectData>() : nullptr) onMap->OnObjectSelect();
    return true;
}
