/*
 * Checks entries that call a method on an object, both those written as JSON and those made in
 * code, and the list that runs them. Bell appends a word to `heard` for a call, so one string
 * shows which calls came through, in what order and with what arguments. Tower adds the list
 * `calls`, and BuildTower fills it from JSON and gives the tower a child named small for arguments
 * to refer to.
 */
#include "presentation/tweens/EventDelegate.h"

#include "engine/object/Fields.h"
#include "support/GameTest.h"

namespace callbacks {

class Bell : public Component {
    OBJECT(Bell, Component)
public:
    void Ring() { heard += "ring "; }
    void Say(std::string word, int times) { heard += Format("{0}*{1} ", word, times); }
    // Null is written down as "nobody", so a call that arrives without a usable Bell still leaves
    // a trace.
    void Greet(Bell* other) { heard += other ? other->GetObject().Name() + " " : "nobody "; }
    int Pitch() const { return pitch; }

    int pitch = 3;
    std::string heard;
};
FIELDS(Bell, pitch)
METHODS(Bell, Ring, Say, Greet, Pitch)

class Tower : public Bell {
    OBJECT(Tower, Bell)
public:
    EventDelegate::List calls;
};
FIELDS(Tower, calls)

}

using namespace callbacks;

namespace {

struct EventDelegateTest : GameTest {
    Tower& BuildTower(std::string_view calls = "null") {
        return Build<Tower>(Format(R"({"parts": [{"is": "callbacks::Tower", "calls": {0}}],
                                       "children": [{"name": "small", "parts": ["callbacks::Bell"]}]})",
                                   calls));
    }
};

TEST_F(EventDelegateTest, AuthoredCallsReachTheCopyAndReadTheirArgumentsEachTime) {
    Tower& original = BuildTower(R"([
        {"method": "Ring", "oneShot": true},
        {"target": "#", "method": "Say", "arguments": ["ding", {"obj": "#small:callbacks::Bell", "field": "Pitch"}]},
        {"target": "#", "method": "Greet", "arguments": [{"obj": "#small:callbacks::Bell"}]}])");
    original.calls.Add({&original, [] { ADD_FAILURE() << "code's callbacks aren't copied"; }});
    Tower& copy = Instantiate(original);
    copy.calls.Execute(&copy);
    // The child's pitch changes between the two runs, so ding*3 and then ding*7 proves that the
    // argument is read at the call and not stored. The one-shot Ring is heard in the first run
    // only.
    copy.GetObject().Children()[0]->GetComponent<Bell>()->pitch = 7;
    copy.calls.Execute(&copy);
    EXPECT_EQ(copy.heard, "ring ding*3 small ding*7 small ");
    EXPECT_EQ(original.heard, "");
}

TEST_F(EventDelegateTest, WhatCannotBeCalledIsOneError) {
    Tower& tower = BuildTower();
    for (auto [method, error] : {std::pair{"Toll", "Could not find method 'Toll' on callbacks::Tower"},
                                 {"Pitch", "callbacks::Tower.Pitch must have a 'void' return type."}}) {
        EventDelegate entry(tower, method);
        // The first Execute returns false, so `||` runs the second as well; two failed tries must
        // still log a single error. Setting a new method name makes the same entry callable again.
        EXPECT_FALSE(entry.Execute() || entry.Execute());
        EXPECT_TRUE(TookOneError(error));
        entry.SetMethodName("Ring");
        EXPECT_TRUE(entry.Execute());
        EXPECT_EQ(entry.ToString(), "Tower/Ring");
    }
}

TEST_F(EventDelegateTest, ArgumentsThatDoNotFitSkipTheCall) {
    Tower& tower =
        BuildTower(R"([{"method": "Say", "arguments": [1, "x"]}, {"method": "Greet", "arguments": [1, 2]}])");
    tower.calls.Execute(&tower);
    EXPECT_TRUE(TookOneError("Received: integer, text"));
    // Say is skipped because its two arguments are the wrong way round, while Greet still runs
    // with null for its Bell. The entry that failed stays in the list.
    EXPECT_EQ(tower.heard, "nobody ");
    EXPECT_EQ(tower.calls.Count(), 2u);
}

TEST_F(EventDelegateTest, EqualEntriesAreListedOnce) {
    Tower& tower = BuildTower(R"({"target": "#", "method": "Ring"})");
    EventDelegate lambda(&tower, [&] { tower.heard += "lambda "; });
    for (int i = 0; i < 2; ++i) {
        tower.calls.Add({tower, "Ring"});
        tower.calls.Add(EventDelegate::Of<&Bell::Ring>(&tower));
        tower.calls.Add(lambda);
    }
    // Ring is still heard once after this removal, so two different Ring entries stood in the
    // list. The lambda, added twice as copies of one delegate, is heard once.
    EXPECT_TRUE(tower.calls.Remove(EventDelegate::Of<&Bell::Ring>(&tower)));
    tower.calls.Execute();
    EXPECT_EQ(tower.heard, "ring lambda ");
}

TEST_F(EventDelegateTest, ARunSurvivesFailuresAndChangesOfItsList) {
    Tower& tower = BuildTower();
    EventDelegate::List& list = tower.calls;
    auto say = [&](const char* word) { return EventDelegate(&tower, [&tower, word] { tower.heard += word; }); };
    EventDelegate a = say("a"), b = say("b"), skipped = say("!");
    list.Add(a);
    list.Add(b);
    list.Add({&tower, [&] { list.Remove(a), list.Remove(b), list.Remove(skipped), list.Add(say("e")); }}, true);
    list.Add(say("c"));
    list.Add({&tower, [] { throw std::runtime_error("cracked"); }}, true);
    list.Add(skipped);
    list.Add(say("d"), true);

    // The first run gives abcde: removing a and b during the run does no harm, `skipped` is
    // removed before its turn, the exception is logged without stopping the rest, and e is reached
    // although it was added on the way. By then the one-shot entries are gone, so the second run
    // gives ce.
    list.Execute();
    EXPECT_TRUE(TookOneError("cracked"));
    list.Execute();
    EXPECT_EQ(tower.heard, "abcdece");

    DestroyNow(&tower.GetObject());
    EXPECT_FALSE(list.IsValid());
}

}
