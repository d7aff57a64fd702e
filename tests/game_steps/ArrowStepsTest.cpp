/*
 * Checks which floating pointer the arrow step puts up for each mode, and on which targets. The
 * runner first hides the pointers, then plays the arrow step and stops at a pause, so the pointer
 * can be examined while its script is still running. Play jumps back to the arrow step with
 * another mode and tells the result as a short text.
 */
#include "game_steps/pointers/TutorialActionArrow.h"
#include "quests/steps/TutorialBase.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"

namespace {

using Mode = TutorialActionArrow::Mode;

class ArrowSteps : public EntityTest {
protected:
    void SetUp() override {
        EntityKind("well",
                   R"({ "prefab": { "parts": ["MapObject"] }, "components": { "MAP": { "Size": [2, 4, 2] } } })");
        StartPlayer(R"({ "use": "camera/WorldCamera" }, )" +
                    TestInterface::With("", R"({ "name": "a", "frame": {} }, { "name": "b", "frame": {} })"));
        TestInterface::Settle();
        runner = &Build<TutorialBase>(R"({ "tutorialBase": {}, "children": [
            { "name": "hide", "questActionsArrowsEnable": { "IsVisible": false } },
            { "name": "arrow", "tutorialActionArrow": { "handActive": true, "arrowActive": false } },
            { "name": "pause", "tutorialActionPause": {} }, { "questActionsArrowsEnable": {} }, { "tutorialActionPause": {} } ] })");
        runner->Begin();
        // The leading null shows that a missing object is passed over: the first one is then a.
        runner->UITargets() = {nullptr, &WidgetAt("a"), &WidgetAt("b")};
        for (const char* name : {"X", "Y"}) {
            runner->Targets().push_back(&Create("well"));
            runner->Targets().back()->ViewGameObject()->SetName(name);
        }
    }

    // The kind of pointer, and its targets.
    std::string Play(Mode mode) {
        // The step completes as soon as it has put up its pointer, so the runner must already
        // stand at the pause, index 2.
        runner->StateChange(&runner->GetObject().GetComponentBelow<TutorialActionArrow>()->Set(mode, {1, 1, 1}));
        EXPECT_EQ(runner->StageIndex(), 2);
        if (!Pointer()) return "";
        std::string told = Pointer()->GetObject().Name().substr(std::strlen("Floating")) + " ";
        for (const auto& entry : Pointer()->Targets()) told += entry.Target->Name();
        return told;
    }
    FloatingElement* Pointer() const { return FloatingGUI::Get(runner); }

    Ref<TutorialBase> runner;
};

TEST_F(ArrowSteps, EachModeShowsItsPointerOnItsTargets) {
    using enum Mode;
    // A hand has its starting target listed twice, as in aab. HandUI and HandEntity take the last
    // target, while the arrow and frame modes take the first that exists.
    const std::pair<Mode, const char*> cases[] = {
        {FirstEntity, "Arrow X"},    {FirstUI, "Arrow a"}, {UI2Entity, "Hand aaXY"},
        {Entity2UI, "Hand XXab"},    {Hide, ""},           {UIs, "Hand aab"},
        {Entities, "Hand XXY"},      {FrameUI, "Frame a"}, {FrameEntity, "Frame X"},
        {SwapClear, "Hand aaXXXXX"}, {HandUI, "Hand bb"},  {HandEntity, "Hand YY"}};
    for (auto [mode, expected] : cases) EXPECT_EQ(Play(mode), expected);

    Play(SwapClear);
    // Entry 3 is the second of five for the same entity, so these entries are told apart by their
    // Offset.
    EXPECT_LT(glm::distance(Pointer()->GetTarget(3).Offset, Vector3(-0.7071f, 0.809f * 4, 0.7071f * 2)), 0.01f);
    runner->UITargets().clear();
    EXPECT_EQ(Play(UI2Entity), "Hand XXY");
    runner->Targets().clear();
    for (auto [mode, expected] : cases) EXPECT_EQ(Play(mode), "");
}

TEST_F(ArrowSteps, TheSwitchHoldsForLaterPointersAndOnlyAnEntitysFrameChoosesItsParts) {
    Play(Mode::FrameUI);
    EXPECT_FALSE(FindWidget("FloatingFrame"));
    // Completing the pause plays the step that shows pointers again. The frame on a widget then
    // has its arrow and no hand, although the step asks for the opposite; the entity's frame below
    // follows the step.
    runner->CurrentStage()->Complete();
    EXPECT_TRUE(FindWidget("FloatingFrame/arrow") && !FindWidget("FloatingFrame/hand"));
    Play(Mode::FrameEntity);
    EXPECT_TRUE(!FindWidget("FloatingFrame/arrow") && FindWidget("FloatingFrame/hand"));
}

}
