/*
 * Creates an item object at a set position, with its own picture if one is given.
 */
#include "game_steps/clickers/TutorialActionSpawnItem.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "tourists/clickers/ItemObject.h"

FIELDS(TutorialActionSpawnItem, Item, Position, CustomImage)
CONSTANTS(TutorialActionSpawnItem, Name)

std::string TutorialActionSpawnItem::Autoname() const {
    return Base::Autoname() + (Item.Data() ? Format(" {0} x {1}", Item.Name(), Item.Count()) : "");
}

void TutorialActionSpawnItem::Begin() {
    // The clone keeps the step's own Item apart from the one on the ground, so running the step
    // again lays the same item.
    ItemObject* lying = ItemObject::Create(Item.Clone(), Position);
    if (CustomImage && lying->Sprite) lying->Sprite->SetSprite(CustomImage);
    Complete();
}
