#pragma once

#include "ui/requests/GUIController.h"
#include "ui_widgets/dialogs/presets/UIDialogPresets.h"

// Shows what a storage's next size brings and costs. Its title text takes that size.
class StorageUpgradePreset : public UIDialogPresets::Preset {
    OBJECT(StorageUpgradePreset, UIDialogPresets::Preset)
public:
    void Init() override;

private:
    void StorageUpgrade(ItemStorage& storage, const Item& videoItem, SceneObject* view,
                        const GUIController::ExtendStorage& extend);
};
