#pragma once

#include "core/formulas/Expression.h"
#include "economy/boosters/BoosterBonus.h"
#include "engine/object/Listening.h"

class ItemData;
namespace Engine {
class SceneObject;
}

// Refills an item up to a maximum, one piece in each cooldown, also while the game is closed.
class BonusItem : public BoosterBonus {
    OBJECT(BonusItem, BoosterBonus)
public:
    static constexpr int NoTimer = -1;

    Ref<ItemData> Item;

    // Whether an active bonus refills that kind. Of all that do: the next refill, if one is to come, and the shortest
    // cooldown.
    static bool GetTimerInfo(int itemId, int64_t& timer, int& cooldown);

    // What the player holds of it.
    double Count() const;
    int MaxCount() const { return maxCountExp.EvaluateToInt({{"L", Level()}}); }
    int Cooldown() const { return std::max(cooldownExp.EvaluateToInt({{"L", Level()}}), 1); }
    // The second of the game clock at which the next piece comes.
    int64_t NextTimer() const { return nextTimer; }

    Sprite* Icon() const override;
    std::string Title() const override;
    std::string Description() const override;
    std::string ExtraDescription() const override;
    bool GrowsFrom(int) const override { return true; }  // a larger stock, sooner refilled
    JsonObject Serialize() override { return {{"t", nextTimer}}; }

protected:
    void OnActivate(const JsonObject& data) override;
    void OnDeactivate() override;
    void OnLevelChanged() override { CheckCount(); }

private:
    int ItemId() const;
    double RefillsDue() const;
    void Give(double count) const;
    void OnItemsUpdate(int id, double difference, SceneObject* source);
    void CheckCount();
    void OnClockSetBack();
    void Refill();

    static inline std::vector<Ref<BonusItem>> bonusTimers;  // those that are active

    // Of L, the bonus's level.
    Expression maxCountExp = "2+L", cooldownExp = "3600/max(L,1)";

    int64_t nextTimer = NoTimer;
    Listening heard{this};
};
