/*
 * Prepares a shop tab from the entity database: its label, its subcategories and its count of
 * news. The label comes from the first category, while kinds and news are gathered over the whole
 * list of categories.
 */
#include "windows/shop/ShopCategory.h"

#include "economy/shop/NewsReport.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityDatabase.h"

FIELDS(ShopSubCategory, name, icon, entetys)
FIELDS(ShopCategory, icon, name, useCustomLabel, Category, SubCategories)

std::string ShopCategory::GenerateLabel() const {
    return Category.empty() ? "" : EntityDatabase::Instance().GetCategoryName(Category.front());
}

void ShopCategory::UpdateCustomLabel() {
    if (!useCustomLabel) name = GenerateLabel();
}

void ShopCategory::BuildSubCategories() {
    const std::vector<EntityData*> kinds = EntityDatabase::Instance().GetByCategory(Category);
    // With neither kinds nor authored subcategories it goes on, and leaves one that is empty and
    // has no icon.
    if (kinds.empty() && !SubCategories.empty()) return;
    ShopSubCategory all;
    // The first kind lends its icon to the whole group.
    if (!kinds.empty()) all.icon = kinds.front()->icon;
    for (const EntityData* kind : kinds) all.entetys.push_back(kind->id);
    SubCategories = {std::move(all)};
}

int ShopCategory::CountOfNew() const {
    int count = 0;
    for (DatabaseCategory category : Category) count += NewsReport::CurrentReport().ShopNewsCount(category);
    return count;
}

void ShopCategory::RemoveFromNews() const {
    for (DatabaseCategory category : Category) NewsReport::CurrentReport().RemoveFromNews(category);
}
