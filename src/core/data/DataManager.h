#pragma once

#include "engine/object/Type.h"

// The settings assets, found by their exact class: each is data/settings/CLASS.json, so no class has two.
// One is read when first asked for, over what its constructor set.
namespace DataManager {

// Null when there is no such file.
Object* Get(const TypeInfo& type);
template <class T> T* Get() { return static_cast<T*>(Get(T::StaticType())); }

}
