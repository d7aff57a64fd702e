/*
 * Checks conversions between screen, interface and world coordinates, and the choice of image
 * materials. Points are sent through one or two spaces and back, so an error in either direction
 * shows as a shifted place on the screen.
 */
#include "engine/draw/Material.h"
#include "engine/system/Screen.h"
#include "engine/ui/Image.h"
#include "presentation/switching/Materials.h"
#include "support/WorldTouches.h"
#include "ui/WindowSamples.h"

using enum CoordSpace;

using CoordSpaces = WindowsTest;

static void ExpectNear(Vector2 a, Vector2 b) { EXPECT_LT(glm::distance(a, b), 0.1f) << a.x << ", " << a.y; }

TEST_F(CoordSpaces, APointKeepsItsPlaceOnTheScreenInEverySpace) {
    Start();
    Screen::SetSize({800, 450});
    const Vector3 point(600, 100, 0);
    // The middle of this screen is (400, 225), so the point is 200 right and 125 below it. At half
    // the usual size each pixel counts as two units, which gives (400, -250).
    ExpectNear(GUIManager::PositionConvert(point, ScreenSpace, UISpaceLocal), {400, -250});
    for (CoordSpace first : {UISpace, WorldSpace, UISpaceLocal})
        for (CoordSpace second : {UISpace, WorldSpace, UISpaceLocal}) {
            Vector3 moved =
                GUIManager::PositionConvert(GUIManager::PositionConvert(point, ScreenSpace, first), first, second);
            ExpectNear(GUIManager::PositionConvert(moved, second, ScreenSpace), point);
        }
}

TEST_F(CoordSpaces, AnObjectIsSeenByItsOwnCameraAndNoObjectIsTheFinger) {
    Start();
    SceneObject& tree = Build(R"({ "position": [3, 0, 1] })");
    ExpectNear(GUIManager::PositionConvert(&tree, ScreenSpace), WorldTouches::ScreenPoint({3, 0, 1}));
    ExpectNear(GUIManager::PositionConvert(&high->GetObject(), ScreenSpace), {800, 450});
    Tap({900, 400});
    // Without an object the place of the last tap is taken: (900, 400) is 100 right of and 50
    // below the middle at (800, 450).
    ExpectNear(GUIManager::PositionConvert(nullptr, UISpaceLocal), {100, -50});
}

TEST_F(CoordSpaces, APositionFollowsItsTargetAndOutlivesIt) {
    SceneObject& cart = Build("{}");
    GUIManager::MultispacePosition position(&cart);
    cart.SetPosition({1, 2, 3});
    // This reading comes before the object is destroyed; afterwards the same position must still
    // be given.
    EXPECT_EQ(position.GetPosition(), Vector3(1, 2, 3));
    DestroyNow(&cart);
    EXPECT_EQ(position.GetPosition(), Vector3(1, 2, 3));
}

TEST_F(CoordSpaces, ImagesStayInTheirFamilyOfMaterials) {
    using enum MaterialType;
    // The empty entry in the middle has to be passed over without stopping the change of the third
    // image.
    const Ref<Image> images[] = {&Build<Image>(R"({ "image": {} })"), nullptr,
                                 &Build<Image>(R"({ "image": { "material": "UIPostDraw" } })")};
    for (auto [mode, plain, post] : {std::tuple(SpriteMode::Grayscale, Grayscale, GrayscalePost),
                                     std::tuple(SpriteMode::Additive, UIAdditive, UIPostDrawAdditive),
                                     std::tuple(SpriteMode::Normal, UINormal, UIPostDraw)}) {
        GUIManager::ToggleSpriteMode(images, mode);
        EXPECT_EQ(&images[0]->GetMaterial(), Materials::Get(plain));
        EXPECT_EQ(&images[2]->GetMaterial(), Materials::Get(post));
    }
}
