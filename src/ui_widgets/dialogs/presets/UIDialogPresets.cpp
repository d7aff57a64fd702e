/*
 * Starts the authored presets and gives derived ones the shared parts of a dialog. The helpers
 * append to the caller's list, so the order of their calls is the order of the elements.
 */
#include "ui_widgets/dialogs/presets/UIDialogPresets.h"

#include "engine/object/Fields.h"

FIELDS(UIDialogPresets::Preset, useLabel, titleText, useConfirmButton, buttonDefaultText, useMob, mobText,
       videoButtonActionID)
FIELDS(UIDialogPresets, Presets)

void UIDialogPresets::OnWake() {
    for (const Owned<Preset>& preset : Presets)
        if (preset) preset->Init();
}

std::string UIDialogPresets::Preset::AddHeading(Elements& elements, const std::string& heading) const {
    // Either returned whole or added as a label, so the heading isn't shown twice.
    if (!useLabel) return heading;
    elements.push_back(DialogElements::AddTextLabel(heading));
    return {};
}

void UIDialogPresets::Preset::AddVideoOffer(Elements& elements, const Item& kind) const {
    if (kind) elements.push_back(DialogElements::AddVideoButton(videoButtonActionID, {}, Item(kind.Id(), 1)));
}

void UIDialogPresets::Preset::AddEnding(Elements& elements, Callback<> action, const Item& price) const {
    // The confirm button takes neither the text nor the price; both count only for the default
    // one.
    elements.push_back(useConfirmButton
                           ? DialogElements::AddButtonConfirm(std::move(action))
                           : DialogElements::AddButtonDefault(buttonDefaultText, std::move(action), price));
    if (useMob) elements.push_back(DialogElements::AddMob(mobText));
}
