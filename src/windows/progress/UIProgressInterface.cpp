#include "windows/progress/UIProgressInterface.h"

#include "camera/GameCamera.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "economy/boosters/DecorBonusAbility.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/Payment.h"
#include "economy/producers/EntityAnimal.h"
#include "economy/producers/EntityFarm.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/production/ComponentJobQueueDataHelper.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "entities/construction/EntityBuilder.h"
#include "services/ads/AdsVostek.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "tourists/clickers/ClickerObjectBase.h"
#include "ui/bars/Slider.h"
#include "ui/fonts/FontColorSettings.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/collections/CollectionBonusController.h"
#include "windows/recipes/UIFeedAnimalInterface.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(UIProgressInterface, titleText, titlePanel, mainPanel, secondaryPosition, portraitSecondaryPosition, bonusEffect,
       bonusText, slider, timeText, speedUpButton, priceIcon, priceText, massSpeedupPanel, massSpeedupIcon,
       massSpeedupCount, massSpeedUpButton, videoSpeedUpButton, massPriceIcon, massPriceText, labelOffText,
       collectionLabel, massSpeedupEffect, maxAddSpeedup)

namespace {

using Queues = UIProgressInterface::Queues;

constexpr std::string_view VideoTag = "speedup";
constexpr float BarStepTime = 0.5f;
constexpr float EffectDelay = 0.1f, LeastEffectRadius = 1, MostEffectRadius = 10;
constexpr double LeastPriceChange = 0.01;

bool IsBusy(const ComponentJobQueueData* queue) { return queue && queue->GotJob(); }

ComponentJobQueueData* ChooseFirst(const Queues& queues, bool soonest) {
    ComponentJobQueueData* chosen = nullptr;
    for (ComponentJobQueueData* queue : queues)
        if (IsBusy(queue) && (!chosen || (soonest && queue->Timer() < chosen->Timer()))) chosen = queue;
    return chosen;
}

std::vector<const GamePricing::IHandle*> HandlesOf(const Queues& queues) {
    std::vector<const GamePricing::IHandle*> handles;
    for (const ComponentJobQueueData* queue : queues) handles.push_back(queue);
    return handles;
}

std::vector<Ref<EntityBase>> EntitiesOf(const Queues& queues) {
    std::vector<Ref<EntityBase>> entities;
    for (const ComponentJobQueueData* queue : queues)
        if (queue) entities.push_back(queue->Entity());
    return entities;
}

// A field goes by its crop. A construction site's kind is the one that it builds.
std::string TitleOf(const ComponentJobQueueData& queue) {
    const ItemData* crop = dynamic_cast<EntityFarm*>(queue.Entity()) ? queue.GetCurrentJob()->AsItem() : nullptr;
    return ExLocalization::CapitalLocalize(crop ? crop->Name() : queue.Entity()->Name());
}

std::optional<BoosterType> HeldBoosterFor(const EntityBase* entity) {
    std::optional<BoosterType> booster;
    if (dynamic_cast<const EntityBuilder*>(entity)) booster = BoosterType::ReduceConstructionTime;
    if (dynamic_cast<const EntityFarm*>(entity)) booster = BoosterType::ReducePlantsTime;
    if (dynamic_cast<const EntityAnimal*>(entity)) booster = BoosterType::ReduceAnimalTime;
    return booster && VIP::BoosterIsUnlocked(*booster) ? booster : std::nullopt;
}

void ShowPrice(double price, double& shown, SceneObject& icon, Text& text) {
    if (std::abs(price - std::exchange(shown, price)) <= LeastPriceChange) return;
    icon.SetActive(price > 0);
    text.SetText(price > 0 ? ToStringShortened(price) : Language::Get("free"));
}

// Not the window's routine: that is leaving, and would take the wait with it.
void PlayEffectOver(const std::vector<Ref<EntityBase>>& entities, const std::string& name) {
    if (entities.empty()) return;
    Vector3 centre{0};
    for (const EntityBase* entity : entities) centre += entity->Position() / float(entities.size());
    float radius = LeastEffectRadius;
    for (const EntityBase* entity : entities) radius = std::max(radius, glm::distance(entity->Position(), centre));

    auto play = [centre, name, scale = Vector3(std::min(radius, MostEffectRadius))] {
        if (Spawned<> effect = ClickerObjectBase::PlayPuff(centre, name)) effect->SetLocalScale(scale);
    };
    Delay::CallIn(Callback<>(play), EffectDelay);
}

}

void UIProgressInterface::OnWake() {
    speedUpButton->OnClick.Add<&UIProgressInterface::OnSpeedUpClick>(this);
    massSpeedUpButton->OnClick.Add<&UIProgressInterface::OnMassSpeedUpClick>(this);
    videoSpeedUpButton->OnClick.Add<&UIProgressInterface::OnVideoClick>(this);
    normalPosition = presentPosition = mainPanel->AnchoredPosition();
    defaultWindowSettings = Settings();

    GUIController::CallProgress.Add<&UIProgressInterface::CallOpen>(this);
    GUIController::CallProgressFull.Add<&UIProgressInterface::CallOpenTimer>(this);
    GUIController::CallProgressForFeed.Add<&UIProgressInterface::CallOpenQueues>(this);
    GUIController::CallProgressForFeedCustom.Add<&UIProgressInterface::CallOpenWith>(this);
    GUIController::CallProgressBonusEffect.Add<&UIProgressInterface::CallBonusEffect>(this);
    GamePricing::PriceCalculationModified.Add<&UIProgressInterface::RefreshTimer>(this);
    EntityBase::OnEntityDestroy.Add<&UIProgressInterface::OnEntityDestroy>(this);
    GameCamera::OnScrollBegin.Add<&UIProgressInterface::GiveWayToMap>(this);
    Map::OnClick.Add<&UIProgressInterface::OnMapClick>(this);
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
    Queues queues = asked;
    const bool byVideo = AdsVostek::RewardVideoReady(VideoTag);
    if (byVideo && std::ssize(queues) > maxAddSpeedup) queues.resize(size_t(maxAddSpeedup));

    // Before the opening, whose listeners ask for the targets.
    autoMainTarget = autoMain;
    Subscribe(std::move(queues));
    if (!firstJob) Log::Info("No job data found", this);
    else if (!IsOpened()) Open();
    if (!firstJob || !IsOpened()) {
        if (IsOpened()) Close();
        Subscribe({});
        return false;
    }

    StopAllRoutines();
    PlacePanel();
    ShowBooster(firstJob->Entity());
    speedUpButton->GetObject().SetActive(true);
    massSpeedUpButton->GetObject().SetActive(!byVideo);
    videoSpeedUpButton->GetObject().SetActive(byVideo);
    JobBegin();
    return true;
}

bool UIProgressInterface::Open(int64_t finishTime, int length, const std::string& name, const Callback<>& action,
                               const GUIController::SpeedUpPrice& price) {
    if (finishTime < Clocks::Time() || !Open() || !IsOpened()) return false;
    finishTimeCached = finishTime;
    max = length;
    onSpeedUp = action;
    speedUpPrice = price;

    PlacePanel();
    ShowTitle(name);
    ShowBooster(nullptr);
    speedUpButton->GetObject().SetActive(bool(action));
    StartRoutine(RTimer());
    return true;
}

void UIProgressInterface::CallOpenWith(const Queues& queues, WindowSettings custom, bool autoMain) {
    const WindowSettings former = Settings();
    SetSettings(custom);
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
    Subscribe({});
    onSpeedUp = nullptr;
    speedUpPrice = nullptr;
    StopAllRoutines();
    SetSettings(defaultWindowSettings);

    // Not out from under the player's finger, as when a job ends while he feeds the others.
    auto* feeding = static_cast<UIFeedBase*>(FindElement(UIFeedAnimalInterface::StaticType()));
    if (feeding && feeding->IsOpened() && !feeding->IsDragging()) feeding->Close();
}

// Beside another window, it is that one which gives way.
void UIProgressInterface::GiveWayToMap() {
    if (IsOpened() && !Has(WindowSettings::ManualCloseOnly | WindowSettings::Secondary)) Close();
}

void UIProgressInterface::OnMapClick(SceneObject*, bool clicksAllowed) {
    if (clicksAllowed) GiveWayToMap();
}

// What it follows

std::vector<Ref<EntityBase>> UIProgressInterface::GetTargets() const { return EntitiesOf(jobsData); }

void UIProgressInterface::Subscribe(Queues queues) {
    jobsData = std::move(queues);
    RefreshFirstJob();
}

void UIProgressInterface::RefreshFirstJob() {
    if (firstJob) {
        firstJob->OnProduceBegin.Remove<&UIProgressInterface::JobBegin>(this);
        firstJob->OnProduceUpdate.Remove<&UIProgressInterface::JobUpdate>(this);
        firstJob->OnProduceFinish.Remove<&UIProgressInterface::JobFinish>(this);
    }
    firstJob = ChooseFirst(jobsData, autoMainTarget);
    if (!firstJob) return;
    firstJob->OnProduceBegin.Add<&UIProgressInterface::JobBegin>(this);
    firstJob->OnProduceUpdate.Add<&UIProgressInterface::JobUpdate>(this);
    firstJob->OnProduceFinish.Add<&UIProgressInterface::JobFinish>(this);
}

void UIProgressInterface::JobBegin() {
    if (!firstJob) return;
    RefreshFirstJob();
    if (!firstJob) return Close();

    const EntityData& kind = firstJob->Entity()->GetEntityData();
    massSpeedupIcon->SetSprite(kind.IconGUI ? kind.IconGUI : kind.icon);
    ShowTitle(TitleOf(*firstJob));
    // A job of an old profile doesn't know its length.
    max = std::max(firstJob->GetCurrentJob()->Length(), firstJob->Timer());
    RefreshTimer();
}

void UIProgressInterface::JobUpdate() {
    if (IsBusy(firstJob)) SetProgress(firstJob->Timer(), false);
}

void UIProgressInterface::RefreshTimer() {
    if (IsBusy(firstJob)) SetProgress(firstJob->Timer(), true);
}

void UIProgressInterface::JobFinish() {
    if (!firstJob) return;
    ShowTime(0, true);
    Close();
}

// Its job would never end, and the window would stand still.
void UIProgressInterface::OnEntityDestroy(EntityBase& entity, bool) {
    if (firstJob && firstJob->Entity() == &entity) Close();
}

Routine UIProgressInterface::RTimer() {
    auto secondsLeft = [this] { return TruncateTo(double(finishTimeCached - Clocks::Time())); };
    SetProgress(secondsLeft(), true);
    co_await NextFrame();
    while (secondsLeft() > 0) {
        SetProgress(secondsLeft(), false);
        co_await Seconds(1);
    }
    Close();
}

// Drawing

// By the difference, since the window is sliding in meanwhile.
void UIProgressInterface::PlacePanel() {
    const Vector2 beside = Screen::IsPortrait() ? portraitSecondaryPosition : secondaryPosition;
    const Vector2 wanted = Has(WindowSettings::Secondary) ? beside : normalPosition;
    mainPanel->SetAnchoredPosition(mainPanel->AnchoredPosition() + wanted - std::exchange(presentPosition, wanted));
}

void UIProgressInterface::ShowTitle(const std::string& title) {
    titlePanel->SetActive(!title.empty());
    titleText->SetText(title);
}

void UIProgressInterface::ShowBooster(const EntityBase* entity) {
    const std::optional<BoosterType> booster = HeldBoosterFor(entity);
    timeText->SetColor(booster ? FontColorSettings::GoodColor() : FontColorSettings::StandartColor());
    if (!collectionLabel) return;
    for (auto* label : collectionLabel->GetComponentsBelow<CollectionBonusController>(true))
        label->SetEnable(label->Bonus() == booster);
}

void UIProgressInterface::ShowTime(int seconds, bool instant) {
    timeText->SetText(Language::SecToTime(seconds));
    const float done = max > 0 ? float(max - seconds) / float(max) : 1;
    slider->SetAnimated(done, instant ? 0 : BarStepTime, EaseType::EaseOutElastic);
}

void UIProgressInterface::SetProgress(int seconds, bool instant) {
    ShowTime(seconds, instant);
    ShowPrice(SpeedUpPrice(seconds), lastPrice, *priceIcon, *priceText);
    ShowMassOffer();
}

double UIProgressInterface::SpeedUpPrice(int seconds) const {
    if (firstJob) return GamePricing::SpeedUpPrice(firstJob.Get());
    return speedUpPrice ? speedUpPrice() : GamePricing::SpeedUpPrice(seconds);
}

// With every second, since the other queues' jobs end unheard.
void UIProgressInterface::ShowMassOffer() {
    const auto activeJobs = std::ranges::count_if(jobsData, IsBusy);
    massSpeedupPanel->SetActive(activeJobs > 1);
    if (activeJobs <= 1) return;

    const auto handles = HandlesOf(jobsData);
    const double price = videoSpeedUpButton->GetObject().IsActive() ? 0 : GamePricing::SpeedUpPrice(handles);
    const int percentOff = int(GamePricing::MassSpeedUpDiscount(handles) * 100);
    massSpeedupCount->SetText(Format("x{0}", activeJobs));
    ShowPrice(price, lastMassPrice, *massPriceIcon, *massPriceText);
    labelOffText->SetText(Language::Get("percent_off", percentOff));
    labelOffText->GetObject().Parent()->SetActive(price > 0 && percentOff > 0);
}

void UIProgressInterface::PlayBonusEffect(EntityBase* entityForEffect) {
    if (entityForEffect && std::ranges::count(GetTargets(), Ref(entityForEffect))) PlayBonusEffect();
}

void UIProgressInterface::PlayBonusEffect() {
    if (!IsBusy(firstJob)) return;
    const float percent = DecorBonusAbility::PercentOf(BoosterType::ReduceAnimalTime);
    bonusText->SetText("-" + Language::SecToTime(percent * float(firstJob->Timer()) / 100));
    bonusEffect->Play("bonusOn", 0, 0.f);
}

// Speeding up. Closing forgets what was offered, and comes first: the speed-up may open the window again.

void UIProgressInterface::OnSpeedUpClick() {
    const Ref<ComponentJobQueueData> queue = firstJob;
    const Callback<> action = onSpeedUp;
    Close();
    if (!queue) action();
    else if (!TrySpeedUp(queue)) Payment::ShowBank(Item::GemID());
}

void UIProgressInterface::OnMassSpeedUpClick() {
    const Queues queues = jobsData;
    Close();
    MassSpeedUp(queues, false);
}

// While the video plays, jobs end and begin, and the window may close or turn to others.
void UIProgressInterface::OnVideoClick() {
    std::vector<Ref<EntityJob>> promised;
    for (ComponentJobQueueData* queue : jobsData) promised.push_back(queue ? queue->GetCurrentJob() : nullptr);

    auto onAnswer = [this, queues = jobsData, promised](bool watched) {
        if (IsOpened() && jobsData == queues) Close();
        if (!watched) return SoaringText::Show(Language::Get("ads_skipped"), SoaringText::TagSeconds);
        Queues stillRunning;
        for (size_t i = 0; i < queues.size(); ++i)
            if (promised[i]) stillRunning.push_back(queues[i]);
        MassSpeedUp(stillRunning, true);
    };
    AdsVostek::ShowRewardVideo({this, onAnswer}, VideoTag);
}

void UIProgressInterface::MassSpeedUp(const Queues& queues, bool isFree) const {
    if (TrySpeedUp(queues, isFree)) PlayEffectOver(EntitiesOf(queues), massSpeedupEffect);
    else Payment::ShowBank(Item::GemID());
}

bool UIProgressInterface::TrySpeedUp(const Queues& queues, bool forceFree) {
    const auto entities = EntitiesOf(queues);
    if (entities.empty()) return true;
    const double price = forceFree ? 0 : GamePricing::SpeedUpPrice(HandlesOf(queues));
    if (price > 0 && !PlayerItems::Current()->RemoveItem(Item::GemID(), price, entities.front()->ViewGameObject()))
        return false;
    for (ComponentJobQueueData* queue : queues)
        if (queue) queue->DoCurrentJob();
    return true;
}

bool UIProgressInterface::TrySpeedUp(ComponentJobQueueData* queue) {
    if (!IsBusy(queue) || !queue->Entity()) return true;
    const Ref<EntityBase> next =
        ComponentJobQueueDataHelper::GetNextByCategory(*queue->Entity(), true, queue->GetCurrentJob()->ID());
    if (!queue->SpeedUp()) return false;
    if (auto* onMap = next ? next->GetData<ComponentMapObjectData>() : nullptr) onMap->OnObjectSelect();
    return true;
}
