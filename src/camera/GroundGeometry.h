#pragma once

#include "core/IObjectGetter.h"
#include "core/IPositionDefine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Spawned.h"

class ISizeDefine;
namespace Engine {
class Camera;
}

// Conversions between the screen and the ground, the plane y = 0, and searches around the point that the player
// looks at. Used through GameCamera, while there is one; a camera that isn't named is the world's.
class GroundGeometry {
public:
    static Camera* GetCamera();
    static Camera* GUICamera();

    static Vector3 PointViewport2World(Vector2 point, const Camera* camera = nullptr);
    static Vector3 PointScreen2World(Vector2 point, const Camera* camera = nullptr);
    // Under the finger.
    static Vector3 PointMouse();
    // In the middle of the screen.
    static Vector3 PointCamera();
    // The ground that a point covers, or is covered by.
    static Vector3 PointRaycast(Vector3 point, const Camera* camera = nullptr);
    // Also behind the ray's origin.
    static Vector3 PointRaycast(const Ray& ray);

    // In pixels, of the interface's objects and the world's alike; the finger's position for none.
    static Vector3 PointObject2Screen(const SceneObject* object);
    // A point of the world that is seen at that place of the screen, in front of everything on the ground.
    static Vector3 PointScreen2FakeGUI(Vector3 point);
    static Vector3 PointObject2FakeGUI(const SceneObject* object);

    // How much further along the ground lies what is seen behind that height, or behind half the object's.
    static Vector3 PointHeightOffset(float height) { return heightPerCell * height; }
    static Vector3 PointHeightOffset(const ISizeDefine* sized);
    static Vector3 PointFlattenHeight(Vector3 position);
    // The mean of the flattened positions; none when no object lives.
    static std::optional<Vector3> PointCenter(std::span<const Spawned<>> objects);

    // Of pointers or references to scene objects, IPositionDefine or IObjectGetter: the first of the nearest to
    // PointCamera, or null. A getter without an object is taken only when nothing else is left.
    template <class Range, class Condition> static auto* FindNearest(const Range& elements, Condition&& condition) {
        decltype(&**std::begin(elements)) nearest = nullptr;
        float least = 0;
        Vector3 centre = PointCamera();
        for (const auto& element : elements) {
            if (!element || !condition(*element)) continue;
            float distance = Distance(*element, centre);
            if (nearest && distance >= least) continue;
            nearest = &*element;
            least = distance;
        }
        return nearest;
    }
    template <class Range> static auto* FindNearest(const Range& elements) {
        return FindNearest(elements, [](const auto&) { return true; });
    }

    // The nearest first; what is gone comes last.
    template <class Range> static void SortByDistance(Range& elements, Vector3 centre = PointCamera()) {
        std::ranges::stable_sort(elements, {},
                                 [&](const auto& element) { return element ? Distance(*element, centre) : Nowhere; });
    }
    // -1 when the first is nearer, 1 when the second is, else 0.
    static int SortByDistance(const IPositionDefine& first, const IPositionDefine& second, Vector3 centre);

protected:
    // The direction of the view never changes afterwards.
    static void SetWorldCamera(Camera& camera);

private:
    static constexpr float Nowhere = std::numeric_limits<float>::infinity();

    template <class Element> static float Distance(Element& element, Vector3 centre) {
        if constexpr (std::is_base_of_v<IObjectGetter, Element> && !std::is_base_of_v<IPositionDefine, Element>) {
            const SceneObject* object = element.GetGameObject();
            return object ? Distance(*object, centre) : Nowhere;
        } else {
            return glm::distance(element.Position(), centre);
        }
    }

    static inline Ref<Camera> worldCamera, guiCamera;
    static inline Vector3 heightPerCell;
};
