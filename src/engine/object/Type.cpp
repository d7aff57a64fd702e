/*
 * Finds classes and their fields, methods and constants by name, and calls or reads members
 * through them. The TypeRegistration constructors fill the table of names and each class's
 * Details, while field lists and ancestor names are worked out on first request and then kept.
 * CallByName and ReadByName start their look-ups from the target's dynamic type.
 */
#include "engine/object/Type.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"

#include <cxxabi.h>

namespace Engine {

struct TypeInfo::Details {
    // Empty until gathered, which differs from a gathered list without fields.
    std::optional<std::vector<FieldInfo>> fields;
    std::vector<MethodInfo> methods;
    std::vector<ConstantInfo> constants;
    std::set<std::string, std::less<>> ancestors;
};

namespace {

// Classes register while the program is being loaded, in no order.
std::map<std::string_view, const TypeInfo*>& TypesByName() {
    // A local static exists from the first call on, so whichever registration runs first finds it
    // ready.
    static std::map<std::string_view, const TypeInfo*> table;
    return table;
}

TypeInfo::Details& DetailsOf(const TypeInfo& type) {
    // Made on demand, since methods or constants may register before anything else has asked for
    // the type.
    if (!type.details) type.details = new TypeInfo::Details;
    return *type.details;
}

// Interfaces are listed nowhere but in the compiler's own record of a class's bases.
void GatherAncestors(const std::type_info& type, std::set<std::string, std::less<>>& names) {
    char* demangled = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    std::string_view name = demangled;
    // Must match what TypeName gives: "Engine::Image" becomes "Image", and "orders::Item" stays
    // whole. The set stores its own string, so the buffer can be freed after.
    names.emplace(name.starts_with("Engine::") ? name.substr(8) : name);
    std::free(demangled);

    // The C++ ABI uses this record for one plain public base and the next for several or virtual
    // ones. A class with neither has no bases, which ends the recursion.
    if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) {
        GatherAncestors(*single->__base_type, names);
    } else if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
        for (auto& base : std::span(&several->__base_info[0], several->__base_count))
            GatherAncestors(*base.__base_type, names);
    }
}

template <class Entry>
const Entry* FindInherited(const TypeInfo* type, std::vector<Entry> TypeInfo::Details::*list, std::string_view name) {
    // Goes from the class towards its root, so an entry of a derived class hides one of the same
    // name in a base.
    for (; type; type = type->base)
        for (const Entry& entry : DetailsOf(*type).*list)
            if (entry.name == name) return &entry;
    return nullptr;
}

// Tries the types in turn and stops at the first that is exactly the member's. The test is whether
// the optional is filled, so an int of 0 counts as found. A member of another type gives none.
template <class... Values> std::optional<CallArgument> ReadAsOneOf(const FieldInfo& field, Object& owner) {
    std::optional<CallArgument> value;
    ((field.In<Values>(owner) && (value = GiveArgument(*field.In<Values>(owner)))) || ...);
    return value;
}

}

bool TypeInfo::IsA(const TypeInfo& other) const { return this == &other || (base && base->IsA(other)); }

bool TypeInfo::IsA(std::string_view className) const {
    auto& ancestors = DetailsOf(*this).ancestors;
    // Gathering adds the class's own name too, so the set is empty only before the first time.
    if (ancestors.empty()) GatherAncestors(*rtti, ancestors);
    return className == name || ancestors.contains(className);
}

const std::vector<FieldInfo>& TypeInfo::Fields() const {
    auto& fields = DetailsOf(*this).fields;
    if (!fields) {
        // Starts from a copy of the base's list, to which describe adds the class's own fields.
        fields = base ? base->Fields() : std::vector<FieldInfo>();
        if (describe) describe(*fields);
    }
    return *fields;
}

const FieldInfo* TypeInfo::FindField(std::string_view fieldName) const {
    const auto& fields = Fields();
    // Searched from the back, so a derived class's field wins over a base's of the same name.
    for (size_t i = fields.size(); i-- > 0;)
        if (fields[i].name == fieldName) return &fields[i];
    return nullptr;
}

const MethodInfo* TypeInfo::FindMethod(std::string_view methodName) const {
    return FindInherited(this, &Details::methods, methodName);
}

std::string_view TypeInfo::FindConstant(std::string_view constantName) const {
    auto* constant = FindInherited(this, &Details::constants, constantName);
    return constant ? constant->value : std::string_view();
}

const TypeInfo* Types::Find(std::string_view name) {
    auto found = TypesByName().find(name);
    return found == TypesByName().end() ? nullptr : found->second;
}

std::vector<const TypeInfo*> Types::DerivedFrom(std::string_view className) {
    std::vector<const TypeInfo*> derived;
    // Classes without create, abstract ones and records, are passed over, and so is the named
    // class itself.
    for (auto [name, type] : TypesByName())
        if (type->create && name != className && type->IsA(className)) derived.push_back(type);
    return derived;
}

TypeRegistration::TypeRegistration(const TypeInfo& type) {
    // emplace keeps the first entry and reports false for a repeat. Thrown while a global is being
    // initialized, this ends the program.
    if (!TypesByName().emplace(type.name, &type).second)
        throw std::logic_error(Format("Two classes are named {0}", type.name));
}

TypeRegistration::TypeRegistration(const TypeInfo& type, std::initializer_list<MethodInfo> methods) {
    // Replaces the whole list, so a class must give all its methods in one registration.
    DetailsOf(type).methods = methods;
}

TypeRegistration::TypeRegistration(const TypeInfo& type, std::initializer_list<ConstantInfo> constants) {
    DetailsOf(type).constants = constants;
}

bool CallByName(Object& target, std::string_view name, std::span<const CallArgument> arguments, CallArgument* result) {
    const MethodInfo* method = target.DynamicType().FindMethod(name);
    // A null method and a refused call both fall through to the log, where the message tells them
    // apart.
    if (method && method->call(target, arguments, result)) return true;
    Log::Error(
        Format(method ? "The arguments don't fit {0}.{1}" : "{0} has no function {1}", target.DynamicType().name, name),
        &target);
    return false;
}

std::optional<CallArgument> ReadByName(Object& target, std::string_view member) {
    if (const FieldInfo* field = target.DynamicType().FindField(member)) {
        if (!field->isReference) return ReadAsOneOf<bool, int, int64_t, float, double, std::string>(*field, target);
        Ref<Object> reference;  // all references are alike inside
        std::memcpy(static_cast<void*>(&reference), field->address(&target), sizeof reference);
        return reference;
    }
    const MethodInfo* method = target.DynamicType().FindMethod(member);
    CallArgument answer;
    // A function that refuses an empty argument list gives no answer, and unlike in CallByName a
    // miss isn't logged.
    if (method && method->returnsValue && method->call(target, {}, &answer)) return answer;
    return {};
}

Owned<Object> CloneObject(const Object& original) {
    Cloner cloner;
    Owned<Object> copy(cloner.Clone(original));
    cloner.Finish();
    return copy;
}

}
