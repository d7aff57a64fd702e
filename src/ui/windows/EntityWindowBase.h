#pragma once

#include "ui/windows/WindowBase.h"

class EntityBase;

// A window that is opened for one entity, as by a tap on it. A class that overrides Open takes the entity as its
// target, and then calls this one.
class EntityWindowBase : public WindowBase {
    OBJECT(EntityWindowBase, WindowBase)
public:
    using WindowBase::Open;
    virtual bool Open(EntityBase* /*entity*/) { return Open(); }

    // The registered window of that class; null when there is none.
    template <class Window> static Window* Open(EntityBase* entity) {
        Window* window = GetElement<Window>();
        if (window) static_cast<EntityWindowBase*>(window)->Open(entity);
        return window;
    }

protected:
    // For a window that shows one target: it closes first for another one, and forgets one that it didn't open for.
    template <class Target> bool OpenFor(Ref<Target>& shown, Target* target) {
        if (IsOpened() && shown != target) Close();
        if (IsOpened()) return false;
        shown = target;
        if (Open()) return true;
        shown = nullptr;
        return false;
    }
};
