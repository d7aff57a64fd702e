#pragma once

#include "camera/GameCamera.h"
#include "engine/draw/Camera.h"
#include "engine/system/Input.h"
#include "support/GameTest.h"
#include "support/WorldTouches.h"

using Restrictions = GameCamera::Restrictions;
using testing::ElementsAre;
using testing::IsEmpty;

MATCHER_P2(IsNear, point, tolerance, "") {
    *result_listener << Format("at ({0}, {1}, {2})", arg.x, arg.y, arg.z);
    return glm::distance(arg, point) <= tolerance;
}
inline auto IsAt(Vector3 point, float tolerance = 0.01f) { return IsNear(point, tolerance); }

// A camera with plain numbers, at rest over the origin, and a record of its events.
class CameraTest : public GameTest {
protected:
    void SetUp() override { Start(); }
    // The members are laid over the camera's.
    void Start(std::string_view members = "", std::string_view moreInScene = "");

    static GameCamera& Cam() { return *GameCamera::Instance(); }
    static Vector3 Centre() { return GameCamera::PointViewport2World({0.5f, 0.5f}); }
    static SceneObject& Thing(Vector3 position = {});
    // What was raised since the last call.
    static std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    // Whether a tap and a drag reach the world.
    static bool PlayerHasControl();

    static inline std::vector<std::string> heard;
};
