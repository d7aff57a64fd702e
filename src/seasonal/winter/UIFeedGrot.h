#pragma once

#include "engine/object/Listening.h"
#include "quests/orders/QuestInfo.h"
#include "ui/windows/EntityWindowBase.h"

namespace Engine {
class Button;
}
class EntityGrot;
class GUIList;

// What the creature in the grotto asks for. However far a tile is dragged, it is fed.
class UIFeedGrot : public EntityWindowBase {
    OBJECT(UIFeedGrot, EntityWindowBase)
public:
    // Only for a creature with a wish.
    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;

    // For an authored drop area.
    void OnRecieptEnter() { TrySell(); }

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void Fill(const QuestInfo& order);
    void OnItemDragStart(int itemId);
    void OnItemDragEnd(int itemId, bool isCanceled);
    void TrySell();

    Ref<GUIList> taskItems;         // of DragItemPrefabs
    Ref<GUIList> rewardItems;       // of ItemPrefabs
    Ref<SceneObject> rewardsPanel;  // makes way while the window is open
    Ref<Button> waitButton, noButton;

    Ref<EntityGrot> grot;
    float zoomBefore = 0;
    Vector2 startPosition;
    Listening heard{this};
};
