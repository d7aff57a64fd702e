/*
 * Checks how single values of independent modules are saved and loaded under their keys in the
 * "cdt" section. A Counter subscribes a save and a load callback on construction, and the tests
 * then change, break or remove counters around loads, visits and restarts. Values whose module is
 * gone or fails are expected to stay as last stored.
 */
#include "state/player/PlayerData.h"
#include "support/PlayerTest.h"

namespace {

// A module that keeps one number.
struct Counter : Object {
    // The callbacks hold this, so a counter must not be moved. It is also passed as the owner, and
    // one test lets a counter die without unsubscribing.
    explicit Counter(std::string_view key, CustomDataOptions options = {}) {
        auto save = [this](Player&) { return fails ? throw std::runtime_error("Stuck") : JsonValue(value); };
        auto load = [this](Player& player, const JsonValue& json) {
            if (fails) throw std::runtime_error("Stuck");
            loadedIn = player.LoadingPhase();
            // A key missing from the save reads as 0, which tells it apart from the -1 of a
            // counter that never took a value.
            if (Player::IsCurrent(&player)) value = json.As<int>().value_or(0);
        };
        accepted = PlayerData::SerializationSubscribe(key, this, save, load, options);
    }

    int value = -1;
    // False when the key already has a subscriber; the second counter is then never loaded.
    bool accepted, fails = false;
    Player::LoadPhase loadedIn = Player::LoadPhase::NotLoaded;
};

using CustomData = PlayerTest;

}

TEST_F(CustomData, EachKeyIsLoadedInItsPassOrWhenItComes) {
    Counter early("a", {.CallBeforeDeserialize = true}), usual("b"), twin("b");
    EXPECT_FALSE(twin.accepted);
    StartPlayer();
    RoutineHandle load = Me().Load({{"cdt", R"({"a":1,"b":2,"c":3,"d":4})"}});
    // Stops in the middle of the load, so that "c" subscribes while it is running.
    RunUntil([] { return Me().LoadingPhase() == Player::LoadPhase::Load; });
    Counter duringTheLoad("c");
    Await(load);
    Counter afterwards("d");

    EXPECT_EQ(early.loadedIn, Player::LoadPhase::BeforeDeserialize);
    EXPECT_EQ(usual.loadedIn, Player::LoadPhase::Deserialize);
    EXPECT_THAT((std::array{early.value, usual.value, duringTheLoad.value, afterwards.value, twin.value}),
                testing::ElementsAre(1, 2, 3, 4, -1));
}

TEST_F(CustomData, ValuesOutliveModulesThatLeaveOrFail) {
    Counter working("works"), failing("fails"), leaving("leaves");
    std::optional<Counter> dying(std::in_place, "dies");
    StartPlayer();
    LoadWith({{"cdt", R"({"works":1,"fails":1,"leaves":1,"dies":1,"unread":1,"nobody":[1]})"}});
    // Of these new values just "works" can be saved; the other keys must keep the 1 that was
    // loaded.
    working.value = failing.value = leaving.value = dying->value = 2;
    failing.fails = true;
    PlayerData::SerializationUnsubscribe("leaves");
    dying.reset();
    // The load is already over, so the value is delivered, and the error raised, within this call.
    // The 0 offered for saving must not replace the unread 1.
    PlayerData::SerializationSubscribe(
        "unread", nullptr, [](Player&) { return 0; },
        [](Player&, const JsonValue&) { throw std::runtime_error("No"); });
    EXPECT_TRUE(TookOneError("Error deserializing unread: No"));

    EXPECT_EQ(SavedSection("cdt").ToJson(), R"({"works":2,"fails":1,"leaves":1,"dies":1,"unread":1,"nobody":[1]})");
    EXPECT_TRUE(TookOneError("Stuck"));

    // Spoilt on purpose, so that the 2 below can have come only from the save.
    working.value = -1;
    Await(Me().Load());
    EXPECT_TRUE(TookOneError("Error deserializing fails: Stuck\nError deserializing unread: No"));
    EXPECT_EQ(working.value, 2);
    // One failing key keeps the player from counting as loaded, although the others were read.
    EXPECT_FALSE(Me().Loaded());
}

TEST_F(CustomData, OnlyMarkedKeysAreSavedDuringAVisit) {
    Counter roads("a"), booster("b", {.SavedWhileVisiting = true});
    StartPlayer();
    roads.value = booster.value = 1;
    VisitFriend();
    // At home both were 1; of the 2 set during the visit, the marked key alone survives the
    // return.
    roads.value = booster.value = 2;
    ReturnHome();
    EXPECT_EQ(roads.value, 1);
    EXPECT_EQ(booster.value, 2);
}

TEST_F(CustomData, GlobalValuesStayWhenTheProfileChanges) {
    Counter own("a"), global("b", {.scope = CustomDataOptions::Scope::Global});
    StartPlayer();
    own.value = global.value = 5;
    Restart();
    // An empty profile has no "a", so it reads 0, while the global 5 is not taken from the
    // profile.
    Await(Me().Load(ProfileDictionary()));
    EXPECT_EQ(own.value, 0);
    EXPECT_EQ(global.value, 5);
}
