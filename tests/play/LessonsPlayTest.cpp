#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "economy/producers/EntityProducer.h"
#include "economy/producers/EntityYard.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "game_steps/control/TutorialActionSave.h"
#include "play/PlayTest.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"
#include "services/ads/AdMediation.h"
#include "state/player/Player.h"
#include "support/PointedAt.h"
#include "support/TestInterface.h"
#include "support/TestLessons.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"

namespace {

constexpr double Minute = 60;

// A player who goes by the screen alone: he does what is pointed at, and between the lessons what he has learned.
class SlowLessons : public PlayTest {
protected:
    static bool HasPlayed(std::string_view lesson) {
        return std::ranges::any_of(Tutorial::Existing(), [&](const Tutorial* each) {
            return each->SavegameKey == lesson && !Tutorials::IsPlaying(each) && Tutorials::PlayCount(each) > 0;
        });
    }
    static double Played() { return Clock::UnixNow() - StartTime; }

    // Until that lesson is over. Each line that Rosa says is told to the test as it appears.
    void FollowUntil(std::string_view lastLesson, double seconds, const std::function<void(const std::string&)>& onLine = {}) {
        std::string last;
        for (const double end = Played() + seconds; !HasPlayed(lastLesson); Follow()) {
            ASSERT_LT(Played(), end) << "He is stuck at \"" << last << '"';
            const std::string line = FindWidget("Guide/line") ? TextOf("Guide/line") : "";
            if (onLine && !line.empty() && line != last) onLine(line);
            last = line;
        }
    }

private:
    void Follow() {
        RunFor(0.7);
        if (FindWidget("LevelUp/take")) return RunFor(2), TapWidget("LevelUp/take");
        if (FindWidget("Guide/next")) return TapWidget("Guide/next");
        const bool isLed = GameCamera::GetRestrictions() != GameCamera::Restrictions::None;
        for (Tutorial* lesson : Tutorials::ActiveTutorials()) {
            const FloatingElement* pointer = lesson ? FloatingGUI::Get(lesson) : nullptr;
            if (!pointer || !pointer->GetObject().IsActiveInScene() || pointer->Targets().empty()) continue;
            if (!isLed && pointer->Space() == CoordSpace::WorldSpace) break;
            return PointedAt::Obey(*pointer);
        }
        if (isLed) return;
        if (FindWidget("Guide/line")) return TestInterface::TapBackground();
        // Such as that of a building which he has tapped once too often.
        if (!TestInterface::OpenWindows().empty()) return TestInterface::PressBack();
        try {
            Farm();
            misses = 0;
        } catch (const std::runtime_error&) {
            // A lesson may have come between, or have moved the camera under his finger.
            if (++misses > 3) throw;
        }
    }
    void Farm() {
        const Producers fields = All("field");
        if (std::ranges::any_of(fields, &EntityProducer::IsReady)) return Harvest();
        Producers bare;
        std::ranges::copy_if(fields, std::back_inserter(bare), [](auto* field) { return !field->IsWorking(); });
        if (!bare.empty() && Count("wheat") >= double(bare.size())) return Sow("wheat", bare);
        for (const char* kind : {"bakery", "farmhouse"})
            if (The(kind).IsReady()) return Collect(The(kind));
    }

    int misses = 0;
};

class SlowFirstLessons : public SlowLessons, public testing::WithParamInterface<Vector2Int> {};

TEST_P(SlowFirstLessons, WithinFiveMinutesANewPlayerHasLearnedToFarmSellAndBuild) {
    Screen::SetSize(GetParam());
    TestLessons::arePlayed = true;
    Launch();
    FollowUntil("first_building", 5 * Minute);
    EXPECT_EQ(Level(), 2);
    EXPECT_EQ(Yard("chicken_coop").Units().size(), 2u);
    EXPECT_EQ(GameCamera::GetRestrictions(), GameCamera::Restrictions::None);
    EXPECT_TRUE(Player::Current()->Save());
    TestInterface::TapBackground();
    EXPECT_TRUE(RunUntil([] { return FindWidget("questGiver/panel"); })) << "From here on her quests lead him";
}

INSTANTIATE_TEST_SUITE_P(, SlowFirstLessons, testing::Values(Vector2Int(1600, 900), Vector2Int(900, 1600)),
                         [](const auto& each) { return each.param.x > each.param.y ? "Landscape" : "Portrait"; });

TEST_F(SlowLessons, WhoeverLeavesAtEachLineGoesOnSensiblyWithNothingGivenTwice) {
    TestLessons::arePlayed = true;
    Launch();
    static std::vector<double> saved;
    static auto holdings = [] {
        return std::vector{Count("coins"), Count("gems"), Count("wheat"), Count("cow_feed"), Count("chicken_feed")};
    };
    TutorialStage::OnStageBegin.Add<[](TutorialStage& step) {
        if (dynamic_cast<TutorialActionSave*>(&step)) saved = holdings();
    }>();
    std::set<std::string> heard;
    FollowUntil("first_building", 15 * Minute, [&](const std::string& line) {
        if (!heard.insert(line).second) return;
        const bool isSavingBlocked = !Player::GetSaveBlockerList().empty();
        const std::vector<double> expected = isSavingBlocked && !saved.empty() ? saved : holdings();
        saved.clear();
        LeaveFor(1);
        // The next lesson may have begun, and given something.
        EXPECT_EQ(saved.empty() ? holdings() : saved, expected) << line;
    });
    EXPECT_GT(heard.size(), 20u);
}

TEST_F(SlowLessons, WhoeverDoesTheWrongThingAtEachLineStillGetsToTheEnd) {
    TestLessons::arePlayed = true;
    Launch();
    std::set<std::string> heard;
    FollowUntil("first_building", 15 * Minute, [&](const std::string& line) {
        if (!heard.insert(line).second) return;
        Play("wait 0.5\nback\nwait 0.5");
        const Vector2 middle = Vector2(Screen::Size()) * 0.5f;
        Tap(middle);
        Drag(middle, middle + Vector2(200, 60));
        if (SceneObject* shop = FindWidget("MainDisplay/shop")) TapWidget(*shop);
        Play("wait 1\nback\nwait 1");
    });
    EXPECT_GT(heard.size(), 20u);
}

// Each thing of the plan is shown when its level comes, once, and by Rosa's lines alone.
TEST_F(SlowLessons, EveryNewThingIsShownAtItsLevelAndTheLessonLetsGo) {
    TestLessons::arePlayed = true;
    Launch(2);
    AdMediation::Current = nullptr;
    const std::pair<int, std::vector<std::string>> plan[] = {
        {3, {"citizens", "garbage", "land"}}, {4, {"customers"}}, {5, {"market", "daily_chest"}}, {6, {"roads", "puppy"}},
        {7, {"manor"}}, {8, {"mine"}}, {9, {"delivery"}}, {10, {"wheel"}}, {11, {"station"}}, {12, {"desk"}}, {13, {"tree"}}};
    for (const auto& [level, lessons] : plan) {
        SCOPED_TRACE(level);
        EXPECT_FALSE(HasPlayed("lesson_" + lessons[0]));
        while (Level() < level) Play("give experience 50");
        for (const std::string& lesson : lessons) ASSERT_NO_FATAL_FAILURE(FollowUntil("lesson_" + lesson, 3 * Minute));
        // A flight of the camera ends first.
        EXPECT_TRUE(RunUntil([] { return GameCamera::GetRestrictions() == GameCamera::Restrictions::None; }, 5));
        EXPECT_TRUE(Player::Current()->Save());
    }
    LeaveFor(Minute);
    RunFor(20);
    EXPECT_FALSE(FindWidget("Guide/line"));
}

}
