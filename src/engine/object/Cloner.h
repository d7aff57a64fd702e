#pragma once

#include "engine/object/Type.h"

namespace Engine {

// One act of copying. References to what was copied along are turned to the copies; all others stay.
class Cloner {
public:
    // A new object with the original's authored members; the caller owns it.
    Object* Clone(const Object& original);
    void CopyMembers(const TypeInfo& type, const void* from, void* to);
    // For objects that were made some other way.
    void Pair(const Object& original, Object& copy);
    // The identity must stay where it is until Finish.
    void Retarget(uint64_t& id) { references.push_back(&id); }
    // Turns the references, then tells the copies that they are loaded.
    void Finish();

private:
    std::unordered_map<uint64_t, uint64_t> copyOf;
    std::vector<uint64_t*> references;
    std::vector<Ref<Object>> copies;
};

}
