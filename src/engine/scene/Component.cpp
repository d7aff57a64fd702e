/*
 * Brings a component in line with its enabled flag and its object's state. SetEnabled, the object
 * and OnRelease all go through Refresh, which compares the wanted state with the one last reached
 * and calls the hooks in between. Routines depend on the object alone, so switching off just the
 * component leaves them running.
 */
#include "engine/scene/Component.h"

#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"

namespace Engine {

FIELDS(Component, enabled)

// Here, or every derived class would compile them.
Component::Component() = default;
Component::~Component() = default;

void Component::SetEnabled(bool value) {
    enabled = value;
    if (woken) Refresh();
}

// Every hook may switch, hide or destroy what it belongs to, so the state is asked anew after each.
void Component::Refresh() {
    if (!woken && object->IsActiveInScene() && !leaving) {
        woken = true;
        Call(&Component::OnWake);
    }
    if (!object->IsActiveInScene()) StopAllRoutines();
    if (running == IsActiveAndEnabled()) return;
    // Flipped before the hook runs, so a hook that switches the component again enters Refresh
    // anew and finds the difference.
    running = !running;
    if (running) FrameLoop::Enter(*this);
    else FrameLoop::Leave(*this);
    Call(running ? &Component::OnEnable : &Component::OnDisable);
}

void Component::Call(void (Component::*hook)()) {
    Guarded(this, [&] { (this->*hook)(); });
}

void Component::OnRelease() {
    if (!object) return;
    // From here on it counts as inactive, so Refresh disables it if it was running and can't wake
    // it any more.
    leaving = true;
    StopAllRoutines();
    Refresh();
    if (woken) Call(&Component::OnDestroy);
    std::erase(object->components, this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!object->IsActiveInScene() || leaving) return {};
    return Routines::Start(*this, std::move(routine), routines);
}

void Component::StartRoutine(RoutineHandle& slot, Routine routine) {
    slot.Stop();
    if (object->IsActiveInScene() && !leaving) Routines::Start(*this, std::move(routine), routines, &slot);
}

void Component::StopAllRoutines() {
    // The member is emptied first, so the loop walks a list of its own.
    for (RoutineHandle& handle : std::exchange(routines, {})) handle.Stop();
}

static Routine After(float seconds, std::function<void()> action) {
    co_await Seconds(seconds);
    if (action) action();
}

RoutineHandle Component::CallTimeout(std::function<void()> action, float seconds) {
    return IsActiveAndEnabled() ? StartRoutine(After(seconds, std::move(action))) : RoutineHandle();
}

std::string Component::LogName() const {
    return object ? Format("{0} of {1}", Object::LogName(), object->LogName()) : Object::LogName();
}

}
