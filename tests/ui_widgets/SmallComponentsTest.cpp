/*
 * Checks small components that link texts, switches and animators: a running counter, a text that
 * shrinks to fit, a toggle, a receiver of clip events and a view that follows an entity's state.
 * Each test builds one object from JSON, calls the component and reads the result from the text,
 * the animator's flags or the mode. The counter and the toggle share the "Flags" controller, each
 * with a flag of its own.
 */
#include "engine/anim/Animator.h"
#include "support/EntityTest.h"
#include "ui_widgets/switches/AnimatorEventReciever.h"
#include "ui_widgets/switches/EntityStateViewController.h"
#include "ui_widgets/switches/ToggleSlider.h"
#include "ui_widgets/texts/AutoSizingText.h"
#include "ui_widgets/texts/CounterText.h"

namespace {

class SmallComponentsTest : public EntityTest {
protected:
    // The counter reports its arrival through "play" and the toggle its mode through "isOn".
    SmallComponentsTest() {
        Data("animators/Flags.json",
             R"({ "parameters": { "play": false, "isOn": false }, "states": { "idle": { "clip": {} } } })");
    }
    // The members are extra JSON fields of the counter. Without them a comma remains before the
    // closing brace, which the JSON reader has to accept.
    CounterText& Counter(std::string_view members = "") {
        return *BuildUi(Format(R"({ "name": "number", "text": {}, "animator": { "controller": "Flags" },
            "counterText": { "text": "#", "anim": "#", {0} } })",
                               members))
                    .GetComponent<CounterText>();
    }
    static bool Arrived() { return WidgetAt<Animator>("number").GetBool("play"); }
};

TEST_F(SmallComponentsTest, ACountTakesAboutTheSameTimeHoweverFarItGoes) {
    CounterText& counter = Counter();
    counter.Set(0);
    // The distances are 100, 89900 and 10, the last one downwards, yet each count must still be
    // running at 0.5 seconds and done at 0.9. Each new count also has to clear the flag of the one
    // before.
    for (int target : {100, 90000, 89990}) {
        counter.RunCounter(target);
        RunFor(0.5);
        EXPECT_FALSE(Arrived()) << target;
        EXPECT_NE(TextOf("number"), ToText(target));
        RunFor(0.4);
        EXPECT_TRUE(Arrived()) << target;
        EXPECT_EQ(TextOf("number"), ToText(target));
    }
    // With start and target equal the count arrives at once, before a frame has run.
    counter.RunCounter(10, 10);
    EXPECT_EQ(TextOf("number"), "10");
    EXPECT_TRUE(Arrived());
}

TEST_F(SmallComponentsTest, HidingStopsACountAndOnlyABareNumberCountsOn) {
    CounterText& counter = Counter(R"("pattern": "x{0}", "time": 0, "step": 0.1)");
    counter.RunCounter(0, 50);
    // At a tenth of a second a step the text has come to "x3" by now.
    RunFor(0.27);
    counter.GetObject().SetActive(false);
    // A count requested while the object is hidden must not start, nor resume when it is shown
    // again.
    counter.RunCounter(7, 9);
    counter.GetObject().SetActive(true);
    // Without a start value the count goes on from the shown text. The pattern made that "x3",
    // which is no bare number, so one error is logged and the text stays.
    counter.RunCounter(9);
    RunFor(1);
    EXPECT_TRUE(TookOneError("x3"));
    EXPECT_EQ(TextOf("number"), "x3");
}

TEST_F(SmallComponentsTest, AnAutoSizingTextShrinksOnlyWhatIsTooWide) {
    auto& text = *BuildUi(R"({ "frame": { "size": [100, 40] }, "autoSizingText": {} })").GetComponent<Text>();
    text.SetText("Far too many words");
    // A text that is too wide is scaled to 90 of the frame's 100 units: a width of 180 would give
    // a scale of 0.5. The short text afterwards has to bring the scale back to 1.
    EXPECT_FLOAT_EQ(text.GetObject().LocalScale().y * text.PreferredWidth(), 90);
    text.SetText("Few");
    EXPECT_EQ(text.GetObject().LocalScale(), Vector3(1));
}

TEST_F(SmallComponentsTest, AToggleSliderTellsItsAnimatorAlsoAfterHiding) {
    auto& toggle = Build<ToggleSlider>(R"({ "animator": { "controller": "Flags" },
        "toggleSlider": { "animator": "#", "ModeObjects": [{}, {}] } })");
    const Animator& animator = *toggle.GetComponent<Animator>();
    toggle.SetMode(1);
    // The flag has to be set again, or kept, when the object returns.
    toggle.GetObject().SetActive(false);
    toggle.GetObject().SetActive(true);
    EXPECT_TRUE(animator.GetBool("isOn"));
    toggle.SetMode(0);
    EXPECT_FALSE(animator.GetBool("isOn"));
}

TEST_F(SmallComponentsTest, AClipsEventReachesCodeByItsName) {
    // Static, because the lambda is a template argument and can't capture a local variable.
    static std::string heard;
    auto& receiver = Build<AnimatorEventReciever>(R"({ "animatorEventReciever": {}, "animator": { "controller": {
        "states": { "open": { "clip": { "length": 1, "events": [[0.5, "MakeEvent", "lid"]] } } } } } })");
    receiver.onEvent.Add<[](const std::string& name) { heard += name; }>();
    RunFor(1);
    EXPECT_EQ(heard, "lid");
}

TEST_F(SmallComponentsTest, AViewTakesTheModeOfItsOwnersState) {
    EntityKind("mill", "{}");
    StartPlayer();
    EntityBase &former = Create("mill"), &mill = Create("mill");
    for (bool useDefault : {true, false}) {
        auto& view = Build<EntityStateViewController>(
            Format(R"({ "modeSwitcher": { "ModeObjects": [{}, { "ModeName": "BROKEN" }] },
                "entityStateViewController": { "_modeSwitcher": "#", "useDefaultMode": {0} } })",
                   useDefault ? "true" : "false"));
        const ModeSwitcher& modes = *view.GetComponent<ModeSwitcher>();
        view.Init(&former, Kind("mill"));
        // The second Init must let go of the former owner; its change to IDLE below would
        // otherwise disturb the mode taken from the mill.
        view.Init(&mill, Kind("mill"));
        mill.StateChange(EntityState::BROKEN);
        former.StateChange(EntityState::IDLE);
        EXPECT_EQ(modes.Mode(), 1);
        mill.StateChange(EntityState::IDLE);
        // No mode is named after IDLE. With useDefaultMode the view falls back to mode 0,
        // otherwise it keeps mode 1 from BROKEN.
        EXPECT_EQ(modes.Mode(), useDefault ? 0 : 1);
    }
}

}
