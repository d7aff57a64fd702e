#pragma once

#include "engine/object/DataReader.h"
#include "engine/scene/Component.h"

namespace Engine {

// Builds a tree from authored data. An object is written with these members, all optional:
//
//   "use":       a template to build on; everything else here changes it
//   "name", "tag", "layer", "active", "position", "rotation", "scale"; the layer is the parent's unless it is named
//   "parts":     [ { "is": "Class", members… }, "ClassWithoutMembers" ]. A part of the class of an inherited one
//                changes that one; a part of a derived class takes its place and keeps its members
//   "children":  [ objects ]. The name, or path, of an inherited child changes that child
//   "remove":    [ "path", "path/Class" ] of inherited children and parts
//   "set":       { "path/Class.member": value, "path.active": false }
//   "frame", "image", …: short for a part, named as its class with a small first letter
//
// A reference is "#path" from the root of the file that it stands in, "#" for that root, "#." and "#.." with what
// follows from the object itself, and "#path:Class" to choose among parts. Steps of a path may be left out: a name
// means the nearest object of that name below.
class TemplateReader : public DataReader {
public:
    static std::string PathOf(std::string_view templateName);
    // An object outside of every scene, which never wakes.
    static SceneObject& CreateRoot(std::string_view name);

    // Nothing wakes meanwhile.
    void Read(SceneObject& root, const JsonValue& json);
    // The same in two halves. The first is pulled step by step, and tells the parts nothing; the second tells them
    // that they are loaded.
    Routine ReadInSteps(SceneObject& root, JsonValue json);
    void Conclude(SceneObject& root);
    // Of the steps, from 0 to 1.
    float Progress() const { return progress; }

private:
    // Members are read when the whole tree stands, so that references may point forward.
    struct Assignment {
        Ref<Object> target;
        Ref<SceneObject> owner, fileRoot;
        std::string member;
        JsonValue value;
    };

    void Build(SceneObject& object, const JsonValue& json, SceneObject& fileRoot);
    // Gives the children that it has inherited.
    std::vector<SceneObject*> BuildOwn(SceneObject& object, const JsonValue& json, SceneObject& fileRoot);
    JsonArray ListOf(const JsonValue& json, std::string_view key);
    void Use(SceneObject& object, const JsonValue& name);
    void Remove(SceneObject& object, const JsonValue& path);
    void AddPart(SceneObject& object, const TypeInfo& type, const JsonValue& json, SceneObject& fileRoot,
                 std::vector<Component*>& inherited);
    void Replace(SceneObject& object, Component& part, Component& by);
    void AddChild(SceneObject& object, const JsonValue& json, SceneObject& fileRoot,
                  std::span<SceneObject* const> inherited);
    void Set(SceneObject& object, std::string_view key, const JsonValue& value, SceneObject& fileRoot);
    void SetAll(SceneObject& object, const JsonValue& json, SceneObject& fileRoot);
    void Assign(const Assignment& assignment);
    void Complete(SceneObject& object);
    Object* FindInTree(std::string_view path, std::string_view className) override;

    std::vector<Assignment> assignments;
    const Assignment* current = nullptr;
    std::vector<std::string> inUse;
    std::set<uint64_t> withOwnLayer;
    float progress = 0;
};

}
