#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Button;
class Image;
class Text;
}

// Offers an item for watching a video. It is hidden while there is no video, and for coins.
class UIDialogVideo : public UIDialogPart {
    OBJECT(UIDialogVideo, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;

    // What a video may bring of these: the first that is no currency, or none.
    static Item ChooseReward(const ItemList& missing);
    // One piece of that, among what the local player lacks of a price.
    static Item RewardToward(const ItemList& price);

private:
    using Offer = std::shared_ptr<DialogElements::ButtonVideo>;

    void Watch(UIDialog& dialog, const Offer& offer);
    // What was watched is rewarded also when the dialog has gone on meanwhile.
    static void Finish(UIDialog* dialog, const Offer& offer, bool watched);

    Ref<Image> Icon;
    Ref<Text> CountText;
    Ref<Button> WatchButton;
    Ref<SceneObject> Panel;
};
