#pragma once

namespace Engine {
class SceneObject;
}
class BubbleNode;
class EntityBase;
class ItemData;

// Over what has brought a building's pay. Only the building's own player sees it, who alone can take the pay.
namespace PayBubble {

// Without pay it goes.
void Show(BubbleNode* anchor, const EntityBase* building, const ItemData* pay);
// So high over a vehicle, however that turns.
void Show(SceneObject& vehicle, float height, const EntityBase* building, const ItemData* pay);

}
