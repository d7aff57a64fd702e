/*
 * Shows one network's icon and whether the player is logged in there. Init draws the state once,
 * and a click starts a login whose callback draws it again.
 */
#include "online/profiles/UISocialBtn.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "online/social/SocialWrapper.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(UISocialBtn, _icon, _button, mode)

void UISocialBtn::Init(SocialWrapper& wrapper, Sprite* icon) {
    Init();
    _wrapper = &wrapper;
    _icon->SetSprite(icon);
    _button->OnClick.AddOnce<&UISocialBtn::LogIn>(this);
    ShowState();
}

void UISocialBtn::LogIn() {
    if (_wrapper) _wrapper->Login({this, [this](SocialWrapper&) { ShowState(); }});
}

// Without a wrapper the row counts as logged out.
void UISocialBtn::ShowState() {
    if (mode) mode->SetMode(_wrapper && _wrapper->IsLoggedIn() ? Looks::LoggedIn : Looks::LoggedOut);
}

void UISocialBtn::Deinit() {
    _button->RemoveAllListeners();
    GUIItem::Deinit();
}
