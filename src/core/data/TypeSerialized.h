#pragma once

#include "engine/object/Type.h"

// A class, named in authored data. A name that is unknown is one error, and stands for no class.
class TypeSerialized {
public:
    TypeSerialized() = default;
    TypeSerialized(const TypeInfo& type) : name(type.name), type(&type) {}

    const std::string& Name() const { return name; }
    const TypeInfo* Type() const { return type; }
    explicit operator bool() const { return type; }
    bool operator==(const TypeSerialized& other) const { return type == other.type; }

    // Null without a class, or when that is no T.
    template <class T = Object> Owned<T> Create() const { return type ? type->Create<T>() : nullptr; }

    void ReadData(const JsonValue& json, DataReader& reader);

private:
    std::string name;
    const TypeInfo* type = nullptr;
};
