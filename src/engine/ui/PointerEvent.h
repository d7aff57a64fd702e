#pragma once

#include "engine/scene/Component.h"

namespace Engine {

class Raycaster;

struct RaycastResult {
    Ref<SceneObject> object;
    Ref<Raycaster> raycaster;
    // Who lies on top: the later camera, then the higher order, then the nearer, then what is drawn later.
    float cameraDepth = 0;
    int order = 0;
    float distance = 0;
    uint64_t canvasAge = 0;
    int depth = 0;
};

// One finger, from its press to its release. Positions are pixels from the lower left corner.
struct PointerEvent {
    int finger = 0;
    Vector2 position, delta, pressPosition;
    // The topmost object under the finger: when it came down, and now.
    Ref<SceneObject> pressHit, hit;
    // Who was told of the press (or else waits for the click), and who gets the drag.
    Ref<SceneObject> pressed, dragged;
    bool dragging = false;
    // A handler may take it back.
    bool eligibleForClick = false;
    // Nobody ever told of its release, which ends here: what it was doing isn't decided.
    bool isLost = false;
};

// An event goes to the nearest object at or above the hit one that has a running handler for it, and there to all
// of them.
class IPressHandler {
public:
    virtual void OnPointerDown(PointerEvent&) {}
    // Also when something else begins to be dragged.
    virtual void OnPointerUp(PointerEvent&) {}

protected:
    ~IPressHandler() = default;
};

class IClickHandler {
public:
    virtual void OnPointerClick(PointerEvent&) = 0;

protected:
    ~IClickHandler() = default;
};

// What is being dragged doesn't hide what lies under it. A finger that lifts leaves, after its other events.
class IHoverHandler {
public:
    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerLeave(PointerEvent&) {}

protected:
    ~IHoverHandler() = default;
};

// What is hidden in the middle of its drag hears no more of it.
class IDragHandler {
public:
    // The finger came down; a drag may follow.
    virtual void OnDragPossible(PointerEvent&) {}
    virtual void OnDragBegin(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) = 0;
    virtual void OnDragEnd(PointerEvent&) {}

protected:
    ~IDragHandler() = default;
};

class IWheelHandler {
public:
    virtual void OnWheel(float notches) = 0;

protected:
    ~IWheelHandler() = default;
};

// The same way of sending serves the game's own interfaces.
namespace Handlers {

template <class Handler> Handler* Running(Component& component) {
    return component.IsActiveAndEnabled() ? dynamic_cast<Handler*>(&component) : nullptr;
}

// The nearest object at or above that has a running handler.
template <class Handler> SceneObject* Find(SceneObject* object) {
    for (; object; object = object->Parent())
        for (Component* component : object->Components())
            if (Running<Handler>(*component)) return object;
    return nullptr;
}

// To those on the object that run when their turn comes. One that fails is logged.
template <class Handler, class Call> void Send(SceneObject* object, Call&& call) {
    if (!object) return;
    std::array<Ref<Component>, 16> handlers;
    size_t count = 0;
    for (Component* component : object->Components())
        if (Running<Handler>(*component)) handlers.at(count++) = component;
    for (Component* component : std::span(handlers).first(count))
        if (Handler* handler = component ? Running<Handler>(*component) : nullptr)
            Guarded(component, [&] { call(*handler); });
}

// Gives the object that had the handlers.
template <class Handler, class Call> SceneObject* SendUp(SceneObject* from, Call&& call) {
    SceneObject* object = Find<Handler>(from);
    Send<Handler>(object, call);
    return object;
}

}

}
