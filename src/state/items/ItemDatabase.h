#pragma once

#include "core/data/Database.h"
#include "state/items/ItemData.h"

// The item kinds, in data/tables/items/.
class ItemDatabase : public DatabaseOf<ItemDatabase, ItemData, ItemCategorySettings> {
    OBJECT(ItemDatabase, Database)
public:
    ItemDatabase() : DatabaseOf("items") {}

    // At most 32.
    std::vector<std::string> Tags;
    // Coins, the premium currency, experience; nothing reads the fourth.
    Ref<ItemData> basicCurrency, bankCurrency, exp, secondaryCurrency;

    // -1 for one that isn't set.
    int BasicCurrencyId() const { return basicCurrency ? basicCurrency->id : -1; }
    int BankCurrencyId() const { return bankCurrency ? bankCurrency->id : -1; }
    int ExpId() const { return exp ? exp->id : -1; }

    // Empty for an unknown name.
    ItemTags MaskOf(std::string_view tag) const;
    // The kinds that match (see ItemTags), in the table's order. The list stays as long as the table.
    const std::vector<ItemData*>& GetByTag(ItemTags wanted, ItemTags excluded = 0) const;

private:
    mutable std::map<std::pair<int32_t, int32_t>, std::vector<ItemData*>> byTags;
};
