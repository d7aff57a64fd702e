#pragma once

#include "engine/object/Ref.h"

// What a row of a pooled list shows: an Object, which it refers to, or any other value, which its copies share.
class RowData {
public:
    RowData() = default;
    RowData(const Object* object) : object(object) {}
    template <std::derived_from<Object> T> RowData(Ref<T> object) : object(object) {}
    template <class T>
    RowData(std::shared_ptr<T> shared)
        : value(std::const_pointer_cast<std::remove_const_t<T>>(shared)), type(&typeid(T)),
          equal(&Equal<std::remove_const_t<T>>) {}
    // Of a plain value it keeps a copy.
    template <class T> static RowData Of(const T& value) {
        if constexpr (std::is_convertible_v<T, RowData>) return value;
        else return std::make_shared<T>(value);
    }

    explicit operator bool() const { return object || value; }
    // Null when it is something else.
    template <class T> T* As() const {
        if constexpr (std::is_base_of_v<Object, T>) return dynamic_cast<T*>(object.Get());
        else return value && *type == typeid(T) ? static_cast<T*>(value.get()) : nullptr;
    }

    // The very same one.
    bool Is(const RowData& other) const { return object.Id() == other.object.Id() && value == other.value; }
    // Also two values that compare equal.
    bool operator==(const RowData& other) const {
        return Is(other) || (value && other.value && *type == *other.type && equal(value.get(), other.value.get()));
    }

private:
    template <class T> static bool Equal(const void* a, const void* b) {
        if constexpr (std::equality_comparable<T>) return *static_cast<const T*>(a) == *static_cast<const T*>(b);
        else return a == b;
    }

    Ref<Object> object;
    std::shared_ptr<void> value;
    const std::type_info* type = nullptr;
    bool (*equal)(const void*, const void*) = nullptr;
};
