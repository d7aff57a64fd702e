/*
 * Finds objects and parts in a tree from a written path. Address splits off the last step as a
 * possible class and lets Walk follow the rest; Walk goes step by step, searching below the object
 * that it has reached.
 */
#include "engine/scene/TreePath.h"

#include "engine/scene/Component.h"

namespace Engine::TreePath {

// Each animated object that appears looks up dozens of names: the list keeps its memory.
static SceneObject* NearestBelow(const SceneObject& object, std::string_view name) {
    static std::vector<SceneObject*> queue;
    queue.assign(object.Children().begin(), object.Children().end());
    // Goes by index, since the insertion may move the list's memory. Children join at the end, so
    // a whole level is looked at before the next.
    for (size_t i = 0; i < queue.size(); ++i) {
        if (queue[i]->Name() == name) return queue[i];
        queue.insert(queue.end(), queue[i]->Children().begin(), queue[i]->Children().end());
    }
    return nullptr;
}

SceneObject* Walk(SceneObject* object, std::string_view path) {
    while (object && !path.empty()) {
        const std::string_view step = path.substr(0, path.find('/'));
        // The last step has no slash after it, and one more character would pass the end.
        path.remove_prefix(std::min(step.size() + 1, path.size()));
        if (!step.empty() && step != ".") object = step == ".." ? object->Parent() : NearestBelow(*object, step);
    }
    return object;
}

Addressed Address(SceneObject& from, std::string_view path) {
    size_t slash = path.rfind('/');
    SceneObject* owner = Walk(&from, slash == path.npos ? "" : path.substr(0, slash));
    // Without a slash, npos + 1 is 0: the whole path is tried as a class of the starting object.
    if (Object* part = owner ? owner->As(path.substr(slash + 1)) : nullptr) return {owner, part};
    owner = Walk(&from, path);
    return {owner, owner};
}

}
