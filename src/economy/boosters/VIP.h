#pragma once

#include "core/data/DataAssetInstance.h"
#include "economy/boosters/BoosterSettings.h"
#include "engine/object/Event.h"

class Player;
enum class ProductType;

// Boosters: advantages that come with the bank's bundles. Each kind has a level, which is the local player's also
// during a visit. Without the settings file nothing but the subscription is held.
class VIP : public DataAssetInstance<VIP> {
    OBJECT(VIP, Object)
public:
    using BoosterType = ::BoosterType;
    using BoosterSettings = ::BoosterSettings;
    using Bonus = BoosterBonus;

    std::string TagFormat = "booster_{0}";  // the text key of a kind's description, by its name
    // Data writes them first, since the kinds name them.
    std::vector<Owned<Bonus>> Bonuses;
    // One for each kind, at its value. Data may write them in any order, and leave some out.
    std::vector<Owned<BoosterSettings>> Settings;

    // True when a purchase has raised the kind, false when a level was to be taken.
    static inline Event<BoosterType, bool> OnVIPBoosterActiveChanged;

    // Lets the boosters follow purchases, loads and saves.
    static void Install();

    static int BoosterGetLevel(BoosterType type);
    static bool BoosterIsUnlocked(BoosterType type) { return BoosterGetLevel(type) > 0; }
    // The seconds until it runs out, and 0 for one that doesn't. Every kind is bought for good.
    static int64_t GetLeftTime(BoosterType) { return 0; }

    static BoosterSettings* GetSettings(BoosterType type);
    static std::span<const Ref<Bonus>> GetBonuses(BoosterType type);
    // The kind's first bonus of that class, whether the kind is held or not.
    template <class T> static T* GetBonusInfo(BoosterType type, const std::function<bool(T&)>& predicate = {}) {
        for (Bonus* bonus : GetBonuses(type))
            if (T* found = dynamic_cast<T*>(bonus); found && (!predicate || predicate(*found))) return found;
        return nullptr;
    }

    // A capped kind comes to the number of its bundles that were bought.
    static void BoosterAddLevel(BoosterType type);
    // Takes one level.
    static void RemoveSubscribtionBonuses(BoosterType type);
    static void OnGoodPurches(VirtualGood& good);
    // Whether that bundle, which contains the kind, would still make it stronger.
    static bool CanBeRaisedBy(const BoosterSettings& kind, const VirtualGood& good);

    void OnLoaded() override;

private:
    static void ClassifyProduct(VirtualGood& good, ProductType& type);
    static void OnBeforePlayerLoad(Player& player, bool first);
    static void OnPlayerLoaded(Player& player, bool first);

    void SetLevel(BoosterType type, int level, bool silent = false);
    void ActivateBonuses(Bonus::Order order);
    JsonObject Serialize() const;
    JsonArray SerializeBonuses() const;
    void Deserialize(const JsonObject& json);

    std::array<int, BoosterTypeCount> boosterLevels{};
    // The tags of all bundles that were bought, in the order of their first purchase.
    std::vector<std::string> activeSubscriptions;
};
