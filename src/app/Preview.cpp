#include "app/Preview.h"

#include "engine/draw/Camera.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "state/player/Player.h"
#include "ui/windows/GUIManager.h"

void Preview::Show(std::string_view templateName) {
    const SceneObject* original = Templates::Find(templateName);
    auto* camera = original ? original->GetComponentBelow<Camera>() : nullptr;
    if (!camera || camera->GetObject().Tag() != Camera::MainTag) Templates::Instantiate("preview/Camera");

    bool needsCanvas = original && original->GetComponent<Frame>() && !original->GetComponent<Canvas>();
    Templates::Instantiate(templateName, needsCanvas ? Templates::Instantiate("widgets/Screen") : nullptr);
    if (!EventSystem::Current()) SceneObject::Create("EventSystem").AddComponent<EventSystem>();
}

static Routine OpenWhenReady(const TypeInfo* type) {
    while (GUIManager::IsInitializing() || !Player::Current() || !Player::Current()->Loaded()) co_await NextFrame();
    if (WindowBase* window = GUIManager::GetWindow(*type)) window->OpenForced();
}

void Preview::OpenWindow(std::string_view className) {
    const TypeInfo* type = Types::Find(className);
    if (!type) throw std::runtime_error(Format("There is no class {0}", className));
    Delay::Coroutine(OpenWhenReady(type));
}
