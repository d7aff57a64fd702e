/*
 * Builds small trees of frames from JSON under a root of fixed size and compares the world edges
 * of named members with numbers worked out by hand. The first tests place frames by anchors,
 * margins and pivot alone; the later ones leave that to rows, columns, grids and fitters. Those
 * settle during a frame, so the tests call Frames() after changing a size, a member or its
 * activity and before they measure again.
 */
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutElement.h"
#include "support/GameTest.h"

namespace {

struct LayoutTest : GameTest {
    // A root of 400 × 200, whose lower left corner is the world's origin.
    void Make(std::string_view members) {
        root = &Build(Format(R"({ "frame": { "size": [400, 200], "pivot": 0 }, {0} })", members));
        Frames();
    }
    Frame& At(std::string_view path) { return Frame::Of(*root->FindChild(path)); }
    // Left, bottom, right, top.
    std::vector<int> Edges(std::string_view path) {
        auto corners = At(path).WorldCorners();
        return {RoundTo(corners[0].x), RoundTo(corners[0].y), RoundTo(corners[2].x), RoundTo(corners[2].y)};
    }
    Ref<SceneObject> root;
};
using Sides = std::vector<int>;

TEST_F(LayoutTest, AuthoredFramesLieWhereTheyRead) {
    // Margins read left, top, right, bottom: [10, 20, 30, 40] in 400 × 200 gives 10, 40, 400 - 30
    // = 370 and 200 - 20 = 180. Two numbers stand for the horizontal and the vertical pair. A
    // frame with neither size nor margins fills its anchors.
    const std::pair<const char*, Sides> cases[] = {
        {R"({ "size": [100, 50] })", {150, 75, 250, 125}},
        {R"({ "size": [100, 50], "position": [10, 20] })", {160, 95, 260, 145}},
        {R"({ "anchors": "stretch", "margins": [10, 20, 30, 40] })", {10, 40, 370, 180}},
        {R"({ "anchors": "top-right", "size": 50, "margins": 10 })", {340, 140, 390, 190}},
        {R"({ "anchors": "top-right", "size": 50, "pivot": 0.5 })", {375, 175, 425, 225}},
        {R"({ "anchors": "bottom-stretch", "size": [0, 30], "margins": [20, 5] })", {20, 5, 380, 35}},
        {R"({ "anchors": [0.5, 0, 1, 1] })", {200, 0, 400, 200}}};
    for (const auto& [frame, sides] : cases) {
        Make(Format(R"("children": [{ "name": "a", "frame": {0} }])", frame));
        EXPECT_EQ(Edges("a"), sides) << frame;
    }
}

TEST_F(LayoutTest, FrameAndObjectAgreeOnThePositionThroughResizesCopiesAndNewParents) {
    Make(R"("children": [{ "name": "a", "active": false, "frame": { "anchors": "right", "size": 20 } },
                         { "name": "half", "frame": { "anchors": [0, 0, 0.5, 1] } }])");
    SceneObject& a = At("a").GetObject();
    // The anchor is the middle of the right edge at (400, 100), so a local x of 390 means an
    // anchored x of -10.
    a.SetLocalPosition({390, 100, 0});
    EXPECT_EQ(At("a").AnchoredPosition(), Vector2(-10, 0));
    At("a").SetAnchoredPosition({-20, 0});
    Frame::Of(*root).SetSize({600, 200});
    // The anchored -20 is kept while the edge moves to 600, even though the object is inactive.
    EXPECT_EQ(a.LocalPosition(), Vector3(580, 100, 0));

    // "half" now ends at x = 300, so the copy, with the same anchored -20, lands at 280.
    EXPECT_EQ(Instantiate(a, root->FindChild("half")).Position(), Vector3(280, 100, 0));
    a.SetParent(root->FindChild("half"), Keep::World);
    EXPECT_EQ(a.Position(), Vector3(580, 100, 0));
    // Under "half" the anchored x had become 580 - 300 = 280. Keep::Local carries over that
    // anchored position, not the distance from the parent's origin.
    a.SetParent(root, Keep::Local);
    EXPECT_EQ(At("a").AnchoredPosition(), Vector2(280, 0));
}

TEST_F(LayoutTest, AFrameFollowsWhatAClipWrites) {
    Make(R"("children": [{ "name": "a", "frame": { "size": 20 } }])");
    *Frame::StaticType().FindField("position")->In<Vector2>(At("a")) = {50, 0};
    *Frame::StaticType().FindField("size")->In<Vector2>(At("a")) = {40, 40};
    // The two writes above go straight into the fields, past the setters, so the frame has to be
    // told before its edges are right.
    At("a").OnMemberAnimated();
    EXPECT_EQ(Edges("a"), (Sides{230, 80, 270, 120}));
}

TEST_F(LayoutTest, ARowSharesItsRoomAndClosesGaps) {
    Make(R"("row": { "padding": 10, "spacing": 20, "align": "top-left" }, "children": [
        { "name": "fixed", "frame": { "size": 60 } },
        { "name": "badge", "frame": { "size": 10 }, "layoutElement": { "ignore": true } },
        { "name": "wide", "layoutElement": { "minWidth": 40, "width": 100, "flexibleWidth": 1, "height": 30 } }])");
    EXPECT_EQ(Edges("fixed"), (Sides{10, 130, 70, 190}));
    // The row has 400 - 20 padding - 60 fixed - 20 spacing = 300 left. The flexible member takes
    // it all, beyond its preferred 100.
    EXPECT_EQ(Edges("wide"), (Sides{90, 160, 390, 190}));
    EXPECT_EQ(Edges("badge"), (Sides{195, 95, 205, 105}));

    Frame::Of(*root).SetSize({170, 200});
    Frames();
    // Only 170 - 20 - 60 - 20 = 70 remain, so the member shrinks below its preferred 100 but stays
    // above its minimum of 40.
    EXPECT_EQ(Edges("wide"), (Sides{90, 160, 160, 190}));

    // A hidden member gives up its spacing along with its width, so "wide" starts at the padding.
    root->FindChild("fixed")->SetActive(false);
    Frames();
    EXPECT_EQ(Edges("wide"), (Sides{10, 160, 160, 190}));
}

TEST_F(LayoutTest, AFittedGridGrowsByRowsInsideAColumn) {
    Make(R"("children": [{ "name": "list", "frame": { "anchors": "top-stretch" }, "fitter": { "height": true },
        "column": { "fill": true }, "children": [
            { "name": "grid", "grid": { "cell": [120, 40], "spacing": 10, "align": "top-left" },
              "children": [{ "name": "a", "frame": {} }, { "frame": {} }, { "name": "c", "frame": {} }] },
            { "name": "foot", "frame": { "size": [0, 20] } }] }])");
    // Three cells and two gaps need 380 of the 400, so all fit in one line and "c" starts at 260.
    EXPECT_EQ(Edges("list/grid/c"), (Sides{260, 160, 380, 200}));
    EXPECT_EQ(Edges("list"), (Sides{0, 140, 400, 200}));

    // The fourth cell opens a second line. The grid grows from 40 to 90, which pushes "foot" down
    // to 90 to 110.
    Instantiate(*root->FindChild("list/grid/a"), root->FindChild("list/grid")).SetName("d");
    Frames();
    EXPECT_EQ(Edges("list/grid/d"), (Sides{0, 110, 120, 150}));
    EXPECT_EQ(Edges("list/foot"), (Sides{0, 90, 400, 110}));
}

TEST_F(LayoutTest, AGridCentresItsUnfinishedLastLineWhereAsked) {
    Make(R"("children": [{ "name": "grid", "frame": { "anchors": "stretch" },
        "grid": { "cell": [120, 40], "spacing": 10, "align": "top-left", "centerLastLine": true },
        "children": [{ "name": "a", "frame": {} }, { "frame": {} }, { "frame": {} }, { "name": "d", "frame": {} }] }])");
    EXPECT_EQ(Edges("grid/a"), (Sides{0, 160, 120, 200}));
    // The last line is centred within the 380 that the full line covers, not within the frame's
    // 400: (380 - 120) / 2 = 130.
    EXPECT_EQ(Edges("grid/d"), (Sides{130, 110, 250, 150}));
}

}
