/*
 * Finds the node for a producer's bubbles and translates between its products and their icons.
 * Icons and Find both use IconOf, so an icon from the list leads back to the first product that
 * has it.
 */
#include "ui_widgets/bubbles/rules/ProductBubbles.h"

#include "engine/draw/Sprite.h"
#include "entities/producers/EntityFarm.h"
#include "state/items/ItemData.h"

static Sprite* IconOf(const EntityDrop& product) {
    ItemData* kind = product.AsItem();
    return kind ? kind->icon.Get() : nullptr;
}

BubbleNode* ProductBubbles::OwnAnchor(const EntityProducer& producer) {
    return Player::IsCurrent(producer.GetPlayer()) ? producer.GetBubbleNode() : nullptr;
}

BubbleNode* ProductBubbles::BuildingAnchor(const EntityProducer& producer) {
    return dynamic_cast<const EntityFarm*>(&producer) ? nullptr : OwnAnchor(producer);
}

std::vector<Sprite*> ProductBubbles::Icons(const EntityProducer& producer) {
    // Products with icons A, B, A give A, B; those without an icon are left out.
    std::vector<Sprite*> icons;
    for (EntityDrop* product : producer.GetDrop())
        if (Sprite* icon = IconOf(*product); icon && std::ranges::count(icons, icon) == 0) icons.push_back(icon);
    return icons;
}

EntityDrop* ProductBubbles::Find(const EntityProducer& producer, const Sprite* icon) {
    // A null icon would match the first product that has none.
    for (EntityDrop* product : producer.GetDrop())
        if (IconOf(*product) == icon) return product;
    return nullptr;
}
