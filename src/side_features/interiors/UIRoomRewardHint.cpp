/*
 * Shows a reward's items at the mark that was touched, filling the list anew each time, until a
 * later touch ends.
 */
#include "side_features/interiors/UIRoomRewardHint.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(UIRoomRewardHint, rewardItems)

void UIRoomRewardHint::Init(const ItemList* reward, const SceneObject* target) {
    Hide();
    // Hide has run already, so a null or empty reward leaves nothing on the screen.
    if (!reward || reward->empty()) return;
    openTime = Clock::RealNow() + 0.1;
    if (target) GetObject().SetPosition(target->Position());
    GetObject().SetActive(true);
    rewardItems->Clear();
    for (int i = 0; const Item& item : *reward) rewardItems->GetItem<ItemPrefab>(i++)->ShowCount(item);
}

void UIRoomRewardHint::OnFrame() {
    if (Input::PointerWentUp() && Clock::RealNow() > openTime) Hide();
}
