#pragma once

#include "camera/bubbles/BubbleType.h"

// Tells the groups of one anchor apart: a text, an object, a bubble type, or nothing, which is a key like any other.
class BubbleKey {
public:
    BubbleKey() = default;
    BubbleKey(std::nullptr_t) {}
    BubbleKey(const char* text) : BubbleKey(std::string(text)) {}
    BubbleKey(std::string_view text) : BubbleKey(std::string(text)) {}
    BubbleKey(std::string text) : kind(Kind::Text), name(std::move(text)) {}
    BubbleKey(const Object* object);
    BubbleKey(const BubbleType& type);

    // What its group's object is called.
    const std::string& Name() const { return name; }
    bool operator==(const BubbleKey&) const = default;

private:
    enum class Kind : uint8_t { None, Text, Object, Type };

    Kind kind = Kind::None;
    uint64_t id = 0;
    std::string name = "group";
};
