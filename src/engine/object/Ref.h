#pragma once

#include "engine/object/Object.h"

namespace Engine {

template <class Value> struct Codec;

// A place and the generation of its tenant: eight bytes, copied like a number, null once the object is gone.
// T may be an interface that has no Object among its bases; its objects have.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(const T* target) {
        if (!target) return;
        const Object* object;
        if constexpr (std::is_base_of_v<Object, T>) object = target;
        else object = dynamic_cast<const Object*>(target);
        if (object && !object->IsDestroyed()) id = object->Id();
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : id(other.Id()) {}

    T* Get() const {
        Object* object = Find();
        if constexpr (std::is_base_of_v<Object, T>) return static_cast<T*>(object);
        else return object ? dynamic_cast<T*>(object) : nullptr;
    }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    operator T*() const { return Get(); }
    explicit operator bool() const { return Find(); }

    // The identity that was taken, also after the object has gone.
    uint64_t Id() const { return id; }
    static Ref FromId(uint64_t id) {
        Ref ref;
        ref.id = id;
        return ref;
    }

private:
    template <class> friend struct Codec;

    Object* Find() const {
        const ObjectSlot& slot = objectSlots[id >> 32];
        return slot.generation == uint32_t(id) ? slot.object : nullptr;
    }

    uint64_t id = 0;
};

template <class T, class U> bool operator==(const Ref<T>& a, const Ref<U>& b) { return a.Id() == b.Id() || (!a && !b); }
template <class T, class U> bool operator==(const Ref<T>& a, U* b) { return a.Get() == b; }
template <class T> bool operator==(const Ref<T>& a, std::nullptr_t) { return !a; }

}
