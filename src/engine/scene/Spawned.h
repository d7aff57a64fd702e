#pragma once

#include "engine/scene/Component.h"

namespace Engine {

// What ends when the object goes back to its pool; the object itself when it came from none.
Object* SpawnLease(SceneObject& object);

// A pooled object, or a component of it, held from outside: it reads as null after it went back, also when somebody
// else has spawned it again.
template <class T = SceneObject> class Spawned {
public:
    Spawned() = default;
    Spawned(std::nullptr_t) {}
    Spawned(T* spawned) : target(spawned) {
        if constexpr (std::is_same_v<T, SceneObject>) lease = spawned ? SpawnLease(*spawned) : nullptr;
        else lease = spawned ? SpawnLease(spawned->GetObject()) : nullptr;
    }

    T* Get() const { return lease ? target.Get() : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    operator T*() const { return Get(); }
    explicit operator bool() const { return lease && target; }

private:
    Ref<T> target;
    Ref<Object> lease;
};

}
