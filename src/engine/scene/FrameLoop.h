#pragma once

#include "engine/object/Event.h"
#include "engine/object/Type.h"

namespace Engine {

// One frame: touches, physics steps, OnFrame, web requests, tasks, routines, OnAnimate, OnLateFrame, layout, drawing,
// routines that wait for its end, and last the destruction that was asked for.
class FrameLoop {
public:
    enum class Drawing { No, Yes };
    static void Run(double seconds, Drawing drawing = Drawing::No);

    // The turns of the engine's own services. Each subscriber is guarded.
    static inline Event<> OnInput, OnLayout, OnDraw;

    // Reach every component that has woken on an active object; the preferences are saved afterwards.
    static void Pause(bool paused);
    static void Quit();

private:
    friend class Component;
    static void Enter(Component& component);
    static void Leave(Component& component);
    static void StartPending();
    template <FrameHook Which, void (Component::*Hook)()> static void CallAll();
    static void TellAll(const std::function<void(Component&)>& tell);
};

}
