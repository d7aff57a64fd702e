#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

// A part of a scene object. A hook that throws is logged, and everything else goes on.
class Component : public Object {
    OBJECT(Component, Object)
public:
    Component();
    ~Component() override;

    SceneObject& GetObject() const { return *object; }
    template <class T> T* GetComponent() const { return object->GetComponent<T>(); }

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const { return enabled && object->IsActiveInScene() && !leaving; }

    // Runs it up to its first wait. It ends when the object is hidden or the component destroyed, not when the
    // component is only switched off. On a hidden object nothing starts.
    RoutineHandle StartRoutine(Routine routine);
    // Stops the one that the slot holds, and keeps the new one there.
    void StartRoutine(RoutineHandle& slot, Routine routine);
    void StopAllRoutines();
    // After a time (0: a frame), as a routine of this component; nothing while that is not active and enabled.
    RoutineHandle CallTimeout(std::function<void()> action, float seconds = 0);

    std::string LogName() const override;

    // Once, when the object first becomes active, a parent before its children; also when switched off.
    virtual void OnWake() {}
    virtual void OnEnable() {}
    // Once, before its first frame, when everything around it has woken.
    virtual void OnStart() {}
    virtual void OnPhysics() {}
    virtual void OnFrame() {}
    // The turn of animators, particles and timelines: after routines, before OnLateFrame.
    virtual void OnAnimate() {}
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    // Only for what has woken.
    virtual void OnDestroy() {}

    // These four reach components that have woken, on active objects.
    virtual void OnParentChanged() {}    // its own, or one further up
    virtual void OnChildrenChanged() {}  // one of its own came, went or changed its place
    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationQuit() {}

    // A clip has written a member directly, past its setter: what was computed from it is stale.
    virtual void OnMemberAnimated() {}

private:
    friend class FrameLoop;
    friend class SceneObject;

    // Calls whichever hooks bring it in line with its flag and its object's.
    void Refresh();
    void Call(void (Component::*hook)());
    void OnRelease() final;

    SceneObject* object = nullptr;
    std::vector<RoutineHandle> routines;
    std::array<uint32_t, size_t(FrameHook::Count)> framePlaces{};  // in the frame's lists, from 1
    bool enabled = true, woken = false, running = false, started = false, leaving = false;
};

// A copy of the component's whole object, and in it the component's own copy.
template <std::derived_from<Component> T, class... Where> T& Instantiate(const T& original, Where... where) {
    return static_cast<T&>(Instantiate(original.GetObject(), where...).Counterpart(original));
}
template <std::derived_from<Component> T> T& InstantiateInactive(const T& original, SceneObject* parent = nullptr) {
    return static_cast<T&>(InstantiateInactive(original.GetObject(), parent).Counterpart(original));
}

template <class T> T* SceneObject::GetComponent() const {
    for (Component* component : components)
        if (T* found = dynamic_cast<T*>(component)) return found;
    return nullptr;
}

template <class T> std::vector<T*> SceneObject::GetComponents() const {
    std::vector<T*> found;
    for (Component* component : components)
        if (T* fitting = dynamic_cast<T*>(component)) found.push_back(fitting);
    return found;
}

template <class T> T* SceneObject::GetComponentBelow(bool includeInactive) const {
    if (T* own = GetComponent<T>()) return own;
    for (SceneObject* child : children)
        if (T* found = includeInactive || child->active ? child->GetComponentBelow<T>(includeInactive) : nullptr)
            return found;
    return nullptr;
}

template <class T> void SceneObject::GatherBelow(std::vector<T*>& found, bool includeInactive) const {
    for (Component* component : components)
        if (T* fitting = dynamic_cast<T*>(component)) found.push_back(fitting);
    for (SceneObject* child : children)
        if (includeInactive || child->active) child->GatherBelow(found, includeInactive);
}

template <class T> T* SceneObject::GetComponentAbove() const {
    for (const SceneObject* object = this; object; object = object->parent)
        if (T* found = object->GetComponent<T>()) return found;
    return nullptr;
}

}
