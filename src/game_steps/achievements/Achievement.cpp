/*
 * Turns game events into progress on a ladder of goals, and pays the reward of a rung that is
 * reached. Listen subscribes to what fits actionType; the handlers filter the events and pass an
 * amount to SubmitProgress, mostly by way of Count. Handlers that know a total rather than a gain
 * submit the difference to progress. When a goal is reached the manager is notified, and GetReward
 * later moves on to the next rung without touching progress.
 */
#include "game_steps/achievements/Achievement.h"

#include "core/collections/ExList.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/production/EntityDrop.h"
#include "economy/shop/EntityBuildData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/collectables/EntityCollectable.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/achievements/AchievementManager.h"
#include "online/social/SocialManager.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "side_features/daily/EntityDailyDefault.h"
#include "state/entities/PlayerEntities.h"
#include "world/areas/AreaManager.h"

FIELDS(AchievementLevel, goal, reward)
FIELDS(Achievement, name, icon, actionType, taskDataNeeded, entitiesIds, itemIds, Category, levels)

// The ladder

const AchievementLevel* Achievement::Rung() const {
    // The level comes from a saved profile and may lie outside the ladder. Callers then get null,
    // and maxProgress() gives -1.
    return level >= 0 && level < std::ssize(levels) ? &levels[size_t(level)] : nullptr;
}

std::string Achievement::id() const { return Rung() ? Format("{0}_lvl_{1}", name.tag, level) : ""; }

bool Achievement::IsOffered() const {
    return actionType != AchievementType::Friend || progress > 0 || SocialManager::IsServiceOn();
}

int Achievement::ClaimedRungs() const {
    const int count = int(levels.size());
    // The level stays on the last rung after the final claim, so it can't tell that claim by
    // itself: with three rungs, level 2 means two claimed, or three once RewardDone is set.
    return RewardDone ? count : std::clamp(level, 0, count);
}

bool Achievement::SubmitProgress(int amount) {
    // The sum is made in double, where two ints can't overflow.
    progress = TruncateTo(double(progress) + amount);
    // Without a rung the goal is -1 and done() would be true, hence the first test. Past the goal
    // this is true on each further submission, not just on the first; the manager drops the
    // repeats.
    return maxProgress() >= 1 && done();
}

void Achievement::GetReward() {
    AchievementManager* counter = AchievementManager::Instance();
    PlayerItems* items = PlayerItems::Current();
    if (!CanClaim() || !counter || !items) return;

    const EntityData* kind = counter->AchievementBuildingType();
    EntityBase* building = kind ? PlayerEntities::Current()->GetEntity(kind) : nullptr;
    // What listens to the items may save: by then the rung is claimed.
    const ItemList reward = Rung()->reward;
    // Room is checked before the rung is marked as claimed, so a refused reward stays claimable.
    // The later AddItems can then do without a check.
    if (!items->CanAddItems(reward, ProcessMethod::Reject)) return;
    // With three rungs the level goes 0, 1, 2, and the last claim sets RewardDone instead of
    // leaving the ladder.
    if (level < std::ssize(levels) - 1) ++level;
    else RewardDone = true;
    items->AddItems(reward, building ? building->ViewGameObject() : nullptr, ProcessMethod::NoCheck);
    OnGotReward(*this);
    // The total isn't reset by a claim, so the next rung may be claimable at once.
    counter->Notification();
}

// Sorts into bands: claimable rungs score 2 or more, unfinished ones from 0 to below 1, and
// finished ladders between -4 and -3. For a goal of 20, a progress of 30 gives 1.5 + 1 = 2.5 and a
// progress of 15 gives 0.75.
float Achievement::Score() const {
    const int goal = maxProgress();
    const float ratio = goal > 0 ? float(progress) / float(goal) : 1;
    // It counts on after the last claim, and must not climb up again by that.
    if (RewardDone) return std::min(ratio, 1.f) - 4;
    return Rung() ? ratio + (done() ? 1 : 0) : 0;
}

int Achievement::compare(const Achievement& x, const Achievement& y) {
    const float a = x.Score(), b = y.Score();
    return a > b ? -1 : a < b ? 1 : 0;
}

// Counting

void Achievement::Listen(AchievementManager& counter) {
    manager = &counter;
    switch (actionType) {
    case AchievementType::Collect:
        // Items report through the player's own object, which has to exist by now; the other kinds
        // listen to events of a whole class.
        if (PlayerItems* items = PlayerItems::Current()) items->ItemsUpdatedEvent.AddOnce<&Achievement::OnItems>(this);
        break;
    case AchievementType::Fulfill: Tasks::OnGlobalQuestComplete.AddOnce<&Achievement::OnOrder>(this); break;
    case AchievementType::Destroy: EntityCollectable::OnCollect.AddOnce<&Achievement::OnCollectable>(this); break;
    case AchievementType::Build: EntityBuilder::OnGlobalBuilt.AddOnce<&Achievement::OnBuilt>(this); break;
    case AchievementType::CollectFrom:
        ComponentJobQueueData::OnGlobalDropClaimed.AddOnce<&Achievement::OnProduct>(this);
        break;
    case AchievementType::BuyEntity: EntityBuilder::OnGlobalConfirm.AddOnce<&Achievement::OnPurchase>(this); break;
    case AchievementType::BuyArea:
        Area::OnZoneUnlock.AddOnce<&Achievement::OnArea>(this);
        Player::OnAfterLoaded.AddOnce<&Achievement::CountOpenLand>(this);
        break;
    case AchievementType::Friend: SocialManager::OnFriendsLoaded.AddOnce<&Achievement::OnFriends>(this); break;
    case AchievementType::DayCount:
        Player::OnAfterLoaded.AddOnce<&Achievement::OnPlayerLoaded>(this);
        Player::OnSaved.AddOnce<&Achievement::CountChestDays>(this);
        break;
    case AchievementType::None:
    case AchievementType::ResearhRuin: break;
    }
}

// What happens on a friend's farm is the friend's.
void Achievement::Count(int amount) {
    if (!Player::IsAtHome()) return;
    if (SubmitProgress(amount) && manager) manager->Notification();
}

bool Achievement::Accepts(const EntityBase& entity) const {
    const EntityData& kind = entity.GetEntityData();
    return (entitiesIds.empty() || ExList::Contains(entitiesIds, &kind)) && ExList::Contains(Category, kind.Category());
}

bool Achievement::IsFirstItem(int itemId) const {
    return !itemIds.empty() && itemIds.front() && itemIds.front()->id == itemId;
}

void Achievement::OnItems(int itemId, double change) {
    // Spending arrives as a negative change and takes nothing off the total.
    if (change > 0 && std::ranges::any_of(itemIds, [&](ItemData* kind) { return kind && kind->id == itemId; }))
        Count(TruncateTo(change));
}

void Achievement::OnOrder(Tasks&, const SharedOrder& order) {
    // An order without an entry in the task database counts for nothing.
    const TaskData* source = order ? TaskDatabase::Instance()[order->OwnerID] : nullptr;
    if (source && source->Category() == taskDataNeeded) Count(1);
}

bool Achievement::OnCollectable(EntityCollectable& collectable, bool) {
    if (Accepts(collectable)) Count(1);
    return true;
}

void Achievement::OnBuilt(EntityBase& entity, bool built) {
    if (built && Accepts(entity)) Count(1);
}

void Achievement::OnProduct(ComponentJobQueueData& queue, EntityDrop& product) {
    const EntityData& kind = queue.Entity()->GetEntityData();
    // Either list is enough to let a producer in here, whereas Accepts wants the category and,
    // where entities are listed, the entity as well.
    if (!ExList::Contains(Category, kind.Category()) && !ExList::Contains(entitiesIds, &kind)) return;
    if (itemIds.empty() || IsFirstItem(product.ID())) Count(1);
}

void Achievement::OnPurchase(EntityBuilder& site, bool confirmed) {
    const EntityBuildData* pack = site.Pack();
    // The price is added, not 1, and just for a purchase whose currency is the first of itemIds.
    if (confirmed && pack && IsFirstItem(pack->Item.Id()) && Accepts(site)) Count(TruncateTo(pack->Price()));
}

// The load event passes a second argument that the save event lacks; both end in the same count.
void Achievement::OnPlayerLoaded(Player& player, bool) { CountChestDays(player); }

// The run goes on by a load or a save: a game that only ever goes to the background isn't loaded for days.
void Achievement::CountChestDays(Player& player) {
    if (!Player::IsCurrent(&player)) return;
    const auto* chest = PlayerEntities::Get(&player)->GetEntity<EntityDailyDefault>();
    // Progress follows the chest upwards only: a run at 5 with a progress of 3 submits 2, and when
    // the run starts over, the progress stays at 5.
    if (chest && chest->BonusPosition > progress && SubmitProgress(chest->BonusPosition - progress) && manager)
        manager->Notification();
}

// A plot whose timer ended while the game was closed is opened by the load, which tells nobody.
void Achievement::CountOpenLand(Player& player, bool) {
    const AreaManager* land = AreaManager::Instance();
    if (!land || !Player::IsCurrent(&player)) return;
    // Plots that are open from the start are left out, as he did nothing for them.
    const int open = int(std::ranges::count_if(land->Areas(), [](const Area* area) {
        return area->Mode == Area::AreaMode::Normal && !area->UnlockedByDefault && area->Unlocked();
    }));
    // OnArea has already counted the plots opened during play, so just the shortfall is added: 4
    // open plots with a progress of 3 add 1.
    if (open > progress && SubmitProgress(open - progress) && manager) manager->Notification();
}

void Achievement::OnFriends(const std::vector<Owned<SocialData>>& friends) {
    // The list holds all friends, not the new ones: 12 friends with a progress of 10 add 2. Losing
    // a friend lowers nothing.
    if (const int count = int(friends.size()); count > progress) Count(count - progress);
}
