#pragma once

#include "core/data/DatabaseEntry.h"
#include "state/items/DisplayType.h"
#include "state/items/ItemTags.h"

class ItemDatabase;
class Player;

class ItemCategorySettings : public DatabaseSettings {
    OBJECT(ItemCategorySettings, DatabaseSettings)
public:
    bool IsCurrency = false, IsUnique = false;
    DisplayType DropEffect = DisplayType::Normal;
};

// An item kind. Its name is also the key of its text.
class ItemData : public DatabaseEntryOf<ItemDatabase, ItemData, ItemCategorySettings> {
    OBJECT(ItemData, DatabaseEntry)
public:
    double BasicPrice = 0;  // of one unit
    int BasicTime = 0;      // to produce one
    double ExpOnUse = 0;
    ItemTags TagMask;
    int Level = 0;  // that unlocks it
    int Rarity = 0;

    // As it lies on the ground; the usual icon where it has none of its own.
    Sprite* IconDrop() const;
    bool GotTag(std::string_view tag) const;
    // The player has its level, and every subscriber agrees.
    bool CanBeProduced(const Player& player) const;
    static inline Hook<bool(const Player&, const ItemData&)> OnCanBeProduced;

    bool IsNameLocalized() const override { return true; }

private:
    Ref<Sprite> iconDrop;
};
