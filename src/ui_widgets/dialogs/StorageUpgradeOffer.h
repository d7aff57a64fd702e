#pragma once

namespace Engine {
class SceneObject;
}
class ItemStorage;

// The way to a larger storage, for a storage that has run full and for a player who asks.
namespace StorageUpgradeOffer {

// Answers ItemStorage::OnUpgradeRequested.
void Install();

// Asks for the upgrade dialog. At the storage's largest size a message says so instead.
void Extend(ItemStorage& storage);
// Pays and upgrades; what is missing is offered for premium currency first.
void ExtendStorage(ItemStorage& storage, SceneObject* view);

}
