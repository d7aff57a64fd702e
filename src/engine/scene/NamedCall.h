#pragma once

#include "engine/scene/Component.h"

namespace Engine {

// A call of a function by its name (see METHODS). In data the name alone, or
//
//   { "target": "#path", "method": "Buy", "arguments": [3, { "obj": "#slider:Bar", "field": "value" }] }
//
// The part that knows the name is looked for on the target; without a target, on the calling object and upward.
struct NamedCall {
    RECORD(NamedCall)

    // A plain value; else what a member of an object holds at the time of the call, or that object itself.
    struct Parameter {
        RECORD(Parameter)
        CallArgument value;
        Ref<Object> obj;
        std::string field;

        CallArgument Value() const;
        void ReadData(const JsonValue& json, DataReader& reader);
    };

    Ref<Object> target;  // a scene object, or one of its parts
    std::string method;
    std::vector<Parameter> arguments;

    // Where the search begins; null once that is gone.
    Object* Addressee(const Component* caller) const;
    // Null when nobody knows the name.
    Component* FindPart(const Component* caller) const;
    std::vector<CallArgument> ArgumentValues() const;

    void ReadData(const JsonValue& json, DataReader& reader);
};

}
