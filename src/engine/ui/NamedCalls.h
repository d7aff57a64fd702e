#pragma once

#include "engine/scene/NamedCall.h"

namespace Engine {

// What data wants called when something happens: one NamedCall or a list of them.
class NamedCalls {
public:
    void operator()(const Component& caller) const;

    void ReadData(const JsonValue& json, DataReader& reader);
    void CopyData(const NamedCalls& from, Cloner& cloner);

private:
    std::vector<NamedCall> calls;
};

}
