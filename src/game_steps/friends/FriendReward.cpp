/*
 * Offers the player a present when he visits a friend, at most one from each friend a day, and
 * keeps the day's record in his profile. A load sets IsReady, and the entities' load that follows
 * uses it up and puts the present on the map. Collecting it draws a random pack, trims its coins
 * to the daily limit, records the friend and later posts to his feed. The record starts afresh
 * when the day changes, which is checked on collecting, saving and loading.
 */
#include "game_steps/friends/FriendReward.h"

#include "core/collections/ExList.h"
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "online/network/ServerConfig.h"
#include "online/social/SocialManager.h"
#include "online/social/SocialNetwork.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "tourists/clickers/ClickerObject.h"
#include "world/areas/AreaManager.h"

FIELDS(FriendReward::ItemPack, Rewards)
FIELDS(FriendReward, Prefab, Packs, CoinLimit)

static DateTime Today() { return Clocks::LastMark(Clocks::DateTimeNow()); }

void FriendReward::OnWake() {
    // Only the current player's own component listens, not that of a friend who is being visited.
    if (!Player::IsCurrent(GetPlayer())) return;
    PlayerEntities::OnLoaded.AddOnce<&FriendReward::OnEntitiesLoaded>(this);
    Player::OnAfterLoaded.AddOnce<&FriendReward::OnAfterLoaded>(this);
}

bool FriendReward::CanCollectReward(std::string_view friendId) const {
    // An empty id is refused, so someone without one never offers a present.
    return !friendId.empty() && std::ranges::find(collectInfo, friendId, &RewardInfo::PlayerID) == collectInfo.end();
}

bool FriendReward::CanCollectAnyReward() const {
    return std::ranges::any_of(SocialManager::friends,
                               [&](const SocialData* person) { return CanCollectReward(person->id()); });
}

// The present on the map

void FriendReward::OnAfterLoaded(Player&, bool) {
    RemoveGift();
    IsReady = true;
}

void FriendReward::OnEntitiesLoaded(PlayerEntities&) {
    // The flag is taken down at once: further loads of entities bring no present until a player
    // has been loaded again.
    if (!std::exchange(IsReady, false)) return;
    RemoveGift();
    const Player& host = *Player::Active();
    // The active player is the one whose map is shown. At home he is the current player himself,
    // and there is no present.
    if (Player::IsCurrent(&host) || !CanCollectReward(host.UserId()) || Packs.empty() || !Prefab) return;
    existing = &Instantiate(*Prefab, AreaManager::GetVisiblePoint());
    existing->ClickableForOtherPlayer = true;
    existing->OnCollectThis.Add<&FriendReward::Collect>(this);
}

void FriendReward::RemoveGift() {
    if (ClickerObject* gift = std::exchange(existing, nullptr)) gift->Despawn();
}

void FriendReward::Collect() {
    // This comes before the draw and the entry, as a new day begun afterwards would wipe both the
    // coins and the friend.
    if (IsDayOver()) BeginDay();
    const ItemList items = Draw();
    SceneObject* gift = existing ? &existing->GetObject() : nullptr;
    constexpr float untilItIsOpen = 1.5f;
    // The items are his at once; only their effects wait until the present has opened.
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItems(items, gift, ProcessMethod::NoCheck, DisplayType::Drop);
    PlayerItems::EffectDelayExecute(PlayerItems::EffectDelayEnd(), untilItIsOpen);

    const std::string friendId = Player::Active()->UserId();
    // Entered before OnGiftTaken, so that a listener who asks CanCollectReward already gets the
    // new answer.
    collectInfo.push_back({friendId});
    OnGiftTaken(items, friendId, gift);
    StartRoutine(PostOnFeed(friendId));
}

ItemList FriendReward::Draw() {
    // Clones, because the counts are changed below and the pack must keep its own.
    ItemList items = Item::Clones(ExList::GetRandom(Packs).Rewards);
    const double limit = CoinLimit.EvaluateToInt({{"L", GetPlayer()->Level()}});
    // The limit is used up from the back of the list. With a limit of 100, 70 already collected
    // and coins of 50 and 20, the 20 are kept whole and the 50 become 10.
    for (const Item& item : items | std::views::reverse) {
        if (item.Id() != Item::CoinID()) continue;
        // The lower bound of 0 matters when more has been collected than the limit now allows.
        item.SetCount(std::clamp(limit - coinCollected, 0.0, item.Count()));
        coinCollected += item.Count();
    }
    return items;
}

Routine FriendReward::PostOnFeed(std::string friendId) {
    co_await Seconds(2);
    SocialNetwork* network = SocialNetwork::Instance();
    // Asked only after the wait, so it is the network as it is then that counts. Bots get no post.
    if (!network || SocialManager::IsBot(friendId)) co_return;
    network->FeedShare({.recipient = friendId,
                        .link = ServerConfig::FormumURL(),
                        .linkName = Language::Get("friendRewardName"),
                        .caption = Language::Get("friendRewardCaption"),
                        .description = Language::Get("friendRewardDescription"),
                        .picture = ServerConfig::BannerURL()},
                       {});
}

// The day's record

// A save during a visit leaves the player's date as it was, so that alone would end the new day again and again.
bool FriendReward::IsDayOver() const { return GetPlayer()->IsDateChangedNow() && day != Today(); }

void FriendReward::BeginDay() {
    collectInfo.clear();
    coinCollected = 0;
    // With the date noted, IsDayOver is false for the rest of the day, whatever the player's own
    // date says.
    day = Today();
}

JsonObject FriendReward::Record() const {
    JsonArray taken;
    for (const auto& [id] : collectInfo) taken.Add(JsonObject{{"id", id.empty() ? JsonValue() : JsonValue(id)}});
    return {{"l", taken}, {"c", coinCollected}};
}

JsonObject FriendReward::Serialize() {
    // With nothing taken the day can begin anew without loss, which keeps the date current. Such a
    // record is saved as null.
    if (IsDayOver() || collectInfo.empty()) BeginDay();
    return collectInfo.empty() ? nullptr : Record();
}

void FriendReward::Deserialize(const JsonObject& json) {
    constexpr int mostCoins = 1'000'000'000;
    // He comes home from a visit that began yesterday with what he has taken today.
    const bool isOfToday = !GetPlayer()->IsDateChanged() || (day == Today() && json.ToJson() == Record().ToJson());
    // isOfToday has to be settled before this, since Record reads the list and the coins that are
    // cleared here. A record of another day thus leaves an empty one.
    BeginDay();
    if (!isOfToday) return;
    // An entry without an id is kept with an empty one, and Record writes that as null again.
    for (const JsonValue& entry : json.GetArray("l"))
        if (entry.IsObject() || entry.IsNull()) collectInfo.push_back({entry.AsObject().Get("id", "")});
        else Log::Error("A friend's gift in the profile is no object, and is left out", this);
    coinCollected = json.GetWithin("c", 0, 0, mostCoins);
}
