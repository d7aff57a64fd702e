/*
 * Shows what a road's edit costs and hands the player's choice to the callbacks given to Init.
 * Init binds both the buttons and the road, so it has to come anew for each road; after it, an
 * added point refreshes the price.
 */
#include "town/roads/UIRoadEdit.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/items/PlayerItems.h"
#include "town/roads/RoadBase.h"
#include "ui/lists/GUIItem.h"
#include "ui/windows/GUIManager.h"

FIELDS(UIRoadEdit, cancelButton, confirmButton, priceImage, priceText)

bool UIRoadEdit::IsEditing() { return GUIManager::IsWindowOpened<UIRoadEdit>(); }

void UIRoadEdit::Init(RoadBase& road, Callback<> onConfirm, Callback<> onCancel) {
    Bind(*confirmButton, std::move(onConfirm));
    Bind(*cancelButton, std::move(onCancel));
    roadBase = &road;
    RefreshPrice();
    road.OnPointAdded.AddOnce<&UIRoadEdit::RefreshPrice>(this);
}

void UIRoadEdit::Bind(Button& button, Callback<> action) {
    // The window may serve another road next, so the actions of the last one must go first.
    button.RemoveAllListeners();
    button.AddListener({this, [this] { Close(true); }});
    button.AddListener(std::move(action));
}

void UIRoadEdit::RefreshPrice() {
    // OnClose leaves this bound to the road, so a point may be added while the window is closed.
    if (!roadBase || !IsOpened()) return;
    Item price = roadBase->GetPrice();
    priceImage->SetSprite(price.Icon());
    priceText->SetText(ToText(price.Count()));
    bool isEnough = PlayerItems::Current()->ItemCount(price.Id()) >= price.Count();
    priceText->SetColor(isEnough ? GUIItem::StandartColor() : GUIItem::BadColor());
}

void UIRoadEdit::OnOpen() {
    priceImage->GetObject().SetActive(true);
    CanOpenGlobal.Add<&UIRoadEdit::WindowBaseOnCanOpenGlobal>(this);
    GameCamera::ClickTransfer.Add<&UIRoadEdit::KeepTap>(this);
}

void UIRoadEdit::OnClose() {
    // Both handlers act beyond this window: left behind, they would go on refusing windows and
    // swallowing taps.
    CanOpenGlobal.Remove<&UIRoadEdit::WindowBaseOnCanOpenGlobal>(this);
    GameCamera::ClickTransfer.Remove<&UIRoadEdit::KeepTap>(this);
    priceImage->GetObject().SetActive(false);
}
