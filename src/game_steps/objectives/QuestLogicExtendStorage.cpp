/*
 * Completes through one of two events: an upgrade of a storage that is meant, or a booster change
 * after which no such storage can grow. Both set isComplete and go to Finish, which notes in
 * isDone whether the objective was playing and then calls Complete. If isComplete was set earlier,
 * OnObjectiveStart calls Finish once more. ShouldAbandon weighs both flags against the present
 * level.
 */
#include "game_steps/objectives/QuestLogicExtendStorage.h"

#include "core/language/Language.h"
#include "economy/boosters/VIP.h"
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

bool QuestLogicExtendStorage::IsMeant(const ItemStorage& storage) const {
    return StorageTag.empty() || storage.StorageName() == StorageTag;
}

bool QuestLogicExtendStorage::CanAnyGrow() const {
    const PlayerItems* items = PlayerItems::Current();
    // Without items the answer is yes, so that neither ShouldAbandon nor OnBoosterChanged mistakes
    // missing data for storages that are at their limit.
    return !items || std::ranges::any_of(items->Storages(), [this](const ItemStorage* storage) {
        return IsMeant(*storage) && !storage->Unlimited() && storage->Size().CanUpgrade();
    });
}

bool QuestLogicExtendStorage::ShouldAbandon() {
    // With Level 3 and the storage at 3, the quest is dropped unless isDone is set; isComplete
    // alone doesn't save it. At 2, it is dropped only if it is incomplete and no storage that is
    // meant can grow.
    if (Level >= 1 && StorageLevel() >= Level) return !isDone;
    return !isComplete && !CanAnyGrow();
}

void QuestLogicExtendStorage::StartListening() {
    heard.To<&QuestLogicExtendStorage::OnUpgraded>(ItemStorage::OnStorageUpdate);
    heard.To<&QuestLogicExtendStorage::OnBoosterChanged>(VIP::OnVIPBoosterActiveChanged);
}

void QuestLogicExtendStorage::OnObjectiveStart() {
    if (isComplete) Finish();
}

void QuestLogicExtendStorage::OnUpgraded(ItemStorage& storage, SceneObject*) {
    if (isComplete || storage.Owner() != PlayerItems::Current() || !IsMeant(storage)) return;
    // Below level 1 the first upgrade is enough. With Level 3, an upgrade to 2 only reports
    // progress and one to 3 completes.
    isComplete = Level <= 0 || storage.StorageLevel() >= Level;
    OnProgressUpdate();  // on the way to a level, each upgrade is a step
    if (isComplete) Finish();
}

// What a booster makes endless is larger than any upgrade would make it, and offers none any more.
void QuestLogicExtendStorage::OnBoosterChanged() {
    if (isComplete || CanAnyGrow()) return;
    isComplete = true;
    OnProgressUpdate();
    Finish();
}

void QuestLogicExtendStorage::Finish() {
    // Once set, isDone stays. Called while the objective isn't playing, this leaves it false, and
    // the call from OnObjectiveStart has to set it.
    isDone = isDone || IsPlaying();
    Complete();
}

std::optional<QuestActions::Objective> QuestLogicExtendStorage::GetObjectivesInfo() {
    const std::string text = Language::Get("QuestExtendStorage");
    Sprite* icon = StorageEntity ? StorageEntity->icon.Get() : nullptr;
    if (Level < 1) return QuestActions::Objective(this, text, icon, isComplete);
    // When complete, the full Level is shown whatever the storage has, since a booster can
    // complete the objective at a lower level.
    return QuestActions::Objective(this, text, icon, isComplete ? Level : StorageLevel(), Level);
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
    // Both flags come from the saved isDone, so a completion that was reached outside the
    // objective's turn is not restored.
    isComplete = isDone = json.Get("d", false);
}
