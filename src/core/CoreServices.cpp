#include "core/CoreServices.h"

#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/scene/Scenes.h"

void CoreServices::Start() {
    Language::Init();
    SceneObject& host = SceneObject::Create("Core");
    Scenes::KeepAcrossScenes(host);
    // The clock comes first, so that what was put off sees this frame's time.
    host.AddComponent<Clocks>();
    host.AddComponent<Delay>();
}
