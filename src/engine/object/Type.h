#pragma once

#include "engine/object/Each.h"
#include "engine/object/Enum.h"
#include "engine/object/Owned.h"
#include "engine/object/TypeName.h"

namespace Engine {

class Cloner;
class Component;
class DataReader;
class JsonValue;

// A member that authored data sets. Its owner is an Object* for a class, and the record itself for a record.
struct FieldInfo {
    std::string_view name;
    void* (*address)(void* owner);
    void (*read)(void* member, const JsonValue& json, DataReader& reader);
    void (*copy)(const void* from, void* to, Cloner& cloner);
    const std::type_info* type;
    bool isReference;  // a Ref to whatever class

    // Null when the member is of another type.
    template <class Value> Value* In(Object& owner) const {
        return *type == typeid(Value) ? static_cast<Value*>(address(&owner)) : nullptr;
    }
};

// What a function called by name takes and gives.
using CallArgument = std::variant<std::monostate, bool, int64_t, double, std::string, Ref<Object>>;

struct MethodInfo {
    std::string_view name;
    size_t arguments;
    bool returnsValue;
    // False when the arguments don't fit.
    bool (*call)(Object& target, std::span<const CallArgument> arguments, CallArgument* result);
};

struct ConstantInfo {
    std::string_view name;
    std::string_view value;
};

// The hooks that a frame calls, of those classes only that override them.
enum class FrameHook : uint8_t { Physics, Frame, Animate, LateFrame, Count };

// A class or record known by name: data, copies, functions called by name and look-ups all use this one table.
class TypeInfo {
public:
    std::string_view name;
    const std::type_info* rtti = nullptr;
    const TypeInfo* base = nullptr;
    Object* (*create)() = nullptr;                          // none for an abstract class or a record
    Object* (*findAsset)(std::string_view name) = nullptr;  // the class's static FindAsset: what a bare name means
    void (*describe)(std::vector<FieldInfo>&) = nullptr;
    uint8_t frameHooks = 0;

    bool IsA(const TypeInfo& other) const;
    // Interfaces count, also for a class that has no object yet.
    bool IsA(std::string_view className) const;
    template <class T> bool IsA() const { return IsA(TypeName<T>()); }

    // Base classes included, theirs first.
    const std::vector<FieldInfo>& Fields() const;
    const FieldInfo* FindField(std::string_view name) const;
    const MethodInfo* FindMethod(std::string_view name) const;
    // Empty when neither the class nor its bases declare it.
    std::string_view FindConstant(std::string_view name) const;

    // Null when the class is abstract, or no T.
    template <class T = Object> Owned<T> Create() const {
        return Owned<T>(create && IsA<T>() ? dynamic_cast<T*>(create()) : nullptr);
    }

    struct Details;
    mutable Details* details = nullptr;  // gathered when first asked for
};

namespace Types {
const TypeInfo* Find(std::string_view name);
// The concrete classes derived from a class or implementing an interface, in the order of their names.
std::vector<const TypeInfo*> DerivedFrom(std::string_view className);
template <class T> std::vector<const TypeInfo*> DerivedFrom() { return DerivedFrom(TypeName<T>()); }
}

struct TypeRegistration {
    explicit TypeRegistration(const TypeInfo& type);  // refuses a second class of one name
    TypeRegistration(const TypeInfo& type, std::initializer_list<MethodInfo> methods);
    TypeRegistration(const TypeInfo& type, std::initializer_list<ConstantInfo> constants);
};

// An unknown name or unfitting arguments are logged, and give false.
bool CallByName(Object& target, std::string_view method, std::span<const CallArgument> arguments = {},
                CallArgument* result = nullptr);
// A member listed in FIELDS, or what a function without arguments listed in METHODS answers.
std::optional<CallArgument> ReadByName(Object& target, std::string_view member);

// A deep copy of an object's authored members; references inside it lead into the copy.
Owned<Object> CloneObject(const Object& original);
template <class T> Owned<T> Clone(const T& original) {
    return Owned<T>(static_cast<T*>(CloneObject(original).Release().Get()));
}

template <class... Parent> struct RecordBase { using Type = void; };
template <class Parent> struct RecordBase<Parent> { using Type = Parent; };

}

// In a class derived from Object: its name and its nearest base that has this line too. Its source file includes
// "engine/object/Fields.h" and lists the members that data sets.
#define OBJECT(Class, ...)                                                                                             \
public:                                                                                                                \
    using Self = Class;                                                                                                \
    using Base = __VA_ARGS__;                                                                                          \
    static const ::Engine::TypeInfo& StaticType();                                                                     \
    const ::Engine::TypeInfo& DynamicType() const override { return StaticType(); }                                    \
    static void DescribeFields(std::vector<::Engine::FieldInfo>& fields);                                              \
    struct NamedMethods;                                                                                               \
                                                                                                                       \
private:

// In a plain struct that data fills: RECORD(FloatPair), or RECORD(Derived, Base).
#define RECORD(Class, ...)                                                                                             \
    using Self = Class;                                                                                                \
    using Base = ::Engine::RecordBase<__VA_ARGS__>::Type;                                                              \
    static const ::Engine::TypeInfo& StaticType();                                                                     \
    static void DescribeFields(std::vector<::Engine::FieldInfo>& fields);
