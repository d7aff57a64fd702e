/*
 * Builds the upgrade dialog from the storage's present state: a bar from its size to the next one,
 * the price, a possible video offer and the button that calls extend.
 */
#include "ui_widgets/dialogs/presets/StorageUpgradePreset.h"

#include "core/language/ExLocalization.h"
#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "state/items/ItemStorage.h"

FIELDS(StorageUpgradePreset)

void StorageUpgradePreset::Init() {
    GUIController::OnStorageUpgradeRequested.AddOnce<&StorageUpgradePreset::StorageUpgrade>(this);
}

void StorageUpgradePreset::StorageUpgrade(ItemStorage& storage, const Item& videoItem, SceneObject* view,
                                          const GUIController::ExtendStorage& extend) {
    Elements elements;
    const std::string message = AddHeading(elements, titleText.Get(ToStringShortened(storage.NextSize())));
    elements.push_back(
        GUIController::AddStorageProgressbar(storage.Size().Value(), storage.NextSize(), storage.StorageIcon()));
    elements.push_back(GUIController::AddItemsListBuy(message, storage.UpgradePrice()));
    AddVideoOffer(elements, videoItem);
    // The callback keeps its own copy of extend and a Ref to the view, since the button is pressed
    // after this method has returned.
    AddEnding(elements, {&storage, [&storage, view = Ref(view), extend] { extend(storage, view); }});
    GUIController::ShowDialog(ExLocalization::CapitalLocalize(storage.StorageName()), elements);
}
