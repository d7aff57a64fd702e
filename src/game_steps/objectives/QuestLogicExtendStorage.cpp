#include "game_steps/objectives/QuestLogicExtendStorage.h"

#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"

FIELDS(QuestLogicExtendStorage, StorageEntity, Level, StorageTag)
CONSTANTS(QuestLogicExtendStorage, Name, Description)

int QuestLogicExtendStorage::StorageLevel() const {
    const PlayerItems* items = PlayerItems::Current();
    return items ? items->GetStorage(StorageTag).StorageLevel() : 0;
}

// Also where the storage is the largest there is.
bool QuestLogicExtendStorage::ShouldAbandon() {
    if (Level >= 1) return !isDone && StorageLevel() >= Level;
    const PlayerItems* items = PlayerItems::Current();
    return !isComplete && items && !StorageTag.empty() && !items->GetStorage(StorageTag).Size().CanUpgrade();
}

void QuestLogicExtendStorage::StartListening() {
    ItemStorage::OnStorageUpdate.AddOnce<&QuestLogicExtendStorage::OnUpgraded>(this);
}

void QuestLogicExtendStorage::StopListening() {
    ItemStorage::OnStorageUpdate.Remove<&QuestLogicExtendStorage::OnUpgraded>(this);
}

void QuestLogicExtendStorage::OnObjectiveStart() {
    if (isComplete) Finish();
}

void QuestLogicExtendStorage::OnUpgraded(ItemStorage& storage, SceneObject*) {
    if (isComplete || storage.Owner() != PlayerItems::Current()) return;
    if (!StorageTag.empty() && storage.StorageName() != StorageTag) return;
    isComplete = Level <= 0 || storage.StorageLevel() >= Level;
    OnProgressUpdate();  // on the way to a level, each upgrade is a step
    if (isComplete) Finish();
}

void QuestLogicExtendStorage::Finish() {
    isDone = isDone || IsPlaying();
    Complete();
}

std::optional<QuestActions::Objective> QuestLogicExtendStorage::GetObjectivesInfo() {
    const std::string text = Language::Get("QuestExtendStorage");
    Sprite* icon = StorageEntity ? StorageEntity->icon.Get() : nullptr;
    if (Level < 1) return QuestActions::Objective(this, text, icon, isComplete);
    return QuestActions::Objective(this, text, icon, StorageLevel(), Level);
}

void QuestLogicExtendStorage::Show() {
    const PlayerEntities* farm = PlayerEntities::Current();
    if (farm && StorageEntity) ExShow::ShowObject(OwnerActions(), farm->GetEntity(StorageEntity.Get()));
}

JsonObject QuestLogicExtendStorage::Serialize() {
    JsonObject json = Base::Serialize();
    if (isDone) json.Set("d", true);
    return json;
}

void QuestLogicExtendStorage::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    isComplete = isDone = json.Get("d", false);
}
