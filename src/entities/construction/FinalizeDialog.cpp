/*
 * Builds the dialog for finishing a building from the price list, a video button if a video's
 * reward goes toward that price, and the button that runs the caller's action.
 */
#include "entities/construction/FinalizeDialog.h"

#include "core/language/Language.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/dialogs/parts/UIDialogVideo.h"

void FinalizeDialog::Show(const ItemList& price, Callback<> onComplete) {
    // Clones are shown, so the caller keeps its own items.
    GUIController::Elements elements{GUIController::AddItemsListBuy(Language::Get("build_text"), Item::Clones(price))};
    if (Item reward = UIDialogVideo::RewardToward(price))
        elements.push_back(GUIController::AddVideoButton("item_build", {}, reward));
    elements.push_back(GUIController::AddButtonDefault(Language::Get("complete"), std::move(onComplete)));
    GUIController::ShowDialog(Language::Get("build_title"), elements);
}
