#pragma once

#include "engine/object/Event.h"
#include "engine/object/Owned.h"

namespace Engine {

// What an object hears for a while. It is a member of that object, and all that it hears through it ends together:
//
//     Listening heard{this};
//
//     heard.To<&Self::Refresh>(Player::OnLoaded);
//     heard.Stop();
//
// Saying it twice changes nothing. A raise that is under way when it stops doesn't reach it any more.
class Listening {
public:
    explicit Listening(Object* owner) : owner(owner) {}

    template <auto Handler, class Event> void To(Event& event) {
        event.template AddOnce<&Passed<Handler>::On>(static_cast<Listener*>(&Period()));
    }
    void Stop() { listener = nullptr; }

    // Lives until it stops: the owner of callbacks that must not come later.
    Object& Period() {
        if (!listener) listener = Make<Listener>(owner);
        return *listener;
    }

private:
    struct Listener : Object {
        explicit Listener(Object* owner) : owner(owner) {}
        Ref<Object> owner;
    };
    template <class Self, auto Handler, class Result, class... Args> struct PassedTo {
        static Result On(Listener* listener, Args... args) {
            Object* owner = listener->owner;
            return owner ? (static_cast<Self*>(owner)->*Handler)(static_cast<Args>(args)...) : Result();
        }
    };
    template <auto Handler> struct Passed;
    template <class Result, class Self, class... Args, Result (Self::*Handler)(Args...)>
    struct Passed<Handler> : PassedTo<Self, Handler, Result, Args...> {};
    template <class Result, class Self, class... Args, Result (Self::*Handler)(Args...) const>
    struct Passed<Handler> : PassedTo<Self, Handler, Result, Args...> {};

    Object* owner;
    Owned<Listener> listener;
};

}
