/*
 * Finds shared objects by class and name, reads them from JSON files and owns them. Load remembers
 * objects by path in loaded, which only refers to them, while kept owns them until Clear.
 */
#include "engine/object/Assets.h"

#include "engine/object/DataReader.h"
#include "engine/scene/Templates.h"
#include "engine/system/DataFiles.h"

namespace Engine::Assets {

static std::vector<Owned<Object>> kept;
static NameMap<Ref<Object>> loaded;

Object* Find(std::string_view className, std::string_view name) {
    const TypeInfo* type = Types::Find(className);
    if (type && type->findAsset) {
        Object* asset = type->findAsset(name);
        return asset && asset->DynamicType().IsA(className) ? asset : nullptr;
    }
    SceneObject* root = Templates::Find(name);
    return root ? root->As(className) : nullptr;
}

Object* Load(std::string_view className, std::string_view folder, std::string_view name) {
    std::string path = Format("{0}/{1}.json", folder, name);
    // A file that gave no object is remembered as null, so it is not read again.
    if (auto known = loaded.find(path); known != loaded.end()) return known->second;
    if (!DataFiles::Exists(path)) return nullptr;

    DataReader reader;
    JsonValue json = DataFiles::Read(path);
    Object* object = json.IsNull() ? nullptr : reader.CreateObject(json, className);
    // Known before it is read, so that assets may name each other.
    loaded[path] = object;
    // Assets that name each other in a ring may meet one whose members are not all read yet.
    if (object) reader.ReadObject(Keep(Owned<Object>(object)), json);
    reader.Finish();
    return object;
}

Object& Keep(Owned<Object> object) { return *kept.emplace_back(std::move(object)); }

void Clear() {
    loaded.clear();
    // The list is already empty while its objects are destroyed.
    std::exchange(kept, {});
}

}
