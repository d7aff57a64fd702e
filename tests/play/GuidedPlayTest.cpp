/*
 * Checks the pointers, bubbles and spoken lines that guide a player, with a small lesson built on
 * the spot. BeginAtTheBakery opens the bakery's sheet and starts that lesson, and Speak gives a
 * voice to its first two stages. From there the tests follow the hand from the sheet to the
 * building, or end the lesson in several ways and look for anything left behind.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/ui/Frame.h"
#include "entities/producers/EntityProducer.h"
#include "play/PlayTest.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialStage.h"
#include "state/player/Player.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui_widgets/guide/BubbleDialog.h"
#include "ui_widgets/guide/UITutorialInterface.h"

namespace {

class GuidedPlay : public PlayTest {
protected:
    void SetUp() override {
        Launch(3);
        // The finished bread is taken first, so that later taps on the bakery open its sheet.
        Collect(The("bakery"));
        TutorialStage::OnStageBegin.Add<&Speak>();
        UITutorialInterface::onTutorialClose.Add<[] { ++closings; }>();
    }

    static void Speak(TutorialStage& step) {
        // The two named pauses end when the player taps on, through the callback; the stages
        // called hand and baking pass without a word.
        if (const std::string& name = step.GetObject().Name(); name == "first" || name == "second")
            UITutorialInterface::Show(name, {&step, [&step] { step.Complete(); }});
    }
    void BeginAtTheBakery() {
        Play("look bakery\ntap bakery\nwait 1");
        // The last pause keeps the lesson running after the hand is shown, until a test ends it.
        lesson = &Build<Tutorial>(R"({ "tutorial": { "SavegameKey": "baking" }, "children": [
            { "name": "first", "tutorialActionPause": {} },
            { "name": "second", "tutorialActionPause": {} },
            { "name": "hand", "tutorialActionArrow": { "ArrowMode": "UI2Entity" } },
            { "name": "baking", "tutorialActionPause": {} } ] })");
        lesson->Begin();
        lesson->Targets() = {&The("bakery")};
        // The bread's widget is there to be found only because the sheet was opened above.
        lesson->UITargets() = {NamedThings::Widget("Factory/bread")};
    }
    static Rect Area(std::string_view path) { return Frame::Of(WidgetAt(path)).ScreenRect(); }

    static inline int closings = 0;
    Ref<Tutorial> lesson;
};

TEST_F(GuidedPlay, WhereFromLeadsToTheProducerUnderAnArrowUntilATap) {
    Play("give bread 3\ntap MainDisplay/storage\ntap Storage/bread\ntap ItemHint/show\nwait 2");
    EXPECT_EQ(FloatingGUI::GetTarget(GameCamera::Instance()), The("bakery").ViewGameObject());
    EXPECT_GT(CenterOf("FloatingArrow").y, 450);
    EXPECT_NEAR(CenterOf("FloatingArrow").x, 800, 5);
    Play("tap bakery");
    EXPECT_FALSE(FindWidget("FloatingArrow"));
}

TEST_F(GuidedPlay, ALessonSpeaksTwoLinesBesideTheSheetAndThenShowsTheDrag) {
    BeginAtTheBakery();
    Play("tap Guide/next\nwait 0.5");
    EXPECT_EQ(TextOf("Guide/line"), "second");
    // The second line takes over from the first without the guide closing in between.
    EXPECT_EQ(closings, 0);
    EXPECT_FALSE(Area("Guide/panel").Overlaps(Area("Factory")));
    Play("tap Guide/next\nwait 0.5");
    EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre("UIFactory"));
    EXPECT_LT(glm::distance(CenterOf("Factory/FloatingHand"), CenterOf(*lesson->UITargets()[0])), 1);
    // The hand starts on the bread and must then rise more than 50 above the sheet's upper edge,
    // towards the building.
    EXPECT_TRUE(RunUntil([] { return CenterOf("FloatingHand").y > Area("Factory").Max().y + 50; }, 2));

    Play("drag Factory/bread bakery");
    EXPECT_TRUE(The("bakery").IsWorking());
    Play("back\nwait 1");
    EXPECT_FALSE(FindWidget("FloatingHand")) << "It is hidden with its sheet";
}

TEST_F(GuidedPlay, AnArrowLeavesABubbleInSightAndIsNotSeenThroughAWindow) {
    EntityBase& house = The("farmhouse");
    ASSERT_GT(house.GetBubbleNode()->Count(), 0);
    Play("look farmhouse\nwait 1");
    FloatingGUI::ArrowShow(&house, &house, AxisUp);
    RunFor(0.5);
    const Vector3 bubble = house.GetBubbleNode()->GetObject().Position() + AxisUp * 0.9f;
    // The arrow's lower edge has to stay above a point 0.9 over the bubble's position, or it would
    // cover the bubble.
    EXPECT_GT(Area("FloatingArrow/picture").y, WorldTouches::ScreenPoint(bubble).y);
    Play("tap MainDisplay/storage\nwait 1");
    EXPECT_FALSE(FindWidget("FloatingArrow/picture"));
}

TEST_F(GuidedPlay, HoweverALessonEndsItLeavesNoPointerBubbleOrSwitch) {
    // Gives the ending by load a profile to return to.
    Player::Current()->Save();
    // The endings capture by reference, so each acts on the lesson built in its own round.
    const std::pair<const char*, std::function<void()>> endings[] = {
        {"end", [&] { lesson->CurrentStage()->Complete(); }},
        {"break", [&] { lesson->Break(); }},
        {"load", [&] { Player::Current()->Load(); }},
        {"destruction", [&] { DestroyNow(&lesson->GetObject()); }}};
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        BeginAtTheBakery();
        Play("tap Guide/next\nwait 0.5\ntap Guide/next");
        BubbleDialog::Show(&The("bakery"), lesson.Get(), "Drag!");
        // Hides the pointer on the lesson's behalf; the end of the lesson must also take back this
        // switch, or later pointers would stay unseen.
        FloatingGUI::SetVisible(lesson, false);
        ASSERT_TRUE(FloatingGUI::DoesExists(lesson));
        end();
        RunFor(2);
        EXPECT_FALSE(FloatingGUI::DoesExists(lesson));
        EXPECT_TRUE(FloatingGUI::IsVisible(lesson));
        EXPECT_TRUE(BubbleDialog::Opened().empty());
        Tidy();
    }
}

}
