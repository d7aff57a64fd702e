/*
 * Puts damaged profiles into the store, restarts with them and checks that the game either loads
 * one and stays playable, or refuses it quickly and keeps it as it was. A table of known damage is
 * run case by case. The random rounds first play in a full town, then spoil a fresh copy of that
 * profile each time, once as the player's own and once as a visited friend's.
 */
#include "app/FullTown.h"
#include "app/Holdings.h"
#include "app/RestlessPlayer.h"
#include "app/StoredProfileTest.h"
#include "app/Vandal.h"
#include "engine/system/Random.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "support/WorldTouches.h"

using testing::ContainerEq, testing::Contains, testing::HasSubstr, testing::IsEmpty;

namespace {

// Joins the copies with commas, as a JSON list wants them: "[]" three times gives "[],[],[]". The
// entry is there at least once, even for a count of 0.
std::string Repeated(std::string_view entry, int times) {
    std::string list(entry);
    while (--times > 0) list.append(",").append(entry);
    return list;
}

// The text replaces whatever the profile holds under the key. It is made by a function because the
// table is filled before any test runs, while a queue's text needs the item database.
struct Damage {
    const char* name;
    const char* key;
    std::string (*text)();
    const char* refusal = nullptr;  // what the log says; none for one that loads
};

// Googletest finds this by its name and takes the tests' names from it, so each damage needs a
// different name of letters and digits only.
void PrintTo(const Damage& damage, std::ostream* out) { *out << damage.name; }

// Its id, 2000, is the one by which the test looks for it after the load.
std::string Bakery(std::string_view components) {
    return Format(R"({"e":[{"eId":2000,"sId":909,"cm":{0}}]})", components);
}

// The list is the key within JOB that gets the repeated entry.
std::string BakeryWithQueue(std::string_view list, int length) {
    const std::string entry = Format(R"({"i":{0},"t":1})", ItemDatabase::Instance()["bread"]->id);
    return Bakery(Format(R"({"JOB":{"{0}":[{1}]}})", list, Repeated(entry, length)));
}

// The ids go up in twos, so three records get 2000, 2002 and 2004. None says where it stands,
// which is how they come to share one spot.
std::string OnOneSpot(int count) {
    std::string records;
    for (int i = 0; i < count; ++i) records += Format(R"({0}{"eId":{1},"sId":909})", i ? "," : "", 2000 + 2 * i);
    return R"({"e":[)" + records + "]}";
}

// A row without a refusal has to load, however odd its values. The queues of 256 and 40'000
// entries lie on either side of what is accepted.
const Damage damages[] = {
    {"FarEast", "en", [] { return Bakery(R"({"MAP":{"px":3e9}})"); }},
    {"FarWest", "en", [] { return Bakery(R"({"MAP":{"px":-3e9}})"); }},
    {"Tall", "en", [] { return Bakery(R"({"MAP":{"x":2,"y":1e9,"z":2}})"); }},
    {"Wide", "en", [] { return Bakery(R"({"MAP":{"x":1e9,"y":3,"z":1e9}})"); }},
    {"Level", "lvl", [] { return std::string("2147483646"); }},
    {"LongestQueue", "en", [] { return BakeryWithQueue("jb", 256); }},
    {"Jobs", "en", [] { return BakeryWithQueue("jb", 40'000); }, "Far too long a queue"},
    {"Products", "en", [] { return BakeryWithQueue("dr", 300'000); }, "far too many values"},
    {"Crowd", "en", [] { return OnOneSpot(4000); }, "they cover 36000 cells"},
    {"Entities", "en", [] { return OnOneSpot(20'000); }, "Far too many entities: 20000"},
    {"Values", "en", [] { return R"({"e":[)" + Repeated("[]", 5'000'000) + "]}"; }, "far too many values"},
};

class KnownDamage : public StoredProfileTest, public testing::WithParamInterface<Damage> {};

class SlowVandalisedProfile : public StoredProfileTest {
protected:
    static constexpr int Rounds = 150;

    // No finger stays down at the end, so a drag can't reach into the save or the restart that
    // follows.
    void Play(int moves) {
        while (moves-- > 0) player.MakeMove();
        player.LiftFingers();
    }

    // Where every section holds something.
    ProfileDictionary PlayInTheFullTown() {
        // The game's own random numbers don't come from the dice, so they need the seed as well
        // for a round to be repeatable.
        Random::Seed(seed);
        StartEngine();
        FullTown::Set();
        Start();
        Play(100);
        // Play in an undamaged town has to be free of errors, or those of later rounds would say
        // nothing about the damage.
        EXPECT_THAT(TakeErrors(), IsEmpty());
        return Saved();
    }

    // An offer that he has fulfilled is paid at any time.
    static Holdings::Lines GoodsWithoutGems() {
        Holdings::Lines goods = Holdings::Goods();
        std::erase_if(goods, [](const std::string& line) { return line.starts_with("gems"); });
        return goods;
    }

    static std::vector<int> StorageLevels() {
        std::vector<int> levels;
        for (const auto& storage : PlayerItems::Current()->Storages()) levels.push_back(storage->StorageLevel());
        return levels;
    }

    ProfileDictionary Damaged(ProfileDictionary profile) {
        // Damages at least once and goes on with a chance of 0.6, which makes 1 / 0.4 = 2.5 times
        // on average. The profile is a copy, so the caller's stays whole for the next round.
        do Vandal(dice).Damage(profile);
        while (dice.Chance(0.6f));
        return profile;
    }

    // For a longer hunt: for n in {2..50}; do VANDAL_SEED=$n build/checked/tests_app --gtest_filter=SlowVandal*; done
    const int seed = std::getenv("VANDAL_SEED") ? std::stoi(std::getenv("VANDAL_SEED")) : 1;
    // Members are initialised in the order they are declared: the seed has to stand before the
    // dice, and the dice before the player who keeps rolling them.
    Dice dice{uint32_t(seed)};
    RestlessPlayer player{dice, [](float seconds) { Frames(1, seconds); }};
};

}

TEST_P(KnownDamage, LoadsOrIsRefusedAtOnce) {
    Start();
    ProfileDictionary profile = Saved();
    // The same profile, still whole, sets the measure for how long a restart takes on this
    // machine.
    const double usual = RestartWith(profile);
    profile[GetParam().key] = GetParam().text();
    EXPECT_LT(RestartWith(profile), usual + 1);

    // A refused profile leaves no farm to play on, so the test ends once the log names the reason
    // and the stored text is found unchanged.
    if (const char* refusal = GetParam().refusal) {
        EXPECT_THAT(TakeErrors(), Contains(HasSubstr(refusal)));
        EXPECT_TRUE(IsRefused() && IsKept(profile));
        return;
    }
    ASSERT_TRUE(Me().Loaded());
    // Damage to another key, such as the level, may leave no entity with this id. Where there is
    // one, even a position of 3e9 has to be brought back within 30 of the middle.
    if (const EntityBase* bakery = PlayerEntities::Current()->GetEntityByID(2000)) {
        EXPECT_LT(glm::length(bakery->Position()), 30) << "It is out of the player's reach";
        WorldTouches::LookAt(bakery->Position());
        WorldTouches::Tap(bakery->Position());
    }
    RunFor(1);
    EXPECT_TRUE(Me().Save(true));
}

INSTANTIATE_TEST_SUITE_P(Slow, KnownDamage, testing::ValuesIn(damages), testing::PrintToStringParamName());

TEST_F(SlowVandalisedProfile, NeitherCrashesNorHangsAndWhatItSavesLoadsAgain) {
    const ProfileDictionary played = PlayInTheFullTown();
    const double usual = RestartWith(played);
    int loaded = 0;
    for (int round = 1; round <= Rounds && !HasFailure(); ++round) {
        SCOPED_TRACE(Format("Seed {0}, round {1}", seed, round));
        const ProfileDictionary profile = Damaged(played);
        // Twice the usual time is allowed here, since damage may add to what has to be loaded.
        EXPECT_LT(RestartWith(profile), 2 * usual + 1);
        Play(2);
        if (!IsRefused()) {
            ++loaded;
            // What was made of the damage is saved and read back at once: a save that the game
            // itself can't load would be worse than a refusal.
            EXPECT_TRUE(Me().Save(true));
            Me().Load();
            Frames();
            AwaitFarm();
            EXPECT_TRUE(Me().Loaded()) << Me().LastLoadError();
        } else {
            EXPECT_TRUE(IsKept(profile));
        }
        // The game may well complain of such a profile.
        TakeErrors();
    }
    // With 150 rounds, at least 76 have to load.
    EXPECT_GT(loaded, Rounds / 2) << "Or one wrong value costs the whole profile";
}

TEST_F(SlowVandalisedProfile, OfAFriendLeavesTheOwnFarmAsItWas) {
    const ProfileDictionary played = PlayInTheFullTown();
    int loaded = 0;
    for (int round = 1; round <= Rounds && !HasFailure(); ++round) {
        SCOPED_TRACE(Format("Seed {0}, round {1}", seed, round));
        // Taken anew in each round, because the visit before may rightly have changed something.
        const Holdings::Lines goods = GoodsWithoutGems(), buildings = Holdings::Buildings();
        const std::vector<int> levels = StorageLevels();
        loaded += Visit(Damaged(played), [&] { Play(3); });
        ASSERT_TRUE(Me().Loaded()) << Me().LastLoadError();
        // He may pay with goods for a larger barn while he is there.
        if (StorageLevels() == levels) EXPECT_THAT(GoodsWithoutGems(), ContainerEq(goods));
        EXPECT_THAT(Holdings::Buildings(), ContainerEq(buildings));
        TakeErrors();
    }
    EXPECT_GT(loaded, Rounds / 2) << "Or one wrong value costs the whole profile";
}
