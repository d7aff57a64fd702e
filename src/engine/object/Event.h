#pragma once

#include "engine/object/Failure.h"
#include "engine/object/Ref.h"

namespace Engine {

// The address of such a variable is what tells one function from another.
template <auto Function> inline constexpr char functionId = 0;

// Subscribers in their order. Object and function are a subscriber's identity. The list is never changed in place,
// so a raise goes over it as it stood when it began, whatever its subscribers do.
template <class Result, class... Args> class Delegates {
    struct Subscriber {
        Ref<Object> owner;  // none for a free function
        void* target;
        const void* id;
        Result (*call)(void*, Args...);
        bool IsAlive() const { return !target || owner; }
    };
    using List = std::vector<Subscriber>;

public:
    template <auto Function, class Owner> void Add(Owner* owner) { Append(Bind<Function>(owner)); }
    template <auto Function> void Add() { Append(Bind<Function>()); }

    // Takes out the last equal one; does nothing when there is none.
    template <auto Function, class Owner> void Remove(Owner* owner) { Erase(owner, &functionId<Function>); }
    template <auto Function> void Remove() { Erase(nullptr, &functionId<Function>); }

    template <auto Function, class Owner> void AddOnce(Owner* owner) {
        Remove<Function>(owner);
        Add<Function>(owner);
    }
    template <auto Function> void AddOnce() {
        Remove<Function>();
        Add<Function>();
    }

    void Clear() { list = nullptr; }
    bool IsEmpty() const {
        return !list || std::none_of(list->begin(), list->end(), [](auto& s) { return s.IsAlive(); });
    }

    void operator()(Args... args) const requires std::is_void_v<Result> {
        if (auto raised = list)
            for (const Subscriber& s : *raised)
                if (s.IsAlive()) s.call(s.target, static_cast<Args>(args)...);
    }

    // For chains that a subscriber may end: the condition is asked before each call.
    template <class Condition> void CallWhile(Condition&& goOn, Args... args) const requires std::is_void_v<Result> {
        if (auto raised = list)
            for (const Subscriber& s : *raised)
                if (s.IsAlive() && goOn()) s.call(s.target, static_cast<Args>(args)...);
    }

    // For one-shot events: who subscribes again in the call stays subscribed.
    void CallAndClear(Args... args) requires std::is_void_v<Result> {
        std::exchange(*this, {})(static_cast<Args>(args)...);
    }

    // Everybody is called, whatever fails; gives the failures' texts, a line each.
    std::string CallSafe(Args... args) const requires std::is_void_v<Result> {
        std::string failures;
        if (auto raised = list)
            for (const Subscriber& s : *raised) {
                if (!s.IsAlive()) continue;
                try {
                    s.call(s.target, static_cast<Args>(args)...);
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
        if (auto raised = list)
            for (const Subscriber& s : *raised)
                if (s.IsAlive()) each(s.call(s.target, static_cast<Args>(args)...));
    }

private:
    bool Ask(bool whenNobody, bool (*combine)(bool, bool), Args... args) const {
        std::optional<bool> sum;
        ForEach([&](bool answer) { sum = sum ? combine(*sum, answer) : answer; }, static_cast<Args>(args)...);
        return sum.value_or(whenNobody);
    }

    // A subscriber takes all arguments, or none.
    template <auto Function, class Owner> static Subscriber Bind(Owner* owner) {
        static_assert(std::is_base_of_v<Object, Owner>, "A subscription ends with its owner, so that is an Object");
        return {owner, owner, &functionId<Function>, [](void* target, Args... args) -> Result {
                    auto* self = static_cast<Owner*>(target);
                    if constexpr (std::is_invocable_v<decltype(Function), Owner*, Args...>)
                        return std::invoke(Function, self, static_cast<Args>(args)...);
                    else return std::invoke(Function, self);
                }};
    }
    template <auto Function> static Subscriber Bind() {
        return {nullptr, nullptr, &functionId<Function>, [](void*, Args... args) -> Result {
                    if constexpr (std::is_invocable_v<decltype(Function), Args...>)
                        return Function(static_cast<Args>(args)...);
                    else return Function();
                }};
    }

    void Append(Subscriber added) {
        auto next = std::make_shared<List>();
        if (list) {
            next->reserve(list->size() + 1);
            // Those whose objects have gone leave with the first change.
            for (const Subscriber& s : *list)
                if (s.IsAlive()) next->push_back(s);
        }
        next->push_back(added);
        list = std::move(next);
    }
    void Erase(const void* target, const void* id) {
        if (!list) return;
        for (size_t i = list->size(); i-- > 0;) {
            if ((*list)[i].target != target || (*list)[i].id != id || !(*list)[i].IsAlive()) continue;
            auto next = std::make_shared<List>(*list);
            next->erase(next->begin() + ptrdiff_t(i));
            list = std::move(next);
            return;
        }
    }

    std::shared_ptr<const List> list;
};

template <class... Args> using Event = Delegates<void, Args...>;

template <class Signature> struct HookOf;
template <class Result, class... Args> struct HookOf<Result(Args...)> { using Type = Delegates<Result, Args...>; };
template <class Signature> using Hook = typename HookOf<Signature>::Type;

}
