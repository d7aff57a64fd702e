#pragma once

#include "camera/InputRestrictions.h"

class EntityData;

// Helps the player find something on the map: windows close, an arrow points at it, the camera follows it and zooms
// in, the screen's edges darken, and it takes taps even while others don't. One show at a time; it ends with a tap, or
// when the camera stops following. The owner is the key of the arrow and the permission: the camera when null.
class ExShow {
public:
    // Of several, the one nearest to the middle of the screen.
    static void ShowObject(const Object* owner, const EntityData* kind);
    static void ShowObject(const Object* owner, const InputRestrictions::Getters& entities);
    static void ShowObject(const Object* owner, const InputRestrictions::Objects& objects);
    static void ShowObject(const Object* owner, IObjectGetter* entity);
    // A zero offset puts the arrow one unit above the object.
    static void ShowObject(const Object* owner, SceneObject* object, bool showVignette = true, Vector3 offset = {},
                           bool needGetBackZoom = true);
    static bool IsOn() { return active; }
    // Ends the show.
    static void ClickTarget();

private:
    static void PointAt(SceneObject& object, Vector3 offset);
    static void OnPressAnywhere(bool clicksEnabled);

    static inline bool active = false;
    static inline Ref<const Object> showOwner;
    static inline std::optional<float> zoomBeforeShow;
};
