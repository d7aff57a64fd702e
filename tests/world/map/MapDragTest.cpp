/*
 * Plays drags through from the grab to the drop, the cancel or the loss of the object, and checks
 * what the map reports on the way. Handlers append one character each to a shared story, so a
 * comparison covers the order of events as well as their number. Most tests put down crates, grab
 * one, carry it over cells and release it, then compare the story and the crate's final place.
 */
#include "MapTest.h"

#include "camera/GameCamera.h"
#include "core/Messages.h"
#include "core/time/Delay.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"

using WorldTouches::Press, WorldTouches::Release;

namespace {

const Vector3 Start{0.5f, 0, 0.5f};

// A plus means that the confirm bar was shown and a minus that it was hidden; the other characters
// are chosen by the tests.
std::string story;
template <char Letter> void Note() { story += Letter; }
bool Refuse() { return false; }
void NoteBar(bool show) { story += show ? '+' : '-'; }
// Vetoes only the cancel that follows a failed drop; any other cancel is let through.
void KeepRefusedDrop(bool& allowed, bool failedToAccept) { allowed = !failedToAccept; }
void NoteVerdict(IMapObject&, const NodeArea&, bool isAllowed) { story += isAllowed ? 'y' : 'n'; }
void LowerFlag(IMapObject&, bool& flag) { flag = false; }

class MapDragTest : public MapTest {
protected:
    MapDragTest() { Map::OnConfirmUIRequested.Add<&NoteBar>(); }

    // A press that the camera leaves alone, like one that began in the shop.
    static void PutFingerOn(const Crate& crate) {
        GameCamera::OnClickValidate.Add<&Refuse>();
        Press(crate.Position());
        // Removed at once, so that later presses reach the camera as usual.
        GameCamera::OnClickValidate.Remove<&Refuse>();
    }
    // With the finger on it. Its callbacks note Y and N.
    static void Grab(Crate& crate) {
        PutFingerOn(crate);
        TheMap().StartDrag(&crate, Callback<>(&Note<'Y'>), Callback<>(&Note<'N'>));
    }
    // The finger aims a little below, since the object rides above it.
    static void CarryTo(Vector3 place) { WorldTouches::MoveTo(place - Vector3(1, 0, 1), 0); }
    static void Carry(Crate& crate, std::initializer_list<Vector3> places) {
        // Without this wait a release would count as a quick one, which leaves the drag waiting
        // instead of dropping the object.
        RunFor(0.3);
        for (Vector3 place : places) {
            CarryTo(place);
            Frames();
            // Compared exactly, so the places passed in must be ones that the crate's footprint
            // snaps to. A failure here leaves only this helper, and the test runs on.
            ASSERT_EQ(crate.Position(), place);
        }
    }
    static MeshRenderer& Footprint() { return *TheMap().GetObject().GetComponentBelow<MeshRenderer>(); }
};

TEST_F(MapDragTest, ADropTellsEverybodyInOrder) {
    StartMap(R"("alwaysShowDragConfirm": false)");
    Crate& crate = Put(Start);
    PutFingerOn(crate);
    // Another object is selected before the handlers are added, so the start of the drag has
    // something to deselect, and this selection itself is not noted.
    TheMap().SelectMapObject(&Put({5.5f, 0, 5.5f}));
    Map::OnValidateDragObject.Add<&Note<'v'>>();
    Map::OnObjectDeselect.Add<&Note<'d'>>();
    Map::OnModeChanged.Add<&Note<'m'>>();
    Map::OnObjectSelect.Add<&Note<'s'>>();
    Map::OnObjectRemove.Add<&Note<'('>>();
    Map::OnObjectAdd.Add<&Note<')'>>();
    Map::OnDragCellProgress.Add<&Note<'p'>>();
    Map::OnDragStart.Add<&Note<'S'>>();
    Map::OnDragEnd.Add<&Note<'E'>>();
    Map::OnDragConfirm.Add<&Note<'c'>>();
    Map::BeforeDragConfirm.Add<&Note<'b'>>();
    Map::OnDragFinalize.Add<&Note<'F'>>();

    TheMap().StartDrag(&crate, Callback<>(&Note<'Y'>), Callback<>(&Note<'N'>));
    EXPECT_EQ(story, "vdms()()pS");
    RunFor(0.3);
    story.clear();
    Carry(crate, {{3.5f, 0, 0.5f}});
    Release();
    // OnDragConfirm is heard before BeforeDragConfirm, and the caller's own callback comes last of
    // all. The cell below follows from 3.5 + 24.5 = 28 and 0.5 + 24.5 = 25.
    EXPECT_EQ(story, "()pEcb-()mdFY");
    EXPECT_EQ(CellsOf(crate), std::vector{Vector2Int(28, 25)});
}

TEST_F(MapDragTest, AQuickReleaseAsksAndAPressTakesHoldAgain) {
    StartMap(R"("alwaysShowDragConfirm": false)");
    Crate& crate = Put(Start);
    Grab(crate);
    Release();
    EXPECT_EQ(story, "+");

    Frames();
    Vector3 scroll = GameCamera::PointCamera();
    // Taking hold again continues the same drag: the camera stays put, the origin is still Start,
    // and the crate counts one lift and one drop in all.
    Press(crate.Position());
    Carry(crate, {{3.5f, 0, 0.5f}});
    EXPECT_EQ(GameCamera::PointCamera(), scroll);
    EXPECT_EQ(Map::DraggedObjectPositionOrigin(), Start);
    Release();
    EXPECT_EQ(story, "+-Y");
    EXPECT_EQ(std::pair(crate.lifts, crate.drops), std::pair(1, 1));
}

TEST_F(MapDragTest, ARefusedDropSaysSoAndMovesAside) {
    StartMap(R"("alwaysShowDragConfirm": false)");
    Messages::OnMessageShowRequested.Add<&Note<'!'>>();
    Crate& crate = Put(Start);
    Put({-3.5f, 0, 0.5f});
    Grab(crate);
    Carry(crate, {{-3.5f, 0, 0.5f}});
    Release();
    // The cell at -3.5 is taken, and the first neighbour that the search tries lies one step down
    // in x, hence -4.5. The drop still counts as accepted.
    EXPECT_EQ(crate.Position(), Vector3(-4.5f, 0, 0.5f));
    EXPECT_EQ(story, "!-Y");
}

TEST_F(MapDragTest, WhatALostFingerCarriedWaitsWhereItIs) {
    StartMap(R"("alwaysShowDragConfirm": false)");
    Crate& crate = Put(Start);
    Grab(crate);
    Carry(crate, {{3.5f, 0, 0.5f}});
    // A lost finger is no release: nothing is accepted or cancelled, and the bar asks at the place
    // reached.
    Input::LoseFingers();
    Frames(2);
    EXPECT_EQ(story, "+");
    EXPECT_EQ(Map::DraggedObject(), &crate);
    EXPECT_EQ(crate.Position(), Vector3(3.5f, 0, 0.5f));
}

TEST_F(MapDragTest, ADropWithoutRoomGoesBackToTheLastAllowedCell) {
    StartMap(R"("alwaysShowDragConfirm": false)");
    Crate& crate = Put(Start);
    // Covers x from 3 to 6 and z from -1 to 2. A drop on its centre finds all the neighbouring
    // cells taken as well, while 2.5 is still free.
    Put({4.5f, 0, 0.5f}, {3, 0, 3});
    Grab(crate);
    Carry(crate, {{2.5f, 0, 0.5f}, {4.5f, 0, 0.5f}});

    Map::BeforeDragCancel.Add<&KeepRefusedDrop>();
    Release();
    EXPECT_EQ(story, "+");
    EXPECT_EQ(Map::DraggedObject(), &crate);

    // The crate ends in cell 27, which is 2.5 + 24.5, the last place where it was allowed, and not
    // back at Start. The purchase is refused all the same.
    EXPECT_TRUE(TheMap().DragAccept(true));
    EXPECT_EQ(story, "+-N");
    EXPECT_EQ(CellsOf(crate), std::vector{Vector2Int(27, 25)});
}

TEST_F(MapDragTest, WhatWaitsLearnsThatItsPlaceHasBecomeFree) {
    StartMap();
    Crate &crate = Put(Start), &other = Put({3.5f, 0, 0.5f});
    Grab(crate);
    Carry(crate, {other.Position()});
    Release();
    // Added after the release, so only news that reaches the waiting drag is noted. Two frames
    // without a change bring none, and the freed cell is reported once.
    Map::OnDragCellProgress.Add<&NoteVerdict>();
    Frames(2);
    EXPECT_EQ(story, "+");
    Destroy(&other.GetObject());
    Frames(2);
    EXPECT_EQ(story, "+y");
}

TEST_F(MapDragTest, ATapBesideAWaitingDragAcceptsItUnlessSomebodyObjects) {
    StartMap(R"("cancelDragOnTap": true)");
    Crate &crate = Put(Start), &other = Put({3.5f, 0, 0.5f});
    Grab(crate);
    Release();
    Frames();
    Map::BeforeDragConfirm.Add<&LowerFlag>();
    // The objection keeps the drag waiting. Neither this tap nor the accepting one below is passed
    // on to the crate that was hit.
    WorldTouches::Tap(other.Position());
    EXPECT_EQ(Map::DraggedObject(), &crate);

    Map::BeforeDragConfirm.Remove<&LowerFlag>();
    WorldTouches::Tap(other.Position());
    EXPECT_EQ(story, "+-Y");
    EXPECT_EQ(other.taps, 0);
}

TEST_F(MapDragTest, CancellingAFlippedPurchaseDoesNotBuyIt) {
    StartMap();
    Crate& crate = Put({0.5f, 0, 0}, {3, 0, 2});
    TheMap().StartDrag(&crate, Callback<>(&Note<'Y'>), Callback<>(&Note<'N'>));
    // Flipping restarts the drag, which shows the bar a second time. The cancel must undo the flip
    // too, since a footprint of 3 by 2 snaps differently once its sides are swapped.
    crate.SetFlipped(true, true);
    Map::OnDragEnd.Add<&LowerFlag>();
    EXPECT_TRUE(TheMap().DragCancel(false));
    EXPECT_EQ(story, "++-N");
    EXPECT_FALSE(crate.IsFlipped());
    EXPECT_EQ(crate.Position(), Vector3(0.5f, 0, 0));
}

TEST_F(MapDragTest, WhatIsTurnedBackIsNotSentOntoItsNeighbour) {
    StartMap(R"("alwaysShowDragConfirm": false)");
    Crate& crate = Put({-3.5f, 0, 0.5f}, {3, 0, 1});
    // Covers x from 1 to 8. Flipped, the crate is one cell wide and fits at Start; turned back it
    // would reach from -1 to 2 and overlap. So it has to return to its first place.
    Put({4.5f, 0, 0.5f}, {7, 0, 9});
    Grab(crate);
    crate.SetFlipped(true, true);
    Carry(crate, {Start, {4.5f, 0, 0.5f}});
    Release();
    EXPECT_EQ(story, "-N");
    EXPECT_EQ(crate.Position(), Vector3(-3.5f, 0, 0.5f));
}

TEST_F(MapDragTest, ARestartUnderTheFingerIsReleasedOnce) {
    StartMap();
    Crate& crate = Put(Start);
    Grab(crate);
    crate.SetFlipped(true, true);
    Release();
    // The restart must not leave a second release pending, which would show the bar twice.
    EXPECT_EQ(story, "+");
}

TEST_F(MapDragTest, TheDragOfAnotherObjectDoesNotInheritAPurchase) {
    StartMap();
    Grab(Put(Start));
    // Starting this drag accepts the first one, which gives "-Y". No callbacks are passed here, so
    // accepting it may add only the minus; another Y would come from the first drag.
    TheMap().StartDrag(&Put({3.5f, 0, 0.5f}));
    TheMap().DragAccept(false);
    EXPECT_EQ(story, "-Y-");
}

TEST_F(MapDragTest, ADestroyedObjectEndsItsDragAndFreesTheQueue) {
    StartMap();
    for (bool fingerDown : {true, false}) {
        Crate& crate = Put(Start);
        Grab(crate);
        if (!fingerDown) Release();
        story.clear();
        // The queue is held up while a drag lasts, with the finger down or up, so Q may only
        // follow once the crate is destroyed.
        Delay::CallInQueue(Callback<>(&Note<'Q'>));
        RunFor(1.5);
        Destroy(&crate.GetObject());
        RunFor(1.5);
        EXPECT_EQ(story, "-NQ");
        EXPECT_FALSE(Map::IsDragging());
        // Lifts the finger of the first round, so that the next one can begin with a fresh press.
        Release();
        Frames();
    }
}

TEST_F(MapDragTest, LoadingAProfileCancelsTheDrag) {
    StartMap();
    Crate& crate = Put(Start);
    Grab(crate);
    Carry(crate, {{3.5f, 0, 0.5f}});
    SaveAndReload();
    EXPECT_EQ(story, "-N");
    EXPECT_EQ(crate.Position(), Start);
    EXPECT_EQ(Map::CurrentSelected(), nullptr);
}

TEST_F(MapDragTest, TheMapScrollsUnderAnObjectHeldAtTheEdge) {
    StartMap();
    Crate& crate = Put(Start);
    Grab(crate);
    RunFor(2);
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);

    Input::Move(Vector2(Screen::Size()) * Vector2(0.99f, 0.5f));
    // Lets the crate jump to the finger first, so that the distance measured afterwards comes from
    // scrolling alone.
    Frames(2);
    Vector3 atEdge = crate.Position();
    RunFor(0.5);
    EXPECT_GT(crate.Position().x, atEdge.x + 2);
}

TEST_F(MapDragTest, TheFootprintShowsEachRefusedCellAndFadesAway) {
    StartMap();
    Put({1.5f, 0, -0.5f});
    TheMap().StartDrag(&Put({0.5f, 0, 0}, {3, 0, 2}));
    RunFor(1.5);

    std::vector<Vector3> allowed, refused;
    const auto& vertices = Footprint().GetMesh().Vertices();
    // Each cell is drawn with four vertices, and the first and the last are opposite corners, so
    // their middle is the cell's centre. Cells with no alpha are not shown. Of the 3 * 2 = 6 cells
    // one is taken, which leaves five allowed.
    for (size_t i = 0; i < vertices.size(); i += 4) {
        Vector3 centre = Footprint().GetObject().ToWorld((vertices[i].position + vertices[i + 3].position) * 0.5f);
        if (Color32 color = vertices[i].color; color.a > 0) (color.r > color.g ? refused : allowed).push_back(centre);
    }
    EXPECT_EQ(refused, std::vector{Vector3(1.5f, 0, -0.5f)});
    EXPECT_EQ(allowed.size(), 5u);

    TheMap().DragCancel(false);
    Frames(2);
    EXPECT_TRUE(Footprint().IsEnabled());
    RunFor(1.5);
    EXPECT_FALSE(Footprint().IsEnabled());
}

}
