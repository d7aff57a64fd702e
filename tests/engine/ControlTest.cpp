/*
 * Plays a finger, a wheel and a keyboard to scroll views, toggles and input fields. Input only
 * takes the events in; the widgets answer when frames run, which the tests do themselves or leave
 * to helpers such as TapWidget. ScrollTest builds one list for its tests and notes in told what
 * the view reports.
 */
#include "engine/system/Input.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "support/GameTest.h"

namespace {

// Ten rows of 100 in a view of 300 × 400.
struct ScrollTest : GameTest {
    ScrollTest() {
        view = BuildUi(R"({ "name": "view", "use": "widgets/ScrollList", "frame": { "size": [300, 400] },
            "set": { "list/Column.spacing": 0 }, "children": [
                { "name": "viewport/list", "children": [{ "name": "row", "frame": { "size": 100 }, "toggle": {} }] }] })")
                   .GetComponent<ScrollView>();
        for (int row = 1; row < 10; ++row) Instantiate(WidgetAt("row"), &WidgetAt("list"));
        Frames();
        // Added after the first frames, so told holds nothing of the list's first layout.
        view->OnScrolled.Add<&Note>();
    }
    // 0 at the top and 600 at the bottom, as 1000 of rows pass through a view of 400.
    float Scrolled() const { return view->Content()->AnchoredPosition().y; }
    static void Note(Vector2 position) { told.push_back(position.y); }

    Ref<ScrollView> view;
    static inline std::vector<float> told;
};

TEST_F(ScrollTest, AFlingGlidesOnClicksNoRowAndComesToRest) {
    const Vector2 start = CenterOf("row");
    Input::Press(start);
    for (int step = 1; step <= 9; ++step) {
        Frames();
        // The finger moves 5 pixels in each of nine frames, 45 in all; a press that has become a
        // drag must not switch the row it began on.
        Input::Move(start + Vector2(0, 5 * step));
    }
    Input::Release();
    Frames();
    float released = Scrolled();
    EXPECT_GT(released, 20);
    RunFor(4);
    EXPECT_GT(Scrolled(), released + 50);
    EXPECT_FALSE(WidgetAt<Toggle>("row").IsOn());
    // Once at rest, the view must report nothing more.
    told.clear();
    Frames(5);
    EXPECT_TRUE(told.empty());
}

TEST_F(ScrollTest, TheEndsGiveWayAndSpringBack) {
    DragWidget("view", Vector2(0, -300));
    // Beyond its end the list follows only partly: a finger that moves 300 gets it less than 200
    // past the top.
    EXPECT_THAT(Scrolled(), testing::AllOf(testing::Lt(-50), testing::Gt(-200)));
    RunFor(1);
    EXPECT_NEAR(Scrolled(), 0, 0.02);

    view->SetVelocity({0, 5000});
    RunFor(2);
    EXPECT_NEAR(Scrolled(), 600, 0.02);

    while (WidgetAt("list").Children().size() > 2) DestroyNow(&WidgetAt("row"));
    RunFor(1);
    // Two rows are 200 high and fit into the view of 400, so the list goes back to the top and the
    // bar loses its handle.
    EXPECT_NEAR(Scrolled(), 0, 0.02);
    EXPECT_FALSE(FindWidget("handle"));
}

TEST_F(ScrollTest, CodeTheBarAndTheWheelMoveItToo) {
    view->Content()->SetAnchoredPosition({0, 150});
    Frames(2);
    // The position is told as a share that is 1 at the top: 1 - 150 / 600 = 0.75. Two frames bring
    // a single report.
    EXPECT_THAT(told, testing::ElementsAre(0.75f));

    DragWidget("handle", Vector2(0, -400));
    EXPECT_NEAR(Scrolled(), 600, 0.02);

    // The wheel turns what is under the pointer, so that has to be over the view first.
    Input::Move(CenterOf("view"));
    Input::TurnWheel(100);
    Frames();
    EXPECT_NEAR(Scrolled(), 0, 0.02);
}

using ControlTest = GameTest;

TEST_F(ControlTest, OneOfExclusiveTogglesIsOn) {
    Data("templates/Switch.json", R"({ "frame": { "size": 60 }, "toggle": { "whenOn": "#on", "whenOff": "#off" },
        "children": [{ "name": "on" }, { "name": "off" }] })");
    BuildUi(R"({ "row": {}, "children": [
        { "name": "a", "use": "Switch", "toggle": { "exclusive": true, "on": true } },
        { "name": "b", "use": "Switch", "toggle": { "exclusive": true } },
        { "name": "free", "use": "Switch" }] })");
    // The second tap on "b" must leave it on: an exclusive toggle goes off only when another comes
    // on. "free" belongs to no such set and is switched off by its own tap.
    for (const char* name : {"free", "b", "b"}) TapWidget(name);
    EXPECT_TRUE(FindWidget("a/off") && FindWidget("b/on") && FindWidget("free/on"));
    TapWidget("free");
    EXPECT_FALSE(FindWidget("free/on"));
}

TEST_F(ControlTest, AFieldTakesWholeCharactersOnlyWhileItHasTheKeyboard) {
    BuildUi(R"({ "name": "field", "use": "widgets/InputField", "inputField": { "limit": 4 } })");
    auto type = [](std::string_view text) {
        Input::TypeText(text);
        Frames();
        return TextOf("field/label");
    };
    EXPECT_EQ(type("deaf"), "");
    TapWidget("field");
    // The backspace finds an empty field, the tab is dropped, and the limit of 4 cuts off the last
    // two letters. It counts characters, not bytes, of which each of these letters has two.
    EXPECT_EQ(type("\bМа\tшаня"), "Маша");
    EXPECT_FALSE(FindWidget("placeholder"));
    // Two backspaces take two whole letters. The line break gives the keyboard up, so "late" goes
    // nowhere.
    EXPECT_EQ(type("\b\bй\nlate"), "Май");

    TapWidget("field");
    Tap({10, 10});
    EXPECT_EQ(type("x"), "Май");
    EXPECT_FALSE(FindWidget("caret"));
}

TEST_F(ControlTest, AFieldTakesAPastedTextAsOneLineOfWhatItsFontShows) {
    BuildUi(R"({ "name": "field", "use": "widgets/InputField" })");
    TapWidget("field");
    Input::PasteText("\tMy 👨‍👩‍👧 cow\r\nis ill\b❤️\n");
    Frames();
    // The family with its joiners and the heart vanish, which leaves two spaces after "My". Each
    // line break becomes one space, \r\n included, and a pasted backspace deletes nothing.
    EXPECT_EQ(TextOf("field/label"), "My  cow is ill ");
    Input::TypeText("\b!");
    Frames();
    EXPECT_EQ(TextOf("field/label"), "My  cow is ill!");
}

}
