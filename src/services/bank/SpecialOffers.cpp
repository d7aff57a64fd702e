#include "services/bank/SpecialOffers.h"

#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "economy/boosters/ExVIP.h"
#include "engine/object/Fields.h"
#include "quests/lines/QuestManager.h"
#include "services/bank/VirtualGood.h"
#include "state/player/PlayerData.h"
#include "state/player/StartingLevel.h"

FIELDS(SpecialOffers, Conditions, OfferCooldown, Offers)

void SpecialOffers::OnLoaded() {
    std::erase_if(Offers, [](const OfferType* authored) { return !authored; });
}

void SpecialOffers::OnWake() {
    if (Conditions) {
        Conditions->Init();
        Conditions->OnUnlocked.Add<&SpecialOffers::TryTakeOffer>(this);
    }
    Player::OnLoaded.Add<&SpecialOffers::OnPlayerLoaded>(this);
    Player::OnLevelUp.Add<&SpecialOffers::LevelUp>(this);
    Clocks::OnSetBack.Add<&SpecialOffers::OnClockSetBack>(this);
    VirtualGood::OnGlobalPurchased.Add<&SpecialOffers::OnPurchased>(this);
    StartingLevel::OnReached.Add<&SpecialOffers::RestAtLevel>(this);
    PlayerData::SerializationSubscribe(
        "offers", this, [this](Player& player) { return Player::IsCurrent(&player) ? Serialize() : nullptr; },
        [this](Player& player, const JsonValue& json) {
            if (Player::IsCurrent(&player)) Deserialize(json.AsObject());
        },
        {.SavedWhileVisiting = true});
}

void SpecialOffers::OnDestroy() { timeout = -1; }

bool SpecialOffers::MatchCondition(const OfferType& candidate) {
    const VirtualGood* good = candidate.MainGood();
    if (good && (!good->CanPurchase || ExVIP::IsOwned(*good))) return false;
    return QuestHelpers::AllComplete(candidate.QuestsRequired) && Player::Current() &&
           Player::Current()->Level() >= candidate.Level && candidate.GetSumBuyCount() < candidate.MaxBuyCount;
}

// The rotation

void SpecialOffers::TryTakeOffer() {
    constexpr float leadSeconds = 5;
    if ((Conditions && !Conditions->IsUnlocked()) || offer || Clocks::Time() < timeout) return;
    if (!taking) taking = CallTimeout([this] { TakeOfferIfPlayerIsFree(); }, leadSeconds);
}

// Queued under no owner: this one's place in the queue is the timer's.
void SpecialOffers::TakeOfferIfPlayerIsFree() {
    if (Delay::CheckQueueValid()) TakeOffer();
    else Delay::CallInQueue({this, [this] { TryTakeOffer(); }});
}

void SpecialOffers::TakeOffer() {
    if (offer) return;
    // All that qualify, from the one whose turn it is on, and round again.
    std::vector<OfferType*> candidates(Offers.begin(), Offers.end());
    std::ranges::rotate(candidates, std::ranges::find(candidates, nextOffer.Get()));
    std::erase_if(candidates, [](const OfferType* candidate) { return !MatchCondition(*candidate); });
    if (candidates.empty()) return;

    offer = candidates[0];
    nextOffer = candidates[1 % candidates.size()];
    timeout = Clocks::Time() + offer->OfferTime;
    QueueTimer();
    OnOfferBegin(*offer, timeout);
}

// The pause counts from the planned end, also after a purchase.
void SpecialOffers::StopOffer() {
    if (!offer) return;
    timeout += OfferCooldown;
    offer = nullptr;
    QueueTimer();
    OnOfferEnd(timeout);
}

// The pause after any offer, bought at its first moment, is the longest.
void SpecialOffers::BoundTimeout() {
    int64_t longest = 0;
    for (const OfferType* known : Offers) longest = std::max<int64_t>(longest, known->OfferTime);
    timeout = Clocks::Bounded(timeout, offer ? offer->OfferTime : longest + OfferCooldown);
}

void SpecialOffers::OnClockSetBack() {
    BoundTimeout();
    RefreshEvents();
}

void SpecialOffers::QueueTimer() {
    Delay::CallInQueueLate({this, [this] { TimerReached(); }}, this, timeout);
}

void SpecialOffers::TimerReached() {
    if (Clocks::Time() < timeout) QueueTimer();  // the clock was set back since the queue looked
    else if (offer) StopOffer();
    else TryTakeOffer();
}

void SpecialOffers::RefreshEvents() {
    QueueTimer();
    if (offer) OnOfferRefresh(*offer, timeout);
    else OnOfferEnd(timeout);
}

void SpecialOffers::OnPlayerLoaded(Player& player, bool) {
    // A lock that the profile before has opened says nothing about this one.
    if (Conditions && Player::IsCurrent(&player)) Conditions->Init();
    RefreshEvents();
}

// Who is at that level has had an offer before. None is to open over what a developer has come to see.
void SpecialOffers::RestAtLevel(int level) {
    if (std::ranges::any_of(Offers, [&](const OfferType* known) { return known->Level <= level; }))
        timeout = Clocks::Time() + OfferCooldown;
}

void SpecialOffers::LevelUp(Player& player) {
    if (!Player::IsCurrent(&player)) return;
    auto opened = std::ranges::find_if(Offers, [&](const OfferType* candidate) {
        return candidate->Level == player.Level() && MatchCondition(*candidate);
    });
    if (opened != Offers.end()) nextOffer = opened->Get();
    TryTakeOffer();
}

void SpecialOffers::OnPurchased(VirtualGood& good) {
    if (!offer) return;
    // Any of its bundles: a purchase granted just before has changed which one is the main good.
    const VirtualGood* offered = offer->MainGood();
    if (offer->BundleBySpendingTag.Contains(good.Tag) || (offered && ExVIP::IsOwned(*offered))) StopOffer();
}

// Loading and saving

JsonObject SpecialOffers::Serialize() const {
    JsonObject json;
    if (const VirtualGood* good = offer ? offer->MainGood() : nullptr) json.Set("o", good->Tag);
    if (const VirtualGood* good = nextOffer ? nextOffer->MainGood() : nullptr) json.Set("n", good->Tag);
    if (timeout > 0) json.Set("t", timeout);
    return json;
}

void SpecialOffers::Deserialize(const JsonObject& json) {
    Delay::RemoveQueue(this);
    taking.Stop();
    timeout = json.GetWithin("t", int64_t(-1), -1, INT64_MAX / 2);
    offer = LastWithTag(json["o"]);
    nextOffer = LastWithTag(json["n"]);
    BoundTimeout();
    if (offer && Clocks::Time() > timeout) {
        timeout += OfferCooldown;
        offer = nullptr;
    }
}

OfferType* SpecialOffers::LastWithTag(const JsonValue& tag) const {
    for (OfferType* candidate : Offers | std::views::reverse)
        if (tag.IsText() && candidate->BundleBySpendingTag.Contains(tag.AsText())) return candidate;
    return nullptr;
}
