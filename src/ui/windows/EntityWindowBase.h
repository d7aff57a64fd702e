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
};
