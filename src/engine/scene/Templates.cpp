/*
 * Builds a template's tree from its data at the first request, keeps it by name, and copies it for
 * whoever wants a running one. Instantiate relies on Find for the original, so both share the one
 * map.
 */
#include "engine/scene/Templates.h"

#include "engine/scene/TemplateReader.h"
#include "engine/system/DataFiles.h"
#include "engine/system/Log.h"

namespace Engine::Templates {

static NameMap<Ref<SceneObject>> known;

SceneObject* Find(std::string_view name) {
    // An entry whose reference has become null counts as unknown, and the template is read again.
    if (auto found = known.find(name); found != known.end() && found->second) return found->second;
    std::string path = TemplateReader::PathOf(name);
    JsonValue json = DataFiles::Exists(path) ? DataFiles::Read(path) : JsonValue();
    if (json.IsNull()) return nullptr;

    // Known before it is read, so that templates may name each other.
    SceneObject& root = TemplateReader::CreateRoot(name.substr(name.rfind('/') + 1));
    known[std::string(name)] = &root;
    TemplateReader().Read(root, json);
    return &root;
}

SceneObject* Instantiate(std::string_view name, SceneObject* parent) {
    if (SceneObject* original = Find(name)) return &Engine::Instantiate(*original, parent);
    Log::Error(Format("There is no template \"{0}\"", name));
    return nullptr;
}

}
