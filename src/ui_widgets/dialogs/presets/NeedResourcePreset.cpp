/*
 * Turns a payment's request for confirmation into a dialog of the missing items, a possible video
 * offer and the button that accepts at a price.
 */
#include "ui_widgets/dialogs/presets/NeedResourcePreset.h"

#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "engine/ui/EventSystem.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/dialogs/parts/UIDialogVideo.h"

FIELDS(NeedResourcePreset, headingText)

void NeedResourcePreset::Init() { Payment::OnConfirmationRequested.AddOnce<&NeedResourcePreset::NeedResources>(this); }

void NeedResourcePreset::NeedResources(const ItemList& missing, Callback<> onAccept, Callback<> onDecline,
                                       const Item& price) {
    EventSystem::AnswerOtherwise();
    Elements elements;
    const std::string message = AddHeading(elements, headingText.IsAssigned() ? headingText : titleText);
    elements.push_back(GUIController::AddItemsList(message, missing));
    AddVideoOffer(elements, UIDialogVideo::ChooseReward(missing));
    AddEnding(elements, std::move(onAccept), price);
    // Declining is the dialog's cancel action. The end of a video closes the dialog without
    // pressing the accept button, so it declines as well.
    GUIController::ShowDialog(titleText, elements, onDecline);
}
