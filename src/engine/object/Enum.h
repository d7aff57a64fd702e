#pragma once

#include "engine/object/Each.h"

namespace Engine {

struct EnumName {
    std::string_view name;
    int64_t value;
};
using EnumNames = std::span<const EnumName>;

// The value of a name (exact case first, then any case), of a number, or of several joined by "|".
std::optional<int64_t> EnumValue(EnumNames names, std::string_view text);
// The name; the number for a value without one.
std::string EnumText(EnumNames names, int64_t value);

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
    NamesOfEnum(e);
};

template <NamedEnum E> std::string ToText(E value) { return EnumText(NamesOfEnum(value), int64_t(value)); }
template <NamedEnum E> std::optional<E> FromText(std::string_view text) {
    auto value = EnumValue(NamesOfEnum(E{}), text);
    return value ? std::optional(E(*value)) : std::nullopt;
}

}

// Behind an enumeration, in its namespace; for one inside a class, behind the class:
// ENUM(Delay::Priority, Low, Normal, High)
#define ENUM(Type, ...)                                                                                                \
    inline ::Engine::EnumNames NamesOfEnum(Type) {                                                                     \
        static constexpr ::Engine::EnumName names[] = {EACH_OF(ENUM_NAME, Type, __VA_ARGS__)};                         \
        return names;                                                                                                  \
    }

// Behind an enumeration whose values are bits. Data joins their names with "|".
#define FLAGS(Type)                                                                                                    \
    constexpr Type operator|(Type a, Type b) { return Type(int64_t(a) | int64_t(b)); }                                 \
    constexpr Type operator&(Type a, Type b) { return Type(int64_t(a) & int64_t(b)); }                                 \
    constexpr Type operator~(Type a) { return Type(~int64_t(a)); }                                                     \
    constexpr Type& operator|=(Type& a, Type b) { return a = a | b; }                                                  \
    constexpr Type& operator&=(Type& a, Type b) { return a = a & b; }                                                  \
    constexpr bool HasAny(Type a, Type b) { return int64_t(a & b) != 0; }

#define ENUM_NAME(Type, value) {#value, int64_t(Type::value)},
