/*
 * Chooses the shop pack that applies to a player, and takes price, build time, reward and parent
 * needs from it. GetPack goes by the number placed and falls back on GetPackLast, which also
 * reports why no pack is open; CanBuy starts from that report and adds the limit, the subscribers'
 * veto and the parents. GetPack and GetPackClosest stop at the first pack above the level, so
 * shopPacks must be in ascending order of level.
 */
#include "economy/shop/ComponentShopData.h"

#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"

FIELDS(ComponentShopData, soundOnPurchase, shopPacks)

namespace {

using enum CanBuyResult;

// A null player means the current one, which must then exist.
const Player& OrLocal(const Player* player) { return player ? *player : *Player::Current(); }
const PlayerEntities& FarmOf(const Player* player) { return *PlayerEntities::Get(&OrLocal(player)); }

// A construction site is listed under what it builds, but nothing lives or works there yet.
int FinishedCount(const PlayerEntities& farm, const EntityData* kind) {
    auto isFinished = [&](const EntityBase* entity) { return &entity->OwnEntityData() == kind; };
    return int(std::ranges::count_if(farm.GetEntities(kind), isFinished));
}

// Without a pack the price is 0 coins, so a price of 0 alone doesn't prove that something is for
// sale.
Item PriceOf(const EntityBuildData* pack) { return pack ? pack->Item : Item(Item::CoinID(), 0); }

}

// The old packs are dropped and blank ones made. The signed std::ssize lets a count of 0 or less
// end with an empty list.
void ComponentShopData::RefreshShopPacks(int count) {
    shopPacks.clear();
    while (std::ssize(shopPacks) < count) shopPacks.push_back(Make<EntityBuildData>());
}

EntityBuildData* ComponentShopData::GetPack(const Player* player) const {
    // The projection counts entities whose IsTemporary is false. Unlike OwnedCount, nothing is
    // added for those in storage.
    auto placed = std::ranges::count(FarmOf(player).GetEntities(&GetEntityData()), false, &EntityBase::IsTemporary);
    return GetPack(OrLocal(player).Level(), int(placed), Population);
}

EntityBuildData* ComponentShopData::GetPack(int level, int count, int population) const {
    EntityBuildData* tightest = nullptr;
    for (EntityBuildData* pack : shopPacks) {
        if (pack->level > level) break;
        // The smallest limit that still has room wins: of packs for 2 and for 5 the first is taken
        // until it is full, then the second. On equal limits the earlier pack stays.
        if (pack->HasRoom(count) && (!tightest || pack->maxSelfCount < tightest->maxSelfCount)) tightest = pack;
    }
    // Population matters only in this fallback. Count and population stand in the opposite order
    // in the two signatures, and as both are int, the compiler won't notice a swap.
    return tightest ? tightest : GetPackLast(level, population, count);
}

EntityBuildData* ComponentShopData::GetPackLast(const Player* player) const {
    CanBuyResult ignored = Success;
    return GetPackLast(ignored, player);
}

EntityBuildData* ComponentShopData::GetPackLast(CanBuyResult& result, const Player* player) const {
    return GetPackLast(result, OrLocal(player).Level(), Population, OwnedCount(player));
}

EntityBuildData* ComponentShopData::GetPackLast(int level, int population, int count) const {
    CanBuyResult ignored = Success;
    return GetPackLast(ignored, level, population, count);
}

// Scans from the last pack down and returns the first that has room and whose level and population
// are reached, leaving result as it was. Otherwise one reason is added to result. A returned pack
// therefore doesn't mean success: the final fallback gives a pack together with a failure flag.
EntityBuildData* ComponentShopData::GetPackLast(CanBuyResult& result, int level, int population, int count) const {
    int lastWithRoom = -1, lastByLevel = -1, lastByPopulation = -1;
    for (int i = int(shopPacks.size()); i-- > 0;) {
        EntityBuildData* pack = shopPacks[size_t(i)];
        bool room = pack->HasRoom(count), reached = level >= pack->level;
        bool populated = population >= pack->PopulationRequired;
        if (room && reached && populated) return pack;
        if (room) lastWithRoom = std::max(lastWithRoom, i);
        if (reached) lastByLevel = std::max(lastByLevel, i);
        if (populated) lastByPopulation = std::max(lastByPopulation, i);
    }

    // The comma operator sets the flag and then returns null. The order of these tests decides
    // which single reason is given: limit, then level, then population.
    if (shopPacks.empty()) return result |= FailNotBuyable, nullptr;
    if (lastWithRoom < 0) return result |= FailLimitReached, nullptr;
    if (lastByLevel < 0) return result |= FailInsufficientLevel, nullptr;
    if (lastByPopulation < 0) return result |= FailPoplulationLimit, nullptr;
    // Say the level reaches packs 0 and 1, the population only pack 0, and only 1 and 2 have room.
    // Then 1 > 0, so population is the obstacle and pack 1 is returned. On a tie the level is
    // blamed.
    result |= lastByLevel > lastByPopulation ? FailPoplulationLimit : FailInsufficientLevel;
    return shopPacks[size_t(lastByLevel)];
}

EntityBuildData* ComponentShopData::GetPackClosest(const Player* player) const {
    return GetPackClosest(OrLocal(player).Level());
}

EntityBuildData* ComponentShopData::GetPackClosest(CanBuyResult& result, const Player* player) const {
    return GetPackClosest(result, OrLocal(player).Level());
}

EntityBuildData* ComponentShopData::GetPackClosest(int level) const {
    // In ascending order the first pack above the level is the next to unlock; null means that no
    // pack is locked by level.
    for (EntityBuildData* pack : shopPacks)
        if (pack->level > level) return pack;
    return nullptr;
}

EntityBuildData* ComponentShopData::GetPackClosest(CanBuyResult& result, int level) const {
    EntityBuildData* locked = GetPackClosest(level);
    if (shopPacks.empty()) result |= FailNotBuyable;
    // The flag here means that a higher level would open another pack, not that the player has
    // none now.
    if (locked) result |= FailInsufficientLevel;
    return locked;
}

CanBuyInfo ComponentShopData::CanBuy(const Player* player) const {
    if (shopPacks.empty()) return FailNotBuyable;
    CanBuyResult result = Success;
    const EntityBuildData* limit = GetPackLast(result, player);
    if (!limit) return result;

    // GetPackLast may have fallen back on a pack that is full, so room is checked again. If a
    // higher level has a pack too, both flags are set, and the message names
    // FailInsufficientLevel, the lower bit.
    if (limit->maxSelfCount >= 1 && !limit->HasRoom(OwnedCount(player))) {
        result |= FailLimitReached;
        GetPackClosest(result, player);  // tells whether a higher level would raise the limit
    }

    bool allowed = true;
    std::string refusal = ToText(FailCustom);
    // Subscribers change both values by reference; one that refuses without a text leaves the
    // default key.
    OnCanBuy(GetEntityData(), allowed, refusal);
    // The text is passed explicitly, because the constructor that takes flags alone would name the
    // lowest flag instead. The parent check is not reached in this case.
    if (!allowed) return {result | FailCustom, refusal};

    if (limit->Parent && !HasParents(player)) result |= FailNeedParent;
    return result;
}

bool ComponentShopData::HasParents(const Player* player) const {
    const EntityBuildData* pack = GetPack(player);
    // Parents still under construction don't count towards the minimum.
    return pack && FinishedCount(FarmOf(player), pack->Parent) >= pack->minParentCount;
}

bool ComponentShopData::IsParentInWork(const Player* player) const {
    const EntityData* parent = GetParent(player);
    // Sites are in CountOf but not among the finished: 2 counted and 1 finished mean that one is
    // being built.
    return parent && FarmOf(player).CountOf(parent) > FinishedCount(FarmOf(player), parent);
}

bool ComponentShopData::HasAnyParent(const Player* player) const {
    // One finished parent is enough here, whatever minParentCount asks.
    return FinishedCount(FarmOf(player), GetParent(player)) > 0;
}

int ComponentShopData::OwnedCount(const Player* player) const {
    const PlayerEntities& farm = FarmOf(player);
    // Stored entities count as owned, so putting one away doesn't free a place under the limit.
    return farm.CountOf(&GetEntityData()) + int(farm.GetEntitiesInStorage(GetEntityData().id).size());
}

int ComponentShopData::GetMinLevel() const {
    // Looks at all packs, so it doesn't depend on their order; -1 means there are none.
    auto first = std::ranges::min_element(shopPacks, {}, &EntityBuildData::level);
    return first == shopPacks.end() ? -1 : (*first)->level;
}

Item ComponentShopData::GetPrice(const Player* player) const { return PriceOf(GetPack(player)); }

Item ComponentShopData::SellPrice(const Player* player) const {
    // One is subtracted to find the pack under which the last one would have been bought: with 3
    // on the farm, the pack is chosen for a count of 2.
    return PriceOf(GetPack(OrLocal(player).Level(), FarmOf(player).CountOf(&GetEntityData()) - 1, Population));
}

int ComponentShopData::GetBuildTime(const Player* player) const {
    const EntityBuildData* pack = GetPack(player);
    return pack ? pack->time : 0;
}

ItemList ComponentShopData::GetBuildReward(const Player* player) const {
    const EntityBuildData* pack = GetPack(player);
    return pack ? pack->Rewards : ItemList();
}

EntityData* ComponentShopData::GetParent(const Player* player) const {
    const EntityBuildData* pack = GetPack(player);
    return pack ? pack->Parent.Get() : nullptr;
}

int ComponentShopData::GetParentsRequired(const Player* player) const {
    const EntityBuildData* pack = GetPack(player);
    return pack ? pack->minParentCount : 0;
}

int ComponentShopData::GetMaximum(const Player* player) const {
    // The limit comes from GetPackLast, which prefers the highest open pack, while prices come
    // from the tightest one with room.
    const EntityBuildData* pack = GetPackLast(player);
    return pack ? pack->maxSelfCount : 0;
}
