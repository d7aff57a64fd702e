/*
 * Copies objects member by member, noting which copy belongs to which original, and turns the
 * references in Finish once all pairs are known.
 */
#include "engine/object/Cloner.h"

#include "engine/object/Failure.h"
#include "engine/system/Strings.h"

namespace Engine {

Object* Cloner::Clone(const Object& original) {
    const TypeInfo& type = original.DynamicType();
    // A class without OBJECT reports its base's type, which would make a copy of the wrong class.
    if (!type.create || *type.rtti != typeid(original))
        throw std::logic_error(
            Format("{0} can't be copied: it lacks OBJECT or a plain constructor", original.LogName()));
    Object* copy = type.create();
    CopyMembers(type, &original, copy);
    Pair(original, *copy);
    return copy;
}

void Cloner::CopyMembers(const TypeInfo& type, const void* from, void* to) {
    for (const FieldInfo& field : type.Fields())
        field.copy(field.address(const_cast<void*>(from)), field.address(to), *this);
}

void Cloner::Pair(const Object& original, Object& copy) {
    copyOf[original.Id()] = copy.Id();
    copies.push_back(&copy);
}

void Cloner::Finish() {
    // If 5 was copied as 9, a reference to 5 becomes 9; one to an uncopied 7 stays.
    for (uint64_t* id : references)
        if (auto copy = copyOf.find(*id); copy != copyOf.end()) *id = copy->second;
    for (Ref<Object> copy : copies)
        if (copy) Guarded(copy, [&] { copy->OnLoaded(); });
}

}
