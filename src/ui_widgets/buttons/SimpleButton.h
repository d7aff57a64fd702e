#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
}

// A list's entry that is one button with one action.
class SimpleButton : public GUIItem {
    OBJECT(SimpleButton, GUIItem)
public:
    void Deinit() override;

protected:
    // In place of whatever listened before.
    void Listen(Callback<> onClick);

private:
    Ref<Button> button;  // its own object's, unless another is named
};
