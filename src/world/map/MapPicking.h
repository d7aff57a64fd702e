#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/scene/Spawned.h"

// What lies under the finger: colliders on the layers of LayersManager, and the map objects that cover or hide the
// ground there. Used through Map, while there is one and a camera. A depth counts the elements of that cell.
class MapPicking {
public:
    static Ray PointerRay();

    // The nearest clicker, else the nearest clickable or area, else the map object.
    static SceneObject* GetScreenPointObject(int depth = 0) { return GetScreenPointObject(PointerRay(), depth); }
    static SceneObject* GetScreenPointObject(const Ray& ray, int depth);
    // Among clickers, or else clickables and areas: the nearest that the last press didn't pick, if there is another.
    static SceneObject* GetScreenPointCollider(const Ray& ray = PointerRay());
    static SceneObject* GetScreenPointMapObject(int depth = 0) { return GetScreenPointMapObject(PointerRay(), depth); }
    static SceneObject* GetScreenPointMapObject(const Ray& ray, int depth);
    // The clickables, then the map objects. The list is the caller's, so that asking in every frame allocates nothing.
    static void GetScreenPointObjects(std::vector<SceneObject*>& found, int depth = 0) {
        GetScreenPointObjects(found, PointerRay(), depth);
    }
    static void GetScreenPointObjects(std::vector<SceneObject*>& found, const Ray& ray, int depth);
    // A clickable below it counts too.
    static bool PointRayContainsObject(const SceneObject& object);

    // What a press picks: after a tap on the same spot, the next of what is stacked there; but the second of two quick
    // taps means the same as the first. While taps are restricted, what still takes them goes first.
    static SceneObject* GetScreenPointObjectAuto();

protected:
    static SceneObject* LastTarget() { return lastTarget; }
    // The same for a press while the camera flies, which then shows another spot there.
    static SceneObject* GetScreenPointObjectInFlight();
    // The press was a tap. Until its target has refused it, the next one there means what stands behind.
    static void NoteTap();
    static void ForgetTap() { lastTap.reset(); }
    // Another than the target may take the tap in its place.
    static void NoteTaker(SceneObject& taker) { lastTaker = &taker; }

    // Off, a collider is picked again and again, and what lies under it never.
    bool enableOrderedClicksForColliders = true;

private:
    static SceneObject* NextMapObject(const Ray& ray);
    static SceneObject* FirstAllowed();
    static bool IsSecondTap();
    static SceneObject* PickNext(bool isRepeated);
    static bool IsRepeatedTap();

    struct Tap {
        Vector3 ground;
        double time;
    };
    static inline std::optional<Tap> lastTap;
    static inline Spawned<> lastTarget, lastTaker;
    static inline int currentDepth = 0;
};
