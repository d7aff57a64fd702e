/*
 * Keeps the static lists of registered and opened elements, and runs the routine that brings a new
 * set to life. Registration first enters the whole set, then initialises and activates it element
 * by element, and hides the unopened ones a frame later. Opening and closing change the list apart
 * from sending the events, so that a derived class can put its own steps in between.
 */
#include "ui/windows/GUIElement.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "ui/windows/WindowBase.h"

FIELDS(GUIElementBase)

template <class T> RoutineHandle GUIElement<T>::InitElements(Component& parent) {
    return parent.StartRoutine(Registration(&parent.GetObject()));
}

template <class T> Routine GUIElement<T>::Registration(Ref<SceneObject> root) {
    isInitializing = true;
    const List elements = RegisterBelow(*root);
    for (GUIElement* element : elements) {
        // The list holds references, so an element destroyed by an earlier one's start is skipped
        // here.
        if (!element) continue;
        Guarded(element, [&] { element->Initialize(); });
        element->GetObject().SetActive(true);
    }
    // The frame gives elements time to open themselves while waking; those stay active.
    co_await NextFrame();
    for (T* element : elements)
        if (element && !element->IsOpened()) element->GetObject().SetActive(false);
    isInitializing = false;
}

// All are known before the first one wakes, so that they can look for each other.
template <class T> auto GUIElement<T>::RegisterBelow(SceneObject& root) -> List {
    // The lists are static and outlive their elements, so dead entries go before a new set comes
    // in.
    std::erase(existing, nullptr);
    std::erase(opened, nullptr);
    List added;
    for (T* element : root.GetComponentsBelow<T>(true)) {
        const TypeInfo& type = element->DynamicType();
        // An element that is already registered itself falls through both branches: it is neither
        // added again nor hidden.
        if (T* first = FindElement(type); !first) {
            existing.push_back(element);
            added.push_back(element);
        } else if (first != element) {
            Log::Error(Format("GUI Element of type {0} exists already", type.name), element);
            element->GetObject().SetActive(false);
        }
    }
    return added;
}

// Compares exact types, so a derived class doesn't answer for its base.
template <class T> T* GUIElement<T>::FindElement(const TypeInfo& type) {
    for (T* element : existing)
        if (element && &element->DynamicType() == &type) return element;
    return nullptr;
}

template <class T> T* GUIElement<T>::GetElement(const TypeInfo& type) {
    T* element = FindElement(type);
    if (!element) Log::Error(Format("GUI Element of type {0} not found!", type.name));
    return element;
}

template <class T> bool GUIElement<T>::IsOpened() const {
    return std::ranges::find(opened, Id(), &Ref<T>::Id) != opened.end();
}

// A second opening leaves the list alone, so an element keeps its place in the opening order.
template <class T> bool GUIElement<T>::AddOpened() {
    if (IsOpened()) return false;
    opened.push_back(&Element());
    return true;
}

template <class T> bool GUIElement<T>::AddClosed() {
    return std::erase_if(opened, [this](const Ref<T>& element) { return element.Id() == Id(); }) > 0;
}

template <class T> void GUIElement<T>::CallOpened() {
    OnThisOpened();
    OnOpened(Element());
}

template <class T> void GUIElement<T>::CallClosed() {
    OnThisClosed();
    OnClosed(Element());
}

// The member templates are defined in this source file, so each kind of element needs its own
// instantiation here.
template class GUIElement<WindowBase>;
