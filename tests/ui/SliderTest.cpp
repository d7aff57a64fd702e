/*
 * Checks the bars: plain sliders that draw a fraction, a value bar that counts towards its target,
 * a time bar and a bar with stage marks. Each test builds a bar from JSON, sets values, lets time
 * pass where the bar needs it, and reads the drawn size, fill or caption. Listener records what
 * the bars report. Fill and the caption checks look widgets up by path, so those bars must be
 * named bar.
 */
#include "ui/bars/Slider.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "presentation/switching/ModeSwitcher.h"
#include "support/GameTest.h"
#include "ui/bars/UIMultistageItem.h"
#include "ui/bars/UIMultistageSlider.h"
#include "ui/lists/GUIList.h"

using testing::ElementsAre;

namespace {

struct Listener : Object {
    void Count() { ++calls; }
    void Tapped(SceneObject&, float stage) { stages.push_back(stage); }
    int calls = 0;
    std::vector<float> stages;
};

class SliderTest : public GameTest {
protected:
    template <class T = UIValueSlider> T& Make(std::string json) {
        return *BuildUi(std::move(json)).GetComponentBelow<T>(true);
    }
    UIValueSlider& ValueBar() {
        auto& bar = Make(R"({ "name": "bar", "use": "widgets/ValueBar" })");
        bar.OnAnimationFinish.Add<&Listener::Count>(&listener);
        return bar;
    }
    static float Fill() { return WidgetAt<Image>("bar/fill").FillAmount(); }

    Listener listener;
};

TEST_F(SliderTest, EachKindDrawsAQuarterItsOwnWay) {
    auto width = [](SceneObject& fill) { return Frame::Of(fill).Size().x; };
    struct Case {
        const char *bar, *fill;
        std::function<float(SceneObject&)> measure;
        float expected;
    };
    // The bar is 400 wide, so a quarter is 100. The fill borders give 0.2 + 0.25 * 0.4 = 0.3. The
    // shifted handle travels 400 - 10 - 30 = 360 and stands 90 past its start. The inverted bar
    // keeps three quarters of 200, safeWidthPart 0.5 keeps at least half of 400, and the sprite
    // goes a quarter of the way from 1 to 5, to 2.
    const Case cases[] = {
        {R"("anchorSlider": { "Image": "#fill" })", R"("frame": { "anchors": "stretch" })", width, 100},
        {R"("fillSlider": { "fillImage": "#fill", "fillBorders": [0.2, 0.6] })", R"("panel": {})",
         [](SceneObject& fill) { return fill.GetComponent<Image>()->FillAmount(); }, 0.3f},
        {R"("row": {}, "partedSlider": { "fillPart": "#fill", "emptyPart": "#rest" })", R"("layoutElement": {})", width,
         100},
        {R"("scaleSlider": { "fillRect": "#fill" })", R"("frame": {})",
         [](SceneObject& fill) { return fill.LocalScale().x; }, 0.25f},
        {R"("shiftSlider": { "slider": "#fill", "left": 10, "right": 30 })", R"("frame": { "size": 20 })",
         [](SceneObject& fill) { return fill.LocalPosition().x; }, -200 + 10 + 90},
        {R"("sizeSlider": { "Image": "#fill" })", R"("frame": { "anchors": "stretch" })", width, 100},
        {R"("sizeSlider": { "Image": "#fill", "InvertSlider": true })", R"("frame": { "size": [200, 9] })", width, 150},
        {R"("sizeSlider": { "Image": "#fill", "safeWidthPart": 0.5 })", R"("frame": { "anchors": "stretch" })", width,
         200},
        {R"("spriteSlider": { "targetSprite": "#fill", "minSize": [1, 1], "maxSize": [5, 1] })",
         R"("spriteRenderer": {})", [](SceneObject& fill) { return fill.GetComponent<SpriteRenderer>()->Size().x; }, 2},
    };
    for (const Case& one : cases) {
        auto& slider = Make<Slider>(Format(R"({ "frame": { "size": [400, 40] }, {0}, "children": [
            { "name": "fill", {1} }, { "name": "rest", "layoutElement": {} } ] })",
                                           one.bar, one.fill));
        slider.SetValue(7);
        EXPECT_EQ(slider.Value(), 1);
        slider.SetValue(0.25f);
        // The layout must run before the widths of the parts can be measured.
        Frames();
        EXPECT_NEAR(one.measure(*slider.GetObject().FindChild("fill")), one.expected, 0.01) << one.bar;
    }
}

TEST_F(SliderTest, ASizeSliderWaitsForItsSizeAlsoAcrossHiding) {
    auto& slider = Make<Slider>(R"({ "frame": { "size": 0 }, "sizeSlider": {} })");
    Frame& frame = Frame::Of(slider.GetObject());
    // There is no width yet to take half of, so the value has to be kept until a size arrives,
    // even through hiding.
    slider.SetValue(0.5f);
    Frames(2);
    slider.GetObject().SetActive(false);
    slider.GetObject().SetActive(true);
    frame.SetSize({300, 20});
    Frames(2);
    EXPECT_EQ(frame.Size(), Vector2(150, 20));
    // The full width is still 300 and not the 150 just drawn; at 0 a tenth of it remains.
    slider.SetValue(0);
    EXPECT_FLOAT_EQ(frame.Size().x, 30);
}

TEST_F(SliderTest, AnAnimatedChangeFollowsItsCurveAndReplacesTheLast) {
    auto& slider = Make<Slider>(R"({ "fillSlider": {} })");
    slider.SetAnimated(0.1f, 2);
    // Takes the place of the 2 s change above. Halfway through, the curve gives 0.5 * 0.5 = 0.25,
    // and the check after 2.5 s lies past the end of both changes, so the older one must not have
    // the last word.
    slider.SetAnimated(1, 1, EaseType::EaseInQuad);
    RunFor(0.5);
    EXPECT_NEAR(slider.Value(), 0.25, 0.03);
    RunFor(2);
    EXPECT_EQ(slider.Value(), 1);

    slider.GetObject().SetActive(false);
    // A hidden slider takes its new value at once instead of animating.
    slider.SetAnimated(0.3f, 1);
    EXPECT_EQ(slider.Value(), 0.3f);
}

TEST_F(SliderTest, ACountTakesItsTimeAndAllocatesNothing) {
    UIValueSlider& bar = ValueBar();
    // Lays out a caption with as many digits as the later ones, so that text storage has grown
    // before the measured frames.
    bar.Set(88888, 88888, true);
    Frames(2);
    bar.Set(20000, 80000, true);
    bar.Set(60000, false);
    Frames(3);
    EXPECT_EQ(AllocationsIn([] { Frames(14); }), 0u);
    EXPECT_TRUE(bar.IsUpdating());
    EXPECT_GT(bar.Value(), 50000);
    Frames(4);  // 0.325 s in all
    EXPECT_FALSE(bar.IsUpdating());
    EXPECT_EQ(TextOf("bar/label"), "60\u00a0000 / 80\u00a0000");
    EXPECT_EQ(Fill(), 0.75f);
    // Only the animated count reports its end; the two immediate sets do not.
    EXPECT_EQ(listener.calls, 1);
}

TEST_F(SliderTest, ACountEndsWhateverItsTarget) {
    UIValueSlider& bar = ValueBar();
    // A tiny step, a fraction, a negative target that ends at 0, and one far above the maximum of
    // 100, which the value may exceed. Each has to finish within 0.6 s and report that once.
    for (double target : {0.01, 99.6, -5.0, 1e30, 3.0}) {
        listener.calls = 0;
        bar.Set(target, 100, false);
        RunFor(0.6);
        EXPECT_FALSE(bar.IsUpdating()) << target;
        EXPECT_EQ(bar.Value(), std::max(target, 0.0));
        EXPECT_EQ(listener.calls, 1) << target;
    }
}

TEST_F(SliderTest, CaptionsFollowMaximumPatternsAndShortForm) {
    auto& bar = Make(R"({ "name": "bar", "use": "widgets/ValueBar",
        "set": { "UIValueSlider.fullMode": "all {1}", "UIValueSlider.minShort": 20000 } })");
    // Fractions are cut off, so 49.9 reads 49. With a maximum of 0 the caption is the value alone
    // and the bar is full. Numbers from minShort on are shortened, so 20000 becomes 20K while
    // 10000 is written out with a no-break space.
    const std::tuple<double, double, const char*, float> cases[] = {
        {49.9, 100, "49 / 100", 0.499f},
        {100, 100, "all 100", 1},
        {5000, 0, "5000", 1},
        {10000, 20000, "10\u00a0000 / 20K", 0.5f},
    };
    for (auto [value, maximum, caption, fill] : cases) {
        bar.Set(value, maximum, true);
        EXPECT_EQ(TextOf("bar/label"), caption);
        EXPECT_FLOAT_EQ(Fill(), fill);
    }
}

TEST_F(SliderTest, AHiddenBarCatchesUpWhenItIsShown) {
    UIValueSlider& bar = ValueBar();
    auto shownAgain = [&] {
        bar.GetObject().SetActive(true);
        RunFor(0.6);
        std::string caption = TextOf("bar/label");
        bar.GetObject().SetActive(false);
        return caption;
    };
    bar.Set(80, 100, false);
    Frames(5);
    // Hiding cuts the count short after five frames and reports its end right away.
    bar.GetObject().SetActive(false);
    EXPECT_EQ(listener.calls, 1);
    EXPECT_FALSE(bar.IsUpdating());
    EXPECT_EQ(shownAgain(), "80 / 100");
    bar.Set(30, false);
    EXPECT_EQ(shownAgain(), "30 / 100");
    // Only the maximum differs here, and that alone must renew the caption.
    bar.Set(30, 60, false);
    EXPECT_EQ(shownAgain(), "30 / 60");
}

TEST_F(SliderTest, ATimeBarFillsAsTheTimeRunsOut) {
    // 90 of 360 are left, so 270 have run out: 0.75.
    Make(R"({ "name": "bar", "use": "widgets/TimeBar" })").Set(90, 360, true);
    EXPECT_EQ(TextOf("bar/label"), "1m 30s");
    EXPECT_EQ(Fill(), 0.75f);
}

TEST_F(SliderTest, StageMarksStandAtTheirFractionsAndFollowTheBar) {
    auto& bar = Make<UIMultistageSlider>(R"({ "use": "widgets/StageBar", "frame": { "size": [506, 36] } })");
    bar.Set(70, 100, true);
    // Stages at the very ends, 0 and 1, get no mark. The marks spread over 500, from -250 to 250,
    // so 0.3 lies 150 from the left end.
    bar.SetStages({0, 0.3f, 1, 0.5f});
    GUIList& marks = WidgetAt<GUIList>("marks");
    ASSERT_EQ(marks.Count(), 2);
    EXPECT_NEAR(marks[0]->GetObject().LocalPosition().x, -250 + 150, 0.01);

    auto& half = dynamic_cast<UIMultistageItem&>(*marks[1]);
    half.OnStageCompleted.Add<&Listener::Count>(&listener);
    // Standing exactly on the mark counts as reached. Falling to 20 clears it, but reaching it
    // again is not reported a second time, so the count stays at 1.
    for (auto [value, mode, completed] : {std::tuple{50, 1, 1}, {20, 0, 1}, {50, 1, 1}}) {
        bar.Set(value, false);
        RunFor(0.6);
        EXPECT_EQ(half.Mode(), mode) << value;
        EXPECT_EQ(listener.calls, completed) << value;
    }

    bar.OnDelimiterClick.Add<&Listener::Tapped>(&listener);
    // The marks are reused: the one that stood for 0.5 now stands for 0.8, and half still refers
    // to it.
    bar.SetStages({0.3f, 0.8f});
    Frames();
    TapWidget(half.GetObject());
    EXPECT_THAT(listener.stages, ElementsAre(0.8f));
}

TEST_F(SliderTest, InvertedMarksCountFromTheRight) {
    auto& bar = Make<UIMultistageSlider>(R"({ "use": "widgets/StageBar", "frame": { "size": [506, 36] },
        "set": { "UIMultistageSlider.isSliderInverted": true } })");
    bar.SetStages({0.3f});
    EXPECT_NEAR(WidgetAt<GUIList>("marks")[0]->GetObject().LocalPosition().x, 250 - 150, 0.01);
}

}
