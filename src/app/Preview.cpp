/*
 * Brings up one template, or one window of the running game, for somebody to look at. Show works
 * at once and adds what the template lacks to be seen and touched: a camera, a canvas, an event
 * system. OpenWindow only checks the class and leaves the rest to a routine that waits for the
 * windows and the player.
 */
#include "app/Preview.h"

#include "engine/draw/Camera.h"
#include "engine/scene/Templates.h"
#include "engine/system/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/Player.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/GUIManager.h"
#include "world/links/EntityGUIManager.h"

void Preview::Show(std::string_view templateName) {
    const SceneObject* original = Templates::Find(templateName);
    auto* camera = original ? original->GetComponentBelow<Camera>() : nullptr;
    // A template that brings its own main camera keeps it; one with another camera, or none, gets
    // the preview's.
    if (!camera || camera->GetObject().Tag() != Camera::MainTag) Templates::Instantiate("preview/Camera");

    // A frame without a canvas of its own is put below a ready one; things of the world stand
    // alone.
    bool needsCanvas = original && original->GetComponent<Frame>() && !original->GetComponent<Canvas>();
    Templates::Instantiate(templateName, needsCanvas ? Templates::Instantiate("widgets/Screen") : nullptr);
    if (!EventSystem::Current()) SceneObject::Create("EventSystem").AddComponent<EventSystem>();
}

// For the first thing on the farm that it takes. Some are opened by things that don't name them as their window.
static bool OpenForAnything(EntityWindowBase& window) {
    auto isItsWindow = [&](const EntityBase& entity) { return EntityGUIManager::WindowOf(entity) == &window; };
    auto things = PlayerEntities::Current()->GetEntities(isItsWindow).ToVector();
    if (things.empty()) things = PlayerEntities::Current()->GetEntities().ToVector();
    // Stops at the first thing for which the window opens, so the rest aren't tried.
    return std::ranges::any_of(things, [&](EntityBase* thing) { return window.Open(thing); });
}

static Routine OpenWhenReady(const TypeInfo* type) {
    while (GUIManager::IsInitializing() || !Player::Current() || !Player::Current()->Loaded()) co_await NextFrame();
    WindowBase* window = GUIManager::GetWindow(*type);
    auto* entityWindow = dynamic_cast<EntityWindowBase*>(window);
    // A window for entities can't be opened without one, so failing to find any is logged; other
    // windows are forced open.
    if (entityWindow && !OpenForAnything(*entityWindow))
        Log::Error(Format("Nothing on this farm opens {0} now; try --town", type->name));
    else if (window && !entityWindow) window->OpenForced();
}

void Preview::OpenWindow(std::string_view className) {
    const TypeInfo* type = Types::Find(className);
    // Checked here, so that a wrong name throws to the caller instead of turning up frames later
    // in the routine.
    if (!type) throw std::runtime_error(Format("There is no class {0}", className));
    Delay::Coroutine(OpenWhenReady(type));
}
