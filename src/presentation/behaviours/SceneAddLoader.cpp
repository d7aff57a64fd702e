/*
 * On waking, loads the listed scenes: the plain ones within OnWake, then the async ones in a
 * routine that awaits each.
 */
#include "presentation/behaviours/SceneAddLoader.h"

#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"

FIELDS(SceneAddLoader::LoadInfo, Name, IsAsync)
FIELDS(SceneAddLoader, Scenes)

void SceneAddLoader::OnWake() {
    for (const LoadInfo& scene : Scenes)
        if (!scene.IsAsync && !Scenes::IsLoaded(scene.Name)) Scenes::Load(scene.Name, Scenes::Mode::Additive);
    StartRoutine(LoadLater());
}

// One after the other, so that they wake in the list's order.
Routine SceneAddLoader::LoadLater() {
    for (const LoadInfo& scene : Scenes) {
        if (!scene.IsAsync) continue;
        co_await NextFrame();
        // Checked after the wait, since something else may have loaded the scene by then.
        if (!Scenes::IsLoaded(scene.Name)) co_await Scenes::LoadOverFrames(scene.Name, Scenes::Mode::Additive);
    }
}
