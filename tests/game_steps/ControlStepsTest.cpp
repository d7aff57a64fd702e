/*
 * Runs tutorial scripts written as JSON step strings and checks what their control steps change
 * outside the script: the lock on saving, spared reward videos, weakness, a statistics event,
 * camera restrictions and clickable targets. Run starts a script, each Pause holds it at a known
 * step, and GoOn takes the latest one past it, so a test can look at the game in between. Two
 * scripts often run side by side, to show that an effect belongs to its script and that ending one
 * leaves the other's in place.
 */
#include "ScriptTest.h"
#include "game_steps/control/TutorialActionCtrl.h"
#include "quests/steps/TutorialPrefab.h"
#include "quests/steps/Tutorials.h"
#include "services/ads/AdsVostek.h"
#include "services/statistics/Statistics.h"
#include "ui_widgets/guide/UITutorialInterface.h"

namespace {

using testing::HasSubstr;

class ControlSteps : public ScriptTest {
protected:
    using Limits = GameCamera::Restrictions;
    // A tutorial that isn't weak refuses saving by itself, so weak goes before lock wherever the
    // lock alone is to be seen at work.
    const std::string weak = R"("tutorialActionSetWeak": {})", lock = R"("tutorialActionSaveAllow": {})";
};

TEST_F(ControlSteps, EachScriptHoldsOneLockOnSavingWhichAForcedSavePasses) {
    static int saves = 0;
    // The handler is a template argument and can't capture, so its counter has to be static.
    Player::OnSaved.Add<[] { ++saves; }>();
    Tutorial& first = Run({weak, lock, R"("tutorialActionSave": {})", Pause}, "first");
    // The lock is taken twice but given back once. It is held per script and not counted, so that
    // one step frees it.
    Run({weak, lock, lock, Pause, R"("tutorialActionSaveAllow": { "IsAllowed": true })", Pause}, "second");
    EXPECT_EQ(saves, 1);
    EXPECT_THAT(Player::GetSaveBlockerList(),
                testing::ContainsRegex("SaveAllowBlockers: Tutorial of [^,]*first, Tutorial of [^,]*second"));
    // This moves the second script alone. The first still holds its lock, so saving is refused
    // until it stops.
    GoOn();
    EXPECT_THAT(Player::GetSaveBlockerList(), AllOf(HasSubstr("first"), Not(HasSubstr("second"))));
    EXPECT_FALSE(Me().Save());
    first.Stop();
    EXPECT_TRUE(Me().Save());
}

TEST_F(ControlSteps, AScriptMaySpareThePlayerTheVideosOfATag) {
    auto granted = [](std::string_view tag) {
        bool answer = false;
        // The callback has to run within the call to count; otherwise the answer is still false
        // when it is returned.
        AdsVostek::ShowRewardVideo(Callback<bool>([&](bool watched) { answer = watched; }), tag);
        return answer;
    };
    Tutorial& first = Run({R"("tutorialActionSkipAds": { "AllowedTag": "gift" })", Pause}, "first");
    EXPECT_TRUE(granted("gift"));
    EXPECT_FALSE(granted("other"));
    // Without a tag the step spares the player every video asked for here, so "other" passes until
    // IsSkipped is false. The "gift" of the first script isn't touched by that.
    Run({R"("tutorialActionSkipAds": {})", Pause, R"("tutorialActionSkipAds": { "IsSkipped": false })", Pause},
        "second");
    EXPECT_TRUE(granted("other"));
    GoOn();
    EXPECT_FALSE(granted("other"));
    first.Stop();
    EXPECT_FALSE(granted("gift"));
}

TEST_F(ControlSteps, ATutorialIsWeakUpToTheEndOfItsOwnConditions) {
    const std::string end = R"("tutorialActionConditionsEnd": {})";
    // The conditions' end inside the branch doesn't count for the script. It is still weak and
    // unplayed at the second Pause, and the step at index 3 ends both: saving is refused and the
    // play count goes from 0 to 1.
    Run({Pause, R"("tutorialPrefab": {}, "children": [{)" + end + "}]", Pause, end, Pause});
    for (bool waits : {true, true, false}) {
        EXPECT_EQ(Me().Save(), waits);
        EXPECT_EQ(Tutorials::PlayCount(script), waits ? 0 : 1);
        GoOn();
    }
    // With its own end step disabled, the script has no conditions to be weak for, so it blocks
    // saving from its first Pause, in spite of the end step in the branch.
    StepAt(3).SetEnabled(false);
    script->Begin();
    EXPECT_FALSE(Me().Save());
}

TEST_F(ControlSteps, AnEventIsSentWithItsNameAsItsOneParameter) {
    static std::vector<std::string> sent;
    Statistics::OnEvent.Add<[](std::string_view name, int, std::span<const std::string> values) {
        for (const std::string& value : values) sent.push_back(Format("{0}:{1}", name, value));
    }>();
    // A missing eventName still sends one value, an empty one. Two entries for two steps show that
    // neither sends more than one.
    Run({R"("tutorialActionSendStatisticEvent": { "eventName": "sown" })",
         R"("tutorialActionSendStatisticEvent": {})"});
    EXPECT_THAT(sent, testing::ElementsAre("EVENT:sown", "EVENT:"));
}

TEST_F(ControlSteps, RestrictionsBelongToWhoKeepsTheTargetsAndOutliveAGeneratedStep) {
    Run({R"("tutorialPrefab": { "privateTargetStorage": true }, "children": [{)" + Restrict + "}, {" + Kiosk + "}, {" +
             Pause + "}]",
         R"("tutorialPrefab": {}, "children": [{)" + Pause + "}]", Pause, Huts, Pause,
         R"("tutorialActionCtrl": { "Restrictions": "Map", "Permissions": "Zoom", "AllowTargets": false })", Pause,
         R"("tutorialActionCtrl": { "Restrictions": "None", "AllowTargets": false, "AllowUITargets": false })", Pause});
    EXPECT_EQ(GameCamera::GetRestrictions(), Limits::Everything);
    EXPECT_TRUE(MayTap(*c) && !MayTap(*a));
    // This branch keeps its own targets, so the restrictions set in it end with it.
    StepAt<TutorialPrefab>(0).CurrentStage()->Complete();
    EXPECT_EQ(GameCamera::GetRestrictions(), Limits::None);

    // The step is added behind the Pause while the script runs. This branch shares the script's
    // targets, so the restrictions stay after it and follow the huts chosen later, not the kiosk
    // of the first branch.
    StepAt<TutorialPrefab>(1).AddStage<TutorialActionCtrl>();
    StepAt<TutorialPrefab>(1).CurrentStage()->Complete();
    Frames(2);
    GoOn();
    EXPECT_TRUE(MayTap(*a) && !MayTap(*c));
    GoOn();
    // Restricting Map but permitting Zoom leaves Clicks and Move restricted.
    EXPECT_EQ(GameCamera::GetRestrictions(), Limits::Clicks | Limits::Move);
    EXPECT_FALSE(MayTap(*a));
    GoOn();
    // A step that restricts nothing and allows no targets takes the script's entries away
    // altogether, even before the script ends.
    EXPECT_FALSE(GameCamera::GotRestictions(script) || GameCamera::GotPermissions(script));
}

TEST_F(ControlSteps, HoweverAScriptEndsItLeavesNothingBehind) {
    ASSERT_TRUE(Me().Save());
    const std::pair<const char*, std::function<void()>> endings[] = {
        {"end", [&] { GoOn(); }},
        {"stop", [&] { script->Stop(); }},
        {"break", [&] { script->Break(); }},
        {"destruction", [&] { DestroyNow(&script->GetObject()); }},
        {"load", [&] { Await(Me().Load()), AwaitEntities(); }}};
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        // The first GoOn reaches the Pause behind the watch for targets, the second the dialog. By
        // then the script holds a lock, restrictions, a target watch, an unclickable hut, a stored
        // slot and an open panel, all of which the ending must undo.
        Run({R"("tutorialActionTargetsStore": { "Action": "Load" })", Pause, weak, lock, Restrict,
             R"("tutorialActionSetTargetDynamic": { "WaitToAppear": false, "AutoUpdate": true })", Pause,
             R"("tutorialActionSetTarget": { "kinds": ["hut"], "AutoUpdate": true })",
             R"("tutorialActionSetClickable": {})", R"("tutorialActionTargetsStore": {})",
             R"("tutorialStageDialog": { "Text": "guide_next", "Position": "Top" })"});
        GoOn(), GoOn();
        script->Begin();
        ASSERT_TRUE(!Me().Save() && !MapOf(Find("hut")).IsClickable() && !MayTap(Find("kiosk")))
            << "A second Begin undoes nothing";

        end();
        RunFor(0.5);
        EXPECT_THAT(Player::GetSaveBlockerList(), Not(HasSubstr("SaveAllow")));
        EXPECT_EQ(GameCamera::GetRestrictions(), Limits::None);
        EXPECT_TRUE(MapOf(Find("hut")).IsClickable());
        EXPECT_FALSE(UITutorialInterface::IsOpen());
        // An ending that destroys the script leaves nothing to start again.
        if (!script) continue;
        script->Stop();
        // The new run loads the slot first and then waits at its Pause. A slot that had lasted
        // would bring the hut back, and a watch that had lasted would pick up the spirit or the
        // new object.
        script->Begin();
        Create("spirit");
        SceneObject& target = Build(R"({ "dynamicTarget": {} })");
        EXPECT_EQ(Chosen(), "") << "A slot, the selection or the watch for targets has lasted";
        DestroyNow(&target);
        script->Stop();
    }
}

}
