#pragma once

#include "windows/recipes/UIFeedBase.h"

// The window of a yard: its feed is dragged over the hungry animals, and the basket over those that are ready. While
// any of them is eating, the progress window stands beside it, and the two close together.
class UIFeedAnimalInterface : public UIFeedBase {
    OBJECT(UIFeedAnimalInterface, UIFeedBase)
public:
    // Whether the tile has served the animal.
    bool OnRecieptEnter(int recipeId, EntityBase& animal);
    bool OnBasketEnter(EntityBase& animal);

    std::string PromptFor(const DragItemPrefab& tile) const override;

protected:
    void SetTargets(EntityBase& entity) override;
    void SetUIInfo(FeedUIResult& info) override;
    void AfterInit() override;
    void OnClose() override;

    bool DragHandle(SceneObject& object, int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;
    int JobSeconds(const ItemCraftData& recipe, const EntityBase& animal) const override;
    bool AddJob(const ItemCraftData& recipe, EntityBase& animal) override;

    void OnProduceBegin(ComponentJobQueueData&, EntityJob&) override;
    void OnProduceEnd(ComponentJobQueueData&, EntityJob&) override;

private:
    void SetDropAndReciept(FeedUIResult& info, bool gotFree, bool gotDrops) const;
    bool Feed(EntityBase& animal, int recipeId);

    StringLocale lackPrompt;  // when its feed has run out; is given where that is made

    Ref<EntityBase> entityForEffect;  // whose job the booster has shortened last
};
