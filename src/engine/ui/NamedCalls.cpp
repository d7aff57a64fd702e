/*
 * Reads calls from data, either one or a list, and makes them one after the other on behalf of a
 * caller.
 */
#include "engine/ui/NamedCalls.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"

namespace Engine {

void NamedCalls::ReadData(const JsonValue& json, DataReader& reader) {
    calls.clear();
    if (json.IsArray()) ReadInto(calls, json, reader);
    else if (!json.IsNull()) ReadInto(calls.emplace_back(), json, reader);
}

void NamedCalls::CopyData(const NamedCalls& from, Cloner& cloner) {
    Codec<std::vector<NamedCall>>::Copy(from.calls, calls, cloner);
}

void NamedCalls::operator()(const Component& caller) const {
    for (const NamedCall& call : calls) {
        // An unknown function is logged only if the addressee exists; a call without one passes in
        // silence.
        if (Component* part = call.FindPart(&caller)) CallByName(*part, call.method, call.ArgumentValues());
        else if (call.Addressee(&caller)) Log::Error(Format("Nobody has a function \"{0}\"", call.method), &caller);
    }
}

}
