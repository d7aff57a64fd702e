#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Sprite;
}
class SocialWrapper;

// Logs in to one social network.
class UISocialBtn : public GUIItem {
    OBJECT(UISocialBtn, GUIItem)
public:
    using GUIItem::Init;
    void Init(SocialWrapper& wrapper, Sprite* icon);
    void Deinit() override;

private:
    void LogIn();

    Ref<Image> _icon;
    Ref<Button> _button;
    Ref<SocialWrapper> _wrapper;
};
