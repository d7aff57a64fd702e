/*
 * Checks the camera's projection against numbers worked out by hand and against itself. The first
 * test measures steps of one unit on the screen, the second sends one point through WorldToScreen,
 * its inverse, a ray and the bare matrices.
 */
#include "engine/draw/Camera.h"
#include "engine/system/Screen.h"
#include "support/GameTest.h"

using CameraTest = GameTest;

TEST_F(CameraTest, ACellIsADiamondOf96By48) {
    Screen::SetSize({1600, 900});
    auto& camera = Build<Camera>(R"({"tag": "MainCamera", "parts": [{"is": "Camera", "orthographicSize": 6.6}]})");
    camera.GetObject().SetEuler({30, 45, 0});
    Vector3 origin = camera.WorldToScreen({0, 0, 0});
    // An orthographicSize of 6.6 is half the height, so a unit is 900 / 13.2 = 68.2 pixels. Turned
    // by 45 and tilted by 30 degrees, it goes 68.2 × 0.707 = 48.2 sideways and half of that up.
    EXPECT_LT(glm::distance(Vector2(camera.WorldToScreen({1, 0, 0}) - origin), {48, 24}), 0.3f);
    EXPECT_LT(glm::distance(Vector2(camera.WorldToScreen({0, 0, 1}) - origin), {-48, 24}), 0.3f);

    EXPECT_EQ(Camera::Main(), &camera);
    camera.SetEnabled(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(CameraTest, RaysPointsAndMatricesAgree) {
    Screen::SetSize({800, 600});
    auto& camera = Build<Camera>(R"({"position": [-7, 9, -6], "scale": 3, "parts": [{"is": "Camera"}]})");
    camera.GetObject().SetEuler({40, 45, 10});
    const Vector3 point(2, 0, -1);
    for (bool orthographic : {true, false}) {
        SCOPED_TRACE(orthographic);
        camera.orthographic = orthographic;
        Vector3 onScreen = camera.WorldToScreen(point);
        EXPECT_LT(glm::distance(camera.ScreenToWorld(onScreen), point), 1e-3f);
        Ray ray = camera.ScreenToRay(onScreen);
        // The point has y = 0, so the ray must meet the ground plane exactly there.
        EXPECT_LT(glm::distance(ray.At(ray.DistanceToPlane(AxisUp, {})), point), 1e-3f);
        Vector4 clip = camera.Projection() * camera.View() * Vector4(point, 1);
        // Clip space runs from -1 to 1; adding 1 and scaling by half the screen, 400 × 300, gives
        // pixels. The division by w matters in perspective.
        EXPECT_LT(glm::distance((Vector2(clip) / clip.w + 1.f) * Vector2(400, 300), Vector2(onScreen)), 0.01f);
    }
}
