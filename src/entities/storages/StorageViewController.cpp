/*
 * Keeps the share of a storage that is in use and hands it to the animator. Init accepts only a
 * building of the current player as owner, and without one the event handlers do nothing. The
 * storage is looked up by its name in Refresh until it is found, then kept.
 */
#include "entities/storages/StorageViewController.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "presentation/effects/Effects.h"
#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"

FIELDS(StorageViewController, storageName, animator, fillParam, triggerLevelUp)

void StorageViewController::OnWake() {
    ItemStorage::OnStorageUpdate.Add<&StorageViewController::OnStorageUpgraded>(this);
    PlayerItems::ItemsUpdatedEventGlobal.Add<&StorageViewController::Refresh>(this);
}

void StorageViewController::Init(EntityBase* entity, EntityData&) {
    owner = entity && Player::IsCurrent(entity->GetPlayer()) ? entity : nullptr;
    Refresh();
}

void StorageViewController::Refresh() {
    if (!owner) return;
    if (!storage) {
        const auto& all = PlayerItems::Current()->Storages();
        auto found = std::ranges::find(all, storageName, [](const auto& one) { return one->StorageName(); });
        if (found != all.end()) storage = found->Get();
    }
    const double capacity = storage ? storage->MaxCapacity() : 0;
    // Keeps a capacity of zero or less out of the division. Nothing cuts the result off at 1: 30
    // in a storage for 20 gives 1.5.
    fill = capacity > 0 ? float(storage->CurrentAmount() / capacity) : 0;
    if (animator) animator->SetFloat(fillParam, fill);
}

void StorageViewController::OnStorageUpgraded(ItemStorage& upgraded, SceneObject*) {
    // The event isn't tied to one storage, so the name tells whether it is this one.
    if (!owner || upgraded.StorageName() != storageName) return;
    if (animator) animator->SetTrigger(triggerLevelUp);
    Effects::Play(owner->ViewObjectWorldPosition());
    Refresh();
}
