#pragma once

#include "core/SpriteMode.h"
#include "engine/object/Ref.h"
#include "engine/scene/Layer.h"

namespace Engine {
class Image;
class SceneObject;
}

enum class CoordSpace : int32_t {
    UISpace,      // the world as the interface's camera sees it
    WorldSpace,   // the world as the main camera sees it
    ScreenSpace,  // pixels
    UISpaceLocal  // inside the interface's root frame
};
ENUM(CoordSpace, UISpace, WorldSpace, ScreenSpace, UISpaceLocal)

// For what moves between the world and the interface. Reached as GUIManager::PositionConvert and so on.
class GUISpaces {
public:
    // A point that follows an object, and stays where that was last asked for once it is gone.
    class MultispacePosition {
    public:
        explicit MultispacePosition(const SceneObject* target = nullptr);
        MultispacePosition(const SceneObject* target, CoordSpace sourceSpace);
        MultispacePosition(Vector3 position, CoordSpace sourceSpace);

        Vector3 GetPosition(CoordSpace targetSpace = CoordSpace::WorldSpace);

    private:
        CoordSpace sourceSpace;
        Ref<const SceneObject> target;
        Vector3 lastPosition;
    };

    static constexpr Layer UILayer = Layer::UI;

    // No object stands for the finger, which is on the screen.
    static CoordSpace GetSpace(const SceneObject* object);
    static Vector3 PositionConvert(const SceneObject* object, CoordSpace target);
    // By way of the screen. A step for which there is no camera leaves the point as it is.
    static Vector3 PositionConvert(Vector3 point, CoordSpace source, CoordSpace target);

    // Those that are drawn above the windows stay so.
    static void ToggleSpriteMode(std::span<const Ref<Image>> images, SpriteMode mode);
};
