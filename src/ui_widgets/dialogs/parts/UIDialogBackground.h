#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Button;
class Text;
}

// The panel behind a dialog, with its title and its close button.
class UIDialogBackground : public UIDialogPart {
    OBJECT(UIDialogBackground, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;

private:
    Ref<Text> titletext;
    Ref<Button> closeButton;
};
