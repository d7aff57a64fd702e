/*
 * Keeps a level for each booster kind and hands every change on to that kind's settings. A
 * purchase arrives in OnGoodPurches, which records the bundle's tag, raises each kind the bundle
 * contains and then raises the event. A load runs in order: OnBeforePlayerLoad clears the levels
 * and subscribes the save key, Deserialize restores levels, tags and bonus data, and
 * OnPlayerLoaded starts the bonuses that wait for the whole player. Settings is indexed by kind,
 * which OnLoaded must have arranged before the rest can work.
 */
#include "economy/boosters/VIP.h"

#include "core/collections/ExList.h"
#include "economy/boosters/ExVIP.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "services/bank/BankBundles.h"
#include "state/player/PlayerData.h"

FIELDS(VIP, TagFormat, Bonuses, Settings)

namespace {

constexpr std::string_view saveKey = "bstr";

// A negative value wraps to a huge size_t, so the one comparison rejects both ends.
bool IsKind(BoosterType type) { return size_t(type) < BoosterTypeCount; }
// The subscription never falls below level 1, so it counts as unlocked before any purchase and
// even without settings.
int LeastLevel(BoosterType type) { return type == BoosterType::Subscribtion ? 1 : 0; }

}

void VIP::OnLoaded() {
    // Later loops call into each bonus without testing it, so the empty entries go here.
    std::erase_if(Bonuses, [](const Bonus* bonus) { return !bonus; });
    // The authored list is moved aside so that Settings can be rebuilt with the kind's value as
    // the index.
    std::vector<Owned<BoosterSettings>> authored = std::exchange(Settings, {});
    Settings.resize(BoosterTypeCount);
    for (Owned<BoosterSettings>& kind : authored) {
        // The first settings of a kind win. An empty entry, an unknown kind or a second one of the
        // same kind is logged and dropped.
        if (kind && IsKind(kind->BoosterType) && !Settings[size_t(kind->BoosterType)])
            Settings[size_t(kind->BoosterType)] = std::move(kind);
        else Log::Error("Each of the boosters' settings needs a kind of its own", this);
    }
    for (size_t i = 0; i < Settings.size(); ++i) {
        // A kind that the data leaves out gets default settings, so no slot stays empty and
        // SetLevel can use it untested.
        if (!Settings[i]) Settings[i] = Make<BoosterSettings>();
        Settings[i]->BoosterType = BoosterType(i);
    }
}

void VIP::Install() {
    VirtualGood::OnGlobalPurchased.AddOnce<&OnGoodPurches>();
    BankBundles::CheckProductType.AddOnce<&ClassifyProduct>();
    Player::OnBeforeLoad.AddOnce<&OnBeforePlayerLoad>();
    Player::OnLoaded.AddOnce<&OnPlayerLoaded>();
}

BoosterSettings* VIP::GetSettings(BoosterType type) {
    return Instance() && IsKind(type) ? Instance()->Settings[size_t(type)].Get() : nullptr;
}

std::span<const Ref<BoosterBonus>> VIP::GetBonuses(BoosterType type) {
    if (const BoosterSettings* kind = GetSettings(type)) return kind->Bonuses;
    return {};
}

// Levels

int VIP::BoosterGetLevel(BoosterType type) {
    // Without an instance, or for an unknown kind, the stored level counts as 0, and the floor
    // still applies.
    return std::max(GetSettings(type) ? Instance()->boosterLevels[size_t(type)] : 0, LeastLevel(type));
}

void VIP::BoosterAddLevel(BoosterType type) {
    const BoosterSettings* kind = GetSettings(type);
    if (!kind) return;
    // A capped kind is recounted, not incremented: with two of its bundles among the tags it comes
    // to 2, however often this runs. The new tag must therefore be recorded before the call.
    auto bought = std::ranges::count_if(Instance()->activeSubscriptions,
                                        [&](const std::string& tag) { return kind->IsContainedInBundle(tag); });
    Instance()->SetLevel(type, kind->cappedLevel ? int(bought) : TruncateTo(BoosterGetLevel(type) + 1.0));
}

void VIP::RemoveSubscribtionBonuses(BoosterType type) {
    // Without an instance or a valid kind BoosterGetLevel gives just the floor, so passing this
    // test also proves that Instance() can be used. The event below is raised even when no level
    // was left to take.
    if (int level = BoosterGetLevel(type); level > LeastLevel(type)) Instance()->SetLevel(type, level - 1);
    OnVIPBoosterActiveChanged(type, false);
}

void VIP::SetLevel(BoosterType type, int level, bool silent) {
    level = std::max(level, LeastLevel(type));
    // Stored before the settings hear of it, so whatever reacts there already reads the new level.
    // The kind must be valid, as neither index is checked.
    boosterLevels[size_t(type)] = level;
    Settings[size_t(type)]->SetLevel(level, silent);
}

// The bank

void VIP::OnGoodPurches(VirtualGood& good) {
    if (!Instance()) return;
    // The tag goes in first because BoosterAddLevel counts the tags for capped kinds.
    ExList::AddOnce(Instance()->activeSubscriptions, good.Tag);
    for (const BoosterSettings* kind : ExVIP::GetBoosters(good)) {
        BoosterAddLevel(kind->BoosterType);
        OnVIPBoosterActiveChanged(kind->BoosterType, true);
    }
}

// A subscription is the store's to renew, and what it lends goes with it.
bool VIP::CanBeRaisedBy(const BoosterSettings& kind, const VirtualGood& good) {
    if (kind.BoosterType == BoosterType::Subscribtion) return true;
    // A capped kind counts distinct bundles, so buying the same one again would add nothing.
    if (kind.cappedLevel && ExList::Contains(Instance()->activeSubscriptions, good.Tag)) return false;
    int level = BoosterGetLevel(kind.BoosterType);
    // Lent levels don't count as the kind's own: at level 3 with 1 lent by the subscription, the
    // test below asks whether a bonus still grows from 2.
    for (const Bonus* lender : GetBonuses(BoosterType::Subscribtion)) level -= lender->LevelsLentTo(kind.BoosterType);
    return level < 1 || std::ranges::any_of(kind.Bonuses, [&](const Bonus* bonus) { return bonus->GrowsFrom(level); });
}

void VIP::ClassifyProduct(VirtualGood& good, ProductType& type) {
    if (ExVIP::GotBooster(good, BoosterType::Subscribtion)) type = ProductType::Subscription;
}

// Loading and saving

void VIP::OnBeforePlayerLoad(Player& player, bool) {
    VIP* vip = Instance();
    if (!vip || !Player::IsCurrent(&player)) return;
    // The levels first: a bonus that takes back what it lent would switch others on again.
    vip->boosterLevels = {};
    for (BoosterSettings* kind : vip->Settings) kind->Deactivate();

    // Not at start-up, which reads no tables. From the second load on, the key is ours already.
    PlayerData::SerializationSubscribe(
        saveKey, vip, [vip](Player&) { return vip->Serialize(); },
        [vip](Player& loading, const JsonValue& json) {
            // The subscription outlives this load, so the reader tests again whose data it is
            // handed.
            if (Player::IsCurrent(&loading)) vip->Deserialize(json.AsObject());
        },
        {.CallBeforeDeserialize = true, .SavedWhileVisiting = true});
}

void VIP::OnPlayerLoaded(Player& player, bool) {
    if (Instance() && Player::IsCurrent(&player)) Instance()->ActivateBonuses(Bonus::Order::OnLoad);
}

void VIP::ActivateBonuses(Bonus::Order order) {
    // The list runs backwards, so a bonus that stands earlier in the data is activated after those
    // below it. The kind's level isn't tested here.
    for (Bonus* bonus : Bonuses | std::views::reverse)
        if (bonus->ActivationOrder() == order) bonus->Activate();
}

JsonObject VIP::Serialize() const {
    JsonArray levels, tags;
    for (const BoosterSettings* kind : Settings) {
        int level = BoosterGetLevel(kind->BoosterType);
        // Just the kind's own levels are saved: 3 with 1 lent is written as 2. Otherwise a loan
        // renewed after loading would count twice.
        for (const Bonus* bonus : Bonuses) level -= bonus->LevelsLentTo(kind->BoosterType);
        // The position in the array is all that names the kind, so reordering BoosterType would
        // assign saved levels to other kinds.
        levels.Add(std::max(level, 0));
    }
    for (const std::string& tag : activeSubscriptions) tags.Add(tag);
    return {{"l", levels}, {"s", tags}, {"bd", SerializeBonuses()}};
}

// A bonus is written for each kind that lists it, but asked once: being saved may change it.
JsonArray VIP::SerializeBonuses() const {
    std::map<const Bonus*, JsonObject> saveData;
    JsonArray saved;
    for (const BoosterSettings* kind : Settings)
        for (Bonus* bonus : kind->Bonuses) {
            if (!bonus->IsActive()) continue;
            if (!saveData.contains(bonus)) saveData.emplace(bonus, bonus->Serialize());
            if (const JsonObject& data = saveData.at(bonus)) saved.Add(JsonObject{{"n", bonus->Name()}, {"d", data}});
        }
    return saved;
}

void VIP::Deserialize(const JsonObject& json) {
    constexpr int highestLevel = 10'000;
    JsonArray levels = json.GetArray("l");
    for (size_t i = 0; i < BoosterTypeCount; ++i)
        SetLevel(BoosterType(i), levels[i].IsNumber() ? levels[i].Within(0, 0, highestLevel) : 0, true);

    activeSubscriptions.clear();
    // BoosterAddLevel counts these tags, so a repeated one would lift a capped kind too high.
    std::set<std::string_view> seen;
    for (const JsonValue& tag : json.GetArray("s"))
        if (tag.IsText() && seen.insert(tag.AsText()).second) activeSubscriptions.emplace_back(tag.AsText());

    // Cleared for all bonuses first, so one that is missing from this save doesn't keep the data
    // of an earlier load.
    for (Bonus* bonus : Bonuses) bonus->SetSavedData(nullptr);
    for (const JsonValue& saved : json.GetArray("bd"))
        if (Bonus* bonus = Bonus::FindAsset(saved["n"].AsText()); bonus && saved["d"].IsObject())
            bonus->SetSavedData(saved["d"].AsObject());

    // Last, so that these bonuses start with the levels and their saved data in place.
    ActivateBonuses(Bonus::Order::PlayerData_BeforeDeserialize);
}
