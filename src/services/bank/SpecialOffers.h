#pragma once

#include "core/UnlockCondition.h"
#include "engine/scene/Component.h"
#include "engine/system/Json.h"
#include "services/bank/OfferType.h"

class Player;

// Runs one offer at a time, in turn among those that the local player qualifies for, with a pause after each.
// It goes on during a visit.
class SpecialOffers : public Component {
    OBJECT(SpecialOffers, Component)
public:
    // Each with Timeout. After every load, pause and resume, either the running offer is told again, or the end.
    static inline Event<OfferType&, int64_t> OnOfferBegin, OnOfferRefresh;
    static inline Event<int64_t> OnOfferEnd;

    // The running one, or none.
    static OfferType* Offer() { return offer; }
    static bool IsActive() { return bool(offer); }
    // On the game clock: when the running offer ends, else when the next may begin. -1 before the first.
    static int64_t Timeout() { return timeout; }

    static bool MatchCondition(const OfferType& candidate);

    Owned<UnlockCondition> Conditions;  // of the whole feature
    int OfferCooldown = 86400;
    std::vector<Owned<OfferType>> Offers;

    void OnLoaded() override;
    void OnWake() override;
    void OnDestroy() override;
    void OnApplicationPause(bool) override { RefreshEvents(); }

private:
    void TryTakeOffer();
    void TakeOfferIfPlayerIsFree();
    void TakeOffer();
    void StopOffer();
    void BoundTimeout();
    void OnClockSetBack();
    void QueueTimer();
    void TimerReached();
    void RefreshEvents();

    void OnPlayerLoaded(Player& player, bool first);
    void RestAtLevel(int level);
    void LevelUp(Player& player);
    void OnPurchased(VirtualGood& good);

    JsonObject Serialize() const;
    void Deserialize(const JsonObject& json);
    OfferType* LastWithTag(const JsonValue& tag) const;

    static inline Ref<OfferType> offer, nextOffer;
    static inline int64_t timeout = -1;

    RoutineHandle taking;
};
