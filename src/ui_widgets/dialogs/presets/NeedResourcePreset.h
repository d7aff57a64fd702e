#pragma once

#include "ui_widgets/dialogs/presets/UIDialogPresets.h"

// Asks before premium currency is spent on what a payment lacks. Any close but by its button declines.
class NeedResourcePreset : public UIDialogPresets::Preset {
    OBJECT(NeedResourcePreset, UIDialogPresets::Preset)
public:
    void Init() override;

private:
    void NeedResources(const ItemList& missing, Callback<> onAccept, Callback<> onDecline, const Item& price);

    StringLocale headingText;  // over the items; without one the title stands there again
};
