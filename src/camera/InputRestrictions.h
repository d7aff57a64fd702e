#pragma once

#include "engine/object/Enum.h"
#include "engine/object/Event.h"

class IObjectGetter;
namespace Engine {
class SceneObject;
struct PointerEvent;
struct RaycastResult;
}

// What the player may do. Any number of callers block at once, each under its own key, and any of them may lift
// flags again or name objects that can still be touched. It outlives cameras, and is used through GameCamera.
class InputRestrictions {
public:
    enum class Restrictions {
        None = 0,
        Clicks = 1,  // only allowed objects of the world take taps
        Zoom = 2,
        Move = 4,
        UI = 8,     // only allowed objects of the interface, and what lies below them, take touches
        Show = 16,  // the game's own requests to show, follow and zoom
        Map = 7,
        Everything = 15,
        EveruthingAndShow = 31
    };

    using Objects = std::vector<Ref<SceneObject>>;
    using Getters = std::vector<Ref<IObjectGetter>>;
    // Asked anew at every recomputation while the caller lives, so they may read its members. Either may be empty.
    using ObjectSource = std::function<Objects()>;
    using GetterSource = std::function<Getters()>;

    // The caller's flags become the given ones.
    static void Block(const Object* caller, Restrictions flags);
    static void Unblock(const Object* caller) { Block(caller, Restrictions::None); }
    // Under the camera's own key; forced, every caller's flags go first.
    static void Block(Restrictions flags, bool forced = false);
    static void Unblock(bool forced = false);

    // Replaces the caller's permissions. A getter's object is allowed, whichever it is at the time.
    static void Allow(const Object* caller, Restrictions lifted, ObjectSource objects = {}, GetterSource getters = {});
    // This one object, for good.
    static void Allow(const Object* caller, Restrictions lifted, SceneObject& object);
    // A copy of a list would never see what is added later: hand over a function that gives the list.
    static void Allow(const Object* caller, Restrictions lifted, Objects objects) = delete;
    static void Allow(const Object* caller, Restrictions lifted, Getters getters) = delete;
    static void Disallow(const Object* caller) { Allow(caller, Restrictions::None); }

    static void UpdateRestrictions();
    // After what the caller's sources give has changed.
    static void UpdateRestrictions(const Object* caller);
    static inline Event<> OnUpdateRestrictions;

    static Restrictions GetRestrictions() { return currentRestrictions; }
    static bool IsRestricted(Restrictions anyOf);
    static Restrictions GetRestrictions(const Object* caller);
    static bool GotRestictions(const Object* caller) { return GetRestrictions(caller) != Restrictions::None; }
    static bool GotPermissions(const Object* caller);
    static bool ShowDisabled() { return IsRestricted(Restrictions::Show); }

    // Asks nobody, and redirects nothing.
    static bool IsClickAllowed(const SceneObject& target);
    // Whether a tap, or the start of a long press, may act on the target, which ClickTransfer may replace.
    static bool CheckClickAllowed(SceneObject*& target, bool isLongPress);
    // A subscriber redirects a tap by replacing the object, and cancels it by clearing it.
    using ClickTransfterDelegate = Event<SceneObject*&, bool /*isLongPress*/>;
    static inline ClickTransfterDelegate ClickTransfer;

    // Whether the restriction of the interface would keep touches from the object.
    static bool CheckUIClickBlocked(const SceneObject* object, bool checkDescendants);
    // Subscribers may remove or replace what a touch has hit on a canvas with a GraphicRaycasterRestricted.
    static inline Event<std::vector<RaycastResult>&, const PointerEvent&> ClickUITransfer;

private:
    static void DropDeadCallers();
    static void BlockUI(std::vector<RaycastResult>& results, const PointerEvent& pointer);

    static inline Restrictions currentRestrictions = Restrictions::None;
};

ENUM(InputRestrictions::Restrictions, None, Clicks, Zoom, Move, UI, Show, Map, Everything, EveruthingAndShow)
FLAGS(InputRestrictions::Restrictions)
