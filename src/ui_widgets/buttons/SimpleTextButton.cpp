/*
 * Sets a list entry's action and caption, then runs the plain Init last.
 */
#include "ui_widgets/buttons/SimpleTextButton.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(SimpleTextButton, text)

void SimpleTextButton::Init(Callback<> onClick, std::string_view caption) {
    Listen(std::move(onClick));
    if (text) text->SetText(caption);
    Init();
}
