/*
 * Computes a number from its level and sells the next level through Payment. The limit is tested
 * before the payment starts, and the level rises in the payment's success callback. Only the level
 * is saved; the rest comes from the definition.
 */
#include "state/items/UpgradeableValue.h"

#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "state/player/Player.h"

FIELDS(UpgradeableValue, level, maxLevel, valueBase, valueIncrement, formula, price)

UpgradeableValue::UpgradeableValue(const UpgradeableValue& definition, int level)
    : level(level), maxLevel(definition.maxLevel), valueBase(definition.valueBase),
      valueIncrement(definition.valueIncrement), formula(definition.formula), price(definition.price) {}

double UpgradeableValue::ValueAt(int atLevel) const {
    // With base 50 and increment 25, level 3 gives 125.
    return formula.IsDefined() ? formula.Evaluate({{"LVL", atLevel}}) : valueBase + valueIncrement * atLevel;
}

ItemList UpgradeableValue::UpgradePrice(int fromLevel) const {
    const Player* player = Player::Current();
    // Without a current player, L counts as 1. Entries that come to 0 or less are dropped, so the
    // price can be an empty list.
    ItemList items = ItemDynamic::AsItems(price, {{"LVL", fromLevel}, {"L", player ? player->Level() : 1}});
    std::erase_if(items, [](const Item& item) { return item.Count() <= 0; });
    return items;
}

void UpgradeableValue::TryUpgrade(SceneObject* source, Callback<> onUpgraded, Callback<> onDeclined,
                                  bool showBuyDialog) {
    if (!CanUpgrade()) return onDeclined();
    auto raise = [this, onUpgraded] {
        OnUpgrade(++level);
        onUpgraded();
    };
    Payment::Pay(UpgradePrice(level), {this, raise}, onDeclined, source, showBuyDialog);
}

JsonObject UpgradeableValue::Serialize() const { return {{"l", level}}; }
void UpgradeableValue::Deserialize(const JsonObject& json) { SetLevel(SavedLevel(json)); }
