/*
 * Runs a frame as a fixed series of turns, and keeps for each frame hook a list of the components
 * that have it. Enabling a component puts it on the waiting list until StartPending has started
 * it, and from then on straight into the hook lists. Disabling leaves a null in its places, which
 * CallAll squeezes out before its next walk. StartPending runs ahead of the hook turns, so that
 * what was enabled in between is started before it gets a turn.
 */
#include "engine/scene/FrameLoop.h"

#include "engine/scene/Scenes.h"
#include "engine/sound/Mixer.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "engine/web/WebRequest.h"

namespace Engine {

namespace {

// One that leaves makes a gap, so that the list can change while it is walked.
struct HookList {
    std::vector<Component*> components;
    bool hasGaps = false;
};
std::array<HookList, size_t(FrameHook::Count)> lists;
std::vector<Ref<Component>> unstarted;

void Raise(const Event<>& turn) {
    if (std::string failures = turn.CallSafe(); !failures.empty()) Log::Write(LogType::Exception, failures);
}

// Of a class without OBJECT nothing is known.
uint8_t HooksOf(const Component& component) {
    const TypeInfo& type = component.DynamicType();
    // When the type information belongs to a base class, its hook bits could miss an override, so
    // every bit is set and the component enters all lists.
    return *type.rtti == typeid(component) ? type.frameHooks : 0xFF;
}

}

void FrameLoop::Run(double seconds, Drawing drawing) {
    Clock::BeginFrame(seconds);
    Mixer::Advance(seconds);
    Log::DeliverLinesOfOtherThreads();
    Input::BeginFrame();
    StartPending();
    Raise(OnInput);
    // A frame may take no physics step or several, depending on the time gathered by the clock.
    while (Clock::NextPhysicsStepDue()) {
        CallAll<FrameHook::Physics, &Component::OnPhysics>();
        Routines::ResumeAfterPhysicsStep();
    }
    StartPending();
    CallAll<FrameHook::Frame, &Component::OnFrame>();
    WebRequest::PollAll();
    TaskLoop::Resume();
    Routines::ResumeInFrame();
    StartPending();
    CallAll<FrameHook::Animate, &Component::OnAnimate>();
    StartPending();
    CallAll<FrameHook::LateFrame, &Component::OnLateFrame>();
    Raise(OnLayout);
    if (drawing == Drawing::Yes) Raise(OnDraw);
    Routines::ResumeAtEndOfFrame();
    DestroyPending();
    FreeDestroyed();
}

void FrameLoop::Enter(Component& component) {
    if (!component.started) return unstarted.push_back(&component);
    uint8_t hooks = HooksOf(component);
    for (size_t hook = 0; hook < lists.size(); ++hook) {
        // Bit n stands for list n: a value of binary 101 enters lists 0 and 2.
        if (!(hooks >> hook & 1)) continue;
        lists[hook].components.push_back(&component);
        component.framePlaces[hook] = uint32_t(lists[hook].components.size());
    }
}

void FrameLoop::Leave(Component& component) {
    for (size_t hook = 0; hook < lists.size(); ++hook) {
        uint32_t place = std::exchange(component.framePlaces[hook], 0);
        if (!place) continue;
        lists[hook].components[place - 1] = nullptr;
        lists[hook].hasGaps = true;
    }
}

void FrameLoop::StartPending() {
    // By index and with the size read each time, since OnStart may enable more components, which
    // are then started in this same pass.
    for (size_t i = 0; i < unstarted.size(); ++i) {
        Component* component = unstarted[i];
        // One switched off before its start is dropped here unstarted, and queues again when it is
        // next enabled. One that was queued twice is started once.
        if (!component || !component->running || std::exchange(component->started, true)) continue;
        // It enters the lists before OnStart, so that Leave finds its places if OnStart switches
        // it off.
        Enter(*component);
        component->Call(&Component::OnStart);
    }
    unstarted.clear();
}

template <FrameHook Which, void (Component::*Hook)()> void FrameLoop::CallAll() {
    auto& [components, hasGaps] = lists[size_t(Which)];
    if (std::exchange(hasGaps, false)) {
        std::erase(components, nullptr);
        // Places count from 1, as 0 means not listed: when the second of three has left, the third
        // gets place 2.
        for (uint32_t i = 0; i < components.size(); ++i) components[i]->framePlaces[size_t(Which)] = i + 1;
    }
    // The count is fixed at the start, so a component that enters during the walk waits for the
    // next one.
    for (size_t i = 0, count = components.size(); i < count; ++i) {
        Component* component = components[i];
        try {
            if (component) (component->*Hook)();
        } catch (...) {
            LogFailure(component);
        }
    }
}

void FrameLoop::TellAll(const std::function<void(Component&)>& tell) {
    for (Component* component : Scenes::FindAll<Component>())
        if (!component->IsDestroyed() && component->woken) Guarded(component, [&] { tell(*component); });
    Preferences::Save();
}

void FrameLoop::Pause(bool paused) {
    Mixer::SetInBackground(paused);
    TellAll([&](Component& component) { component.OnApplicationPause(paused); });
}

void FrameLoop::Quit() { TellAll(&Component::OnApplicationQuit); }

}
