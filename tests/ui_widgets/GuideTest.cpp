/*
 * Follows spoken lines from being shown to being closed, both in the guide's panel and in bubbles
 * above units. Each line's action leaves a character in a string, so one comparison shows which
 * actions ran, in what order and how often. Many tests replace or close a line while another is
 * ending, where an action could get lost or run twice. The others check where the panel, its tail
 * and the bubbles stand, also when a window offers the panel a slot. SetUp provides a farmer as
 * speaker and a window with two slots.
 */
#include "camera/GameCamera.h"
#include "engine/anim/Animator.h"
#include "engine/system/Input.h"
#include "engine/ui/Frame.h"
#include "game_steps/pointers/QuestActionUIBubblePosition.h"
#include "quests/steps/TutorialBase.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/BubbleDialog.h"
#include "ui_widgets/guide/UIBubbleController.h"
#include "ui_widgets/guide/UITutorialInterface.h"

namespace {

using Guide = UITutorialInterface;
using Place = Guide::TutorialPosition;

class GuideTest : public EntityTest {
protected:
    void SetUp() override {
        EntityKind("farmer", R"({ "prefab": { "name": "farmer", "unitAppearance2D": {},
            "animator": { "controller": { "states": { "Idle2": null, "Move": null, "Talk": null } } } } })");
        // Slot one lies at the top right and slot two at the bottom left, so the position of the
        // panel tells which was taken. The extra element is a companion of the panel, and a test
        // checks when it is hidden.
        StartPlayer(R"({ "use": "camera/WorldCamera" }, { "use": "services/Bubbles" }, )" + TestInterface::With(R"(
            { "use": "widgets/Sheet", "windowBase": { "settings": "NoCloseallOnOpen" },
              "parts": [{ "is": "UIBubbleController", "rects": [{ "id": "one", "target": "#one" }, { "id": "two", "target": "#two" }] }],
              "children": [{ "name": "one", "frame": { "anchors": "top-right", "size": [700, 300] } },
                           { "name": "two", "frame": { "anchors": "bottom-left", "size": [700, 300] } }] },
            { "use": "windows/Guide", "set": { "UITutorialInterface.mainRect": "#main", "BubbleTargetViewController.companions": ["#extra"] },
              "children": [{ "name": "extra", "frame": {} }, { "name": "main", "frame": { "anchors": "stretch" } }] })"));
        TestInterface::Settle();
        WorldTouches::LookAt({});
        farmer = &Create("farmer");
    }

    // Records its character before it runs the follow-up, so a line that is shown from inside an
    // action is heard after it.
    Callback<> Note(
        char what, std::function<void()> then = [] {}) {
        return Callback<>([=, this] { heard += what, then(); });
    }
    std::string Heard() { return std::exchange(heard, {}); }
    static Rect Area(std::string_view path) { return Frame::Of(WidgetAt(path)).ScreenRect(); }
    Animator& Moves() const { return *farmer->GetViewComponent<Animator>(); }

    Ref<EntityBase> farmer;
    std::string heard;
};

TEST_F(GuideTest, ALineEndsByItsButtonOrByATapAsAskedAndItsActionRunsOnce) {
    struct Case {
        bool hasAction, forceButton, anyClick, closesByTap;
    };
    // With a forced button a tap does nothing, and with any click allowed it closes the line
    // wherever it lands. Without an action there is no button, so the third case closes by a tap
    // in spite of the forced one. The last case is a plain caption, which stays until it is
    // hidden.
    for (Case c : {Case{true, true, false, false}, {true, false, true, true}, {false, true, false, true}, {}})
        for (bool onPanel : {false, true}) {
            Guide::Show("Hello", c.hasAction ? Note('a') : nullptr, Place::TopLeft, c.forceButton, nullptr, c.anyClick);
            TestInterface::Settle();
            EXPECT_EQ(bool(FindWidget("Guide/next")), c.hasAction);
            Tap(onPanel ? CenterOf("Guide/line") : Vector2(1200, 200));
            Frames(3);
            EXPECT_EQ(Guide::IsOpen(), !c.closesByTap);
            if (Guide::IsOpen()) c.hasAction ? TapWidget("Guide/next") : Guide::Hide();
            RunFor(0.5);
            EXPECT_FALSE(FindWidget("Guide"));
            EXPECT_EQ(Heard(), c.hasAction ? "a" : "");
        }
}

TEST_F(GuideTest, ALineThatBecomesACaptionNoLongerHoldsUpTheQueue) {
    Guide::Show("Hello", Note('a'));
    TestInterface::Settle();
    Delay::CallInQueue(Note('q'));
    RunFor(1);
    EXPECT_EQ(Heard(), "");
    // A line without an action does not hold the queue. Replacing the first line runs its action
    // before the waiting call, hence "aq".
    Guide::Show("Tap the field");
    RunFor(1);
    EXPECT_EQ(Heard(), "aq");
}

TEST_F(GuideTest, AWeakHideSparesAFreshLineAndAClosingWaitsTwoFrames) {
    Guide::Show("One", Note('1'));
    // Comes right after the line was shown and has no effect. The same call three frames later
    // does close it.
    Guide::Hide(true);
    Frames(3);
    Guide::Hide(true);
    Frames();
    // One frame after the accepted hide the line is still open and its action has not run. Two
    // more frames complete both.
    EXPECT_TRUE(Guide::IsOpen());
    EXPECT_EQ(Heard(), "");
    Frames(2);
    EXPECT_FALSE(Guide::IsOpen());
    EXPECT_EQ(Heard(), "1");
}

TEST_F(GuideTest, ALineShownByTheActionOfAReplacedOneKeepsItsAction) {
    const std::function<void(std::string, Callback<>)> forms[] = {
        [](std::string text, Callback<> next) { Guide::Show(text, next); },
        [&](std::string text, Callback<> next) { BubbleDialog::Show(farmer, nullptr, text, false, true, next); }};
    for (const auto& say : forms) {
        say("One", Note('1', [&] { say("Two", Note('2')); }));
        // Replacing One runs its action, which says Two before Three is up. Two is then replaced
        // in turn and must still run its action, so "12" is heard and Three is what remains.
        say("Three", Note('3'));
        RunFor(1);
        EXPECT_EQ(Heard(), "12");
        EXPECT_EQ(TextOf("line"), "Three");
        TapWidget("next");
        RunFor(1);
        EXPECT_EQ(Heard(), "3");
        EXPECT_FALSE(FindWidget("line"));
    }
}

TEST_F(GuideTest, ASecondTapOnItsButtonDoesNotMeanTheNextLine) {
    const std::function<void(std::string, Callback<>)> forms[] = {
        [](std::string text, Callback<> next) { Guide::Show(text, next, Place::TopLeft, false, nullptr, true); },
        [&](std::string text, Callback<> next) { BubbleDialog::Show(farmer, nullptr, text, true, true, next); }};
    for (const auto& say : forms) {
        say("One", Note('1', [&] { say("Two", Note('2')); }));
        RunFor(1);
        // Read once, before the first tap, because the second tap has to hit the same spot even if
        // the button is gone or belongs to the next line.
        const Vector2 button = CenterOf("next");
        for (int tap = 0; tap < 2; ++tap) {
            Input::Press(button);
            Frames();
            Input::Release();
            Frames();
        }
        RunFor(1);
        // Both forms accept a tap anywhere, so the quick second tap could have closed Two, which
        // appeared under the finger. It must be ignored, while a tap a second later counts.
        EXPECT_EQ(Heard(), "1");
        TapWidget("next");
        RunFor(1);
        EXPECT_EQ(Heard(), "2");
    }
}

TEST_F(GuideTest, ThePanelDocksAtEachCornerAndStaysReadable) {
    using enum Place;
    // Each corner is a share of width and height, so {1, 0} is the bottom right. Top docks at the
    // left, while OverHead and BottomCommon dock at the bottom right.
    const std::pair<Place, Vector2> corners[] = {{TopRight, {1, 1}},     {BottomLeft, {0, 0}}, {BottomRight, {1, 0}},
                                                 {Top, {0, 1}},          {OverHead, {1, 0}},   {Bottom, {0, 0}},
                                                 {BottomCommon, {1, 0}}, {TopLeft, {0, 1}}};
    for (auto [place, corner] : corners) {
        Guide::Show("Hello", Note('a'), place);
        TestInterface::Settle();
        Rect stage = Area("stage"), panel = Area("Guide/panel");
        EXPECT_LT(glm::distance(panel.Min() + panel.Size() * corner, stage.Min() + stage.Size() * corner), 0.1f);
        // A negative scale would show the words or the button's face mirrored, which must not
        // happen on whichever side the panel docks.
        EXPECT_GT(WidgetAt("line").WorldScale().x, 0);
        EXPECT_GT(WidgetAt("next/face").WorldScale().x, 0);
        EXPECT_NEAR(CenterOf("tail").x, CenterOf("portrait").x, 0.1);
    }
}

TEST_F(GuideTest, TheTailFollowsAUnitAndComesBackWhenThatHasGone) {
    farmer->SetViewObjectWorldPosition({-4, 0, 4});
    Guide::Show("Hello", {}, Place::TopLeft, false, farmer);
    RunFor(1);
    EXPECT_FALSE(FindWidget("portrait"));
    EXPECT_NEAR(CenterOf("tail").x, WorldTouches::ScreenPoint(farmer->Position()).x, 1);
    farmer->SetViewObjectWorldPosition({3, 0, -3});
    RunFor(1);
    // From its place at the top left the panel cannot point at the new position, so the tail
    // shrinks to nothing.
    EXPECT_LT(Area("tail").width, 1);

    Guide::Show("Hello", {}, Place::Bottom, false, farmer);
    RunFor(1);
    EXPECT_NEAR(CenterOf("tail").x, WorldTouches::ScreenPoint(farmer->Position()).x, 1) << "The panel slides along";
    EXPECT_GT(CenterOf("tail").y, CenterOf("Guide/box").y);

    // The tail goes when its unit does. A later line without a speaker brings it back, together
    // with the default portrait.
    farmer->Destroy();
    Frames(3);
    EXPECT_FALSE(FindWidget("tail"));
    Guide::Show("Hello");
    EXPECT_TRUE(FindWidget("tail") && FindWidget("portrait/Rosa"));
}

TEST_F(GuideTest, AUnitTalksOnlyWhileIdleAndNotBehindADarkWindow) {
    // Returns the state right after the line is shown, before a frame could change it.
    auto stateAfterLine = [&] {
        Guide::Show("Hello", {}, Place::TopLeft, false, farmer);
        return Moves().CurrentState();
    };
    EXPECT_TRUE(stateAfterLine().IsName("Talk"));
    Moves().Play("Move");
    EXPECT_TRUE(stateAfterLine().IsName("Move"));
    Moves().Play("Idle2");
    EXPECT_TRUE(stateAfterLine().IsName("Talk"));
    GUIManager::OpenWindow<WindowBase>();
    // Behind the window the unit stops talking and goes back to Idle2, and its portrait speaks in
    // the panel instead.
    EXPECT_TRUE(stateAfterLine().IsName("Idle2"));
    EXPECT_TRUE(FindWidget("portrait/farmer"));
}

TEST_F(GuideTest, ABubbleTakesTheNextLineAtAnyMomentOfItsClosing) {
    // At -1 the second line is said from the action of the first. From 0 to 13 it comes that many
    // frames after the close, to hit each stage of the closing. In every round each action must
    // run once.
    for (int frames = -1; frames < 14; ++frames) {
        auto second = [&] { BubbleDialog::Show(farmer, nullptr, "Two", true, false, Note('2')); };
        BubbleDialog::Show(farmer, nullptr, "One", false, true, Note('1', [&] { frames < 0 ? second() : void(); }))
            ->Close();
        if (frames >= 0) Frames(frames), second();
        RunFor(1.5);
        EXPECT_EQ(Heard(), "1") << frames;
        EXPECT_EQ(TextOf("line"), "Two");
        Tap({1400, 100});
        RunFor(0.5);
        EXPECT_EQ(Heard(), "2");
        EXPECT_TRUE(BubbleDialog::Opened().empty());
    }
}

TEST_F(GuideTest, BubblesFindTheirSpeakerKeepToTheScreenAndCloseByOwner) {
    EntityBase &oak = Create("oak"), &fir = Create("fir");
    // Looks for an entity that was made from the given prefab. No well stands in the world, so the
    // second call falls back to the oak itself.
    EXPECT_EQ(BubbleDialog::GetTarget(&oak, Kind("farmer").Prefab()), farmer);
    EXPECT_EQ(BubbleDialog::GetTarget(&oak, Kind("well").Prefab()), &oak);

    auto &mine = Build<TutorialBase>(R"({ "tutorialBase": {} })"),
         &other = Build<TutorialBase>(R"({ "tutorialBase": {} })");
    BubbleDialog::Show(&oak, &mine, "Oak", false, false, Note('o'));
    BubbleDialog::Show(&fir, nullptr, "Fir", false, false, Note('f'));
    BubbleDialog::Show(farmer, &other, "Me", false, false, Note('m'));
    // Closes the bubble of this owner and spares the one that belongs to the other script. The
    // bubble without an owner had already ended by then, as "fo" tells.
    BubbleDialog::Hide(&mine);
    EXPECT_EQ(Heard(), "fo");

    RunFor(2);
    GameCamera::Instance()->StopFollow();
    // Puts the farmer at 93 % of the screen's width, where a centred bubble could stick out, so
    // its box has to shift to stay left of 1600.
    farmer->SetViewObjectWorldPosition(GameCamera::PointViewport2World({0.93f, 0.5f}));
    RunFor(2);
    EXPECT_LT(Area("dlg/box").Max().x, 1600);
    // Losing the speaker ends the bubble at once: its action is heard without another frame.
    farmer->Destroy();
    EXPECT_EQ(Heard(), "m");
}

TEST_F(GuideTest, ThePanelTakesTheChosenSlotOfAWindowAndGoesHomeAfterIt) {
    Guide::Show("Hello");
    EXPECT_EQ(Frame::Of(WidgetAt("Guide/main")).OffsetMax().x, -256);
    WindowBase& sheet = *GUIManager::OpenWindow<WindowBase>();
    sheet.CloseNow();
    TestInterface::Settle();
    // Measured with the window closed, so that the early closing below can be compared with it.
    // After just two frames the panel may still be on its way to the slot.
    const Rect home = Area("stage");
    sheet.Open();
    Frames(2);
    sheet.CloseNow();
    EXPECT_EQ(Area("stage"), home);
    EXPECT_TRUE(FindWidget("extra"));

    sheet.Open();
    TestInterface::Settle();
    EXPECT_FALSE(FindWidget("extra"));
    auto& script =
        Build<TutorialBase>(R"({ "tutorialBase": {}, "children": [{ "questActionUIBubblePosition": {} }] })");
    // Both slots are 300 high. Slot two starts at 0, while slot one hangs from the top and starts
    // at 600. An unknown or blank key falls back to the first slot, and "two" comes in between so
    // that each fallback is a real move.
    for (auto [key, bottom] : {std::pair("two", 0), {"unknown", 600}, {"two", 0}, {" ", 600}}) {
        script.GetObject().GetComponentBelow<QuestActionUIBubblePosition>()->key = key;
        script.Begin();
        EXPECT_NEAR(Area("stage").y, bottom, 0.1) << key;
    }
}

TEST_F(GuideTest, MissingAndDoubleSlotsAreErrors) {
    EXPECT_FALSE(Build<UIBubbleController>(R"({ "parts": ["UIBubbleController"] })").GetBubbleTarget());
    EXPECT_TRUE(TookOneError("no slot"));
    auto& twice =
        Build<UIBubbleController>(R"({ "children": [{ "name": "a", "frame": {} }, { "name": "b", "frame": {} }],
        "parts": [{ "is": "UIBubbleController", "rects": [{ "id": "x", "target": "#a" }, { "id": "x", "target": "#b" }] }] })");
    EXPECT_TRUE(TookOneError("twice"));
    UIBubbleController::SetPositionKey("x");
    // Of two slots with the same key the first one listed is used.
    EXPECT_EQ(twice.GetBubbleTarget()->GetObject().Name(), "a");
}

}
