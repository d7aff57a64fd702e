#pragma once

#include "entities/characters/EntityNPC.h"
#include "side_features/pet/MetricSettings.h"
#include "state/items/ItemDynamic.h"

class PlayerItems;

// A pet. Once all its needs are met a timer runs; at its end the pet has a present, and then some needs are empty
// again. Its view is its home, which stands where it was put, with the unit that walks there.
//
//     "behaviour": { "is": "EntityTamagochi", "rewardsTimeout": 3600, "metrics": [ … ],
//                    "rewards": [{ "item": "coins", "count": "20 + 8 * L" }] }
class EntityTamagochi : public EntityNPC {
    OBJECT(EntityTamagochi, EntityNPC)
public:
    static constexpr int64_t NoTimer = -1;

    // All pets raise these.
    static inline Event<EntityTamagochi&> OnRewardGenerationStart, OnRewardReady;
    static inline Event<EntityTamagochi&, const ItemList&> OnRewardTaked;
    // Food, a stroke or the reset has changed it.
    static inline Event<EntityTamagochi&, MetricSettings&> OnMetricsStateChanged;

    const std::vector<Owned<MetricSettings>>& Metrics() const { return metrics; }
    // The first that strokes fill; none for a pet that doesn't care for them.
    MetricSettings* SwipeMetric() const;
    // Whether it has had enough of that food.
    bool ItemPresent(int itemId) const;
    static bool ItemPresent(int itemId, const MetricSettings& metric);

    // The player's item goes to the first need that takes it. False when he lacks it, or no need does.
    bool AddItem(const Item& item);
    bool AddItem(int itemId) { return AddItem(Item(itemId, 1)); }
    void MakeSwipe();

    int RewardsTimeout() const { return rewardsTimeout; }
    // On the game clock; not above 0 without a timer.
    int64_t RewardReadyTime() const { return rewardReadyTime; }
    // There is a timer, whether it has run out or not.
    bool RewardIsGenerating() const { return rewardReadyTime > 0; }
    bool RewardIsReady() const;
    // For its player's level.
    ItemList Rewards() const;
    // False when it doesn't fit the storages; then it waits.
    bool RewardTake();
    // Tells that the reward is ready, or starts the timer when it is time for that.
    void CheckReward();

    Item SpeedupPrice() const;
    // Ends the timer for its price; the bank opens for what is missing.
    void SpeedUp();

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    virtual void SubInit(Player& loaded, bool isFirstLoad);
    virtual void RewardGenerationStart();

private:
    PlayerItems& OwnersItems() const;
    void OnMetricFilled(MetricSettings& metric);
    bool IsContent() const;
    void CheckRewardLater();
    void OnClockSetBack();

    std::vector<ItemDynamic> rewards;  // of L, the player's level
    int rewardsTimeout = 3600;         // seconds
    std::vector<Owned<MetricSettings>> metrics;

    int64_t rewardReadyTime = NoTimer;
};
