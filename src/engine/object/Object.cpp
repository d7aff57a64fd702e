/*
 * Gives each object a slot and a generation, by which references tell whether it is still there.
 * Destroy only queues; DestroyPending passes what is due to DestroyNow, which runs the hook,
 * empties the references and lays the object in graves, and FreeDestroyed deletes those.
 */
#include "engine/object/Object.h"

#include "engine/object/Ref.h"
#include "engine/object/Type.h"
#include "engine/system/Clock.h"

namespace Engine {

// Serves null references until the table exists.
static ObjectSlot noObject;
ObjectSlot* objectSlots = &noObject;

namespace {

struct SlotTable {
    // Slot 0 is never given out: the null id 0 finds generation 0 and no object here. Others start
    // at generation 1.
    std::vector<ObjectSlot> slots{ObjectSlot{}};
    std::vector<uint32_t> free;

    uint32_t Take(Object* object) {
        if (free.empty()) {
            slots.push_back({nullptr, 1});
            // Growing may move the slots.
            objectSlots = slots.data();
            free.push_back(uint32_t(slots.size() - 1));
        }
        uint32_t index = free.back();
        free.pop_back();
        slots[index].object = object;
        return index;
    }
    void GiveBack(uint32_t index) {
        slots[index].object = nullptr;
        // A worn-out place is left alone: an identity is never used twice.
        if (++slots[index].generation != UINT32_MAX) free.push_back(index);
    }
};

// Never freed: objects in static storage outlive everything with an order.
SlotTable& Table() {
    static auto* table = new SlotTable;
    return *table;
}

struct Pending {
    Ref<Object> object;
    double time;
};
std::vector<Pending> pending;
std::vector<Object*> graves;
bool ended = false;

}

struct ObjectAccess {
    static bool BeginRelease(Object* object) { return !std::exchange(object->releasing, true); }
    static void Release(Object* object) { object->OnRelease(); }
    static void Forget(Object* object) { Table().GiveBack(object->index); }
};

Object::Object() : index(Table().Take(this)), generation(objectSlots[index].generation) {}

Object::~Object() {
    // After DestroyNow the slot may already have another tenant, which a second return would cut
    // off.
    if (!IsDestroyed()) Table().GiveBack(index);
}

const TypeInfo& Object::StaticType() {
    static const TypeInfo type{.name = "Object", .rtti = &typeid(Object)};
    return type;
}
static const TypeRegistration registration{Object::StaticType()};

std::string Object::LogName() const { return std::string(DynamicType().name); }

void Destroy(Object* object) { Destroy(object, 0); }

void Destroy(Object* object, float seconds) {
    if (object) pending.push_back({object, seconds > 0 ? Clock::Now() + seconds : 0});
}

void DestroyNow(Object* object) {
    // The releasing mark stops a hook that destroys its own object from running again.
    if (ended || !object || object->IsDestroyed() || !ObjectAccess::BeginRelease(object)) return;
    ObjectAccess::Release(object);
    ObjectAccess::Forget(object);
    graves.push_back(object);
}

void DestroyPending() {
    // Hooks may ask for more destruction: that is settled in the same frame.
    for (size_t i = 0; i < pending.size(); ++i)
        if (pending[i].time <= Clock::Now()) DestroyNow(pending[i].object.Get());
    std::erase_if(pending, [](const Pending& p) { return !p.object; });
}

void FreeDestroyed() {
    static std::vector<Object*> freed;
    while (!graves.empty()) {
        // Destructors may destroy what they own, which adds to graves; the swap keeps the list
        // being walked unchanged.
        freed.swap(graves);
        for (Object* object : freed) delete object;
        freed.clear();
    }
}

void BeginObjects() { ended = false; }

void EndObjects() {
    FreeDestroyed();
    ended = true;
}

}
