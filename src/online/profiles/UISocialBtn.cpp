#include "online/profiles/UISocialBtn.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "online/social/SocialWrapper.h"

FIELDS(UISocialBtn, _icon, _button)

void UISocialBtn::Init(SocialWrapper& wrapper, Sprite* icon) {
    Init();
    _wrapper = &wrapper;
    _icon->SetSprite(icon);
    _button->OnClick.AddOnce<&UISocialBtn::LogIn>(this);
}

void UISocialBtn::LogIn() {
    if (_wrapper) _wrapper->Login();
}

void UISocialBtn::Deinit() {
    _button->RemoveAllListeners();
    GUIItem::Deinit();
}
