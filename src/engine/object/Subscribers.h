#pragma once

#include "engine/object/Ref.h"

namespace Engine {

// The list behind an event of any signature. It is changed in place only while it has no copies, so a copy is cheap and
// stays as it was.
// Nothing here is inline: every source file has events, and would compile the containers anew.
class Subscribers {
public:
    using AnyFunction = void (*)();

    struct Subscriber {
        Ref<Object> owner;  // none for a free function
        void* target;
        const void* id;
        AnyFunction call;  // takes the target, then the event's arguments
        bool IsAlive() const { return !target || owner; }
    };

    Subscribers() = default;
    Subscribers(const Subscribers& other) noexcept;
    Subscribers& operator=(const Subscribers& other) noexcept;
    ~Subscribers();

    void Add(const Subscriber& added);
    // The last equal one.
    void Remove(const void* target, const void* id);
    void Clear();
    bool IsEmpty() const;

    // Also those whose objects have gone.
    const Subscriber* begin() const;
    const Subscriber* end() const;

private:
    struct List;
    // To be changed: nobody else sees it, and those whose objects have gone have left.
    std::vector<Subscriber>& Own();

    List* list = nullptr;
};

}
