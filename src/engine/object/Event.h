#pragma once

#include "engine/object/Failure.h"
#include "engine/object/Subscribers.h"

namespace Engine {

// The address of such a variable is what tells one function from another.
template <auto Function> inline constexpr char functionId = 0;

// Subscribers in their order. Object and function are a subscriber's identity. A raise goes over the list as it
// stood when it began, whatever its subscribers do.
template <class Result, class... Args> class Delegates {
    using Subscriber = Subscribers::Subscriber;
    using Caller = Result (*)(void* target, Args...);

public:
    template <auto Function, class Owner> void Add(Owner* owner) { list.Add(Bind<Function>(owner)); }
    template <auto Function> void Add() { list.Add(Bind<Function>()); }

    // Takes out the last equal one; does nothing when there is none.
    template <auto Function, class Owner> void Remove(Owner* owner) { list.Remove(owner, &functionId<Function>); }
    template <auto Function> void Remove() { list.Remove(nullptr, &functionId<Function>); }

    template <auto Function, class Owner> void AddOnce(Owner* owner) {
        Remove<Function>(owner);
        Add<Function>(owner);
    }
    template <auto Function> void AddOnce() {
        Remove<Function>();
        Add<Function>();
    }

    void Clear() { list.Clear(); }
    bool IsEmpty() const { return list.IsEmpty(); }

    void operator()(Args... args) const requires std::is_void_v<Result> {
        for (const Subscriber& s : Subscribers(list))
            if (s.IsAlive()) CallerOf(s)(s.target, static_cast<Args>(args)...);
    }

    // For chains that a subscriber may end: the condition is asked before each call.
    template <class Condition> void CallWhile(Condition&& goOn, Args... args) const requires std::is_void_v<Result> {
        for (const Subscriber& s : Subscribers(list))
            if (s.IsAlive() && goOn()) CallerOf(s)(s.target, static_cast<Args>(args)...);
    }

    // For one-shot events: who subscribes again in the call stays subscribed.
    void CallAndClear(Args... args) requires std::is_void_v<Result> {
        Delegates raised = *this;
        Clear();
        raised(static_cast<Args>(args)...);
    }

    // Everybody is called, whatever fails; gives the failures' texts, a line each.
    std::string CallSafe(Args... args) const requires std::is_void_v<Result> {
        std::string failures;
        for (const Subscriber& s : Subscribers(list)) {
            if (!s.IsAlive()) continue;
            try {
                CallerOf(s)(s.target, static_cast<Args>(args)...);
            } catch (...) {
                if (!failures.empty()) failures += '\n';
                failures += FailureText();
            }
        }
        return failures;
    }

    // Everybody is asked, none is skipped.
    bool All(bool whenNobody, Args... args) const requires std::is_same_v<Result, bool> {
        return Ask(
            whenNobody, [](bool sum, bool answer) { return sum && answer; }, static_cast<Args>(args)...);
    }
    bool Any(bool whenNobody, Args... args) const requires std::is_same_v<Result, bool> {
        return Ask(
            whenNobody, [](bool sum, bool answer) { return sum || answer; }, static_cast<Args>(args)...);
    }
    // For answers of other kinds: each is handed to the function.
    template <class Each> void ForEach(Each&& each, Args... args) const requires(!std::is_void_v<Result>) {
        for (const Subscriber& s : Subscribers(list))
            if (s.IsAlive()) each(CallerOf(s)(s.target, static_cast<Args>(args)...));
    }

private:
    bool Ask(bool whenNobody, bool (*combine)(bool, bool), Args... args) const {
        bool sum = whenNobody, first = true;
        ForEach([&](bool answer) { sum = std::exchange(first, false) ? answer : combine(sum, answer); },
                static_cast<Args>(args)...);
        return sum;
    }

    // A subscriber takes all arguments, or none.
    template <auto Function, class Owner> static Subscriber Bind(Owner* owner) {
        static_assert(std::is_base_of_v<Object, Owner>, "A subscription ends with its owner, so that is an Object");
        Caller call = [](void* target, Args... args) -> Result {
            auto* self = static_cast<Owner*>(target);
            if constexpr (std::is_invocable_v<decltype(Function), Owner*, Args...>)
                return std::invoke(Function, self, static_cast<Args>(args)...);
            else return std::invoke(Function, self);
        };
        return {owner, owner, &functionId<Function>, reinterpret_cast<Subscribers::AnyFunction>(call)};
    }
    template <auto Function> static Subscriber Bind() {
        Caller call = [](void*, Args... args) -> Result {
            if constexpr (std::is_invocable_v<decltype(Function), Args...>) return Function(static_cast<Args>(args)...);
            else return Function();
        };
        return {nullptr, nullptr, &functionId<Function>, reinterpret_cast<Subscribers::AnyFunction>(call)};
    }
    static Caller CallerOf(const Subscriber& subscriber) { return reinterpret_cast<Caller>(subscriber.call); }

    Subscribers list;
};

template <class... Args> using Event = Delegates<void, Args...>;

template <class Signature> struct HookOf;
template <class Result, class... Args> struct HookOf<Result(Args...)> { using Type = Delegates<Result, Args...>; };
template <class Signature> using Hook = typename HookOf<Signature>::Type;

}
