/*
 * Drives a scroll panel that shows long lists through a few recycled row views. MakePanel builds
 * it from JSON, Set or Replace gives it rows, and Shown, ViewOf and PlaceOf read back which
 * numbers are in view and where. The expected values follow from the sizes: a view of 350 over
 * cells of 100 starts with four lines, the last cut in half, and the middle of the first cell lies
 * 175 - 50 = 125 from the centre.
 */
#include "ui/scrolling/PooledScrollPanel.h"

#include "engine/ui/ScrollView.h"
#include "support/GameTest.h"

namespace {

using Numbers = std::vector<int>;

// Both ends are included. last must not be below first - 1, as the negative count would turn into
// a huge size.
Numbers FromTo(int first, int last) {
    Numbers numbers(size_t(last - first + 1));
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

// Cells of 100 in a view of 350.
struct PooledScrollPanelTest : GameTest {
    // Both arguments are bare JSON members, pasted in without braces of their own. The helpers
    // below read the panel built last.
    PooledScrollPanel& MakePanel(std::string_view members = "", std::string_view scrollView = "") {
        panel = BuildUi(Format(R"({"name": "panel", "use": "widgets/PooledList", "frame": {"size": 350},
            "pooledScrollPanel": {"ElementPrefab": "#row", {0}}, "scrollView": { {1} },
            "children": [{"name": "viewport/list", "children": [
                {"name": "row", "use": "widgets/ListRow", "frame": {"size": 100}, "set": {"title/Text.text": "Bread"} },
                {"name": "invite"}, {"name": "advert"}]}]})",
                               members, scrollView))
                    .GetComponent<PooledScrollPanel>();
        return *panel;
    }
    std::vector<PooledScrollPanel::View*> Views(bool hiddenToo = false) const {
        return panel->GetObject().GetComponentsBelow<PooledScrollPanel::View>(hiddenToo);
    }
    // Sorted, because views are reused and their order in the scene need not be that of the rows.
    Numbers Shown() const {
        Numbers numbers;
        for (auto* view : Views()) numbers.push_back(*view->Data().As<int>());
        std::ranges::sort(numbers);
        return numbers;
    }
    // Null when the row has no view, so PlaceOf may only be asked about rows in view. With forced
    // the panel brings up the missing row.
    PooledScrollPanel::View* ViewOf(int number, bool forced = false) const {
        return panel->Find<int>([=](int row) { return row == number; }, forced);
    }
    // From the middle of the view.
    Vector2 PlaceOf(int number) const {
        return glm::round(CenterOf(ViewOf(number)->RowObject()) - CenterOf(panel->GetObject()));
    }

    Ref<PooledScrollPanel> panel;
};

TEST_F(PooledScrollPanelTest, EveryDirectionStartsAtItsEdgeAndScrollsToALine) {
    struct Case {
        const char *members, *scrollView;
        Vector2 first, second;
    };
    const char* sideways = R"("horizontal": true, "vertical": false)";
    for (const Case& c : {Case{R"("Direction": "Down")", "", {-50, 125}, {50, 125}},
                          {R"("Direction": "Up", "Align": "Right")", "", {50, -125}, {-50, -125}},
                          {R"("Direction": "Right")", sideways, {-125, 125}, {-125, 25}},
                          {R"("Direction": "Left", "Align": "Left")", sideways, {125, 25}, {125, 125}}}) {
        SCOPED_TRACE(c.members);
        MakePanel(Format(R"("numColumns": 2, {0})", c.members), c.scrollView).Set(FromTo(0, 98), true);
        EXPECT_EQ(Shown(), FromTo(0, 7));
        EXPECT_EQ(PlaceOf(0), c.first);
        // Row 41 is the second of its line, so the view starts with 40, and 41 sits beside it at
        // the starting edge.
        panel->ScrollTo(41);
        RunFor(0.3);
        EXPECT_EQ(Shown(), FromTo(40, 47));
        EXPECT_EQ(PlaceOf(41), c.second);
        panel->ScrollTo(98);
        EXPECT_EQ(Shown(), FromTo(92, 98));
        EXPECT_EQ(Views(true).size(), 8u);
        DestroyNow(&panel->GetObject());
    }
}

TEST_F(PooledScrollPanelTest, ScrollingOnlyRelinksViews) {
    MakePanel(R"("ViewSizeOffsets": [1, 1])").Set(FromTo(0, 9999), true);
    DragWidget("panel", Vector2(0, 420));
    EXPECT_GT(Shown().front(), 0);
    auto glide = [&] {
        panel->Scroller->SetVelocity({0, 3000});
        Frames(30);
    };
    // The first glide may still create views; the second must get by with those.
    glide();
    const int before = Shown().front();
    EXPECT_EQ(AllocationsIn(glide), 0u);
    EXPECT_GT(Shown().front(), before + 5);
    // At most five rows touch the view, and ViewSizeOffsets adds one on each side.
    EXPECT_LE(Views(true).size(), 7u);
    panel->ScrollTo(50);
    EXPECT_EQ(Shown(), FromTo(49, 54));
}

TEST_F(PooledScrollPanelTest, FixedObjectsTakeTheFirstPositions) {
    // The two objects fill positions 0 and 1 and leave two of the four visible places to rows.
    MakePanel(R"("ForcedItems": ["#invite", "#advert"])").Set(FromTo(0, 9), true);
    EXPECT_EQ(Shown(), FromTo(0, 1));
    EXPECT_TRUE(FindWidget("invite") && FindWidget("advert"));
    panel->Replace(FromTo(0, 19));
    EXPECT_EQ(panel->GetDataList().size(), 22u);
    EXPECT_FALSE(panel->GetDataList()[1]);
    // Positions include the fixed objects, so position 1 is advert.
    panel->ScrollTo(1);
    EXPECT_TRUE(!FindWidget("invite") && FindWidget("advert"));
    panel->GetObject().SetActive(false);
    EXPECT_EQ(panel->GetDataList().size(), 2u);
}

TEST_F(PooledScrollPanelTest, QueuedRowsComeOneByOneButAForcedOneAtOnce) {
    MakePanel(R"("ShowTimeout": 0.1)").Set(FromTo(0, 99), true);
    EXPECT_TRUE(Shown().empty());
    RunFor(0.25);
    EXPECT_EQ(Shown(), FromTo(0, 1));
    EXPECT_EQ(ViewOf(70), nullptr);
    // Forcing scrolls to row 70 and skips the queue, while the rows after it come later.
    EXPECT_NE(ViewOf(70, true), nullptr);
    EXPECT_EQ(Shown(), Numbers{70});
    panel->Remove(RowData::Of(71));
    RunFor(1);
    EXPECT_EQ(Shown(), (Numbers{70, 72, 73, 74}));
}

TEST_F(PooledScrollPanelTest, RemovingLeavesNoGapAndNoStrayView) {
    MakePanel().Set(Numbers{0, 1, 2, 3, 4, 5, 6, 7, 1}, true);
    // Of two equal rows the later one goes first, so the row 1 in view stays.
    panel->Remove(RowData::Of(1));
    EXPECT_EQ(Shown(), FromTo(0, 3));
    panel->Remove(RowData::Of(1));
    EXPECT_EQ(Shown(), (Numbers{0, 2, 3, 4}));
    EXPECT_EQ(PlaceOf(2), Vector2(0, 25));
    panel->ScrollTo(2);
    // The offset stays at 200, so the shortened list shows its positions 2 to 5, which are rows 4
    // to 7.
    panel->Remove(RowData::Of(0));
    EXPECT_EQ(Shown(), FromTo(4, 7));
    for (int number : FromTo(0, 7)) panel->Remove(RowData::Of(number));
    EXPECT_TRUE(Shown().empty());
    panel->Add(RowData::Of(8));
    EXPECT_EQ(Shown(), Numbers{8});
}

struct Listener : Object {
    void Shown(PooledScrollPanel::View& view) { heard += Format("+{0}", *view.Data().As<int>()); }
    void Hidden(PooledScrollPanel::View& view) { heard += Format("-{0}", *view.Data().As<int>()); }
    std::string heard;
};

TEST_F(PooledScrollPanelTest, ReplacingKeepsTheViewsOfRowsThatStay) {
    MakePanel().Set(FromTo(0, 4), true);
    auto listener = Make<Listener>();
    panel->OnItemShow.Add<&Listener::Shown>(&*listener);
    panel->OnItemHide.Add<&Listener::Hidden>(&*listener);
    // Rows 3 and 1 keep their views without any report. Row 2 is still in the list, but position 5
    // is out of view, so it is hidden like row 0.
    panel->Replace(Numbers{3, 9, 1, 8, 7, 2});
    EXPECT_EQ(listener->heard, "-0-2+9+8");
    EXPECT_EQ(PlaceOf(3), Vector2(0, 125));
}

TEST_F(PooledScrollPanelTest, SettingWithoutAResetKeepsThePlaceAsFarAsTheListReaches) {
    MakePanel().Set(FromTo(0, 99), true);
    panel->ScrollTo(20);
    panel->GetObject().SetActive(false);
    panel->GetObject().SetActive(true);
    panel->Set(FromTo(100, 199), false);
    EXPECT_EQ(Shown(), FromTo(120, 123));
    // Ten rows allow an offset of 1000 - 350 = 650 at most, so the old place at 2000 is cut back
    // to row 6.
    panel->Set(FromTo(0, 9), false);
    EXPECT_EQ(Shown(), FromTo(6, 9));
}

TEST_F(PooledScrollPanelTest, AShortListIsCentredUntilItOutgrowsTheView) {
    MakePanel(R"("CenterOnSmallContent": true)").Set(FromTo(0, 2), true);
    DragWidget("panel", Vector2(0, 80));
    EXPECT_EQ(PlaceOf(1), Vector2(0, 0));
    panel->Add(RowData::Of(3));
    EXPECT_EQ(PlaceOf(0), Vector2(0, 125));
    EXPECT_TRUE(panel->Scroller->IsEnabled());
    // The 400 of content now fit into 600 and are centred again, with the first row at 200 - 50 =
    // 150.
    Frame::Of(panel->GetObject()).SetSize(Vector2(600));
    EXPECT_EQ(PlaceOf(0), Vector2(0, 150));
}

TEST_F(PooledScrollPanelTest, ScrollingToAnElementGoesByIdentity) {
    std::vector<std::shared_ptr<int>> rows;
    // Numbers repeat after 20, so rows 2 and 22 look alike, and only the offset of 2200 tells
    // which one was reached.
    for (int number : FromTo(0, 29)) rows.push_back(std::make_shared<int>(number % 20));
    MakePanel().Set(rows, true);
    panel->ScrollTo(rows[22]);
    EXPECT_EQ(Shown(), FromTo(2, 5));
    EXPECT_EQ(panel->Scroller->Content()->AnchoredPosition().y, 2200);
}

}
