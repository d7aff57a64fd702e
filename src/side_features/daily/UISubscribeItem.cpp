/*
 * Fills a tile with one bonus and keeps its description, which a click on the info button hands to
 * the open window, along with the tile that the hint belongs to.
 */
#include "side_features/daily/UISubscribeItem.h"

#include "economy/boosters/BoosterBonus.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "side_features/daily/UISubscribe.h"
#include "ui/windows/GUIManager.h"

FIELDS(UISubscribeItem, infoButton)

void UISubscribeItem::Init(const BoosterBonus& bonus) {
    Init(bonus.Icon(), bonus.Title(), false);
    description = bonus.Description();
    infoButton->OnClick.AddOnce<&UISubscribeItem::ShowInfo>(this);
}

void UISubscribeItem::ShowInfo() {
    if (auto* window = GUIManager::GetWindow<UISubscribe>()) window->ShowHint(*this, description);
}
