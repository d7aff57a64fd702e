/*
 * Checks small interface parts one by one: a button that reports press and release, layouts that
 * give out width in whole tiles, tiles that shrink at the edge of a scrolled row, and an image
 * with tight bounds. Each test builds its widgets from JSON and reads the events heard or the
 * sizes laid out.
 */
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "support/GameTest.h"
#include "ui/widgets/HoldableButton.h"
#include "ui/widgets/TiledLayoutElement.h"

namespace {

struct SmallWidgetsTest : GameTest {
    // Left edge and width, in a parent 400 wide in the middle of the screen.
    static Vector2 SpanOf(std::string_view name) {
        // On a screen 1600 wide the parent begins at (1600 - 400) / 2 = 600.
        const Rect rect = Frame::Of(WidgetAt(name)).ScreenRect();
        return glm::round(Vector2(rect.x - 600, rect.width));
    }
};

struct HoldListener : Object {
    void Pressed() { heard += 'v'; }
    void Released() { heard += '^'; }
    std::string heard;
};

TEST_F(SmallWidgetsTest, AHoldEndsWithOneReleaseAlsoWhenTheButtonIsHidden) {
    auto& button = *BuildUi(R"({"use": "widgets/Button", "holdableButton": {}})").GetComponent<HoldableButton>();
    auto listener = Make<HoldListener>();
    button.OnPressed.Add<&HoldListener::Pressed>(&*listener);
    button.OnReleased.Add<&HoldListener::Released>(&*listener);
    TapWidget(button.GetObject());
    EXPECT_EQ(listener->heard, "v^");

    // The button vanishes 0.2 s into a press of 0.5 s. Hiding it gives the release, and lifting
    // the finger later must not add another.
    button.CallTimeout([&] { button.GetObject().SetActive(false); }, 0.2f);
    Drag(CenterOf(button.GetObject()), CenterOf(button.GetObject()), 0.5);
    EXPECT_EQ(listener->heard, "v^v^");
}

TEST_F(SmallWidgetsTest, ATiledRowLeavesWholeTilesToItsFlexibleChild) {
    struct Case {
        const char *group, *fixed;
        Vector2 first, second;
    };
    const char* wide = R"("minWidth": 100, "width": 300)";
    // Tiles are 45 wide. Of the 400 - 300 = 100 left over, the default rounding makes 2 tiles, 90,
    // and Ceil makes 3, 135; the first child gets the rest. With padding the row has 380, and the
    // offset turns two tiles into 2 * 45 + 5 = 95. In the last case 9 tiles, 405, come nearest to
    // 400, though they stick out by 5.
    for (const Case& c : {Case{R"("align": "left")", wide, {0, 310}, {310, 90}},
                          {R"("align": "left", "Rounding": "Ceil")", wide, {0, 265}, {265, 135}},
                          {R"("align": "right", "Rounding": "Floor")", wide, {10, 310}, {320, 90}},
                          {R"("align": "left", "TotalSizeOffset": 5, "padding": 10)", wide, {10, 285}, {295, 95}},
                          {R"("align": "left")", R"("width": 0)", {0, 0}, {0, 405}}}) {
        SCOPED_TRACE(c.group);
        SceneObject& row = BuildUi(Format(R"({"frame": {"size": [400, 80]}, "tiledLayoutGroup": { {0} }, "children": [
            {"name": "first", "frame": {"size": [0, 30]}, "layoutElement": { {1} } },
            {"name": "second", "frame": {"size": [0, 30]}, "layoutElement": {"flexibleWidth": 1} }]})",
                                          c.group, c.fixed));
        EXPECT_EQ(SpanOf("first"), c.first);
        EXPECT_EQ(SpanOf("second"), c.second);
        EXPECT_EQ(Frame::Of(WidgetAt("first")).Size().y, 30);
        EXPECT_NEAR(CenterOf("first").y, 450, 0.1);
        // The next case uses the same names, so this row has to go first.
        DestroyNow(&row);
    }
}

TEST_F(SmallWidgetsTest, ATiledElementRemembersItsParentsWidth) {
    SceneObject& parent = BuildUi(R"({"frame": {"size": 200},
        "children": [{"tiledLayoutElement": {"parent": "#", "minWidth": 7, "flexibleWidth": 1}}]})");
    auto& element = *parent.GetComponentBelow<TiledLayoutElement>();
    // Four tiles of 45 are the whole number that fits into 200.
    EXPECT_EQ(element.Min(AxisX), 180);
    // A parent without width must not wipe out the last result.
    Frame::Of(parent).SetSize(Vector2(0));
    EXPECT_EQ(element.Min(AxisX), 180);
    // Once it is no longer flexible, the plain minWidth counts again.
    element.SetFlexible(AxisX, 0);
    EXPECT_EQ(element.Min(AxisX), 7);
}

TEST_F(SmallWidgetsTest, TilesShrinkAwayAtTheEdgeOfARow) {
    auto& view = *BuildUi(R"({"frame": {"size": [400, 100]},
        "scrollView": {"content": "#list", "horizontal": true, "vertical": false}, "children": [
        {"name": "list", "frame": {"anchors": "left-stretch"}, "fitter": {"width": true}, "row": {}, "children": [
            {"name": "tile", "frame": {"size": 100}, "scrollbarEdgeScaling": {"Edge": [0, 40], "ScalingAxes": [1, 0]}},
            {"frame": {"size": [900, 100]}}]}]})")
                      .GetComponent<ScrollView>();
    // The scale follows the distance of the tile's middle from the left edge of the view: scrolled
    // by 30 it is 50 - 30 = 20, half of the 40 in Edge, hence 0.5. At 80 the middle is outside and
    // the scale is 0; back at 5 the tile must be whole again.
    for (auto [scrolled, scale] : {std::pair(0.f, 1.f), {30, 0.5f}, {80, 0}, {5, 1}}) {
        view.Content()->SetAnchoredPosition({-scrolled, 0});
        Frames();
        EXPECT_NEAR(WidgetAt("tile").LocalScale().x, scale, 0.01);
        EXPECT_EQ(WidgetAt("tile").LocalScale().y, 1);
    }
}

TEST_F(SmallWidgetsTest, ATightImageLeavesOutItsClearEdges) {
    auto& image = *BuildUi(R"({"frame": {"size": 100}, "image": {"sprite": "lollipop"},
        "tightImage": {"spriteHolder": "#", "enabled": false}})")
                       .GetComponent<Image>();
    const Vector3 whole = image.LocalBounds().size;
    // The tight image starts disabled so that the full bounds can be measured first; this switches
    // it on.
    for (Component* part : image.GetObject().Components()) part->SetEnabled(true);
    EXPECT_LT(image.LocalBounds().size.x * image.LocalBounds().size.y, whole.x * whole.y);
}

}
