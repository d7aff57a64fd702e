/*
 * Loads a settings asset by using its class name as file name.
 */
#include "core/data/DataManager.h"

#include "engine/object/Assets.h"

Object* DataManager::Get(const TypeInfo& type) { return Assets::Load(type.name, "settings", type.name); }
