#pragma once

#include "economy/boosters/BoosterType.h"
#include "engine/object/Type.h"
#include "engine/system/Json.h"

namespace Engine {
class Sprite;
}

// The base of what boosters grant. Its level is the sum of those of the booster kinds that list it, and it is switched
// on while that is above 0. There is one of each for the whole run; it serves the local player.
class BoosterBonus : public Object {
    OBJECT(BoosterBonus, Object)
public:
    // When a load switches it on: before the player's sections are read, or after.
    enum class Order { PlayerData_BeforeDeserialize, OnLoad };

    // Among those that VIP lists.
    static BoosterBonus* FindAsset(std::string_view name);

    // Also its key in the profile.
    const std::string& Name() const { return name; }
    std::string LogName() const override { return name; }

    int Level() const { return level; }
    bool IsActive() const { return level > 0; }

    virtual Sprite* Icon() const = 0;
    virtual std::string Title() const = 0;
    virtual std::string Description() const = 0;
    virtual std::string ExtraDescription() const = 0;
    virtual Order ActivationOrder() const { return Order::OnLoad; }

    // Whether it does more above that level.
    virtual bool GrowsFrom(int fromLevel) const { return fromLevel < 1; }

    // Follows its kinds' levels, whether that switches it on or off.
    void Activate();
    void Deactivate();

    // What it will be switched on with; none for a profile that has nothing of it.
    void SetSavedData(JsonObject data) { currentSave = std::move(data); }
    virtual JsonObject Serialize() { return nullptr; }
    // The levels that a kind has only while this is on, and which therefore aren't saved.
    virtual int LevelsLentTo(BoosterType) const { return 0; }

protected:
    // With what it gave at the last save or when it was last switched off; none the first time.
    virtual void OnActivate(const JsonObject& /*data*/) {}
    virtual void OnDeactivate() {}
    virtual void OnLevelChanged() {}

private:
    int CalculateLevel() const;

    std::string name;

    int level = 0;
    JsonObject currentSave = nullptr;
};
