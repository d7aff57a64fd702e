/*
 * A list entry with a caption and one action.
 */
#pragma once

#include "ui_widgets/buttons/SimpleButton.h"

class SimpleTextButton : public SimpleButton {
    OBJECT(SimpleTextButton, SimpleButton)
public:
    using GUIItem::Init;
    /* This overload would hide the plain Init but for the using above. */
    void Init(Callback<> onClick, std::string_view caption);

private:
    Ref<Text> text;
};
