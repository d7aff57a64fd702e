// For source files: the lists that make a class known by name. See OBJECT and RECORD in Type.h.
#pragma once

#include "engine/object/Codec.h"

// The members that data sets.
#define FIELDS(Class, ...)                                                                                             \
    const ::Engine::TypeInfo& Class::StaticType() {                                                                    \
        static const ::Engine::TypeInfo type = ::Engine::MakeType<Class>();                                            \
        return type;                                                                                                   \
    }                                                                                                                  \
    void Class::DescribeFields([[maybe_unused]] std::vector<::Engine::FieldInfo>& fields) {                            \
        EACH(FIELD_INFO, __VA_ARGS__)                                                                                  \
    }                                                                                                                  \
    static const ::Engine::TypeRegistration UNIQUE_NAME(typeRegistration){Class::StaticType()};

// The functions that data calls by name; private ones too.
#define METHODS(Class, ...)                                                                                            \
    struct Class::NamedMethods {                                                                                       \
        static inline const ::Engine::TypeRegistration registration{                                                   \
            Class::StaticType(),                                                                                       \
            std::initializer_list<::Engine::MethodInfo>{EACH_OF(METHOD_INFO, Class, __VA_ARGS__)}};                    \
    };

// Static texts of a class that are found by name without an object of it; derived classes inherit them.
#define CONSTANTS(Class, ...)                                                                                          \
    static const ::Engine::TypeRegistration UNIQUE_NAME(constantRegistration){                                         \
        Class::StaticType(),                                                                                           \
        std::initializer_list<::Engine::ConstantInfo>{EACH_OF(CONSTANT_INFO, Class, __VA_ARGS__)}};

// The owner comes as a void pointer that was made from a FieldOwner, so it is cast back to that
// very type before going down to Self. Casting straight to Self would give a wrong address in a
// class whose Object part doesn't lie at its start.
#define FIELD_INFO(member)                                                                                             \
    ::Engine::AddField<decltype(Self::member)>(fields, #member, [](void* owner) -> void* {                             \
        return &static_cast<Self*>(static_cast<::Engine::FieldOwner<Self>*>(owner))->member;                           \
    });
// The function's address must name one function, so an overloaded one can't be listed. Private
// ones can, because the list is expanded inside a struct nested in the class.
#define METHOD_INFO(Class, function) ::Engine::MakeMethod<Class, &Class::function>(#function),
#define CONSTANT_INFO(Class, constant) {#constant, Class::constant},
// The detour through UNIQUE_JOIN lets __COUNTER__ become a number first; ## would otherwise paste
// the word itself, and two lists in one source file would clash.
#define UNIQUE_NAME(name) UNIQUE_JOIN(name, __COUNTER__)
#define UNIQUE_JOIN(name, number) UNIQUE_JOINED(name, number)
#define UNIQUE_JOINED(name, number) name##number

namespace Engine {

// The type that an untyped owner pointer stands for: Object for objects, the type itself for
// records.
template <class T> using FieldOwner = std::conditional_t<std::is_base_of_v<Object, T>, Object, T>;

// True for a Ref itself, not for a container of them: Ref<Object> gives true,
// std::vector<Ref<Object>> false.
template <class Value> inline constexpr bool isReference = false;
template <class T> inline constexpr bool isReference<Ref<T>> = true;

void AppendField(std::vector<FieldInfo>& fields, const FieldInfo& field);

// The type of the member is known only here. The lambdas capture nothing, so they become plain
// functions that carry the type on behind void pointers.
template <class Value> void AddField(std::vector<FieldInfo>& fields, const char* name, void* (*address)(void*)) {
    auto read = [](void* member, const JsonValue& json, DataReader& reader) {
        // Gets the address of the member, not of its owner: what the address function gave has to
        // be passed in. The same holds for both sides of the copy.
        Codec<Value>::Read(*static_cast<Value*>(member), json, reader);
    };
    auto copy = [](const void* from, void* to, Cloner& cloner) {
        Codec<Value>::Copy(*static_cast<const Value*>(from), *static_cast<Value*>(to), cloner);
    };
    AppendField(fields, {name, address, read, copy, &typeid(Value), isReference<Value>});
}

// The usual kinds of member are compiled once, in Fields.cpp.
#define USUAL_FIELDS(prefix)                                                                                           \
    prefix void AddField<bool>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                                \
    prefix void AddField<int>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                                 \
    prefix void AddField<float>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                               \
    prefix void AddField<double>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                              \
    prefix void AddField<std::string>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                         \
    prefix void AddField<Vector2>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                             \
    prefix void AddField<Vector3>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                             \
    prefix void AddField<Color>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                               \
    prefix void AddField<std::vector<int>>(std::vector<FieldInfo>&, const char*, void* (*)(void*));                    \
    prefix void AddField<std::vector<std::string>>(std::vector<FieldInfo>&, const char*, void* (*)(void*));
// Keeps each source file that includes this from compiling these kinds again. Both sides use one
// list, so a kind added to it is declared here and compiled in Fields.cpp together.
USUAL_FIELDS(extern template)

// Component's hooks are public, so one that can't be seen from here has been overridden too.
template <class T> constexpr uint8_t FrameHooksOf() {
    using Plain = void (Component::*)();
    // The address of an inherited function has the type of the class that declares it. If T leaves
    // OnPhysics alone, the type is Plain and the bit stays 0; an override has T or a class between
    // in its type and sets it. A class with no such function at all also gets the bit, so the
    // result means something for Components alone.
    constexpr bool physics = !requires { requires std::is_same_v<decltype(&T::OnPhysics), Plain>; };
    constexpr bool frame = !requires { requires std::is_same_v<decltype(&T::OnFrame), Plain>; };
    constexpr bool animate = !requires { requires std::is_same_v<decltype(&T::OnAnimate), Plain>; };
    constexpr bool late = !requires { requires std::is_same_v<decltype(&T::OnLateFrame), Plain>; };
    // Shifts bind tighter than |, so each answer lands on the bit of its own hook: a component
    // that overrides just OnFrame gives 1 << int(FrameHook::Frame).
    return physics << int(FrameHook::Physics) | frame << int(FrameHook::Frame) | animate << int(FrameHook::Animate) |
           late << int(FrameHook::LateFrame);
}

// Derives what can be known of a class from the class itself; whatever it doesn't offer keeps its
// default in TypeInfo.
template <class T> TypeInfo MakeType() {
    constexpr std::string_view name = TypeName<T>();
    TypeInfo type{.name = name, .rtti = &typeid(T), .describe = &T::DescribeFields, .frameHooks = FrameHooksOf<T>()};
    // Asking the base for its type builds that one first, so the order in which source files are
    // initialized doesn't matter.
    if constexpr (!std::is_void_v<typename T::Base>) type.base = &T::Base::StaticType();
    // Abstract classes and those that need arguments are not default constructible and get no
    // create function.
    if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T>)
        type.create = []() -> Object* { return new T; };
    // An inherited FindAsset counts as well, so a derived class finds assets through its base's
    // function.
    if constexpr (requires { T::FindAsset(std::string_view()); })
        type.findAsset = [](std::string_view name) -> Object* { return T::FindAsset(name); };
    return type;
}

// Converts one given value to a parameter's type; false means that it doesn't fit, and then the
// method must not be called.
template <class T> bool TakeArgument(const CallArgument& from, T& to) {
    if constexpr (std::is_pointer_v<T>) {
        auto* object = std::get_if<Ref<Object>>(&from);
        to = object ? dynamic_cast<T>(object->Get()) : nullptr;
        // Null is a valid answer in two cases: the argument holds an empty reference, or it holds
        // the variant's first alternative. A live object of another class also casts to null, but
        // its reference isn't empty, so it is refused.
        return to || (object ? !*object : from.index() == 0);
    } else if constexpr (std::is_same_v<T, bool>) {
        // Stands before the arithmetic case, since bool is arithmetic too and would take the
        // number 1 there.
        return std::holds_alternative<bool>(from) && (to = std::get<bool>(from), true);
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
        // Whole numbers fit each numeric type, real ones only floating-point types: 3 becomes 3.0f
        // for a float, while 2.5 is refused for an int. The range isn't checked. Enumerations take
        // their number, not their name.
        if (auto* whole = std::get_if<int64_t>(&from)) return to = T(*whole), true;
        if constexpr (std::is_floating_point_v<T>)
            if (auto* real = std::get_if<double>(&from)) return to = T(*real), true;
        return false;
    } else {
        // Whatever is left must be constructible from a std::string.
        return std::holds_alternative<std::string>(from) && (to = T(std::get<std::string>(from)), true);
    }
}

// The way back from a method's result. The order matters, since bool is integral as well; a type
// that fits no case gives an empty value.
template <class T> CallArgument GiveArgument(const T& value) {
    if constexpr (std::is_same_v<T, bool>) return value;
    else if constexpr (std::is_floating_point_v<T>) return double(value);
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) return int64_t(value);
    else if constexpr (std::is_convertible_v<T, const Object*>) return Ref<Object>(static_cast<const Object*>(value));
    else if constexpr (std::is_constructible_v<std::string, T>) return std::string(value);
    else return {};
}

template <class T, auto Function, class Result, class... Args> MethodInfo MakeMethodOf(std::string_view name) {
    // The cast to T further down is unchecked, so the caller must pass a target that is a T.
    auto call = [](Object& target, std::span<const CallArgument> given, [[maybe_unused]] CallArgument* result) {
        auto callWith = [&](auto&... args) {
            [[maybe_unused]] size_t i = 0;
            // The count is compared first, so given[i++] stays in range. The fold runs from left
            // to right and stops at the first misfit, which keeps i in step with the parameters
            // and leaves the method uncalled.
            if (given.size() != sizeof...(Args) || !(TakeArgument(given[i++], args) && ...)) return false;
            // With a result type, the call stands in the initializer of the if: it happens even
            // when nobody wants the answer and result is null.
            if constexpr (std::is_void_v<Result>) (static_cast<T&>(target).*Function)(args...);
            else if (auto answer = GiveArgument((static_cast<T&>(target).*Function)(args...)); result) *result = answer;
            return true;
        };
        // Decayed copies give reference parameters something to refer to: for const std::string& a
        // std::string lives here until the call is over. What a method writes into a reference
        // parameter is lost with it.
        std::tuple<std::decay_t<Args>...> taken;
        return std::apply(callWith, taken);
    };
    return {name, sizeof...(Args), !std::is_void_v<Result>, call};
}

// C is the class that declares the function and may be a base of T, so it is deduced apart and
// then dropped.
template <class T, auto Function, class C, class Result, class... Args>
MethodInfo MakeMethodFor(std::string_view name, Result (C::*)(Args...)) {
    return MakeMethodOf<T, Function, Result, Args...>(name);
}
template <class T, auto Function, class C, class Result, class... Args>
MethodInfo MakeMethodFor(std::string_view name, Result (C::*)(Args...) const) {
    return MakeMethodOf<T, Function, Result, Args...>(name);
}
// Function goes along twice: as an argument, to have its signature deduced, and as a template
// argument, to be called without a capture.
template <class T, auto Function> MethodInfo MakeMethod(std::string_view name) {
    return MakeMethodFor<T, Function>(name, Function);
}

}
