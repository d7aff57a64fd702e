#pragma once

#include "engine/object/Callback.h"
#include "state/items/Item.h"

// Tells what it takes to finish a building. It takes nothing itself: the action of its button is to do that.
namespace FinalizeDialog {
void Show(const ItemList& price, Callback<> onComplete);
}
