#pragma once

#include "engine/object/Type.h"

// Authored objects that everybody shares and nobody changes. A class says what its bare names in data mean:
//     static Object* FindAsset(std::string_view name) { return Assets::Load<Clip>("clips", name); }
namespace Engine::Assets {

// Null, and silent, when there is none. For a component class or an interface the name is a template's.
Object* Find(std::string_view className, std::string_view name);
template <class T> T* Find(std::string_view name) { return dynamic_cast<T*>(Find(TypeName<T>(), name)); }

// The object written in data/FOLDER/NAME.json, read once. Null, and silent, when there is no such file.
Object* Load(std::string_view className, std::string_view folder, std::string_view name);
template <class T> T* Load(std::string_view folder, std::string_view name) {
    return dynamic_cast<T*>(Load(TypeName<T>(), folder, name));
}

// Owns an object until the application stops.
Object& Keep(Owned<Object> object);
template <class T> T& Keep(Owned<T> object) { return static_cast<T&>(Keep(Owned<Object>(std::move(object)))); }
void Clear();

}
