/*
 * Declares a list row that stands for one SocialWrapper and shows one of two looks, logged in or
 * out.
 */
#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Sprite;
}
class ModeSwitcher;
class SocialWrapper;

// Logs in to one social network.
class UISocialBtn : public GUIItem {
    OBJECT(UISocialBtn, GUIItem)
public:
    enum class Looks : uint8_t { LoggedOut, LoggedIn };

    using GUIItem::Init;
    void Init(SocialWrapper& wrapper, Sprite* icon);
    void Deinit() override;

private:
    void LogIn();
    void ShowState();

    Ref<Image> _icon;
    Ref<Button> _button;
    Ref<ModeSwitcher> mode;
    // Set by Init and not cleared by Deinit; both users check it for null.
    Ref<SocialWrapper> _wrapper;
};
