/*
 * Keeps a pet's needs and the reward it makes once all of them are full. Food and swipes fill the
 * metrics; the last one to fill starts the timer, and a delayed CheckReward announces the reward
 * when its time has passed. RewardTake hands it out, empties the metrics and begins the round
 * again. The whole state of the reward lies in rewardReadyTime, so whoever changes it must also
 * see to the delayed call.
 */
#include "side_features/pet/EntityTamagochi.h"

#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "state/items/PlayerItems.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityTamagochi, rewards, rewardsTimeout, metrics)

void EntityTamagochi::Init() {
    Base::Init();
    // It walks about, but its home is a building like others.
    map->IsDynamic = map->Settings().IsDynamic;
    map->SetDraggable(map->Settings().Draggable);
    // All metrics share this event, so OnMetricFilled has to sort out its own, and OnDestroy has
    // to remove the listener.
    MetricSettings::OnFilled.Add<&Self::OnMetricFilled>(this);
    Clocks::OnSetBack.AddOnce<&Self::OnClockSetBack>(this);
    GetPlayer()->WhenLoaded(this, [this] { SubInit(*GetPlayer(), true); });
}

void EntityTamagochi::SubInit(Player& loaded, bool) {
    // The pet of a player who isn't the current one gets no timer and announces nothing.
    if (!Player::IsCurrent(&loaded)) return;
    // The delayed call isn't saved, so after loading it is set again from the saved time.
    if (RewardIsGenerating() && !RewardIsReady()) CheckRewardLater();
    CheckReward();
}

void EntityTamagochi::OnDestroy(bool isClearing) {
    Base::OnDestroy(isClearing);
    MetricSettings::OnFilled.Remove<&Self::OnMetricFilled>(this);
    Delay::RemoveQueue(this);
}

PlayerItems& EntityTamagochi::OwnersItems() const { return *PlayerItems::Get(GetPlayer()); }

// Needs

MetricSettings* EntityTamagochi::SwipeMetric() const {
    const auto found = std::ranges::find_if(metrics, [](MetricSettings* metric) { return metric->isSwipeType; });
    return found == metrics.end() ? nullptr : found->Get();
}

bool EntityTamagochi::ItemPresent(int itemId, const MetricSettings& metric) {
    const auto* food = metric.Food(itemId);
    return food && food->IsFull();
}

bool EntityTamagochi::ItemPresent(int itemId) const {
    const auto eats = [itemId](MetricSettings* metric) { return metric->Food(itemId) != nullptr; };
    const auto found = std::ranges::find_if(metrics, eats);
    return found != metrics.end() && ItemPresent(itemId, **found);
}

bool EntityTamagochi::AddItem(const Item& item) {
    if (!OwnersItems().CanRemoveItem(item)) return false;
    // Add does the feeding, and the search stops at the first metric that accepts, so one item
    // never feeds two.
    const auto taker = std::ranges::find_if(metrics, [&](MetricSettings* metric) { return metric->Add(item); });
    if (taker == metrics.end()) return false;
    OnMetricsStateChanged(*this, **taker);
    // Taken from the owner only after a metric has accepted it, so food that nobody wants isn't
    // lost.
    OwnersItems().RemoveItem(item, ViewGameObject());
    return true;
}

void EntityTamagochi::MakeSwipe() {
    MetricSettings* metric = SwipeMetric();
    if (!metric) return;
    metric->Swipe();
    OnMetricsStateChanged(*this, *metric);
}

bool EntityTamagochi::IsContent() const {
    return std::ranges::all_of(metrics, &MetricSettings::IsFull, &Owned<MetricSettings>::Get);
}

// The reward

void EntityTamagochi::OnMetricFilled(MetricSettings& metric) {
    // A reward already in the making isn't started over, and metrics of other pets are passed by.
    if (RewardIsGenerating() || !std::ranges::count(metrics, &metric, &Owned<MetricSettings>::Get)) return;
    if (IsContent()) RewardGenerationStart();
}

void EntityTamagochi::RewardGenerationStart() {
    rewardReadyTime = Clocks::Time() + rewardsTimeout;
    CheckRewardLater();
    OnRewardGenerationStart(*this);
}

// On the game clock, which goes on while the game is paused.
void EntityTamagochi::CheckRewardLater() {
    // One second late on purpose, since RewardIsReady wants the time to be past: a reward due at
    // 100 isn't ready at 100, but is at 101.
    Delay::CallInQueueLate({this, [this] { CheckReward(); }}, this, rewardReadyTime + 1, Delay::Conditions());
}

void EntityTamagochi::OnClockSetBack() {
    // After the clock went back, the old time could be much too far off, so it is bounded by the
    // timeout and the call is set again.
    rewardReadyTime = Clocks::Bounded(rewardReadyTime, rewardsTimeout);
    if (Player::IsCurrent(GetPlayer()) && RewardIsGenerating() && !RewardIsReady()) CheckRewardLater();
}

void EntityTamagochi::CheckReward() {
    if (RewardIsReady()) OnRewardReady(*this);
    else if (!RewardIsGenerating() && IsContent()) RewardGenerationStart();
}

bool EntityTamagochi::RewardIsReady() const { return RewardIsGenerating() && rewardReadyTime < Clocks::Time(); }

ItemList EntityTamagochi::Rewards() const { return ItemDynamic::AsItems(rewards, {{"L", GetPlayer()->Level()}}); }

bool EntityTamagochi::RewardTake() {
    // Its experience may bring the next level.
    const ItemList taken = Rewards();
    // If the items are rejected, the method ends before anything is reset, and the reward stays
    // ready to be taken later.
    if (!RewardIsReady() || !OwnersItems().AddItems(taken, ViewGameObject(), ProcessMethod::Reject, DisplayType::Drop))
        return false;
    for (MetricSettings* metric : metrics) {
        metric->Reset();
        OnMetricsStateChanged(*this, *metric);
    }
    OnRewardTaked(*this, taken);
    // Cleared before the check, which would otherwise announce the same reward again.
    rewardReadyTime = NoTimer;
    CheckReward();
    return true;
}

Item EntityTamagochi::SpeedupPrice() const {
    const int seconds = TruncateTo(double(rewardReadyTime - Clocks::Time()));
    return Item(Item::GemID(), GamePricing::SpeedUpPrice(seconds));
}

void EntityTamagochi::SpeedUp() {
    if (!RewardIsGenerating()) return;
    // Without enough gems the timer runs on, and the bank is shown.
    if (!OwnersItems().RemoveItem(SpeedupPrice(), ViewGameObject())) return Payment::ShowBank(Item::GemID());
    // One second in the past makes it ready at once. The waiting call is removed, as it would
    // announce the reward a second time.
    rewardReadyTime = Clocks::Time() - 1;
    Delay::RemoveQueue(this);
    CheckReward();
}

// Saving

JsonObject EntityTamagochi::Serialize() {
    JsonObject json = Base::Serialize();
    if (!json) return json;
    JsonObject levels, foods;
    for (size_t i = 0; i < metrics.size(); ++i) {
        // Levels are stored by the metric's place in the list, so a new order of metrics would mix
        // up old saves; foods go by their item's id.
        levels.Set(ToText(i), metrics[i]->Current());
        for (const auto& food : metrics[i]->items)
            if (food.Current > 0) foods.Set(ToText(food.ItemId()), food.Current);
    }
    json.Set("cr", levels);
    json.Set("ct", foods);
    json.Set("rt", ToText(rewardReadyTime));
    return json;
}

void EntityTamagochi::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    const JsonObject levels = json.GetObject("cr"), foods = json.GetObject("ct");
    // Without saved levels everything keeps its initial state, the timer included.
    if (!levels) return;
    for (size_t i = 0; i < metrics.size(); ++i) {
        MetricSettings& metric = *metrics[i];
        metric.SetCurrent(levels.GetWithin(ToText(i), 0, 0, metric.max));
        for (auto& food : metric.items)
            food.Current = foods.GetWithin(ToText(food.ItemId()), food.Current, 0, food.max);
    }
    // Never later than a full timeout from now: with a timeout of 3600, a save loaded at 1000
    // gives 4600 at most, whatever clock wrote it.
    rewardReadyTime = json.GetWithin<int64_t>("rt", 0, NoTimer, Clocks::Time() + rewardsTimeout);
}
