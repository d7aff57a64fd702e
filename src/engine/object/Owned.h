/*
 * Ties an object's life to one holder: a move hands it on, while assignment and the destructor
 * destroy the previous one through Reset.
 */
#pragma once

#include "engine/object/Ref.h"

namespace Engine {

// The one that an object belongs to: the object is destroyed with it. It reads as null once somebody destroyed
// the object before.
template <class T> class Owned {
public:
    Owned() = default;
    Owned(std::nullptr_t) {}
    explicit Owned(T* object) : ref(object) {}
    Owned(Owned&& other) noexcept : ref(other.Release()) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Owned(Owned<U>&& other) : ref(other.Release()) {}
    Owned& operator=(Owned&& other) noexcept {
        if (this != &other) Reset(other.Release());
        return *this;
    }
    ~Owned() { Reset(); }

    void Reset(Ref<T> next = {}) {
        // The new reference is in place before the old object's hooks run, so they can't meet the
        // old one here.
        Ref<T> old = std::exchange(ref, next);
        // Goes by identity, so T may be an interface without Object as a base; an object already
        // gone gives null, which DestroyNow ignores.
        DestroyNow(Ref<Object>::FromId(old.Id()).Get());
    }
    // Nothing is destroyed here; the caller takes over that duty.
    Ref<T> Release() { return std::exchange(ref, {}); }

    T* Get() const { return ref.Get(); }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    operator T*() const { return Get(); }
    operator Ref<T>() const { return ref; }
    explicit operator bool() const { return bool(ref); }
    uint64_t Id() const { return ref.Id(); }

private:
    Ref<T> ref;
};

template <class T, class... Args> Owned<T> Make(Args&&... args) { return Owned<T>(new T(std::forward<Args>(args)...)); }

}
