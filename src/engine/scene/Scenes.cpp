#include "engine/scene/Scenes.h"

#include "engine/scene/TemplateReader.h"
#include "engine/system/Clock.h"
#include "engine/system/DataFiles.h"

namespace Engine {

static constexpr std::string_view lasting = "(lasting)", unnamed = "(unnamed)";
static Ref<SceneObject> activeTop;
static double loadTime;

bool Scenes::Load(std::string_view name, Mode mode) {
    JsonValue json = DataFiles::Read(Format("scenes/{0}.json", name));
    if (json.IsNull()) return false;

    auto* top = new SceneObject(name, nullptr);
    if (mode == Mode::Single) {
        for (SceneObject* other : std::vector(tops))
            if (other->Name() != lasting) Unload(other->Name());
        loadTime = Clock::Now();
    }
    tops.push_back(top);
    bool becomesActive = mode == Mode::Single || !activeTop;
    if (becomesActive) activeTop = top;
    TemplateReader().Read(*top, json);
    top->RefreshActive();
    if (becomesActive) Guarded(nullptr, OnActiveChanged);
    return true;
}

void Scenes::Unload(std::string_view name) {
    SceneObject* top = FindTop(name);
    DestroyNow(top);
    std::erase(tops, top);
}

void Scenes::UnloadAll() {
    while (!tops.empty()) Unload(tops.back()->Name());
}

bool Scenes::IsLoaded(std::string_view name) { return FindTop(name); }

void Scenes::SetActive(std::string_view name) {
    SceneObject* top = FindTop(name);
    if (!top || activeTop == top) return;
    activeTop = top;
    Guarded(nullptr, OnActiveChanged);
}

double Scenes::SecondsSinceLoad() { return Clock::Now() - loadTime; }

std::vector<SceneObject*> Scenes::Roots(std::string_view name) {
    SceneObject* top = FindTop(name);
    return top ? top->Children() : std::vector<SceneObject*>();
}

SceneObject* Scenes::FindObject(std::string_view path) {
    size_t slash = path.find('/');
    SceneObject* top = slash == path.npos ? nullptr : FindTop(path.substr(0, slash));
    return top ? top->FindChild(path.substr(slash + 1)) : nullptr;
}

SceneObject* Scenes::FindInAnyScene(std::string_view path) {
    for (auto top = tops.rbegin(); top != tops.rend(); ++top)
        if (SceneObject* found = (*top)->FindChild(path)) return found;
    return nullptr;
}

static SceneObject* FindTagged(std::span<SceneObject* const> objects, std::string_view tag) {
    for (SceneObject* object : objects) {
        if (!object->IsActiveInScene()) continue;
        if (object->Tag() == tag) return object;
        if (SceneObject* found = FindTagged(object->Children(), tag)) return found;
    }
    return nullptr;
}

SceneObject* Scenes::FindByTag(std::string_view tag) { return FindTagged(tops, tag); }

void Scenes::KeepAcrossScenes(SceneObject& object) {
    SceneObject* top = FindTop(lasting);
    object.SetParent(top ? top : &AddTop(lasting));
}

SceneObject& Scenes::ActiveTop() {
    if (!activeTop) {
        auto other =
            std::ranges::find_if(tops, [](SceneObject* top) { return top->Name() != lasting && !top->leaving; });
        activeTop = other != tops.end() ? *other : &AddTop(unnamed);
    }
    return *activeTop;
}

SceneObject& Scenes::AddTop(std::string_view name) {
    SceneObject* top = tops.emplace_back(new SceneObject(name, nullptr));
    top->SpreadActive();
    return *top;
}

SceneObject* Scenes::FindTop(std::string_view name) {
    auto found = std::ranges::find(tops, name, &SceneObject::Name);
    return found == tops.end() ? nullptr : *found;
}

}
