#pragma once

#include "engine/scene/Component.h"
#include "state/items/ItemDynamic.h"

// A number with upgrade levels, each of which has its price. It stands in its owner as a plain member.
class UpgradeableValue : public Object {
    OBJECT(UpgradeableValue, Object)
public:
    UpgradeableValue() = default;
    // The same definition at another level.
    UpgradeableValue(const UpgradeableValue& definition, int level);

    int Level() const { return level; }
    void SetLevel(int value) { level = std::max(value, 0); }
    int MaxLevel() const { return maxLevel; }
    double Value() const { return ValueAt(level); }
    double ValueAt(int atLevel) const;
    operator double() const { return Value(); }

    bool CanUpgrade() const { return level < maxLevel; }
    // What leads from that level to the next.
    ItemList UpgradePrice(int fromLevel) const;
    // The payment may ask the player first, so the answer can come later.
    void TryUpgrade(SceneObject* source, Callback<> onUpgraded, Callback<> onDeclined, bool showBuyDialog);
    Event<int> OnUpgrade;

    static int SavedLevel(const JsonObject& json) { return json.GetWithin("l", 0, 0, 10'000); }
    JsonObject Serialize() const;
    // A level above the highest stays: a later table must not take away what was paid for.
    void Deserialize(const JsonObject& json);

private:
    int level = 0, maxLevel = 0;
    double valueBase = 0, valueIncrement = 0;
    Expression formula;              // of LVL; it takes the place of base and increment
    std::vector<ItemDynamic> price;  // of LVL, and of L, the player's level
};
