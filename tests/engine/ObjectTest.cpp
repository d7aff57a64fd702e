/*
 * Exercises object lifetime together with the events, hooks and callbacks that depend on it.
 * Listeners append their letter to one shared string, so its order shows who was called and how
 * often. The tests destroy, remove or add subscribers before and during a raise, and check that
 * the dead stay silent and that references empty.
 */
#include "engine/object/Listening.h"
#include "support/GameTest.h"

namespace {

class Listener : public Object {
public:
    Listener(std::string& heard, char name) : heard(heard), name(name) {}
    void Hear() {
        heard += name;
        if (then) then();
    }
    // The comma records the call before answering, so the string shows who was asked whatever the
    // answer.
    bool Agree() { return Hear(), name == 'y'; }
    void Double(int& value) { value *= 2; }

    std::function<void()> then;

private:
    std::string& heard;
    char name;
};

// Stops at a full stop.
struct Reader : Object {
    void Read(char c) {
        text += c;
        if (c == '.') heard.Stop();
    }
    void TurnPage() { text += '|'; }

    std::string text;
    Listening heard{this};
};

struct ObjectTest : GameTest {
    Owned<Listener> Listen(char name) {
        auto listener = Make<Listener>(heard, name);
        event.Add<&Listener::Hear>(listener.Get());
        return listener;
    }
    // The record is emptied as it is handed over, so each raise is judged alone.
    std::string Raise() { return event(), std::exchange(heard, {}); }

    std::string heard;
    Event<> event;
};

}

TEST_F(ObjectTest, AReferenceEmptiesWithItsObjectAndNeverMeetsTheNextTenant) {
    auto owned = Make<Object>();
    Ref<Object> ref = owned;
    Destroy(owned);
    EXPECT_TRUE(ref) << "until the end of the frame";
    Frames();
    EXPECT_FALSE(owned);

    // The new object may be given the old one's memory, so an empty reference must be told apart
    // by id, not by address.
    auto next = Make<Object>();
    EXPECT_FALSE(ref);
    EXPECT_NE(next->Id(), ref.Id());

    Destroy(next, 1);
    RunFor(0.9);
    EXPECT_TRUE(next);
    RunFor(0.2);
    EXPECT_FALSE(next);
}

TEST_F(ObjectTest, ARaiseGoesOverTheListAsItStoodButSkipsTheDestroyed) {
    auto a = Listen('a'), b = Listen('b'), c = Listen('c');
    Owned<Listener> d;
    // Runs in the middle of the raise. "b" is removed but still heard, because the list is taken
    // as it stood; "c" is destroyed and skipped; "d" joins too late and is heard only in the next
    // raise.
    a->then = [&] {
        event.Remove<&Listener::Hear>(b.Get());
        c = nullptr;
        d = Listen('d');
        DestroyNow(a);
    };
    EXPECT_EQ(Raise(), "ab");
    EXPECT_EQ(Raise(), "d");
}

TEST_F(ObjectTest, RemovingTakesTheLastEqualSubscriber) {
    auto a = Listen('a'), b = Listen('b');
    event.Add<&Listener::Hear>(a.Get());
    EXPECT_EQ(Raise(), "aba");
    event.Remove<&Listener::Hear>(a.Get());
    EXPECT_EQ(Raise(), "ab");
    // "a" is subscribed already, so it is not added twice but moves behind "b".
    event.AddOnce<&Listener::Hear>(a.Get());
    EXPECT_EQ(Raise(), "ba");
}

TEST_F(ObjectTest, AFailureStopsAPlainRaiseButNotAGuardedOne) {
    auto a = Listen('a'), b = Listen('b');
    // Hear notes the letter before it calls this, so "a" is heard in both raises. The plain one
    // ends there and the guarded one goes on to "b": "a" + "ab".
    a->then = [] { throw std::runtime_error("oops"); };
    EXPECT_THROW(event(), std::runtime_error);
    EXPECT_EQ(event.CallSafe(), "oops");
    EXPECT_EQ(heard, "aab");
}

TEST_F(ObjectTest, HooksAskEverybodyAndHandValuesOn) {
    Hook<bool()> hook;
    // With nobody to ask, the answer is the argument.
    EXPECT_TRUE(hook.Any(true));
    EXPECT_FALSE(hook.All(false));
    auto no = Listen('n'), yes = Listen('y');
    Event<int&> price;
    for (Listener* listener : {no.Get(), yes.Get()}) {
        hook.Add<&Listener::Agree>(listener);
        price.Add<&Listener::Double>(listener);
    }
    EXPECT_FALSE(hook.All(true));
    EXPECT_TRUE(hook.Any(false));
    // Both are asked each time, although the first "n" had already settled All.
    EXPECT_EQ(heard, "nyny");
    int value = 3;
    price(value);
    EXPECT_EQ(value, 12);
}

TEST_F(ObjectTest, ACallbackFallsSilentWithItsOwner) {
    auto owner = Make<Object>();
    Callback<char> callback(owner, [&](char c) { heard += c; });
    auto copy(callback);
    copy('a');
    owner = nullptr;
    callback('b');
    EXPECT_EQ(heard, "a");
}

TEST_F(ObjectTest, WhatIsHeardForAWhileEndsTogether) {
    Event<char> letters;
    Event<> pages;
    auto reader = Make<Reader>();
    auto begin = [&] {
        reader->heard.To<&Reader::Read>(letters);
        reader->heard.To<&Reader::TurnPage>(letters);
        reader->heard.To<&Reader::TurnPage>(pages);
    };
    begin();
    // Starting twice must not double a subscription, or 'a' would be read twice.
    begin();
    letters('a');
    pages();
    EXPECT_EQ(reader->text, "a||") << "once, however often it is said";
    letters('.');
    pages();
    EXPECT_EQ(reader->text, "a||.") << "not even the raise that it stops in goes on";
    // Stopping is not final: the same Listening can subscribe again.
    begin();
    letters('b');
    EXPECT_EQ(reader->text, "a||.b|");

    Reader& gone = *reader;
    reader = nullptr;
    letters('c');
    EXPECT_EQ(gone.text, "a||.b|") << "its memory is still there";
}
