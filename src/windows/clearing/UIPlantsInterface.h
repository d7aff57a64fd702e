#pragma once

#include "state/items/ItemTags.h"
#include "windows/clearing/UIToolWindow.h"

class EntityPlant;

// The window of a fruit plant. Ripe, it offers the basket, which takes one fruit with each pass over a plant; dead,
// its tool, the multitool and fertilizer. While the fruit grows it gives way to the progress window.
class UIPlantsInterface : public UIToolWindow {
    OBJECT(UIPlantsInterface, UIToolWindow)
public:
    // Of which that is the view, or a fruit.
    EntityPlant* CheckPlantTargets(const SceneObject& object) const;

    void OnWake() override;

protected:
    void OnOpen() override;
    void SetTargets(EntityBase& entity) override;
    void SetUIInfo(FeedUIResult& info) override;

    bool DragHandle(SceneObject& object, int recipeId) override;
    void DragHandleEmpty() override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

private:
    void PassTapToPlant(SceneObject*& target, bool isLongPress);
    EntityPlant* MainPlant() const;
    bool Harvest(EntityPlant& plant, const SceneObject& pointed);
    bool TendDead(EntityPlant& plant, int itemId);
    void Fertilize(EntityPlant& plant);
    void PayStartQueue(int itemId);
    void ForgetHarvests();

    std::vector<DatabaseCategory> PossibleTargets;
    bool useMultitool = false, useFertilizer = false;

    ItemTags itemGroup;  // the basket takes fruit that shares one of them with the main plant's
    Ref<BonusItem> multitoolRef, fertilizerRef;
    std::vector<Ref<EntityPlant>> lastCollectList;  // those that give nothing in this pass
    Ref<EntityPlant> lastCollect;                   // while the finger stays on it
};
