/*
 * Declares the dialog part that shows the text of a label in one field.
 */
#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Text;
}

// A paragraph.
class UIDialogText : public UIDialogPart {
    OBJECT(UIDialogText, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;

private:
    Ref<Engine::Text> Text;
};
