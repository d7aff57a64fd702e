/*
 * Runs mesh modifiers on a known quad and compares the vertices that come out. Apply builds a
 * modifier from a piece of JSON and returns the changed geometry; Expect then checks the positions
 * or the texture coordinates in vertex order. The last test works on a whole UI image instead, and
 * measures the bands that a fill adds around it while the image moves across its canvas.
 */
#include "engine/draw/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/MeshModifier.h"
#include "support/GameTest.h"

namespace {

class MeshEffectsTest : public GameTest {
protected:
    // The picture lies on the sheet's third page.
    static Geometry Quad(Rect place = {-10, -20, 20, 40}) {
        Geometry quad;
        // The corners come in the order lower left, upper left, upper right, lower right, and the
        // expected lists below follow it.
        quad.AddQuad(place, {0.25f, 2.5f, 0.5f, 0.25f}, Color32(10, 20, 30, 40));
        return quad;
    }
    Geometry Apply(std::string_view part, Geometry geometry = Quad()) {
        Build<MeshModifier>(Format("{ {0} }", part)).Modify(geometry);
        return geometry;
    }
    template <class Point>
    static void Expect(const Geometry& geometry, Point Vertex::*member, const std::vector<Vector2>& points) {
        // A failed ASSERT leaves only this helper, not the test that called it. It keeps the loop
        // from reading past the shorter list.
        ASSERT_EQ(geometry.vertices.size(), points.size());
        for (size_t i = 0; i < points.size(); ++i) {
            const Vector2 found(geometry.vertices[i].*member);
            EXPECT_LT(glm::distance(found, points[i]), 1e-3) << i << ": " << found.x << ", " << found.y;
        }
    }
};

TEST_F(MeshEffectsTest, BendsAndShears) {
    const char* arc = R"("radios": { "radios": 10, "addX": 0.5 })";
    // The two corners of a side move by the same amount, so the height of 40 stays: the left side
    // goes down by about 9.8 and the right side up by about 4.8. The quad that is only 10 wide
    // comes through unchanged.
    const float left = 10 * std::sin(4.5f), right = 10 * std::sin(0.5f);
    Expect(Apply(arc), &Vertex::position, {{-10, left - 20}, {-10, left + 20}, {10, right + 20}, {10, right - 20}});
    Expect(Apply(arc, Quad({-10, 0, 10, 5})), &Vertex::position, {{-10, 0}, {-10, 5}, {0, 5}, {0, 0}});

    const char* shear = R"("heeling": { "heelX": [0.5, 0.25], "heelY": [2, 1] })";
    // Right of the middle x grows by 0.5 y, left of it x shrinks by 0.25 y. Then y changes by the
    // new x: twice that in the upper half, minus once in the lower. The upper right corner (10,
    // 20) gets x = 20 and then y = 20 + 40 = 60.
    Expect(Apply(shear), &Vertex::position, {{-5, -15}, {-15, -10}, {20, 60}, {0, -20}});
    // The shared corners pull the middle from x = 5.25 to 6.5, past the second corner.
    Geometry kite;
    // The middle is (2 × 6 + 5.5 + 2 × 12 − 2.5) / 6 = 6.5. The corner at 5.5 therefore counts as
    // left and leans to 5.5 − 4 = 1.5; with a middle of 5.25 it would lean to 9.5.
    kite.AddQuad({{6, 0, 0}}, {{5.5, 4, 0}}, {{12, 0, 0}}, {{-2.5, 0, 0}});
    Expect(Apply(R"("heeling": { "heelX": [1, 1] })", kite), &Vertex::position, {{6, 0}, {1.5, 4}, {12, 0}, {-2.5, 0}});
}

TEST_F(MeshEffectsTest, ThePictureTurnsWithinItsOwnEllipse) {
    const float across = 1 / std::sqrt(5.f), along = 2 * across;  // towards a corner
    // The ellipse is centred on the quad's part of the sheet, with radii of half its width and
    // height. The corners are drawn in onto it, so a turned picture can't reach its neighbours on
    // the sheet. Turning by 90 degrees takes (cos, sin) to (−sin, cos).
    auto at = [](float cos, float sin) { return Vector2(0.5f + 0.25f * cos, 2.625f + 0.125f * sin); };
    Expect(Apply(R"("rotateUV": {})"), &Vertex::uv,
           {at(-along, -across), at(-along, across), at(along, across), at(along, -across)});
    Expect(Apply(R"("rotateUV": { "angle": 90 })"), &Vertex::uv,
           {at(across, -along), at(-across, -along), at(-across, along), at(across, along)});
}

TEST_F(MeshEffectsTest, GradientsReplaceTheColour) {
    const struct {
        const char* part;
        Geometry shape;
        std::vector<int> greys;
    } cases[] = {
        {R"("gradient": {})", Quad(), {0, 255, 255, 0}},
        {R"("gradient": {})", Quad({0, 3, 9, 0}), {0, 0, 0, 0}},
        {R"("gradient2": { "Offset": 0.2 })", Quad(), {0, 204, 204, 0}},
        {R"("gradient2": { "GradientType": "Horizontal", "Offset": -0.2 })", Quad(), {51, 51, 255, 255}},
        {R"("gradient2": { "Offset": 1 })", Quad(), {0, 0, 0, 0}},
        {R"("gradient2": { "GradientType": "Horizontal" })", Quad({3, 0, 0, 9}), {0, 0, 0, 0}},
    };
    for (const auto& [part, shape, greys] : cases) {
        std::vector<int> found;
        // Colour times alpha makes a fade to black and a fade to transparent read alike. The
        // quad's own colour would give 10 × 40 / 255 = 1, so a colour left in place is noticed.
        for (const Vertex& vertex : Apply(part, shape).vertices) found.push_back(vertex.color.r * vertex.color.a / 255);
        EXPECT_EQ(found, greys) << part;
    }
}

TEST_F(MeshEffectsTest, AStripIsMadeOfTheWholePairsThatBothListsHave) {
    const Geometry strip = Apply(R"("radial": {
        "normalizedPos": [[0, 0], [0, 0.5], [0.5, 0.5], [1, 1], [1, 0], [1, 0]],
        "normalizedUV": [[0, 0], [0, 1], [1, 0], [1, 1], [1, 1]] })");
    // Six positions and five UVs allow five vertices, and whole pairs leave four. Both lists are
    // fractions of the quad's own extent: (0, 0.5) lies at x = −10, y = −20 + 0.5 × 40 = 0.
    Expect(strip, &Vertex::position, {{-10, -20}, {-10, 0}, {0, 0}, {10, 20}});
    Expect(strip, &Vertex::uv, {{0.25, 2.5}, {0.25, 2.75}, {0.75, 2.5}, {0.75, 2.75}});
    EXPECT_THAT(strip.indices, testing::ElementsAre(1, 2, 3, 2, 1, 0));
    EXPECT_EQ(strip.vertices[3].color, Color32(10, 20, 30, 40));
    EXPECT_TRUE(Apply(R"("radial": {})").vertices.empty());
}

TEST_F(MeshEffectsTest, FillCoversTheCanvasWithItsOwnOutermostTexels) {
    SceneObject& object = BuildUi(R"({ "frame": { "size": [200, 100], "position": [300, 0] },
        "image": { "sprite": "bread", "keepAspect": false }, "fill": { "OwnerImage": "#", "Borders": 2 } })");
    Image& image = *object.GetComponent<Image>();
    const Rect texels = image.GetSprite()->TextureRect();
    // Half a texel is taken off each side, so the corners lie on the centres of the outermost
    // texels and filtering mixes in nothing from next to the sprite.
    const Rect inner = image.GetSprite()->GetTexture()->UvOf(Rect::Between(texels.Min() + 0.5f, texels.Max() - 0.5f));

    const std::vector<Vertex> vertices = image.GetGeometry().vertices;
    ASSERT_EQ(vertices.size(), 9u * 4);
    float area = 0;
    // The first quad is the image itself, the other eight are the bands. `i / 4 * 4` is the first
    // vertex of the quad that holds vertex i; each of its four vertices adds a quarter of its
    // area.
    for (size_t i = 4; i < vertices.size(); ++i) {
        const Vector3 place = vertices[i].position, size = BoundsOf({&vertices[i / 4 * 4], 4}).size;
        area += size.x * size.y / 4;
        EXPECT_EQ(vertices[i].uv, glm::mix(inner.Min(), inner.Max(), glm::bvec2(place.x > 0, place.y > 0))) << i;
    }
    EXPECT_NEAR(area, (1600 + 300) * (900 + 300) - 200 * 100, 10);
    EXPECT_NEAR(image.LocalBounds().Min().x, -800 - 150 - 300, 0.01);

    // It is built anew after two world units, and has no band on a side that it has passed.
    Frame::Of(object).SetAnchoredPosition({470, 0});
    Frames();
    EXPECT_NEAR(image.LocalBounds().Min().x, -800 - 150 - 300, 0.01);
    Frame::Of(object).SetAnchoredPosition({900, 0});
    Frames();
    EXPECT_NEAR(image.LocalBounds().Min().x, -800 - 150 - 900, 0.01);
    // The image now spans x = 800 to 1000, beyond the canvas edge with its margin at 800 + 150 =
    // 950. The three quads on the right fall away, which leaves six of nine.
    EXPECT_EQ(image.GetGeometry().vertices.size(), 6u * 4);
}

}
