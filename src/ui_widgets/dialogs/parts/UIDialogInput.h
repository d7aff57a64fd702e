/*
 * Declares the part that passes each change of a typed line to the callback of the record it
 * shows.
 */
#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class InputField;
class Text;
}

// A line for the player to type; it begins empty.
class UIDialogInput : public UIDialogPart {
    OBJECT(UIDialogInput, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;
    const std::string& InputData() const;

    void OnWake() override;

private:
    void Report(const std::string& text) { onChange(text); }

    Ref<InputField> inputField;
    Ref<Text> backgroundText;

    // Replaced by each Init, while the field's listener is added in OnWake and stays.
    Callback<const std::string&> onChange;
};
