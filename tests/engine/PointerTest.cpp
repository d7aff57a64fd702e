/*
 * Plays fingers on small widget trees built from JSON and checks which widget is hit, which
 * handlers hear of it and in what order. The probes write into one shared list, heard, which the
 * tests compare with the expected lines and empty between steps. Input calls only queue what a
 * finger does, so a Frames() or RunFor() has to follow before its effect can be checked. The
 * screen's middle is at (800, 450), and a widget without a position sits there. Several tests are
 * about time: a tap may be withheld from a widget that has only just appeared or changed under the
 * finger.
 */
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/GraphicRaycaster.h"
#include "support/GameTest.h"

using testing::ElementsAre;

// Holds what the handlers told, in the order they ran. PointerProbe writes "name event", DragProbe
// a bare "begin" or "end".
static std::vector<std::string> heard;

class PointerProbe : public Component, public IPressHandler, public IClickHandler, public IHoverHandler {
    OBJECT(PointerProbe, Component)
public:
    void OnPointerDown(PointerEvent&) override { Note("down"); }
    void OnPointerUp(PointerEvent&) override { Note("up"); }
    void OnPointerClick(PointerEvent&) override { Note("click"); }
    void OnPointerEnter(PointerEvent&) override { Note("enter"); }
    void OnPointerLeave(PointerEvent&) override { Note("leave"); }
    // The METHODS line below makes this callable from data as well: the last test's onClick names
    // it with the argument "buys", which gives "window buys".
    void Note(std::string what) { heard.push_back(Format("{0} {1}", GetObject().Name(), what)); }
};
FIELDS(PointerProbe)
METHODS(PointerProbe, Note)

class DragProbe : public Widget, public IDragHandler {
    OBJECT(DragProbe, Widget)
public:
    void OnDragBegin(PointerEvent&) override { heard.push_back("begin"); }
    // Puts the widget's own position under the pointer, so a drag that ends at x 1100 leaves its
    // centre there. The result of ScreenToWorld is dereferenced unchecked, so the pointer must be
    // at a place that it can map.
    void OnDrag(PointerEvent& event) override { GetObject().SetPosition(*GetFrame().ScreenToWorld(event.position)); }
    void OnDragEnd(PointerEvent&) override { heard.push_back("end"); }
};
FIELDS(DragProbe)

class DroppingRaycaster : public GraphicRaycaster {
    OBJECT(DroppingRaycaster, GraphicRaycaster)
public:
    // The base has to run first, since the filter works on what it has found. It goes over the
    // whole vector, including entries that were there before the call.
    void Raycast(const PointerEvent& pointer, std::vector<RaycastResult>& results) override {
        GraphicRaycaster::Raycast(pointer, results);
        std::erase_if(results, [](const RaycastResult& result) { return result.object->Name() == "dropped"; });
    }
};
FIELDS(DroppingRaycaster)

struct PointerTest : GameTest {
    // From the middle of the screen.
    static std::string NameAt(float x, float y) {
        // An offset of (70, 0) asks at (870, 450). Where nothing is hit the answer is an empty
        // name, so that the tables can expect "" for it. An event system must exist.
        SceneObject* object = EventSystem::Current()->ObjectAt({800 + x, 450 + y});
        return object ? object->Name() : "";
    }
};

// The icon has an image to be hit but no handler, so its events climb to the nearest ancestor that
// has one, and stop there: outer hears nothing while inner runs.
TEST_F(PointerTest, EventsGoToTheNearestRunningHandlerAbove) {
    BuildUi(R"({ "name": "outer", "parts": ["PointerProbe"], "children": [
        { "name": "inner", "parts": ["PointerProbe"], "children": [
            { "name": "icon", "frame": { "size": 100 }, "image": {} }] }] })");
    TapWidget("icon");
    EXPECT_THAT(std::exchange(heard, {}),
                ElementsAre("inner enter", "inner down", "inner up", "inner click", "inner leave"));

    // A disabled handler is passed over and the next one above gets the events. The drag ends 200
    // away, outside the icon of size 100, so "leave" comes while the finger is still down, before
    // "up", and there is no click.
    WidgetAt<PointerProbe>("inner").SetEnabled(false);
    DragWidget("icon", Vector2(200, 0));
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("outer enter", "outer down", "outer leave", "outer up"));

    DestroyNow(EventSystem::Current());
    TapWidget("icon");
    EXPECT_TRUE(heard.empty());
}

TEST_F(PointerTest, ASecondTapReachesOnlyWhatTookTheFirst) {
    BuildUi(R"({ "name": "screen", "children": [
        { "name": "button", "frame": { "size": 100 }, "panel": {}, "parts": ["PointerProbe"] },
        { "name": "dialog", "frame": { "size": 100 }, "panel": {}, "parts": ["PointerProbe"] }] })");
    SceneObject &button = WidgetAt("button"), &dialog = WidgetAt("dialog");
    // The world sees it as a pointer, and nobody else tells of it here.
    auto tap = [](float x = 0) {
        Input::Press({800 + x, 450});
        Frames();
        // Has to be read between press and release, because after the release the pointer isn't
        // held in either case.
        const bool isSeen = Input::PointerHeld();
        Input::Release();
        Frames();
        std::erase_if(heard, [](const std::string& line) { return !line.ends_with("click"); });
        // Three outcomes: "" if the press was withheld even from Input, "the world" if Input saw
        // it but no widget was clicked, otherwise the first click, with heard emptied for the next
        // tap.
        return !isSeen ? "" : heard.empty() ? "the world" : std::exchange(heard, {}).front();
    };
    // Each change happens between two taps on the same spot. If the button is still there
    // unchanged the second tap clicks it again; if it is covered, hidden or renewed, the tap is
    // swallowed and doesn't fall through to the dialog, the world or the button's new meaning.
    const std::tuple<const char*, std::function<void()>, const char*> changes[] = {
        {"nothing changes", [] {}, "button click"},
        {"something covers it", [&] { dialog.SetActive(true); }, ""},
        {"it leaves", [&] { button.SetActive(false); }, ""},
        {"it does something else", [&] { EventSystem::Renew(*button.Parent()); }, ""}};
    for (const auto& [what, change, second] : changes) {
        SCOPED_TRACE(what);
        button.SetActive(true);
        dialog.SetActive(false);
        // Lets the last case's taps grow old, so that the first tap of this one counts as a fresh
        // one.
        RunFor(0.5);
        EXPECT_EQ(tap(), "button click");
        change();
        // Three taps in a row, 0.2 seconds apart, must all end alike: somebody who keeps tapping
        // at this pace is still continuing the first tap.
        for (int more = 0; more < 3; ++more, RunFor(0.2)) EXPECT_EQ(tap(), second) << "he goes on";
    }
    dialog.SetActive(true);
    // At x 1100 there is no widget, as both are 100 wide around 800. This tap in another place
    // breaks the series, so the next one may click the dialog without a wait.
    EXPECT_EQ(tap(300), "the world");
    EXPECT_EQ(tap(), "dialog click") << "he was elsewhere meanwhile";
    dialog.SetActive(false);
    // Without a tap elsewhere it is the pause that ends the series: 0.4 seconds are enough, while
    // the 0.2 in the loop above were not.
    RunFor(0.4);
    EXPECT_EQ(tap(), "button click") << "he has seen it";
}

TEST_F(PointerTest, AFingerThatIsLostClicksNothing) {
    BuildUi(R"({ "name": "buy", "frame": { "size": 100 }, "panel": {}, "parts": ["PointerProbe"] })");
    Input::Press(CenterOf("buy"));
    Frames();
    // The handler still hears "up" and "leave", so it isn't left pressed; only the click is
    // missing.
    Input::LoseFingers();
    Frames();
    EXPECT_THAT(heard, ElementsAre("buy enter", "buy down", "buy up", "buy leave"));
}

TEST_F(PointerTest, WhoeverTapsOnOrSwipesWhereSomethingHasComeUpIsHeard) {
    BuildUi(R"({ "name": "screen", "children": [
        { "name": "button", "frame": { "size": 100 }, "panel": {}, "parts": ["PointerProbe"] },
        { "name": "dialog", "frame": { "size": 400 }, "panel": {}, "parts": ["PointerProbe"] }] })");
    SceneObject& dialog = WidgetAt("dialog");
    auto openAndPress = [&] {
        // The pause keeps the taps of the previous part from counting. Then the button is tapped
        // and the dialog put over it, so that the press that follows lands on something its finger
        // wasn't meant for. The button's own events are cleared away.
        RunFor(1);
        dialog.SetActive(false);
        TapWidget("button");
        dialog.SetActive(true);
        heard.clear();
        Input::Press({800, 450});
        Frames();
    };
    openAndPress();
    Input::Release();
    // The check comes before each tap, so the last one proves that four taps in a row were
    // swallowed. Only the fifth, after 5 * 0.2 = 1 second, gets through, and its enter, down, up,
    // click and leave make the 5 lines. Constant tapping can't lock the dialog forever.
    for (int more = 0; more < 5; ++more) {
        EXPECT_TRUE(heard.empty()) << more;
        RunFor(0.2);
        Input::Press({800, 450});
        Frames();
        Input::Release();
        Frames();
    }
    EXPECT_EQ(heard.size(), 5u) << "he has had a second to see it";

    openAndPress();
    // Five pixels still count as a tap, so the press stays withheld. A hundred make it a swipe,
    // and then it is handed on late, at the place where the finger is now.
    Input::Move({805, 450});
    Frames(2);
    EXPECT_FALSE(Input::PointerHeld()) << "a tap that slips";
    Input::Move({900, 450});
    Frames(2);
    EXPECT_TRUE(Input::PointerHeld());
    EXPECT_EQ(Input::PointerPosition(), Vector2(900, 450));
    Input::Release();
    Frames();
    // The dialog reaches from 600 to 1000, so the finger lifts inside it at 900. There is no click
    // all the same, since the press got through only as a swipe.
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("dialog enter", "dialog down", "dialog up", "dialog leave"));
}

TEST_F(PointerTest, WhatCostsTakesNoTapBeforeThePlayerCanHaveSeenIt) {
    BuildUi(R"({ "name": "screen", "children": [
        { "name": "door", "frame": { "size": 100, "position": [300, 0] }, "panel": {}, "parts": ["PointerProbe"] },
        { "name": "pay", "frame": { "size": 100 }, "panel": {}, "parts": ["PointerProbe", "TapsAfterPause"] }] })");
    SceneObject& pay = WidgetAt("pay");
    auto tap = [](float x) {
        Input::Press({800 + x, 450});
        Frames();
        Input::Release();
        Frames();
    };
    auto appear = [&] { pay.SetActive(true); };
    auto renew = [&] { EventSystem::Renew(*pay.Parent()); };
    auto answer = [&] { tap(300), appear(); };
    // AnswerOtherwise has to come between the tap and the appearance. It marks what follows as
    // something the tap didn't ask for, and the wait becomes longer: 0.8 seconds are too short
    // here, where 0.5 are enough after a plain answer.
    auto answerOtherwise = [&] { tap(300), EventSystem::AnswerOtherwise(), appear(); };
    // The tap after 0.55 seconds is itself too early and is swallowed. The cases that use this ask
    // how long the wait is from there on.
    auto tooSoon = [&] { appear(), RunFor(0.55f), tap(0); };
    // The widget appears while the finger is still dragging and is held for another second. That
    // second doesn't count: after the release 0.4 seconds are still too short and 0.5 are enough.
    auto appearInADrag = [&] {
        Input::Press({1100, 450});
        Frames();
        Input::Move({1300, 450});
        Frames();
        appear();
        RunFor(1);
        Input::Release();
        Frames();
    };
    // Each row has the change, whether "pay" is there beforehand, the wait after the change and
    // whether the tap then clicks. Early taps start the wait again: tooSoon and 0.45 make a full
    // second since it appeared, more than the 0.9 that suffice untouched, and yet the tap is lost.
    // In the last row it is hidden and shown within one frame, which counts as no change, so no
    // wait is needed.
    const std::tuple<const char*, std::function<void()>, bool, float, bool> cases[] = {
        {"it comes by itself", appear, false, 0.5f, false},
        {"it has stood for a moment", appear, false, 0.9f, true},
        {"he taps on since it came, at an uneven pace", tooSoon, false, 0.45f, false},
        {"he taps on beside it, too", [&] { tooSoon(), RunFor(0.4f), tap(-300); }, false, 0.4f, false},
        {"he tries again, after a tap that came too soon", tooSoon, false, 0.6f, true},
        {"it costs something else by itself", renew, true, 0.1f, false},
        {"that was a moment ago", renew, true, 0.5f, true},
        {"a tap elsewhere has brought it", answer, false, 0.4f, false},
        {"he has tapped for it", answer, false, 0.5f, true},
        {"a tap elsewhere has given it another price", [&] { tap(300), renew(); }, true, 0.4f, false},
        {"a tap elsewhere has brought it instead of what it meant", answerOtherwise, false, 0.8f, false},
        {"he has seen that, too", answerOtherwise, false, 1, true},
        {"his eyes followed his finger", appearInADrag, false, 0.4f, false},
        {"the drag was for it", appearInADrag, false, 0.5f, true},
        {"its list fills itself anew", [&] { pay.SetActive(false), appear(); }, true, 0, true}};
    for (const auto& [what, change, isThere, wait, isHeard] : cases) {
        pay.SetActive(isThere);
        // Two seconds outlast the waits in the table, so no case inherits anything from the one
        // before.
        RunFor(2);
        change();
        RunFor(wait);
        heard.clear();
        tap(0);
        // The count is compared with a bool, so a click that came twice would fail as well.
        EXPECT_EQ(std::ranges::count(heard, "pay click"), isHeard) << what;
    }

    constexpr int thumb = 1;
    pay.SetActive(false);
    Input::Press({1100, 450}, thumb);
    Frames();
    Input::Move({1300, 450}, thumb);
    // Unlike the finger in appearInADrag this one has rested for 3 seconds before "pay" appears.
    // It stays down during the tap of the other finger, which must click nevertheless.
    RunFor(3);
    appear();
    RunFor(1);
    heard.clear();
    tap(0);
    EXPECT_EQ(std::ranges::count(heard, "pay click"), 1) << "a thumb that holds the device doesn't stop him looking";
    Input::Release(thumb);

    RunFor(2);
    heard.clear();
    Input::Press({800, 450});
    Frames();
    // The price changes between press and release. A whole second passes, longer than a renewed
    // widget needs before a new press, but this press was meant for the old price and must not
    // click.
    renew();
    RunFor(1);
    Input::Release();
    Frames();
    EXPECT_EQ(std::ranges::count(heard, "pay click"), 0) << "it costs something else under the finger";
}

TEST_F(PointerTest, WhatIsDraggedHidesNothingAndHearsNoEndOnceHidden) {
    BuildUi(R"({ "children": [
        { "name": "tile", "frame": { "size": 100, "position": [300, 0] }, "panel": {}, "parts": ["PointerProbe"] },
        { "name": "tool", "frame": { "size": 200 }, "panel": {}, "parts": ["DragProbe"] }] })");
    // The tile hears "enter" although the tool, twice its size, lies over it by then: what is
    // being dragged doesn't block the hit beneath it.
    DragWidget("tool", "tile");
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("begin", "tile enter", "end", "tile leave"));
    EXPECT_NEAR(CenterOf("tool").x, 1100, 0.1);

    // The tool now covers 1000 to 1200 and the tile 1050 to 1150, so 1180 grabs the tool without
    // touching the tile, and heard stays free of tile events.
    Input::Press({1180, 450});
    Frames();
    Input::Move({1300, 450});
    Frames();
    WidgetAt("tool").SetActive(false);
    Input::Release();
    Frames();
    EXPECT_THAT(heard, ElementsAre("begin"));
}

TEST_F(PointerTest, TheTopmostTouchableWidgetIsHit) {
    BuildUi(R"({ "children": [
        { "name": "lifted", "frame": { "size": 50, "position": [-200, 0] }, "panel": {},
          "canvas": { "overrideSorting": true, "sortingOrder": 1 } },
        { "name": "back", "frame": { "size": 600 }, "panel": {} },
        { "name": "words", "text": { "text": "over all" } },
        { "name": "ghost", "group": { "touchable": false }, "children": [{ "panel": {} }] },
        { "name": "flat", "scale": 0, "panel": {} },
        { "name": "turned", "rotation": [0, 0, 90], "frame": { "size": [200, 20], "position": [200, 0] }, "panel": {} },
        { "frame": { "size": 100 }, "mask": {}, "children": [{ "name": "masked", "frame": { "size": 200 }, "panel": {} }] }] })");
    // The mask cuts "masked" off at 50, so 70 falls through to "back", which itself ends at 300.
    // "lifted" wins by its sorting order although "back" comes after it. "turned" stands upright,
    // 20 wide and 200 high around x 200: (200, 90) is on it and (250, 0) isn't.
    const std::tuple<float, float, const char*> cases[] = {{0, 0, "masked"},    {70, 0, "back"},     {400, 0, ""},
                                                           {-200, 0, "lifted"}, {200, 90, "turned"}, {250, 0, "back"}};
    for (auto [x, y, name] : cases) EXPECT_EQ(NameAt(x, y), name) << x << ", " << y;

    // Without its own order the canvas falls back to its place among the siblings, which is below
    // "back".
    WidgetAt<Canvas>("lifted").SetOverrideSorting(false);
    EXPECT_EQ(NameAt(-200, 0), "back");
    WidgetAt("back").SetAsLastSibling();
    EXPECT_EQ(NameAt(0, 0), "back");
}

TEST_F(PointerTest, ARaycasterFiltersItsNestedCanvasesAndFindsNothingWhileTheRootIsOff) {
    Canvas& root = Build<Canvas>(R"({ "parts": ["Canvas", "DroppingRaycaster", "EventSystem"], "children": [
        { "name": "kept", "panel": {}, "canvas": { "overrideSorting": true } },
        { "name": "dropped", "panel": {}, "canvas": { "overrideSorting": true } }] })");
    // Both canvases sort for themselves, yet the raycaster on the root still decides about them:
    // "dropped", the later sibling, is filtered out and "kept" is found.
    EXPECT_EQ(NameAt(0, 0), "kept");
    root.SetEnabled(false);
    EXPECT_EQ(NameAt(0, 0), "");
}

TEST_F(PointerTest, ASmallButtonTakesNearMissesButNotFromANeighbourNorThroughACover) {
    BuildUi(R"({ "name": "backdrop", "button": {}, "children": [
        { "name": "large", "frame": { "size": 100, "position": [62, 0] }, "button": {} },
        { "name": "small", "frame": { "size": 20 }, "button": {} },
        { "name": "twin", "frame": { "size": 20, "position": [0, 40] }, "button": {} },
        { "name": "cover", "frame": { "size": 100, "position": [0, -65] }, "panel": {} }] })");
    // The small button reaches from -10 to 10. At -25 the miss is 15 and is forgiven, at -32 it is
    // 22 and isn't. At 15 the point is really inside "large", which begins at 12. Between the
    // small ones the nearer edge wins: y 18 is 8 from "small" and 12 from "twin", y 22 the
    // reverse. At y -20 the cover, which ends at -15, keeps the tap.
    const std::tuple<float, float, const char*> cases[] = {{-25, 0, "small"}, {-32, 0, "backdrop"}, {15, 0, "large"},
                                                           {0, 18, "small"},  {0, 22, "twin"},      {0, -20, "cover"}};
    for (auto [x, y, name] : cases) EXPECT_EQ(NameAt(x, y), name) << x << ", " << y;
}

TEST_F(PointerTest, AButtonCallsDataFirstAndSurvivesListenersThatReplaceThemselves) {
    BuildUi(R"({ "name": "window", "parts": ["PointerProbe"], "children": [{ "name": "buy", "panel": {},
        "button": { "onClick": { "method": "Note", "arguments": ["buys"] } } }] })");
    Button& button = WidgetAt<Button>("buy");
    auto tap = [] {
        TapWidget("buy");
        std::erase_if(heard, [](auto& line) { return line == "window enter" || line == "window leave"; });
        return std::exchange(heard, {});
    };
    // The listener empties the list that is being called, itself included, and goes on using what
    // it captured, so the button must keep it alive until it returns. What it adds meanwhile waits
    // for the next tap.
    button.AddListener({&button, [&] {
                            button.RemoveAllListeners();
                            button.AddListener({&button, [] { heard.push_back("second"); }});
                            heard.push_back("first");
                        }});
    EXPECT_THAT(tap(), ElementsAre("window buys", "first"));
    // RemoveAllListeners took only what code had added; the call from the data is still there and
    // still comes first.
    EXPECT_THAT(tap(), ElementsAre("window buys", "second"));
    // A button that isn't interactable still takes the tap, so the window hears nothing. Once
    // disabled it no longer does, and the events climb from its panel to the window's probe.
    button.SetInteractable(false);
    EXPECT_THAT(tap(), ElementsAre());
    button.SetEnabled(false);
    EXPECT_THAT(tap(), ElementsAre("window down", "window up", "window click"));
}
