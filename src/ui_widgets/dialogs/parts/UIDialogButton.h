#pragma once

#include "engine/object/Listening.h"
#include "state/items/Item.h"
#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Button;
class Group;
class Image;
class Text;
}

// An answer, perhaps with the item that it costs. One that agrees to a price is grey while the price can't be paid; a
// tap still offers what is missing.
class UIDialogButton : public UIDialogPart {
    OBJECT(UIDialogButton, UIDialogPart)
public:
    void Init(UIDialog& owner, const Element& record) override;
    void OnDisable() override { heard.Stop(); }

private:
    void OnItemsUpdated(int, double) { ShowVerdict(); }
    void ShowVerdict();

    Ref<Engine::Button> Button;
    Ref<Engine::Text> Text;  // none on the confirm button
    Ref<SceneObject> ItemPanel;
    Ref<Image> ItemIcon;
    Ref<Engine::Text> ItemCount;
    Ref<Group> agreement;               // none on a button that declines
    Ref<SceneObject> payable, tooDear;  // where no text tells what it does

    Ref<UIDialog> dialog;
    Item ownPrice;
    Listening heard{this};
};
