#pragma once

#include "engine/object/Type.h"

namespace Engine {

// A member "style" that sets other members of its owner from data/styles/CLASS.json: first the entry "default", then
// the named one. Whatever is written behind it changes what it has set.
class NamedStyle {
public:
    NamedStyle(Object& owner, std::string_view className) : owner(owner), className(className) {}

    void Apply(std::string_view name);

    void ReadData(const JsonValue& name, DataReader& reader);
    // The members that it has set are copied themselves.
    void CopyData(const NamedStyle&, Cloner&) {}

private:
    Object& owner;
    std::string_view className;
};

}
