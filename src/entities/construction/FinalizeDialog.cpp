#include "entities/construction/FinalizeDialog.h"

#include "core/language/Language.h"
#include "state/items/PlayerItems.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/dialogs/parts/UIDialogVideo.h"

// One piece of the first ordinary item that the player is short of, or none.
static Item VideoRewardFor(const ItemList& price) {
    Item missing = UIDialogVideo::ChooseReward(PlayerItems::Current()->NotEnought(price));
    return missing ? Item(missing.Id(), 1) : nullptr;
}

void FinalizeDialog::Show(const ItemList& price, Callback<> onComplete) {
    GUIController::Elements elements{GUIController::AddItemsListBuy(Language::Get("build_text"), Item::Clones(price))};
    if (Item reward = VideoRewardFor(price))
        elements.push_back(GUIController::AddVideoButton("item_build", {}, reward));
    elements.push_back(GUIController::AddButtonDefault(Language::Get("complete"), std::move(onComplete)));
    GUIController::ShowDialog(Language::Get("build_title"), elements);
}
