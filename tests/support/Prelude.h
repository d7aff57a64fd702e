// Precompiled for the tests.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// A failed comparison tells objects by their names, and points by their numbers.
namespace Engine {
class Object;
template <class T> class Ref;

template <class T>
requires std::is_convertible_v<T*, const Object*> void PrintTo(T* object, std::ostream* out) {
    *out << (object ? object->LogName() : "null");
}
template <class T> void PrintTo(const Ref<T>& object, std::ostream* out) {
    *out << testing::PrintToString(object.Get());
}
}
namespace glm {
template <length_t Length, class T> void PrintTo(const vec<Length, T>& vector, std::ostream* out) {
    for (length_t i = 0; i < Length; ++i) *out << (i ? ", " : "(") << vector[i];
    *out << ")";
}
}
