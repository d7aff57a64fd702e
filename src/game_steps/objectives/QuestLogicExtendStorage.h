#pragma once

#include "game_steps/objectives/ListeningObjective.h"
#include "state/items/ItemStorage.h"

class EntityData;

// Enlarge a storage once, or up to a level. A quest whose storage has that level already when its turn comes, or can't
// grow any more, is dropped: make it the first objective.
class QuestLogicExtendStorage : public ListeningObjective {
    OBJECT(QuestLogicExtendStorage, ListeningObjective)
public:
    static constexpr std::string_view Name = "Quests/ExtendStorage";
    static constexpr std::string_view Description = "Upgrade a storage";

    Ref<EntityData> StorageEntity;
    int Level = -1;          // below 1 any upgrade will do
    std::string StorageTag;  // the storage's name; any storage without one

    bool ShouldAbandon() override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnObjectiveStart() override;

private:
    void StartListening() override;

    int StorageLevel() const;
    bool IsMeant(const ItemStorage& storage) const;
    bool CanAnyGrow() const;
    void OnUpgraded(ItemStorage& storage, SceneObject*);
    void OnBoosterChanged();
    void Finish();

    bool isComplete = false;
    // It was complete in its turn. That is saved: a load plays the stage anew, and then the level tells nothing.
    bool isDone = false;
};
