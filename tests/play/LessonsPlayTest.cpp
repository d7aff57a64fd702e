#include "camera/GameCamera.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "entities/producers/EntityProducer.h"
#include "entities/producers/EntityYard.h"
#include "game_steps/control/TutorialActionSave.h"
#include "game_steps/dialogs/TutorialConditionInvited.h"
#include "play/PlayTest.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"
#include "services/ads/AdMediation.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"
#include "state/player/StartingLevel.h"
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
    static bool IsLed() { return GameCamera::GetRestrictions() != GameCamera::Restrictions::None; }
    static double Played() { return Clock::UnixNow() - StartTime; }

    // Until that lesson is over. The test is told of each moment of a lesson when it comes for the first time.
    void FollowUntil(std::string_view lastLesson, double seconds) {
        std::string now;
        for (const double end = Played() + seconds; !HasPlayed(lastLesson); Follow()) {
            ASSERT_LT(Played(), end) << "He is stuck at " << now;
            now = Moment();
            if (onMoment && !now.empty() && moments.insert(now).second) onMoment(now);
        }
    }
    // From the first lesson to the last, each at its level.
    void FollowAll() {
        TestLessons::arePlayed = true;
        Launch();
        ASSERT_NO_FATAL_FAILURE(FollowUntil("first_building", 20 * Minute));
        AdMediation::Current = nullptr;
        for (const auto& [key, level] : LaterLessons()) {
            SCOPED_TRACE(key);
            while (Level() < level) Play("give experience 50");
            // What guests wish for. Without it she waits for a while, and anew after each time that he leaves.
            if (key == "lesson_customers") StartingLevel::GiveMeans(level);
            ASSERT_NO_FATAL_FAILURE(FollowUntil(key, 6 * Minute));
            // A stray tap of his may have found what she asks about.
            const std::string question = QuestionOf(key);
            EXPECT_TRUE(answered.contains(question) || moments.contains(question))
                << "It counts as played, but he was never asked";
            // A flight of the camera ends first.
            EXPECT_TRUE(RunUntil([] { return GameCamera::GetRestrictions() == GameCamera::Restrictions::None; }, 5));
            EXPECT_TRUE(Player::Current()->Save());
        }
    }
    // With the level at which each comes.
    static std::vector<std::pair<std::string, int>> LaterLessons() {
        std::vector<std::pair<std::string, int>> lessons;
        for (const Tutorial* each : Tutorial::Existing())
            if (each->SavegameKey.starts_with("lesson_")) lessons.emplace_back(each->SavegameKey, each->level + 1);
        return lessons;
    }

    static std::string QuestionOf(std::string_view lesson) {
        const Tutorial* found = *std::ranges::find(Tutorial::Existing(), lesson, &Tutorial::SavegameKey);
        return found->GetObject().GetComponentBelow<TutorialConditionInvited>(true)->Text.Text();
    }

    bool isAhead = false;
    std::function<void(const std::string&)> onMoment;
    std::set<std::string> moments;

private:
    // The step of the lesson for which saving waits, and the line on the screen.
    static std::string Moment() {
        std::string line;
        for (const char* each : {"Guide/line", "invitation/line"})
            if (FindWidget(each)) line = TextOf(each);
        for (const Tutorial* lesson : Tutorials::ActiveTutorials())
            if (lesson && !lesson->IsWeak() && lesson->CurrentStage())
                return Format("{0}, {1}: {2}", lesson->SavegameKey, lesson->CurrentStage()->GetObject().Name(), line);
        return line;
    }

    void Follow() {
        RunFor(0.7);
        if (FindWidget("LevelUp/take")) return RunFor(2), TapWidget("LevelUp/take");
        for (const char* next : {"Training/ok", "Guide/next"})
            if (FindWidget(next)) return TapWidget(next);
        // Whoever has plans of his own lets her wait.
        if (FindWidget("invitation/box") && ++questions % (isAhead ? 20 : 2) == 0) {
            answered.insert(TextOf("invitation/line"));
            return TapWidget("invitation/box");
        }
        const bool isLed = IsLed();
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
            if (!IsLed() && ++misses > 3) throw;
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
        if (isAhead) TryWhatComesNext();
    }
    // What the next lessons are about, as long as there is room for it.
    void TryWhatComesNext() {
        constexpr double enough = 6;
        for (const auto& [kind, product] :
             {std::pair("bakery", "bread"), {"farm_stand", "coins"}, {"feed_mill", "cow_feed"}}) {
            const bool isWanted = std::string_view(product) == "coins" || Count(product) < enough;
            if (isWanted && The(kind).IsReady()) return Collect(The(kind));
            if (isWanted && !The(kind).IsWorking() && Count("wheat") >= enough) return Make(The(kind), product);
        }
        EntityYard& cows = Yard("cow_pasture");
        if (cows.IsReady() && Count("milk") < enough) return Gather(cows);
        if (!cows.IsReady() && !cows.IsWorking() && Count("cow_feed") >= 2) return Feed(cows, "milk");
        if (Level() > 1 && All("chicken").empty() && Count("coins") >= 80) Buy("chicken_coop", {8, 0, -13});
    }

    int misses = 0, questions = 0;
    std::set<std::string> answered;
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
    RunFor(1);  // Her last words take no tap before they can be read
    TestInterface::TapBackground();
    EXPECT_TRUE(RunUntil([] { return FindWidget("questGiver/panel"); })) << "From here on her quests lead him";
}

INSTANTIATE_TEST_SUITE_P(, SlowFirstLessons, testing::Values(Vector2Int(1600, 900), Vector2Int(900, 1600)),
                         [](const auto& each) { return each.param.x > each.param.y ? "Landscape" : "Portrait"; });

TEST_F(SlowLessons, WhoeverLeavesAtEachMomentGoesOnSensiblyWithNothingGivenTwiceOrLost) {
    using Holdings = std::map<std::string, double>;
    static Holdings saved;
    static auto holdings = [] {
        Holdings counts{{"level", Level()}};
        for (const ItemData* kind : ItemDatabase::Instance())
            if (const double count = Count(kind->Name())) counts[kind->Name()] = count;
        return counts;
    };
    TutorialStage::OnStageBegin.Add<[](TutorialStage& step) {
        if (dynamic_cast<TutorialActionSave*>(&step)) saved = holdings();
    }>();
    onMoment = [this](const std::string& moment) {
        const bool isSavingBlocked = !Player::GetSaveBlockerList().empty();
        const Holdings expected = isSavingBlocked && !saved.empty() ? saved : holdings();
        saved.clear();
        LeaveFor(1);
        AdMediation::Current = nullptr;
        // The next lesson may have begun, and given something.
        EXPECT_EQ(saved.empty() ? holdings() : saved, expected) << moment;
    };
    FollowAll();
    EXPECT_GT(moments.size(), 55u);
}

TEST_F(SlowLessons, WhoeverDoesTheWrongThingAtEachMomentStillGetsToTheEnd) {
    onMoment = [](const std::string&) {
        Play("wait 0.5\nback\nwait 0.5");
        const Vector2 middle = Vector2(Screen::Size()) * 0.5f;
        Tap(middle);
        Drag(middle, middle + Vector2(200, 60));
        if (SceneObject* shop = FindWidget("MainDisplay/shop")) TapWidget(*shop);
        Play("wait 1\nback\nwait 1");
    };
    FollowAll();
    EXPECT_GT(moments.size(), 40u);
}

TEST_F(SlowLessons, WhoeverIsAheadOfThemStillGetsToTheEnd) {
    isAhead = true;
    TestLessons::arePlayed = true;
    Launch();
    FollowUntil("first_building", 10 * Minute);
    RunFor(20);
    Unwrap("chicken_coop");  // his own: the lesson leaves it to him
    EXPECT_EQ(Yard("chicken_coop").Units().size(), 2u);
}

TEST_F(SlowLessons, EachIsPlayedOnceInTheOrderOfTheLevels) {
    FollowAll();
    const auto lessons = LaterLessons();
    EXPECT_TRUE(std::ranges::is_sorted(lessons, {}, &std::pair<std::string, int>::second));
    EXPECT_GE(lessons.back().second, 16);
    LeaveFor(Minute);
    RunFor(20);
    EXPECT_FALSE(FindWidget("Guide/line"));
}

}
