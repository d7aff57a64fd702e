#pragma once

#include "core/data/DatabaseCategory.h"
#include "core/language/StringLocale.h"
#include "state/items/UpgradeableValue.h"

class PlayerItems;

// One of a player's storages: the kinds that it keeps, their stacks, and its capacity. PlayerItems fills it.
class ItemStorage : public Object {
    OBJECT(ItemStorage, Object)
public:
    // After an upgrade was paid, with the object that it was ordered at.
    static inline Event<ItemStorage&, SceneObject*> OnStorageUpdate;
    // The interface is asked to offer the upgrade.
    static inline Event<ItemStorage&> OnUpgradeRequested;

    PlayerItems* Owner() const;
    // Also the key of its text, and the name of its building's kind.
    const std::string& StorageName() const { return name.tag; }
    Sprite* StorageIcon() const;
    const std::set<int>& FilteredItems() const { return filteredItems; }

    // The stacks themselves, by kind; one that was used up stays, with a count of 0.
    ItemList GetItems() const;
    double CurrentAmount() const;

    bool Unlimited() const { return unlimited; }
    void SetUnlimited(bool value) { unlimited = value; }
    // Both are infinite when it is unlimited.
    double MaxCapacity() const;
    double Room() const { return std::max(MaxCapacity() - CurrentAmount(), 0.0); }

    const UpgradeableValue& Size() const { return otherSize ? *otherSize : size; }
    const UpgradeableValue& DefaultSize() const { return size; }
    // A copy of that definition is in force, at the present level, or a higher one so that the storage doesn't
    // shrink. None brings the default back.
    void SetSize(const UpgradeableValue* definition);
    double NextSize() const { return Size().ValueAt(StorageLevel() + 1); }

    int StorageLevel() const { return Size().Level(); }
    void SetStorageLevel(int level);
    ItemList UpgradePrice() const { return Size().UpgradePrice(StorageLevel()); }
    // False at the highest level, and when the player doesn't hold the whole price.
    bool TryUpgrade(SceneObject* source = nullptr, const Callback<>& onUpgrade = {});

private:
    friend class PlayerItems;
    bool Claims(const ItemData& kind) const;
    void Reset(int level);

    StringLocale name;
    Ref<Sprite> icon;
    std::vector<DatabaseCategory> categories;  // of the item table; it keeps their kinds
    bool unlimited = false;
    UpgradeableValue size;

    Ref<PlayerItems> owner;
    std::set<int> filteredItems;
    std::map<int, Item> stacks;
    Owned<UpgradeableValue> otherSize;
};
