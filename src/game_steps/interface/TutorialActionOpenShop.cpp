/*
 * Opens the shop at a target that was settled on loading, when a named kind or category is turned
 * into the type and index that the start reads.
 */
#include "game_steps/interface/TutorialActionOpenShop.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityDatabase.h"
#include "windows/shop/ShopWindow.h"

FIELDS(TutorialActionOpenShop, targetType, targetIndex, kind, category)
CONSTANTS(TutorialActionOpenShop, Name)

void TutorialActionOpenShop::OnLoaded() {
    Base::OnLoaded();
    // A kind wins over a category; with neither, the loaded numbers stay as they are.
    if (kind) {
        targetType = Type::Entity;
        targetIndex = kind->id;
    } else if (category.IsSet()) {
        targetType = Type::Category;
        targetIndex = category;
    }
}

void TutorialActionOpenShop::Begin() {
    const uint32_t begun = Phase();
    ShopWindow* shop = ShopWindow::Instance();
    EntityData* entity = targetType == Type::Entity ? EntityDatabase::Instance()[targetIndex] : nullptr;
    // The player may have opened it himself.
    if (entity && shop && shop->IsOpened()) shop->JumpTo(*entity);
    else if (targetType == Type::Category) ShopWindow::Show(DatabaseCategory(targetIndex));
    else ShopWindow::Show(entity);
    // Opening the shop may already have moved the step on, and a later phase must not be completed
    // from here.
    if (IsStillIn(begun)) Complete();
}
