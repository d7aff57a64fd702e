#include "side_features/roulette/EntityCasino.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "quests/orders/TaskData.h"
#include "state/entities/PlayerEntities.h"

FIELDS(EntityCasino, price, adsIcon, adTag, adTagDB, rewardGenerator)

EntityCasino* EntityCasino::Of(const Player* player) {
    PlayerEntities* entities = player ? PlayerEntities::Get(player) : nullptr;
    return entities ? entities->GetEntity<EntityCasino>() : nullptr;
}

Sprite* EntityCasino::AdsIcon() const { return adsIcon; }
TaskData* EntityCasino::RewardGenerator() const { return rewardGenerator; }

bool EntityCasino::IsUsable() const {
    auto* repair = GetData<ComponentRepairableData>();
    return !repair || !repair->NeedsRepair();
}

// A new day brings new prizes, but leaves what was won. The day may begin while the game runs: the next save notices.
JsonObject EntityCasino::Serialize() {
    JsonObject json = Base::Serialize();
    if (Player::Current()->IsDateChangedNow()) CurrentPrizes.clear();
    if (!CurrentPrizes.empty() && !Player::Current()->IsDateChanged()) {
        JsonArray prizes;
        for (const Item& prize : CurrentPrizes) prizes.Add(prize.Serialize());
        json.Set("l", prizes);
    }
    if (CurrentReward) json.Set("r", CurrentReward.Serialize());
    return json;
}

static Item ReadPrize(const JsonValue& saved) {
    const Item prize(saved.AsObject());
    return prize.Data() && prize.Count() >= 1 ? prize : nullptr;
}

void EntityCasino::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    if (json.Has("l") && !Player::Current()->IsDateChanged()) {
        CurrentPrizes.clear();
        for (const JsonValue& saved : json.Get("l", JsonArray())) CurrentPrizes.push_back(ReadPrize(saved));
        // One that can't be read leaves no wheel to spin: all are drawn anew.
        if (std::ranges::count(CurrentPrizes, nullptr) > 0) CurrentPrizes.clear();
    }
    CurrentReward = json.Has("r") ? ReadPrize(json.Get("r", JsonObject())) : nullptr;
}
