/*
 * Looks up sprites by icon, and gives null while there is no manager.
 */
#include "core/IconManager.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"

FIELDS(IconManager, Sprites)

Sprite* IconManager::Get(const Icons& icon) {
    IconManager* manager = Instance();
    return manager ? manager->Sprites.Get(icon) : nullptr;
}
