#include "presentation/behaviours/SceneAddLoader.h"

#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"

FIELDS(SceneAddLoader::LoadInfo, Name, IsAsync)
FIELDS(SceneAddLoader, Scenes)

static void LoadIfMissing(std::string_view name) {
    if (!Scenes::IsLoaded(name)) Scenes::Load(name, Scenes::Mode::Additive);
}

static Routine LoadInNextFrame(std::string name) {
    co_await NextFrame();
    LoadIfMissing(name);
}

void SceneAddLoader::OnWake() {
    for (const LoadInfo& scene : Scenes) {
        if (scene.IsAsync) StartRoutine(LoadInNextFrame(scene.Name));
        else LoadIfMissing(scene.Name);
    }
}
