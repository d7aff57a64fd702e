/*
 * Leads a storage's request for more room to the upgrade dialog, and the player's consent to a
 * paid upgrade. Extend hands GUIController the storage, a possible video reward, the building's
 * view and ExtendStorage as the callback to run on consent. Nothing is paid before that callback
 * runs.
 */
#include "ui_widgets/dialogs/StorageUpgradeOffer.h"

#include "core/Messages.h"
#include "core/language/ExLocalization.h"
#include "economy/pricing/Payment.h"
#include "engine/ui/EventSystem.h"
#include "state/entities/EntityBase.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/dialogs/parts/UIDialogVideo.h"

namespace StorageUpgradeOffer {

constexpr float MessageSeconds = 3;

static SceneObject* BuildingOf(const ItemStorage& storage) {
    auto* entities = storage.Owner()->GetPlayer()->GetComponent<PlayerEntities>();
    // The building is looked up by the storage's name; a storage without such an entity gives
    // null, and the offer then goes out without a view.
    EntityBase* building = entities ? entities->GetEntity(storage.StorageName()) : nullptr;
    return building ? building->ViewGameObject() : nullptr;
}

static void OnFull(ItemStorage& storage) {
    EventSystem::AnswerOtherwise();
    Extend(storage);
}

void Install() { ItemStorage::OnUpgradeRequested.AddOnce<&OnFull>(); }

void Extend(ItemStorage& storage) {
    if (!storage.Size().CanUpgrade()) {
        const std::string name = ExLocalization::CapitalLocalize(storage.StorageName());
        return Messages::Show(Language::Get("storage_upgrade_largest", name), MessageSeconds);
    }
    const Item videoItem = UIDialogVideo::ChooseReward(storage.Owner()->NotEnought(storage.UpgradePrice()));
    GUIController::StorageUpgradeRequested(storage, videoItem, BuildingOf(storage),
                                           GUIController::ExtendStorage(&ExtendStorage));
}

void ExtendStorage(ItemStorage& storage, SceneObject* view) {
    // A successful TryUpgrade ends the matter here. Only a failed one leads to the purchase of the
    // shortage, after which the upgrade is tried a second time.
    if (!storage.Size().CanUpgrade() || storage.TryUpgrade()) return;
    Payment::PurchaseShortage(storage.UpgradePrice(), {&storage, [&storage] { storage.TryUpgrade(); }}, {}, view);
}

}
