#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Text;
}
class MobPrefabPool;

// A character and what it says. For an unknown one stands the default of its pool.
class UIDialogMob : public UIDialogPart {
    OBJECT(UIDialogMob, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;

private:
    Ref<SceneObject> mobBubble;
    Ref<Text> mobBubbleText;
    Ref<MobPrefabPool> characterPool;
};
