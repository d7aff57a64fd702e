/*
 * Turns the JSON of a template or scene into a tree of objects and components, in three stages.
 * Build and its helpers make the objects and parts, a base template before what changes it, and
 * only note the values in assignments. Assign then writes these in the order noted, so a file's
 * value lands after its base's, and a reference can reach an object that stands later in the JSON.
 * Conclude settles layers and calls AfterLoad; whoever runs ReadInSteps must call it afterwards.
 */
#include "engine/scene/TemplateReader.h"

#include "engine/object/Assets.h"
#include "engine/scene/TreePath.h"
#include "engine/system/DataFiles.h"

namespace Engine {

namespace {

const TypeInfo* PartOfShortName(std::string name) {
    // "light" finds Light. The cast is needed because toupper is undefined for negative values,
    // which a signed char can hold.
    if (!name.empty()) name[0] = char(std::toupper(uint8_t(name[0])));
    const TypeInfo* type = Types::Find(name);
    return type && type->IsA(Component::StaticType()) ? type : nullptr;
}

}

std::string TemplateReader::PathOf(std::string_view templateName) { return Format("templates/{0}.json", templateName); }

SceneObject& TemplateReader::CreateRoot(std::string_view name) {
    static Ref<SceneObject> top;
    // Assets owns the top and this only refers to it, so once it is gone the next call makes
    // another.
    if (!top) {
        top = new SceneObject("(templates)", nullptr);
        Assets::Keep(Owned<Object>(top.Get()));
    }
    return *new SceneObject(name, top);
}

void TemplateReader::Read(SceneObject& root, const JsonValue& json) {
    for (Routine steps = ReadInSteps(root, json); steps.Step();) {
    }
    Conclude(root);
}

Routine TemplateReader::ReadInSteps(SceneObject& root, JsonValue json) {
    // Of the time that the game's scene takes; the members bring in the tables and templates that they name.
    constexpr float treeShare = 0.25f;
    if (!Expect(json.IsObject(), json, "an object")) co_return;

    const std::vector<SceneObject*> inherited = BuildOwn(root, json, root);
    const JsonArray children = ListOf(json, "children");
    for (size_t i = 0; i < children.Count(); ++i) {
        progress = treeShare * float(i) / float(children.Count());
        co_await NextFrame();
        AddChild(root, children[i], root, inherited);
    }
    SetAll(root, json, root);
    for (size_t i = 0; i < assignments.size(); ++i) {
        // Children fill 0 to 0.25 and assignments the rest: with 200 of them, index 100 gives 0.25
        // + 0.75 * 0.5 = 0.625.
        progress = Lerp(treeShare, 1, float(i) / float(assignments.size()));
        co_await NextFrame();
        Assign(assignments[i]);
    }
}

void TemplateReader::Conclude(SceneObject& root) {
    Complete(root);
    Finish();
}

void TemplateReader::Build(SceneObject& object, const JsonValue& json, SceneObject& fileRoot) {
    if (!Expect(json.IsObject(), json, "an object")) return;
    const std::vector<SceneObject*> inherited = BuildOwn(object, json, fileRoot);
    for (const JsonValue& child : ListOf(json, "children")) AddChild(object, child, fileRoot, inherited);
    SetAll(object, json, fileRoot);
}

std::vector<SceneObject*> TemplateReader::BuildOwn(SceneObject& object, const JsonValue& json, SceneObject& fileRoot) {
    if (!json["use"].IsNull()) Use(object, json["use"]);
    for (const JsonValue& path : ListOf(json, "remove")) Remove(object, path);

    // Taken after Use and Remove, so it holds what the base left. AddPart strikes out each part it
    // matches.
    std::vector<Component*> inheritedParts = object.components;
    for (const auto& [key, value] : json.AsObject()) {
        if (key == "use" || key == "remove" || key == "name" || key == "children" || key == "set") continue;
        if (key == "parts") {
            for (const JsonValue& part : ListOf(json, key))
                if (const TypeInfo* type = ReadClass(part, "Component"))
                    AddPart(object, *type, part, fileRoot, inheritedParts);
        } else if (const TypeInfo* type = SceneObject::StaticType().FindField(key) ? nullptr : PartOfShortName(key)) {
            if (Expect(value.IsObject(), value, "a part's members"))
                AddPart(object, *type, value, fileRoot, inheritedParts);
        } else {
            assignments.push_back({&object, &object, &fileRoot, key, value});
        }
    }
    // The object's own children aren't added yet. AddChild matches plain names only against these,
    // so two new children may share a name.
    return object.children;
}

JsonArray TemplateReader::ListOf(const JsonValue& json, std::string_view key) {
    Expect(json[key].IsArray() || json[key].IsNull(), json[key], "a list");
    return json[key].AsArray();
}

void TemplateReader::Use(SceneObject& object, const JsonValue& name) {
    std::string path = PathOf(name.AsText());
    if (!DataFiles::Exists(path)) return Error(name, Format("there is no template {0}", name.ToJson()));
    // The chain of templates being read, not all that were used: two siblings may use the same
    // one, but A on B on A is an error.
    if (std::ranges::count(inUse, path)) return Error(name, Format("the template {0} builds on itself", name.ToJson()));
    inUse.push_back(path);
    // The object is the file root for its base, so paths in there start from it and not from the
    // root of the file that uses it.
    if (JsonValue base = DataFiles::Read(path); !base.IsNull()) Build(object, base, object);
    inUse.pop_back();
}

void TemplateReader::Remove(SceneObject& object, const JsonValue& path) {
    Object* target = TreePath::Address(object, path.AsText()).target;
    if (target && target != &object) DestroyNow(target);
    else Error(path, Format("there is no {0} to remove", path.ToJson()));
}

void TemplateReader::AddPart(SceneObject& object, const TypeInfo& type, const JsonValue& json, SceneObject& fileRoot,
                             std::vector<Component*>& inherited) {
    // Each can be meant only once.
    auto takeInherited = [&](auto isMeant) {
        auto found = std::ranges::find_if(inherited, isMeant, &Component::DynamicType);
        Component* taken = found == inherited.end() ? nullptr : *found;
        if (taken) inherited.erase(found);
        return taken;
    };
    // An inherited part of this class, or of one derived from it, just gets the new values.
    // Otherwise a part is added, and an inherited one of a base class gives way to it: BoxCollider
    // replaces an inherited Collider, but Collider only changes an inherited BoxCollider.
    Component* part = takeInherited([&](const TypeInfo& own) { return own.IsA(type); });
    if (!part) {
        part = object.AddComponent(type);
        if (!part) return Error(json, Format("{0} can't be made", type.name));
        if (Component* base = takeInherited([&](const TypeInfo& own) { return type.IsA(own); }))
            Replace(object, *base, *part);
    }
    for (const auto& [member, value] : json.AsObject())
        if (member != "is") assignments.push_back({part, &object, &fileRoot, member, value});
}

// What was to be set of the old part is set of the new one, which has just been added, and takes its place.
void TemplateReader::Replace(SceneObject& object, Component& part, Component& by) {
    for (Assignment& assignment : assignments)
        if (assignment.target == &part) assignment.target = &by;
    // Keeps the order of parts: A, Old, B, New becomes A, New, B, Old, and then the last is
    // destroyed.
    std::iter_swap(std::ranges::find(object.components, &part), object.components.end() - 1);
    DestroyNow(&part);
}

void TemplateReader::AddChild(SceneObject& object, const JsonValue& json, SceneObject& fileRoot,
                              std::span<SceneObject* const> inherited) {
    std::string_view name = json["name"].AsText(), used = json["use"].AsText();
    SceneObject* child = nullptr;
    if (name.find('/') != name.npos) {
        child = TreePath::Walk(&object, name);
        if (!child) return Error(json, Format("there is no child \"{0}\" to change", name));
    } else if (auto same = std::ranges::find(inherited, name, &SceneObject::Name);
               same != inherited.end() && !name.empty()) {
        child = *same;
    } else {
        // Without a name it takes the last step of the template's, "button" for "ui/button". With
        // no slash, npos + 1 wraps to 0 and the whole is taken.
        child = new SceneObject(name.empty() ? used.substr(used.rfind('/') + 1) : name, &object);
    }
    Build(*child, json, fileRoot);
}

void TemplateReader::Set(SceneObject& object, std::string_view key, const JsonValue& value, SceneObject& fileRoot) {
    // The last dot parts the address from the member: "door.layer" sets layer of door. Without a
    // dot there is no target, which is an error.
    size_t dot = key.rfind('.');
    auto [owner, target] = dot == key.npos ? TreePath::Addressed() : TreePath::Address(object, key.substr(0, dot));
    if (target) assignments.push_back({target, owner, &fileRoot, std::string(key.substr(dot + 1)), value});
    else Error(value, Format("\"{0}\" leads to nothing", key));
}

void TemplateReader::SetAll(SceneObject& object, const JsonValue& json, SceneObject& fileRoot) {
    Expect(json["set"].IsObject() || json["set"].IsNull(), json["set"], "an object");
    for (const auto& [key, value] : json["set"].AsObject()) Set(object, key, value, fileRoot);
}

void TemplateReader::Assign(const Assignment& assignment) {
    // FindInTree starts from this when a member refers into the tree. It points into assignments,
    // so that list must not grow during ReadMember.
    current = &assignment;
    Object* target = assignment.target;
    if (!target || !assignment.owner) return;
    ReadMember(target->DynamicType(), target, assignment.member, assignment.value);
    if (assignment.member == "layer") withOwnLayer.insert(target->Id());
}

void TemplateReader::Complete(SceneObject& object) {
    // Parents come first, so a layer passes down until an object that was given its own, which
    // then passes on that one. This needs withOwnLayer filled, hence every Assign done before.
    if (object.parent && !withOwnLayer.contains(object.Id())) object.layer = object.parent->layer;
    object.moved = true;
    for (Component* part : object.components) AfterLoad(*part);
    for (SceneObject* child : object.children) Complete(*child);
}

Object* TemplateReader::FindInTree(std::string_view path, std::string_view className) {
    // "lamp:Light" asks lamp for its Light; without a colon the wanted class is asked for. A class
    // named in the path may not fit the member, so the result is checked against className.
    size_t colon = path.find(':');
    SceneObject* object =
        TreePath::Walk(path.starts_with('.') ? current->owner : current->fileRoot, path.substr(0, colon));
    Object* found = object ? object->As(colon == path.npos ? className : path.substr(colon + 1)) : nullptr;
    return found && found->DynamicType().IsA(className) ? found : nullptr;
}

}
