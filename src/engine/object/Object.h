#pragma once

namespace Engine {

class Object;
class TypeInfo;

// Where references look an object up. A place is used again under a new generation, never under an old one.
struct ObjectSlot {
    Object* object = nullptr;
    uint32_t generation = 0;
};
extern ObjectSlot* objectSlots;

// The base of whatever others may hold on to. See Ref, Owned, Destroy.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    static const TypeInfo& StaticType();
    virtual const TypeInfo& DynamicType() const { return StaticType(); }

    // Never used again for another object, so it serves as a key.
    uint64_t Id() const { return uint64_t(index) << 32 | generation; }
    bool IsDestroyed() const { return objectSlots[index].generation != generation; }

    // How log lines name it.
    virtual std::string LogName() const;

    // After authored data was read into the members, and after a copy was made of them.
    virtual void OnLoaded() {}

protected:
    // Runs once, while references still lead here. Whatever must end with the object ends here.
    virtual void OnRelease() {}

private:
    friend struct ObjectAccess;
    uint32_t index, generation;
    bool releasing = false;
};

// At the end of the frame; until then everything lives on.
void Destroy(Object* object);
void Destroy(Object* object, float seconds);
// Hooks run and references empty now; memory goes after the frame, since the caller may be a part of the object.
void DestroyNow(Object* object);
// The frame calls these two at its end.
void DestroyPending();
void FreeDestroyed();
// The program ends: what static variables still own is left alone, since its hooks would meet others that are gone.
void BeginObjects();
void EndObjects();

}
