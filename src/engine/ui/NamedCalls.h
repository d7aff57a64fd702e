#pragma once

#include "engine/scene/Component.h"

namespace Engine {

class Cloner;

// Functions that data calls by name (see METHODS). In data one call or a list of them; a call is a name, or
// { "target": "#path", "method": "Buy", "arguments": [3] }. The part that knows the name is looked for on the target;
// without a target, on the calling object and upward.
class NamedCalls {
public:
    struct NamedCall {
        RECORD(NamedCall)
        Ref<SceneObject> target;
        std::string method;
        std::vector<CallArgument> arguments;

        void ReadData(const JsonValue& json, DataReader& reader);
    };

    void operator()(const Component& caller) const;

    void ReadData(const JsonValue& json, DataReader& reader);
    void CopyData(const NamedCalls& from, Cloner& cloner);

private:
    std::vector<NamedCall> calls;
};

}
