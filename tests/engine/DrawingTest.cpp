/*
 * Draws small scenes into a window of 64 × 64 and reads single pixels back. Square places a sprite
 * in the middle unless told otherwise, while Sketch lets a test fill the Batch by hand. Middle
 * draws a frame before it reads; Pixel alone shows the last frame drawn, so a change needs a Draw
 * first. Beside the picture, the tests watch the cost: draw calls, rebuilt cameras, allocations
 * and the memory of the Sheet.
 */
#include "engine/draw/Drawing.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Sheet.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TextLayout.h"
#include "support/GameTest.h"

#include <GLES3/gl3.h>

namespace {

constexpr Color red(1, 0, 0), green(0, 1, 0), blue(0, 0, 1);

MATCHER_P(Is, color, color.ToText()) {
    *result_listener << arg.ToText();
    // The limit holds for all channels together and forgives rounding and blending, about 7 steps
    // of 255.
    return glm::distance(arg.Parts(), color.Parts()) < 0.03f;
}

// A renderer whose drawing is a function given by the test. It tells no bounds, so it is drawn
// wherever the camera looks.
struct Sketch : Renderer {
    explicit Sketch(std::function<void(Batch&)> draw) : draw(std::move(draw)) {}
    void Draw(Batch& batch, const Camera&) override { draw(batch); }
    std::function<void(Batch&)> draw;
};

// A unit is a pixel, and the origin the lower left corner.
class DrawingTest : public GameTest {
protected:
    DrawingTest() {
        OpenWindow({64, 64});
        // Half the window's height is 32, which makes a unit a pixel. The camera looks along z
        // from -10, so a smaller z is nearer.
        camera = &Build<Camera>(R"({"position": [32, 32, -10],
            "parts": [{"is": "Camera", "orthographicSize": 32, "background": "#000000"}]})");
    }

    static SpriteRenderer& Square(Color color, Vector3 position = {32, 32, 0}, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create("square", parent);
        object.SetPosition(position);
        auto& renderer = object.AddComponent<SpriteRenderer>();
        renderer.SetSprite(&Sprite::White());
        // Around (32, 32) the square covers 24 to 40 in both directions.
        renderer.SetSize(Vector2(16));
        renderer.SetColor(color);
        return renderer;
    }

    Color Middle() { return Draw(), Pixel(32, 32); }

    Ref<Camera> camera;
};

}

TEST_F(DrawingTest, OrdersByLayerOrderDistanceAndAge) {
    SpriteRenderer &older = Square(red), &younger = Square(green);
    EXPECT_THAT(Middle(), Is(green));
    // Switching a renderer off and on must not make it the younger one.
    older.SetEnabled(false), older.SetEnabled(true);
    EXPECT_THAT(Middle(), Is(green));
    // From here each step lets a stronger rule win: distance over age, order over distance, layer
    // over order.
    older.GetObject().SetPosition({32, 32, -1});
    EXPECT_THAT(Middle(), Is(red));
    younger.SetSortingOrder(100'000);
    EXPECT_THAT(Middle(), Is(green));
    older.SetSortingLayer(SortingLayer::Effects);
    EXPECT_THAT(Middle(), Is(red));
    DestroyNow(&older.GetObject());
    EXPECT_THAT(Middle(), Is(green));
}

TEST_F(DrawingTest, AGroupIsDrawnAsOne) {
    SceneObject &outer = SceneObject::Create("outer"), &inner = SceneObject::Create("inner", &outer);
    SpriteRenderer& member = Square(red, {32, 32, 0}, &inner);
    member.SetSortingOrder(9);
    Square(green).SetSortingOrder(5);
    EXPECT_THAT(Middle(), Is(red));
    // Inside a group the member's order of 9 counts only among its fellows. Outside, the group's
    // own 0 stands against the 5 of the green square.
    auto& group = inner.AddComponent<SortingGroup>();
    EXPECT_THAT(Middle(), Is(green));
    group.SetSortingOrder(6);
    EXPECT_THAT(Middle(), Is(red));
    // The outer group swallows the inner one together with its 6, and its own order is 0 again.
    auto& around = outer.AddComponent<SortingGroup>();
    EXPECT_THAT(Middle(), Is(green));
    inner.SetParent(nullptr);
    EXPECT_THAT(Middle(), Is(red));

    // Moved while inactive, the member has to find its new group when it wakes. Once that group is
    // destroyed, its own 9 counts again.
    member.GetObject().SetActive(false);
    member.GetObject().SetParent(&outer);
    member.GetObject().SetActive(true);
    EXPECT_THAT(Middle(), Is(green));
    DestroyNow(&around);
    EXPECT_THAT(Middle(), Is(red));
}

TEST_F(DrawingTest, ABubbleIsSeenOverWhatHidesItsGroup) {
    SpriteRenderer& member = Square(red);
    member.GetObject().AddComponent<SortingGroup>();
    Square(green).SetSortingOrder(5);
    // A member stays in its group even on the Effects layer; only Bubbles lifts it out, over the
    // green square.
    member.SetSortingLayer(SortingLayer::Effects);
    EXPECT_THAT(Middle(), Is(green));
    member.SetSortingLayer(SortingLayer::Bubbles);
    EXPECT_THAT(Middle(), Is(red));
}

TEST_F(DrawingTest, EachShaderPaintsItsWay) {
    camera->background = Color(0, 0, 0.4f);
    // The alpha of 153 is 0.6, and with the square's 0.5 it makes 0.3. Alpha thus leaves 0.7 × 0.4
    // = 0.28 of the blue background, while Additive leaves it whole. Masked takes the texture's
    // 0.6 as solid, so only the square's 0.5 counts and 0.2 of the blue remains.
    auto texture = Make<Texture>(Bitmap({2, 2}, {255, 0, 0, 153}));
    auto sprite = Make<Sprite>(*texture, Rect{0, 0, 2, 2});
    SpriteRenderer& square = Square(Color(1, 1, 1, 0.5f));
    square.SetSprite(sprite);
    const std::pair<Shader, Color> cases[] = {
        {Shader::Alpha, {0.3f, 0, 0.28f}},         {Shader::Additive, {0.3f, 0, 0.4f}},
        {Shader::Grey, {0.09f, 0.09f, 0.37f}},     {Shader::Premultiplied, {0.6f, 0, 0.28f}},
        {Shader::Silhouette, {0.3f, 0.3f, 0.58f}}, {Shader::Masked, {0.5f, 0, 0.2f}},
        {Shader::Ice, {0.16f, 0.18f, 0.53f}},
    };
    for (auto [shader, expected] : cases) {
        square.SetSharedMaterial(&Material::Of(shader));
        EXPECT_THAT(Middle(), Is(expected)) << ToText(shader);
    }
}

TEST_F(DrawingTest, AnOwnMaterialLeavesTheSharedOneAlone) {
    Square(Color::White, {10, 10, 0});
    Material& own = Square(Color::White).OwnMaterial();
    Draw();
    // Changed after a frame has been drawn with it: the next one must notice without being told.
    own.color = green;
    EXPECT_THAT(Middle(), Is(green));
    EXPECT_THAT(Pixel(10, 10), Is(Color::White));
}

TEST_F(DrawingTest, ATextureIsUprightFollowsItsPixelsAndShowsNothingOnceGone) {
    auto texture = Make<Texture>();
    texture->SetFilter(Texture::Filter::Point);
    ASSERT_TRUE(texture->SetRgb({2, 2}, std::vector<uint8_t>{255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 255}));
    // With its pivot in the lower left corner the sprite covers 32 to 48, so its four pixels meet
    // at 40. The first row of the data is the lower one.
    auto sprite = Make<Sprite>(*texture, Rect{0, 0, 2, 2}, Vector2(0, 0));
    SpriteRenderer& square = Square(Color::White);
    square.SetSprite(sprite);
    Draw();
    EXPECT_THAT(Pixel(39, 39), Is(red));
    EXPECT_THAT(Pixel(40, 39), Is(green));
    EXPECT_THAT(Pixel(39, 40), Is(blue));
    // Flips around the pivot: the sprite now covers 16 to 32, and its right column comes to lie on
    // the left.
    square.SetFlipX(true);
    Draw();
    EXPECT_THAT(Pixel(20, 36), Is(green));
    texture->SetPixels(Bitmap({2, 2}, red));
    Draw();
    EXPECT_THAT(Pixel(20, 36), Is(red));
    texture.Reset();
    Draw();
    EXPECT_THAT(Pixel(20, 36), Is(Color::Black));
}

TEST_F(DrawingTest, ATextureThatIsNotDrawnLeavesTheCardAndComesBack) {
    auto texture = Make<Texture>(Bitmap({2, 2}, red));
    auto sprite = Make<Sprite>(*texture, Rect{0, 0, 2, 2});
    SpriteRenderer& square = Square(Color::White);
    square.SetSprite(sprite);
    Draw();
    GLint storage;
    // After the draw the square's texture is still bound, which gives the test its name on the
    // card.
    glGetIntegerv(GL_TEXTURE_BINDING_2D_ARRAY, &storage);
    // The first call spares what was drawn since the last one. The second finds the texture
    // undrawn and drops it, but the pixels stay in memory, so drawing brings it back.
    Texture::DropUnused();
    EXPECT_TRUE(glIsTexture(GLuint(storage)));
    Texture::DropUnused();
    EXPECT_FALSE(glIsTexture(GLuint(storage)));
    EXPECT_THAT(Middle(), Is(red));
}

TEST_F(DrawingTest, APictureOfItsOwnRepeats) {
    SceneObject::Create("ground").AddComponent<Sketch>([](Batch& batch) {
        Geometry ground;
        // Coordinates up to 2 lay the picture twice in each direction, 32 pixels apart, so (16,
        // 16) and (48, 48) show the same spot. At (32, 32) the transparent corners meet.
        ground.AddQuad({0, 0, 64, 64}, {0, 0, 2, 2}, {});
        batch.Add(ground, Texture::FindAsset("bread"));
    });
    Draw();
    EXPECT_GT(Pixel(16, 16).r, 0.5f);
    EXPECT_THAT(Pixel(48, 48), Is(Pixel(16, 16)));
    EXPECT_THAT(Pixel(32, 32), Is(Color::Black));
}

TEST_F(DrawingTest, APictureIsSharpFromNearAndCalmFromFar) {
    Bitmap stripes({64, 64}, Color::Black);
    // The width is a multiple of 4, so this makes upright stripes: every fourth column is white.
    for (size_t i = 0; i < stripes.pixels.size(); i += 4) stripes.pixels[i] = Color::White;
    auto sprite = Make<Sprite>(Sheet::Get(), Sheet::Get().Add(stripes));
    SpriteRenderer& square = Square(Color::White);
    square.SetSprite(sprite);
    // At 16 pixels for 64 columns, each pixel covers four of them, one of which is white: a
    // quarter. At full size column 32 is shown alone, and it is white.
    EXPECT_THAT(Middle(), Is(Color(0.25f, 0.25f, 0.25f)));
    square.SetSize(Vector2(64));
    EXPECT_THAT(Middle(), Is(Color::White));
}

TEST_F(DrawingTest, ALongListOfQuadsIsDrawnWhole) {
    SceneObject::Create("dots").AddComponent<Sketch>([](Batch& batch) {
        Geometry dots;
        // 512 quads of 1 × 8 cover the window without a gap. The row i / 64 is rounded down before
        // it is multiplied by 8, so the order of the operations matters.
        for (int i = 0; i < 64 * 8; ++i) dots.AddQuad({float(i % 64), float(i / 64 * 8), 1, 8}, {}, green);
        batch.Add(dots, nullptr);
    });
    Draw();
    for (int i = 0; i < 64 * 64; ++i) ASSERT_THAT(Pixel(i % 64, i / 64), Is(green)) << i;
}

TEST_F(DrawingTest, CamerasDrawByDepthWhatTheirLayersHold) {
    camera->layers = {Layer::Default};
    auto& overlay = Build<Camera>(R"({"position": [32, 32, -10], "parts": [{"is": "Camera", "depth": 1,
        "orthographic": false, "fieldOfView": 90, "layers": ["UI"]}]})");
    Square(red, {32, 32, -5});
    Square(blue, {8, 8, 0});
    // The overlay stands 64 units away and sees 45 degrees up and down, so 64 units fill half the
    // window's 32 pixels. The square shrinks to 8 pixels, 28 to 36, and leaves red at 38.
    Square(green, {32, 32, 54}).GetObject().SetLayer(Layer::UI);
    EXPECT_THAT(Middle(), Is(green));
    EXPECT_THAT(Pixel(38, 32), Is(red)) << "far away it is half as large";
    EXPECT_THAT(Pixel(8, 8), Is(blue));
    // Drawn first now, the overlay disappears under the main camera's picture.
    overlay.depth = -1;
    EXPECT_THAT(Middle(), Is(red));
}

TEST_F(DrawingTest, AMeshHasAMaterialForEachList) {
    auto& renderer = Build<MeshRenderer>(R"({"parts": [{"is": "MeshRenderer",
        "materials": [null, {"color": "#00ff00"}]}]})");
    Mesh& mesh = renderer.EditMesh();
    mesh.SetPositions(std::vector<Vector3>{{0, 0, 0}, {64, 0, 0}, {64, 64, 0}, {0, 64, 0}});
    mesh.SetTriangles(std::vector<uint32_t>{0, 1, 2});
    // This list runs the other way round from the first and must show all the same.
    mesh.SetTriangles(std::vector<uint32_t>{0, 3, 2}, 1);
    // There are four positions, so index 4 points past them. The list is refused and the one set
    // before stays.
    mesh.SetTriangles(std::vector<uint32_t>{0, 1, 4});
    EXPECT_TRUE(TookOneError("no triangles"));
    Draw();
    EXPECT_THAT(Pixel(50, 10), Is(Color::White));
    renderer.EditMesh().SetColors(std::vector<Color>(4, Color(1, 0.5f, 0)));
    Draw();
    EXPECT_THAT(Pixel(50, 10), Is(Color(1, 0.5f, 0)));
    // The colours of the vertices are multiplied by the material's: green takes the red away and
    // leaves 0.5.
    EXPECT_THAT(Pixel(10, 50), Is(Color(0, 0.5f, 0)));
}

TEST_F(DrawingTest, AClipHoldsForItsRendererOnly) {
    SceneObject::Create("clipped").AddComponent<Sketch>([](Batch& batch) {
        Geometry all;
        all.AddQuad({0, 0, 64, 64}, {}, red);
        // The rectangle begins outside the window and ends before x = 10, so 9 is still painted
        // and 10 is not. The green square, drawn by another renderer, must not be cut.
        batch.SetClip(Rect{-5, 0, 15, 10});
        batch.Add(all, nullptr);
    });
    Square(green);
    EXPECT_THAT(Middle(), Is(green));
    EXPECT_THAT(Pixel(9, 9), Is(red));
    EXPECT_THAT(Pixel(10, 9), Is(Color::Black));
}

TEST_F(DrawingTest, PicturesAndLettersShareACallAndAnUnchangedSceneIsKept) {
    // Every second square asks for a picture that does not exist, and fifty such requests may
    // report only one error.
    for (int i = 0; i < 100; ++i)
        Square(Color::White, {i % 64, 50, i}).SetSprite(&Sprite::Get(i % 2 ? "bread" : "none"));
    EXPECT_TRUE(TookOneError("\"none\""));
    SceneObject::Create("text").AddComponent<Sketch>([](Batch& batch) {
        Geometry letters;
        TextLayout::Build("Хлеб 1", {.outline = 2}, {0, 0, 64, 30}, 1, letters);
        batch.Add(letters, &Font::GetTexture());
    });
    SceneObject& away = Square(red, {200, 32, 0}).GetObject();
    Draw();
    EXPECT_EQ(Drawing::LastFrame().drawCalls, 1);

    // The square moves from one place outside the view to another, so nothing the camera shows has
    // changed and its batch is kept.
    away.SetPosition({300, 32, 0});
    EXPECT_EQ(AllocationsIn([&] { Draw(); }), 1u) << "the test's own copy of the pixels";
    EXPECT_EQ(Drawing::LastFrame().rebuiltCameras, 0);
    camera->GetObject().SetPosition({300, 32, -10});
    EXPECT_THAT(Middle(), Is(red));
    // The text has five visible letters, each with one quad for its face and one for its outline,
    // at two triangles a quad.
    EXPECT_EQ(Drawing::LastFrame().triangles, 2 + 5 * 2 * 2) << "the square, and the text that has no bounds";
}

TEST_F(DrawingTest, AnOutlineLiesAroundAndBehindItsLetter) {
    SceneObject::Create("text").AddComponent<Sketch>([](Batch& batch) {
        Geometry letters;
        TextStyle style{
            .size = 48, .color = green, .outline = 4, .outlineColor = red, .shadow = {16, 0}, .shadowColor = blue};
        TextLayout::Build("I", style, {0, 0, 64, 64}, 1, letters);
        batch.Add(letters, &Font::GetTexture());
    });
    EXPECT_THAT(Middle(), Is(green));
    EXPECT_THAT(Pixel(26, 32), Is(red));
    EXPECT_THAT(Pixel(21, 32), Is(Color::Black));
    // The shadow lies 16 to the right of the letter's middle, 32 + 16 = 48.
    EXPECT_THAT(Pixel(48, 32), Is(blue));
}

TEST_F(DrawingTest, PicturesThatNobodySeesGoAndComeBack) {
    constexpr int count = 8;  // the first page has room for one
    constexpr size_t each = 2000 * 1500 * 4;
    std::vector<Owned<Sprite>> pictures;
    std::vector<SpriteRenderer*> squares;
    // Neighbours differ by 30 of 255, about 0.12, well above what Is forgives, so a mix-up of two
    // pictures is noticed.
    auto colorOf = [](int i) { return Color32(uint8_t(30 * i), 0, 255, 255); };
    for (int i = 0; i < count; ++i) {
        pictures.push_back(Make<Sprite>(Sheet::Get(), Sheet::Get().Add(Bitmap({2000, 1500}, colorOf(i)))));
        // Eight squares of 8 pixels stand side by side and fill the width of the window.
        squares.push_back(&Square(Color::White, {i * 8 + 4, 32, 0}));
        squares.back()->SetSprite(pictures.back());
        squares.back()->SetSize({8, 8});
    }
    auto expectColors = [&](int from) {
        Draw();
        for (int i = from; i < count; ++i) EXPECT_THAT(Pixel(i * 8 + 4, 32), Is(colorOf(i).ToColor())) << i;
    };
    expectColors(0);
    EXPECT_GT(Sheet::Get().LateMemory(), (count - 1) * each) << "All are seen";
    // Only the last picture stays in sight. The sprites of the others live on in pictures, so
    // their memory has to be freed because they are unseen, not because they are gone.
    for (int i = 0; i < count - 1; ++i) squares[size_t(i)]->GetObject().SetActive(false);
    Frames(20);
    expectColors(count - 1);
    EXPECT_LT(Sheet::Get().LateMemory(), 4 * each) << "The others have given most of theirs back at once";

    Frames(200, 1);
    expectColors(count - 1);
    EXPECT_LT(Sheet::Get().LateMemory(), 2 * each) << "and the rest after a while";
    // The hidden pictures must return with their own colours after their memory was given away.
    for (SpriteRenderer* square : squares) square->GetObject().SetActive(true);
    expectColors(0);
}

TEST_F(DrawingTest, PicturesThatFollowEachOtherShareTheirMemory) {
    SpriteRenderer& square = Square(Color::White);
    Sheet::Get().Add(Bitmap({2030, 2030}));  // fills the first page
    std::vector<std::string_view> icons = {"bread", "cheese", "cake", "butter", "lollipop", "fries", "socks", "scarf"};
    std::vector<Color> colors;
    size_t most = 0;
    // The first round records each icon's colour, the second expects the same from icons whose
    // place may have been reused.
    for (int round = 0; round < 2; ++round)
        for (size_t i = 0; i < icons.size(); ++i) {
            square.SetSprite(&Sprite::Get(icons[i]));
            Frames(1, 0.2);
            if (round == 0) colors.push_back(Middle());
            else EXPECT_THAT(Middle(), Is(colors[i])) << icons[i];
            // After three icons the memory must have reached its full size; the thirteen changes
            // that follow may not add to it.
            if (i == 2) most = Sheet::Get().LateMemory();
        }
    EXPECT_EQ(Sheet::Get().LateMemory(), most);
}

TEST_F(DrawingTest, TheSheetGrowsAndKeepsWhatItHas) {
    SpriteRenderer& bread = Square(Color::White, {10, 10, 0});
    bread.SetSprite(&Sprite::Get("bread"));
    Draw();
    Color crust = Pixel(10, 10);
    // Makes sure that the bread was really drawn, as two black pixels would agree as well.
    EXPECT_GT(crust.r, crust.b + 0.2f);

    // Bitmaps 2000 and 1900 high use up the sheet's height before the green one asks for its
    // place. The bread must look the same after the sheet has grown.
    for (int i = 0; i < 2; ++i) Sheet::Get().Add(Bitmap({8, 2000 - 100 * i}, red));
    auto late = Make<Sprite>(Sheet::Get(), Sheet::Get().Add(Bitmap({200, 200}, green)));
    Square(Color::White).SetSprite(late);
    EXPECT_THAT(Middle(), Is(green));
    EXPECT_THAT(Pixel(10, 10), Is(crust));
}
