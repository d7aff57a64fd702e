#pragma once

#include "core/formulas/Expression.h"
#include "core/time/DateTime.h"
#include "engine/object/Routine.h"
#include "state/items/Item.h"
#include "state/player/PlayerStored.h"

class ClickerObject;
class PlayerEntities;

// The present that lies on each friend's farm once a game day. The local player's section places and counts them,
// while the friend's player is the active one; the friend's own is inert.
class FriendReward : public PlayerStored<FriendReward> {
    OBJECT(FriendReward, PlayerStoredBase)
public:
    struct ItemPack {
        RECORD(ItemPack)
        ItemList Rewards;
    };
    struct RewardInfo {
        std::string PlayerID;
    };

    // The local player's; null before he exists.
    static FriendReward* Instance() { return Current(); }

    // What was in it, the friend's id, and the present itself.
    static inline Event<const ItemList&, const std::string&, SceneObject*> OnGiftTaken;

    // Whether that friend's present hasn't been taken today.
    bool CanCollectReward(std::string_view friendId) const;
    // Of any friend who is known.
    bool CanCollectAnyReward() const;
    int TotalRewardsCollected() const { return int(collectInfo.size()); }

    std::string_view GetNameShort() const override { return "frew"; }
    std::string_view GetNameFull() const override { return "Friend Reward"; }
    // Also during a visit, which is when presents are taken.
    bool CanSave() const override { return true; }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

    void OnWake() override;

private:
    void OnAfterLoaded(Player&, bool);
    void OnEntitiesLoaded(PlayerEntities&);
    void RemoveGift();
    void Collect();
    // What is left of the day's coins limits those in the pack.
    ItemList Draw();
    static Routine PostOnFeed(std::string friendId);

    bool IsDayOver() const;
    void BeginDay();
    JsonObject Record() const;

    Ref<ClickerObject> Prefab;
    std::vector<ItemPack> Packs;
    Expression CoinLimit = "50 + L * 25";  // of a day; L is the player's level

    double coinCollected = 0;
    std::vector<RewardInfo> collectInfo;
    DateTime day;  // when the game day began that these two are about
    bool IsReady = true;
    Ref<ClickerObject> existing;
};
