#pragma once

#include "core/data/DatabaseCategory.h"
#include "core/language/StringLocale.h"
#include "quests/orders/QuestInfo.h"
#include "state/entities/EntityData.h"
#include "state/items/Item.h"

class AchievementManager;
class Area;
class ComponentJobQueueData;
class EntityBase;
class EntityBuilder;
class EntityCollectable;
class EntityDrop;
class ItemData;
class Player;
class SocialData;
class Tasks;

// What an achievement counts.
enum class AchievementType {
    None,
    Collect,      // items gained, of itemIds
    Fulfill,      // orders, of the category taskDataNeeded
    Destroy,      // collects of garbage and plants
    Build,        // finished buildings
    CollectFrom,  // products taken from producers, of the first of itemIds or all
    BuyEntity,    // what was paid for buildings, of the first of itemIds; without one nothing
    BuyArea,
    DayCount,  // how far the daily chest's run has come
    Friend,
    ResearhRuin
};
ENUM(AchievementType, None, Collect, Fulfill, Destroy, Build, CollectFrom, BuyEntity, BuyArea, DayCount, Friend,
     ResearhRuin)

// A rung: the total at which its reward can be claimed. A total is never reset, so each goal is above the last.
struct AchievementLevel {
    RECORD(AchievementLevel)
    int goal = 0;
    ItemList reward;
};

// One ladder of goals. For whom it counts buildings, its kind has to stand in Category, and in entitiesIds unless that
// is empty; CollectFrom takes either.
class Achievement : public Object {
    OBJECT(Achievement, Object)
public:
    StringLocale name;  // of its title; with "_info", the key of its description, whose {0} is the goal
    Ref<Sprite> icon;
    AchievementType actionType = AchievementType::None;
    DatabaseCategory taskDataNeeded;
    std::vector<Ref<EntityData>> entitiesIds;
    std::vector<Ref<ItemData>> itemIds;
    std::vector<DatabaseCategory> Category;
    std::vector<AchievementLevel> levels;

    // Saved.
    int progress = 0;
    int level = 0;  // the rung that he works on; the last one once all are claimed
    bool RewardDone = false;

    // After each claim.
    Event<Achievement&> OnGotReward;

    // The goal of the current rung; -1 when a profile names one that isn't there.
    int maxProgress() const { return Rung() ? Rung()->goal : -1; }
    bool done() const { return progress >= maxProgress(); }
    bool CanClaim() const { return Rung() && done() && !RewardDone; }
    std::string id() const;
    const AchievementLevel* Rung() const;
    // Friends are only asked for where there is a way to them, or were once.
    bool IsOffered() const;
    // With which it counts in the window: all of them, or those below the current one.
    int ClaimedRungs() const;

    // Whether the goal is reached.
    bool SubmitProgress(int amount);
    // Claims the current rung. Nothing happens when it isn't reached, or the storages are too small.
    void GetReward();
    // For a list that begins with what can be claimed and ends with what is all claimed: -1 when x comes first.
    static int compare(const Achievement& x, const Achievement& y);

    // Begins to count.
    void Listen(AchievementManager& counter);

    std::string LogName() const override { return name.tag; }

private:
    float Score() const;
    void Count(int amount);
    bool Accepts(const EntityBase& entity) const;
    bool IsFirstItem(int itemId) const;

    void OnItems(int itemId, double change);
    void OnOrder(Tasks& orders, const SharedOrder& order);
    bool OnCollectable(EntityCollectable& collectable, bool ignoresStorage);
    void OnBuilt(EntityBase& entity, bool built);
    void OnProduct(ComponentJobQueueData& queue, EntityDrop& product);
    void OnPurchase(EntityBuilder& site, bool confirmed);
    void OnArea(Area&) { Count(1); }
    void OnPlayerLoaded(Player& player, bool);
    void CountChestDays(Player& player);
    void CountOpenLand(Player& player, bool);
    void OnFriends(const std::vector<Owned<SocialData>>& friends);

    Ref<AchievementManager> manager;
};
