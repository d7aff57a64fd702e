#pragma once

#include "engine/object/Ref.h"

namespace Engine {

// A function handed over for later. It names its owner and stays silent once that owner is gone.
template <class... Args> class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class Function>
    Callback(const Object* owner, Function&& function)
        : owner(owner), owned(true), function(std::forward<Function>(function)) {}
    // For what belongs to nobody: free functions and lambdas that hold only values.
    template <class Function>
    requires(!std::is_same_v<std::remove_cvref_t<Function>, Callback> && std::is_invocable_v<Function, Args...>)
    explicit Callback(Function&& function) : function(std::forward<Function>(function)) {}

    explicit operator bool() const { return function && (!owned || owner); }
    void operator()(Args... args) const {
        if (!*this) return;
        auto called = function;  // the call may replace what it was called from
        called(std::forward<Args>(args)...);
    }
    // Another function, which falls silent together with this one; nobody's when this one is empty or silent already.
    template <class Function> Callback WithSameOwner(Function&& other) const {
        Callback made = *this ? *this : Callback();
        made.function = std::forward<Function>(other);
        return made;
    }

private:
    Ref<const Object> owner;
    bool owned = false;
    std::function<void(Args...)> function;
};

}
