#include "engine/scene/TemplateReader.h"

#include "engine/object/Assets.h"
#include "engine/scene/TreePath.h"
#include "engine/system/DataFiles.h"

namespace Engine {

namespace {

const TypeInfo* PartOfShortName(std::string name) {
    if (!name.empty()) name[0] = char(std::toupper(uint8_t(name[0])));
    const TypeInfo* type = Types::Find(name);
    return type && type->IsA(Component::StaticType()) ? type : nullptr;
}

}

std::string TemplateReader::PathOf(std::string_view templateName) { return Format("templates/{0}.json", templateName); }

SceneObject& TemplateReader::CreateRoot(std::string_view name) {
    static Ref<SceneObject> top;
    if (!top) {
        top = new SceneObject("(templates)", nullptr);
        Assets::Keep(Owned<Object>(top.Get()));
    }
    return *new SceneObject(name, top);
}

void TemplateReader::Read(SceneObject& root, const JsonValue& json) {
    Build(root, json, root);
    for (const Assignment& assignment : assignments) {
        current = &assignment;
        Object* target = assignment.target;
        if (!target || !assignment.owner) continue;
        ReadMember(target->DynamicType(), target, assignment.member, assignment.value);
        if (assignment.member == "layer") withOwnLayer.insert(target->Id());
    }
    Complete(root);
    Finish();
}

void TemplateReader::Build(SceneObject& object, const JsonValue& json, SceneObject& fileRoot) {
    if (!Expect(json.IsObject(), json, "an object")) return;
    auto list = [&](std::string_view key) {
        Expect(json[key].IsArray() || json[key].IsNull(), json[key], "a list");
        return json[key].AsArray();
    };
    if (!json["use"].IsNull()) Use(object, json["use"]);
    for (const JsonValue& path : list("remove")) Remove(object, path);

    std::vector<Component*> inheritedParts = object.components;
    const std::vector<SceneObject*> inheritedChildren = object.children;
    for (const auto& [key, value] : json.AsObject()) {
        if (key == "use" || key == "remove" || key == "name" || key == "children" || key == "set") continue;
        if (key == "parts") {
            for (const JsonValue& part : list(key))
                if (const TypeInfo* type = ReadClass(part, "Component"))
                    AddPart(object, *type, part, fileRoot, inheritedParts);
        } else if (const TypeInfo* type = SceneObject::StaticType().FindField(key) ? nullptr : PartOfShortName(key)) {
            if (Expect(value.IsObject(), value, "a part's members"))
                AddPart(object, *type, value, fileRoot, inheritedParts);
        } else {
            assignments.push_back({&object, &object, &fileRoot, key, value});
        }
    }
    for (const JsonValue& child : list("children")) AddChild(object, child, fileRoot, inheritedChildren);
    Expect(json["set"].IsObject() || json["set"].IsNull(), json["set"], "an object");
    for (const auto& [key, value] : json["set"].AsObject()) Set(object, key, value, fileRoot);
}

void TemplateReader::Use(SceneObject& object, const JsonValue& name) {
    std::string path = PathOf(name.AsText());
    if (!DataFiles::Exists(path)) return Error(name, Format("there is no template {0}", name.ToJson()));
    if (std::ranges::count(inUse, path)) return Error(name, Format("the template {0} builds on itself", name.ToJson()));
    inUse.push_back(path);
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
    auto earlier = std::ranges::find_if(inherited, [&](Component* part) { return part->DynamicType().IsA(type); });
    Component* part = earlier != inherited.end() ? *earlier : object.AddComponent(type);
    if (!part) return Error(json, Format("{0} can't be made", type.name));

    if (earlier == inherited.end()) {
        earlier = std::ranges::find_if(inherited, [&](Component* base) { return type.IsA(base->DynamicType()); });
        if (earlier != inherited.end()) {
            for (Assignment& assignment : assignments)
                if (assignment.target == *earlier) assignment.target = part;
            std::iter_swap(std::ranges::find(object.components, *earlier), object.components.end() - 1);
            DestroyNow(*earlier);
        }
    }
    if (earlier != inherited.end()) inherited.erase(earlier);
    for (const auto& [member, value] : json.AsObject())
        if (member != "is") assignments.push_back({part, &object, &fileRoot, member, value});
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
        child = new SceneObject(name.empty() ? used.substr(used.rfind('/') + 1) : name, &object);
    }
    Build(*child, json, fileRoot);
}

void TemplateReader::Set(SceneObject& object, std::string_view key, const JsonValue& value, SceneObject& fileRoot) {
    size_t dot = key.rfind('.');
    auto [owner, target] = dot == key.npos ? TreePath::Addressed() : TreePath::Address(object, key.substr(0, dot));
    if (target) assignments.push_back({target, owner, &fileRoot, std::string(key.substr(dot + 1)), value});
    else Error(value, Format("\"{0}\" leads to nothing", key));
}

void TemplateReader::Complete(SceneObject& object) {
    if (object.parent && !withOwnLayer.contains(object.Id())) object.layer = object.parent->layer;
    object.moved = true;
    for (Component* part : object.components) AfterLoad(*part);
    for (SceneObject* child : object.children) Complete(*child);
}

Object* TemplateReader::FindInTree(std::string_view path, std::string_view className) {
    size_t colon = path.find(':');
    SceneObject* object =
        TreePath::Walk(path.starts_with('.') ? current->owner : current->fileRoot, path.substr(0, colon));
    Object* found = object ? object->As(colon == path.npos ? className : path.substr(colon + 1)) : nullptr;
    return found && found->DynamicType().IsA(className) ? found : nullptr;
}

}
