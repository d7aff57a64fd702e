/*
 * Checks how a statistics event travels from the static Statistics calls to listeners and, through
 * the hub, to its handles, without any network. NotingHandle stands at the far end and writes each
 * call into the shared list heard, which the tests compare with the exact calls and order they
 * expect. Hubs are built from JSON, so a test chooses the keys, supported tags and moods of its
 * handles there. The hub tests cover routing by tag, the timing of flushes, handles that throw,
 * and storing and restoring state.
 */
#include "services/statistics/Statistics.h"

#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Preferences.h"
#include "services/statistics/StatisticsHandle.h"
#include "support/GameTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

static std::vector<std::string> heard;

class NotingHandle : public StatisticsHandle {
    OBJECT(NotingHandle, StatisticsHandle)
public:
    std::string_view GetKey() const override { return key; }
    void SetEvent(std::string_view name, int level, std::span<const std::string>) override {
        Note(Format("{0} {1}", name, level));
    }
    void SetEventPayment(std::string_view name, int level, std::string_view type, float price) override {
        Note(Format("{0} {1} {2} {3}", name, level, type, price));
    }
    void SendEvents() override { Note("send"); }
    // A null object means there is nothing to store, and the hub then writes no entry for this
    // handle.
    JsonObject Serialize() const override { return keeps ? JsonObject{{"n", 1}} : JsonObject(nullptr); }
    void Deserialize(const JsonObject& state) override { Note(state["n"].ToJson()); }

private:
    void Note(const std::string& what) {
        // Throws before anything is noted, so a failing handle shows up only in the error count.
        if (fails) throw std::runtime_error("offline");
        heard.push_back(key + ": " + what);
    }

    std::string key;
    bool keeps = false, fails = false;
};
// Makes the fields settable from the JSON that the tests pass to Hub.
FIELDS(NotingHandle, key, keeps, fails)

namespace {

void Fail() { throw std::runtime_error("offline"); }
void Hear(std::string_view name, int level, std::span<const std::string> data) {
    heard.push_back(Format("{0} {1}", name, level));
    heard.insert(heard.end(), data.begin(), data.end());
}

using StatisticsEvents = GameTest;

TEST_F(StatisticsEvents, ReachEveryListenerAndNeverFailTheSender) {
    // The failing listener is added first, so the second one hears events only if the exception is
    // caught for each listener separately.
    Statistics::OnEvent.Add<&Fail>();
    Statistics::OnEvent.Add<&Hear>();
    Statistics::SetPlayerLevel(4);
    Statistics::SetEvent(StatEvent::UP_BOUGHT, "bakery_1");
    Statistics::SetEvent(StatEvent::PRELOAD);
    Statistics::SetEvent(StatEvent::AD, {"speedup", "test"});
    Statistics::SetEvent("");
    EXPECT_THAT(heard, testing::ElementsAre("UP_BOUGHT 4", "bakery_1", "PRELOAD_STARTED 4", "AD 4", "speedup", "test"));
    // One error from Fail for each of the three events that were passed on; the last call reaches
    // no listener.
    EXPECT_EQ(TakeErrors().size(), 3u);
}

class StatisticsHub : public GameTest {
protected:
    Ref<SceneObject> Hub(std::string_view handles = R"({ "is": "NotingHandle", "key": "a" })") {
        return &Build(Format(R"({ "parts": ["Statistics", {0}] })", handles));
    }
    // Empties the list as it reads it, so each expectation covers only what happened since the
    // previous call.
    static std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    // Jumps ahead, then runs for a moment so that a flush that has come due has frames to happen
    // in.
    static void Pass(double seconds) { Skip(seconds), RunFor(0.2); }
};

TEST_F(StatisticsHub, ADeclaredNameReachesOnlyItsHandlesAndTheFirstHubStays) {
    Hub(R"({ "is": "NotingHandle", "key": "a", "supportedTags": ["AD"], "supportedPurchaseTags": ["inapp_valid"] },
           { "is": "NotingHandle", "key": "b", "supportedTags": ["SHARE", "SHARE"] })");
    // Drops the flushes of the start.
    Heard();
    Data("scenes/Other.json", R"({ "children": [
        { "parts": ["Statistics", { "is": "NotingHandle", "key": "c", "supportedTags": ["LEVEL"] }] } ] })");
    Scenes::Load("Other");
    Frames();
    // The second hub removes its whole object, and the tag its handle declares has no effect:
    // LEVEL still goes to a and b.
    EXPECT_THAT(Scenes::Roots("Other"), IsEmpty());

    Statistics::SetPlayerLevel(3);
    for (std::string_view name : {"AD", "SHARE", "LEVEL", ""}) Statistics::SetEvent(name);
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "USD", 1.5f);
    Statistics::SetEventPayment(StatPurchaseEvent::ad_reward, "EUR", 2);
    Statistics::SetEventPayment("", "EUR", 2);
    // A name declared by some handle goes only there, once per declaration, so b hears SHARE
    // twice. An undeclared name goes to both handles. Purchase names are matched against their own
    // list: ad_reward is declared nowhere and reaches both.
    EXPECT_THAT(Heard(), ElementsAre("a: AD 3", "b: SHARE 3", "b: SHARE 3", "a: LEVEL 3", "b: LEVEL 3",
                                     "a: inapp_valid 3 USD 1.5", "a: ad_reward 3 EUR 2", "b: ad_reward 3 EUR 2"));
}

TEST_F(StatisticsHub, EachEventMovesTheFlushButThoseOfTheStartFlushAtOnce) {
    Hub();
    EXPECT_THAT(Heard(), ElementsAre("a: send"));
    Statistics::SetEvent(StatEvent::SHARE);
    Pass(200);
    // Comes about 200 seconds after SHARE and starts the wait anew. Without that, the flush would
    // fall due some 100 seconds later, within the next Pass; instead it comes 300 seconds after
    // this call.
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "USD", 1);
    Heard();
    Pass(298);
    EXPECT_THAT(Heard(), IsEmpty());
    Pass(2);
    EXPECT_THAT(Heard(), ElementsAre("a: send"));

    for (const StatEvent& start : {StatEvent::FIRST, StatEvent::LOGIN, StatEvent::PRELOAD}) {
        Statistics::SetEvent(StatEvent::SHARE);
        Statistics::SetEvent(start);
        EXPECT_THAT(Heard(), ElementsAre("a: SHARE 0", Format("a: {0} 0", start), "a: send"));
    }
    // A flush at once also cancels the one that SHARE had scheduled.
    Pass(1000);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(StatisticsHub, AHandleThatThrowsDoesNotStopTheNext) {
    Hub(R"({ "is": "NotingHandle", "fails": true }, { "is": "NotingHandle", "key": "b" })");
    Statistics::SetEvent(StatEvent::LOGIN);
    Statistics::SetEventPayment("gift", "USD", 1);
    EXPECT_THAT(Heard(), ElementsAre("b: send", "b: LOGIN 0", "b: send", "b: gift 0 USD 1"));
    // Two flushes and two events each fail once in the first handle, while b receives all four.
    EXPECT_EQ(TakeErrors().size(), 4u);
}

TEST_F(StatisticsHub, RestoresByKeyAndStoresAtAPauseAfterItsFlush) {
    // Only the last entry has the key of a handle present. A bare number, a key without a handle
    // and an entry without a key are passed over. The restore comes before the first flush, so
    // restored events can go out with it.
    Preferences::SetText("stat", R"({"h":[7,{"__k":"gone","n":2},{"n":3},{"__k":"b","n":4}]})");
    Hub(R"({ "is": "NotingHandle", "key": "a" }, { "is": "NotingHandle", "key": "b", "keeps": true })");
    EXPECT_THAT(Heard(), ElementsAre("b: 4", "a: send", "b: send"));

    for (bool paused : {true, false}) {
        // Deleted first and reloaded afterwards, so the text found must have been written by this
        // very change. Pausing and resuming both flush and store.
        Preferences::Delete("stat");
        FrameLoop::Pause(paused);
        EXPECT_THAT(Heard(), ElementsAre("a: send", "b: send"));
        Preferences::Reload();
        EXPECT_EQ(Preferences::GetText("stat"), R"({"h":[{"n":1,"__k":"b"}]})");
    }
    // Quitting does not flush.
    FrameLoop::Quit();
    EXPECT_THAT(Heard(), IsEmpty());
}

}
