#pragma once

#include "game_steps/objectives/CountingObjective.h"
#include "state/items/Item.h"

class ComponentJobQueueData;
class EntityData;
class EntityJob;

// Start so many jobs for a product, at whichever building. It is ready while the player could start one.
class QuestLogicUseRecipe : public CountingObjective {
    OBJECT(QuestLogicUseRecipe, CountingObjective)
public:
    static constexpr std::string_view Name = "Quests/UseRecipe";
    static constexpr std::string_view Description = "Start jobs for a product";

    Ref<ItemData> Item;
    int Count = 1;

    std::string Autoname() const override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // The building that makes it, else the shop.
    void Show() override;

protected:
    void OnQuestEnd() override;

private:
    int Goal() const override { return Count; }
    void StartListening() override;

    void OnEnqueue(ComponentJobQueueData& queue, EntityJob& job);
    void OnBuilt(EntityBase& entity, bool);
    void OnItemChanged(int itemId, double, SceneObject*);
    void RefreshReady();

    // While the quest runs.
    Ref<EntityData> producer;
    ItemList recipeComponents;
    bool gotProducer = false;
};
