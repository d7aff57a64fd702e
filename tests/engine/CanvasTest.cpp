/*
 * Builds small interfaces from JSON and checks their layout, their pixels and how much work a
 * frame costs. Changes to a widget show after the next Draw or Frames, so the tests draw between
 * changing and looking. BuildCounter hooks into the building of a widget's geometry to count it,
 * and ColorAt reads the drawn window from its middle.
 */
#include "engine/ui/Canvas.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Texture.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/Group.h"
#include "engine/ui/MeshModifier.h"
#include "engine/ui/Panel.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "support/GameTest.h"

// A modifier that leaves the geometry as it is and only counts how often it is asked to modify it,
// which is once for each time its widget is built.
class BuildCounter : public MeshModifier {
    OBJECT(BuildCounter, MeshModifier)
public:
    void Modify(Geometry&) override { ++builds; }
    int builds = 0;
};
FIELDS(BuildCounter)

struct CanvasTest : GameTest {
    // From the middle of a screen of 900 × 900, in sixteenths, which hides rounding.
    std::string ColorAt(int x, int y) const {
        // The text starts with a sign followed by two hexadecimal digits for each channel; the
        // first digit of each is kept, so #3b3b3b becomes "333".
        std::string text = Pixel(450 + x, 450 + y).ToText();
        return {text[1], text[3], text[5]};
    }
};

TEST_F(CanvasTest, ACanvasFollowsTheScreenAlsoWhileItIsSwitchedOff) {
    SceneObject& root = Build(R"({ "canvas": { "enabled": false }, "children": [
        { "name": "corner", "frame": { "anchors": "top-right", "size": 90 } }] })");
    EXPECT_EQ(Frame::Of(root).Size(), Vector2(1600, 900));

    Screen::SetSize({450, 1000});
    EXPECT_EQ(Frame::Of(root).Size(), Vector2(900, 2000));
    Frame& corner = Frame::Of(*root.FindChild("corner"));
    // The canvas is now twice as large as the screen's 450 × 1000 pixels, so the corner's 90 units
    // are 45 pixels: 450 - 45 = 405 and 1000 - 45 = 955.
    EXPECT_LT(glm::distance(corner.ScreenRect().Min(), Vector2(405, 955)), 0.01);
    EXPECT_LT(glm::distance(*corner.ScreenToLocal({405, 955}), Vector2(-90, -90)), 0.01);
    EXPECT_NEAR(corner.WorldCorners()[2].x, 5, 1e-4);
}

TEST_F(CanvasTest, ACanvasInTheWorldIsTouchedThroughTheMainCamera) {
    BuildUi("{}");
    Build(R"({ "use": "preview/Camera" })");
    Build(R"({ "position": [3, 1, 0], "rotation": [30, 45, 0], "scale": 0.0147, "frame": { "size": 74 },
        "canvas": { "world": true }, "graphicRaycaster": {}, "children": [
        { "name": "switch", "frame": { "size": [104, 56] }, "toggle": { "whenOn": "#on" }, "children": [{ "name": "on" }] }] })");
    // The canvas has the scale 0.0147, at which a unit of its frame comes out as about one pixel
    // under this camera.
    EXPECT_NEAR(Frame::Of(WidgetAt("switch")).ScreenRect().width, 104, 1);
    TapWidget("switch");
    EXPECT_TRUE(FindWidget("switch/on"));
}

TEST_F(CanvasTest, OnlyWhatChangedIsBuiltAgainAndAStillCanvasCostsNothing) {
    OpenWindow({160, 90});
    Group& group = *BuildUi(R"({ "group": {}, "row": {}, "children": [
        { "name": "a", "text": { "text": "1" }, "buildCounter": {} },
        { "name": "b", "text": { "text": "pushed aside" }, "buildCounter": {} },
        { "use": "widgets/ScrollList", "frame": { "size": 100 } }, { "use": "widgets/InputField" }] })")
                        .GetComponent<Group>();
    Draw();
    WidgetAt<Text>("a").SetText("1000");
    group.SetAlpha(0.5f);
    Draw();
    // The longer text builds "a" a second time. "b" is only moved by the row and faded by the
    // group, and neither may touch its geometry.
    EXPECT_EQ(WidgetAt<BuildCounter>("a").builds, 2);
    EXPECT_EQ(WidgetAt<BuildCounter>("b").builds, 1);

    Draw();
    EXPECT_EQ(Drawing::LastFrame().rebuiltCameras, 0);
    // Whole frames without a change must not allocate even once, also with a list and an input
    // field on the canvas.
    EXPECT_EQ(AllocationsIn([] { Frames(3); }), 0u);

    // Writes the field behind the setter's back, as an animation does, so the text learns of it
    // only through OnMemberAnimated.
    Text& text = WidgetAt<Text>("b");
    *Text::StaticType().FindField("color")->In<Color>(text) = Color::White;
    text.OnMemberAnimated();
    Draw();
    EXPECT_EQ(Drawing::LastFrame().rebuiltCameras, 1);
    // The vertices hold the text's own colour, although its group is at half alpha.
    EXPECT_EQ(text.GetGeometry().vertices[0].color, Color32());
}

TEST_F(CanvasTest, PanelsMasksGroupsAndFillsShowAsTheyRead) {
    OpenWindow({900, 900});
    BuildUi(R"({ "children": [
        { "name": "box", "frame": { "size": 200 }, "button": {}, "panel": { "fill": "#ff0000", "radius": 50,
          "border": 10, "borderColor": "#00ff00", "edge": 20, "edgeColor": "#0000ff" } },
        { "frame": { "size": 50, "position": [300, 0] }, "mask": {}, "children": [
            { "name": "faded", "frame": { "size": 100 }, "group": { "alpha": 0.4, "grey": true }, "image": { "color": "#00ff00" } }] },
        { "frame": { "size": 100, "position": [-300, 0] }, "panel": { "fillDirection": "Clockwise", "fillAmount": 0.625 } },
        { "frame": { "size": 100, "position": [0, 300] }, "panel": { "fillDirection": "Up", "fillAmount": 0.25 } },
        { "name": "raw", "frame": { "size": 100, "position": [0, -300] }, "rawImage": {} }] })");
    Owned<Texture> texture = Make<Texture>();
    WidgetAt<RawImage>("raw").SetTexture(texture);
    Draw();
    // The box reaches 100 from the middle: 95 up lies in the border of 10, 110 down in the edge of
    // 20 below it, and (95, 95) outside the rounded corner. The mask ends 25 from its centre, so
    // 30 is empty. Full green turned grey is about 0.587, and 0.4 of that gives 0x3b. Clockwise,
    // 0.625 is 225 degrees from the top: (-10, -40) from the centre lies at 194 and is filled,
    // (-40, -10) at 256 is not. A quarter upwards fills 250 to 275.
    const std::tuple<int, int, const char*> cases[] = {
        {0, 0, "f00"},     {0, 95, "0f0"},     {0, -110, "00f"},   {95, 95, "000"}, {300, 0, "333"}, {330, 0, "000"},
        {-280, 20, "fff"}, {-310, -40, "fff"}, {-340, -10, "000"}, {0, 270, "fff"}, {0, 280, "000"}, {0, -300, "fff"}};
    for (auto [x, y, color] : cases) EXPECT_THAT(ColorAt(x, y), testing::StrCaseEq(color)) << x << ", " << y;

    texture.Reset();
    WidgetAt("faded").SetActive(false);
    Input::Press(CenterOf("box"));
    Draw();
    // Pressed, the box sinks by its edge of 20: its top is now at 80, its border at the bottom
    // runs from -110 to -120, and no edge shows below.
    const std::tuple<int, int, const char*> changed[] = {
        {0, -300, "000"}, {300, 0, "000"}, {0, 95, "000"}, {0, -115, "0f0"}, {0, -125, "000"}};
    for (auto [x, y, color] : changed) EXPECT_THAT(ColorAt(x, y), testing::StrCaseEq(color)) << x << ", " << y;
}

TEST_F(CanvasTest, ATextShrinksIntoItsFrameOrMakesItsColumnGrow) {
    BuildUi(R"({ "children": [
        { "name": "low", "frame": { "size": [200, 10] }, "text": { "text": "Bread" } },
        { "name": "column", "frame": { "size": [120, 0] }, "column": {}, "fitter": { "height": true },
          "children": [{ "name": "story", "text": { "text": "Bread" } }] }] })");
    Text &low = WidgetAt<Text>("low"), &story = WidgetAt<Text>("story");
    // The frame is only 10 high, yet the short text keeps its size: here the width decides.
    EXPECT_EQ(low.FittedFontSize(), 24);
    float oneLine = Frame::Of(WidgetAt("column")).Size().y;

    for (Text* text : {&low, &story}) text->SetText("Bread, butter and cheese");
    Frames();
    EXPECT_LT(low.FittedFontSize(), 20);
    EXPECT_LE(low.LocalBounds().size.x, 204);
    EXPECT_EQ(story.FittedFontSize(), 24);
    // In a column 120 wide the longer text wraps into three lines at full size, and the fitter
    // lets the column grow with it.
    EXPECT_NEAR(Frame::Of(WidgetAt("column")).Size().y, 3 * oneLine, 3);
}

TEST_F(CanvasTest, AStyleLeavesNothingOfTheOneBeforeAndYieldsToWhatIsWrittenBehindIt) {
    // The edge written next to the style wins over the style's own. A later SetStyle drops it, so
    // 3 must not survive into "tile".
    Panel& panel = *BuildUi(R"({ "panel": { "style": "window", "edge": 3 } })").GetComponent<Panel>();
    EXPECT_EQ(panel.Edge(), 3);
    panel.SetStyle("tile");
    EXPECT_EQ(panel.Edge(), 0);
    panel.SetStyle("marble");
    EXPECT_TRUE(TookOneError("Panel has no style \"marble\""));
}
