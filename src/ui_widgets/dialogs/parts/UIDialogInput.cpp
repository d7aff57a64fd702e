#include "ui_widgets/dialogs/parts/UIDialogInput.h"

#include "engine/object/Fields.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"

FIELDS(UIDialogInput, inputField, backgroundText)

void UIDialogInput::OnWake() { inputField->OnChanged.Add<&UIDialogInput::Report>(this); }

void UIDialogInput::Init(UIDialog&, const Element& record) {
    auto input = Expect<DialogElements::TextInput>(record);
    backgroundText->SetText(input->Text);
    onChange = nullptr;  // emptying the field is news neither to the last request nor to this one
    inputField->SetText("");
    onChange = input->OnChange;
}

const std::string& UIDialogInput::InputData() const { return inputField->GetText(); }
