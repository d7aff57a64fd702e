#pragma once

#include "engine/object/Enum.h"
#include "engine/object/Event.h"
#include "state/items/Item.h"

class EntityBase;
class Player;

enum class ExtraDropMode { Item, Task };
ENUM(ExtraDropMode, Item, Task)

// What collecting from a producer or an animal may bring besides the product. Authored with the behaviour:
//
//     "Mode": "Item", "ExtraDropData": "timber", "ExtraDropChance": 0.04
class ExtraDrop {
public:
    // Of an item kind or an order generator, as the mode says. Data writes its name, or the number.
    struct EntryID {
        void ReadData(const JsonValue& json, DataReader& reader);
        int item = -1, generator = -1;
    };
    struct Order {
        ItemList Tasks, Rewards;
    };

    // The order book makes an order of that generator, if it has such a one, and writes down its items.
    static inline Event<Player&, int /*generatorId*/, Order&> OnOrderRequested;

    ExtraDropMode Mode = ExtraDropMode::Task;
    EntryID ExtraDropData;
    float ExtraDropChance = 1;

protected:
    // Whatever the storages' limits.
    void DrawExtraDrop(const EntityBase& source) const;
};
