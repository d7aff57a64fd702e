/*
 * Loads, unloads and searches scenes, each a tree under a hidden top that bears the scene's name.
 * Load and LoadOverFrames build the tree under a top that isn't in tops yet, so no search here
 * finds it half read, then pass it to Enter, which lists and wakes it. Objects without a parent go
 * under activeTop; when that is null, ActiveTop picks or makes another.
 */
#include "engine/scene/Scenes.h"

#include "engine/scene/TemplateReader.h"
#include "engine/system/Clock.h"
#include "engine/system/DataFiles.h"

namespace Engine {

static constexpr std::string_view lasting = "(lasting)", unnamed = "(unnamed)";
static Ref<SceneObject> activeTop;
static double loadTime;

static JsonValue ReadSceneFile(std::string_view name) { return DataFiles::Read(Format("scenes/{0}.json", name)); }

// False once all is read. A share fills nearly two frames of the display, so that little time goes into waiting for it.
// A manual clock stands still within a frame, and the progress measures the share instead.
static bool ReadFramesShare(Routine& steps, const TemplateReader& reader) {
    constexpr double seconds = 0.03, progress = 0.25;
    // Counts in shares, so the loop ends once this has grown by 1: after 0.03 s of real time or,
    // with a manual clock, a quarter of the progress, as from 0.1 to 0.35. When less is left, Step
    // ends it.
    auto measure = [&] { return Clock::IsManual() ? reader.Progress() / progress : Clock::RealNow() / seconds; };
    for (double end = measure() + 1; measure() < end;)
        if (!steps.Step()) return false;
    return true;
}

bool Scenes::Load(std::string_view name, Mode mode) {
    JsonValue json = ReadSceneFile(name);
    if (json.IsNull()) return false;

    auto* top = new SceneObject(name, nullptr);
    TemplateReader reader;
    for (Routine steps = reader.ReadInSteps(*top, json); steps.Step();) {
    }
    Enter(*top, reader, mode);
    return true;
}

Routine Scenes::LoadOverFrames(std::string name, Mode mode, std::function<void(float)> onProgress) {
    JsonValue json = ReadSceneFile(name);
    if (json.IsNull()) co_return;

    // Owned until Enter takes it, so a routine stopped between frames takes the half-read tree
    // with it.
    Owned<SceneObject> top(new SceneObject(name, nullptr));
    TemplateReader reader;
    for (Routine steps = reader.ReadInSteps(*top, json); ReadFramesShare(steps, reader);) {
        if (onProgress) onProgress(reader.Progress());
        co_await NextFrame();
    }
    if (onProgress) onProgress(1);
    // Another load may have brought in this scene in the frames between: an additive one is then
    // dropped, a single one replaces it.
    if (mode == Mode::Single || !IsLoaded(name)) Enter(*top.Release(), reader, mode);
}

void Scenes::Enter(SceneObject& top, TemplateReader& reader, Mode mode) {
    if (mode == Mode::Single) {
        // A copy, since Unload erases from tops.
        for (SceneObject* other : std::vector(tops))
            if (other->Name() != lasting) Unload(other->Name());
        loadTime = Clock::Now();
    }
    // Listed, and where due made active, before anything wakes, so that hooks already find the
    // scene. Conclude precedes RefreshActive because layers and AfterLoad must be done by then.
    tops.push_back(&top);
    bool becomesActive = mode == Mode::Single || !activeTop;
    if (becomesActive) activeTop = &top;
    reader.Conclude(top);
    top.RefreshActive();
    if (becomesActive) Guarded(nullptr, OnActiveChanged);
}

void Scenes::Unload(std::string_view name) {
    // The name may be a view of the top's own string, as in Enter, so it isn't read after
    // DestroyNow.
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
        // Leaves out all that is below too, which can't be active either.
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
        // Unload takes a top off the list only after destroying it, so one that is leaving can
        // still be met here.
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
