#pragma once

#include "engine/anim/Easing.h"
#include "engine/scene/Spawned.h"

class FloatingElement;
class IObjectGetter;

// Arrows, hands and frames over widgets and things of the world. Each owner has one pointer, which its next replaces.
// Only the newest of all is drawn, but a hand keeps that place against arrows and frames; when it goes, each target
// draws the first of its own. Without a target, or in a scene without the pool "gui", showing only hides.
class FloatingGUI : public Component {
    OBJECT(FloatingGUI, Component)
public:
    // Any object, also one that is gone. None stands for the scene's FloatingGUI.
    class Owner {
    public:
        Owner(const Object* object) : id(object ? object->Id() : 0) {}
        template <class T> Owner(const Ref<T>& object) : id(object.Id()) {}

    private:
        friend class FloatingGUI;
        uint64_t Key() const { return id ? id : instance.Id(); }
        uint64_t id;
    };

    // Offsets are those of FloatingElement::TargetElement. With an entity, the hand's and the arrow's grow with its
    // size.
    static void HandBegin(Owner owner, SceneObject* target, EaseType easing = EaseType::Linear, Vector3 offset = {});
    // One more stop on the way of the owner's pointer; without one, a hand begins.
    static void HandAppend(Owner owner, SceneObject* target, EaseType easing = EaseType::Linear, Vector3 offset = {});
    static void HandAppend(Owner owner, const IObjectGetter* entity, EaseType easing = EaseType::Linear,
                           Vector3 offset = {});
    // Unturned it points down; the rotation is in degrees, against the clock.
    static void ArrowShow(Owner owner, SceneObject* target, Vector3 offset = {}, float rotation = 0);
    static void ArrowShow(Owner owner, const IObjectGetter* entity, Vector3 offset = {}, float rotation = 0);
    // The padding is left, bottom, right, top.
    static void FrameShow(Owner owner, SceneObject* target, Vector3 offset = {}, Vector4 padding = {},
                          float rotation = 0, bool arrowOn = true, bool handOn = false);
    static void FrameShow(Owner owner, const IObjectGetter* entity, Vector3 offset = {}, Vector4 padding = {},
                          float rotation = 0, bool arrowOn = true, bool handOn = false);
    static void Hide(Owner owner);

    static FloatingElement* Get(Owner owner);
    static bool DoesExists(Owner owner) { return Get(owner); }
    static SceneObject* GetTarget(Owner owner);

    // The arrows jump, for whoever has missed them.
    static void Beckon();

    // Singles one out; without an argument, none is any more.
    static void SetActive(Owner owner) { SetActive(Get(owner)); }
    static void SetActive(FloatingElement* pointer);
    static void SetActive();

    // The switch holds for the owner's later pointers too, until it is cleared.
    static void SetVisible(Owner owner, bool visible);
    static void ClearVisible(Owner owner) { visibility.erase(owner.Key()); }
    static bool IsVisible(Owner owner);

    // Hides the pointers whose targets are gone, and forgets those that went with their parents.
    static void CheckUnused();
    // The frame's turn, when the camera has moved and the widgets are laid out.
    static void FollowAll();

    void OnWake() override { instance = this; }
    void OnDestroy() override;

private:
    // The pointers that were shown for one target.
    struct Anchor {
        void Refresh() const;
        bool Holds(const FloatingElement* pointer) const;

        Ref<SceneObject> target;
        std::vector<Spawned<FloatingElement>> Items;
    };

    template <class Pointer> static Pointer* Replace(Owner owner, const SceneObject* target, std::string_view name);
    static void Register(Owner owner, FloatingElement& pointer);
    static void RefreshAnchors();

    static inline Ref<FloatingGUI> instance;
    static inline std::map<uint64_t, Spawned<FloatingElement>> spawns;
    static inline std::map<uint64_t, bool> visibility;
    static inline std::vector<Anchor> shown;
    static inline Spawned<FloatingElement> active;
};
