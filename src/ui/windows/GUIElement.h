#pragma once

#include "engine/scene/Component.h"

class GUIElementBase : public Component {
    OBJECT(GUIElementBase, Component)
public:
    Event<> OnThisOpened, OnThisClosed;
};

// The registry of one kind of interface element: each class exists once, and is found by that alone.
template <class T> class GUIElement : public GUIElementBase {
public:
    using List = std::vector<Ref<T>>;

    // After the element's own event.
    static inline Event<T&> OnOpened, OnClosed;

    // Registers, initialises and wakes the elements at and below the parent. A frame later it hides those that have
    // not been opened.
    static RoutineHandle InitElements(Component& parent);
    // Until that has ended.
    static bool IsInitializing() { return isInitializing; }

    // In the order of their registration, and of their opening. An element that was destroyed reads as null.
    static const List& Existing() { return existing; }
    static const List& Opened() { return opened; }

    // The one of exactly that class. Get logs an error when there is none; Find is silent.
    static T* GetElement(const TypeInfo& type);
    static T* FindElement(const TypeInfo& type);
    template <class Element> static Element* GetElement() {
        return static_cast<Element*>(GetElement(Element::StaticType()));
    }
    template <class Element> static Element* FindElement() {
        return static_cast<Element*>(FindElement(Element::StaticType()));
    }

    bool IsOpened() const;

protected:
    // Before it wakes.
    virtual void Initialize() {}

    // Both tell whether the list changed.
    bool AddOpened();
    bool AddClosed();
    void CallOpened();
    void CallClosed();
    void MarkOpened() { AddOpened(), CallOpened(); }
    void MarkClosed() { AddClosed(), CallClosed(); }

private:
    static Routine Registration(Ref<SceneObject> root);
    static List RegisterBelow(SceneObject& root);
    T& Element() { return static_cast<T&>(*this); }

    static inline List existing, opened;
    static inline bool isInitializing = true;
};
