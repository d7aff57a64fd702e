#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Button;
class Image;
class Text;
}

// An answer, perhaps with the item that it costs.
class UIDialogButton : public UIDialogPart {
    OBJECT(UIDialogButton, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;

private:
    Ref<Engine::Button> Button;
    Ref<Engine::Text> Text;  // none on the confirm button
    Ref<SceneObject> ItemPanel;
    Ref<Image> ItemIcon;
    Ref<Engine::Text> ItemCount;
};
