#pragma once

#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Image;
class Text;
}
class RoadBase;

// What the new points of a road cost, and whether to lay them. While it is open no other window opens unasked, and
// taps reach nothing but the road.
class UIRoadEdit : public WindowBase {
    OBJECT(UIRoadEdit, WindowBase)
public:
    static bool IsEditing();

    // Each button closes the window before its action runs.
    void Init(RoadBase& road, Callback<> onConfirm, Callback<> onCancel);
    void RefreshPrice();

protected:
    bool TryClose() override { return !Has(WindowSettings::ManualCloseOnly); }
    void OnOpen() override;
    void OnClose() override;

private:
    void Bind(Button& button, Callback<> action);
    bool WindowBaseOnCanOpenGlobal(WindowBase&) { return false; }
    void KeepTap(SceneObject*& target, bool /*isLongPress*/) { target = nullptr; }

    Ref<Button> cancelButton, confirmButton;
    Ref<Image> priceImage;
    Ref<Text> priceText;

    Ref<RoadBase> roadBase;
};
