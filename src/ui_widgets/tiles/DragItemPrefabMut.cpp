/*
 * Gives the hint the stack held in RecipeItemShown, without asking showHint first.
 */
#include "ui_widgets/tiles/DragItemPrefabMut.h"

#include "engine/object/Fields.h"
#include "ui_widgets/hints/UIItemHint.h"

FIELDS(DragItemPrefabMut)

void DragItemPrefabMut::ShowHint() {
    if (UIItemHint* hint = UIItemHint::Find()) hint->Init(RecipeItemShown(), &GetObject());
}
