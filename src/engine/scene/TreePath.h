#pragma once

namespace Engine {
class Object;
class SceneObject;
}

// Paths as authored data writes them. Steps may be left out: a name means the nearest object of that name below.
namespace Engine::TreePath {

SceneObject* Walk(SceneObject* from, std::string_view path);

struct Addressed {
    SceneObject* owner = nullptr;
    Object* target = nullptr;
};
// "path/Class" is a part, and else "path" is an object.
Addressed Address(SceneObject& from, std::string_view path);

}
