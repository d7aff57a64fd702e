#pragma once

namespace Engine {
class Sprite;
}
class BubbleNode;
class EntityDrop;
class EntityProducer;

// What the rule sets for producers share.
namespace ProductBubbles {

inline constexpr std::string_view GroupKey = "ind";

// None for a friend's producer, and without a view.
BubbleNode* OwnAnchor(const EntityProducer& producer);
// The same, and none for a field, which shows its crop itself.
BubbleNode* BuildingAnchor(const EntityProducer& producer);

// Of its products, each once, in the order of the queue.
std::vector<Sprite*> Icons(const EntityProducer& producer);
// The first product with that icon.
EntityDrop* Find(const EntityProducer& producer, const Sprite* icon);

}
