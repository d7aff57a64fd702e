#include "game_steps/interface/TutorialActionOpenShop.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityDatabase.h"
#include "windows/shop/ShopWindow.h"

FIELDS(TutorialActionOpenShop, targetType, targetIndex, kind, category)
CONSTANTS(TutorialActionOpenShop, Name)

void TutorialActionOpenShop::OnLoaded() {
    Base::OnLoaded();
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
    if (targetType == Type::Category) ShopWindow::Show(DatabaseCategory(targetIndex));
    else ShopWindow::Show(targetType == Type::Entity ? EntityDatabase::Instance()[targetIndex] : nullptr);
    if (IsStillIn(begun)) Complete();
}
