#include "app/Preview.h"

#include "engine/draw/Camera.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"

void Preview::Show(std::string_view templateName) {
    const SceneObject* original = Templates::Find(templateName);
    auto* camera = original ? original->GetComponentBelow<Camera>() : nullptr;
    if (!camera || camera->GetObject().Tag() != Camera::MainTag) Templates::Instantiate("preview/Camera");

    bool needsCanvas = original && original->GetComponent<Frame>() && !original->GetComponent<Canvas>();
    Templates::Instantiate(templateName, needsCanvas ? Templates::Instantiate("widgets/Screen") : nullptr);
    if (!EventSystem::Current()) SceneObject::Create("EventSystem").AddComponent<EventSystem>();
}
