#pragma once

#include "core/data/DatabaseCategory.h"
#include "core/language/StringLocale.h"

namespace Engine {
class Sprite;
}

struct ShopSubCategory {
    RECORD(ShopSubCategory)
    std::string name;
    Ref<Sprite> icon;
    std::vector<int> entetys;  // ids of entity kinds
};

// A tab of the shop.
struct ShopCategory {
    RECORD(ShopCategory)
    Ref<Sprite> icon;
    StringLocale name;  // the window's title while the tab is selected
    bool useCustomLabel = false;
    std::vector<DatabaseCategory> Category;
    std::vector<ShopSubCategory> SubCategories;

    // The name of its first category; empty without one.
    std::string GenerateLabel() const;
    void UpdateCustomLabel();

    // One with all kinds of its categories. Where those are empty, the authored ones stay; it never has none.
    void BuildSubCategories();

    // Of the current level's report.
    int CountOfNew() const;
    void RemoveFromNews() const;
};
