/*
 * Registers the data fields of prefab groups and their looks, and finds the collectable component
 * on a look's own object.
 */
#include "tourists/clickers/PrefabGroup.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "tourists/clickers/ClickerObject.h"

FIELDS(ClickerObjectInfo, ObjectMode, Object, Icon)
FIELDS(PrefabGroup, Clickers)

ClickerObject* ClickerObjectInfo::Template() const { return Object ? Object->GetComponent<ClickerObject>() : nullptr; }
