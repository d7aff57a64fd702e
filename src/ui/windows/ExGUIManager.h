#pragma once

#include "ui/windows/EntityWindowBase.h"

namespace ExGUIManager {

// Opens the registered window of that class for the entity; one that is no EntityWindowBase opens plainly. Gives the
// window also when it refused, and null when there is none.
WindowBase* OpenWindow(const TypeInfo& type, EntityBase* entity);
template <class Window> Window* OpenWindow(EntityBase* entity) {
    return static_cast<Window*>(OpenWindow(Window::StaticType(), entity));
}

// Whether it opened.
bool OpenFor(WindowBase& window, EntityBase* entity);

}
