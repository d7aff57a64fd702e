#include "engine/ui/NamedCalls.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"

namespace Engine {

FIELDS(NamedCalls::NamedCall, target, method, arguments)

void NamedCalls::NamedCall::ReadData(const JsonValue& json, DataReader& reader) {
    if (json.IsText()) method = json.AsText();
    else reader.ReadMembers(StaticType(), this, json);
}

void NamedCalls::ReadData(const JsonValue& json, DataReader& reader) {
    calls.clear();
    if (json.IsArray()) ReadInto(calls, json, reader);
    else if (!json.IsNull()) ReadInto(calls.emplace_back(), json, reader);
}

void NamedCalls::CopyData(const NamedCalls& from, Cloner& cloner) {
    Codec<std::vector<NamedCall>>::Copy(from.calls, calls, cloner);
}

static Component* WhoKnows(std::string_view method, SceneObject* object, bool upward) {
    for (; object; object = upward ? object->Parent() : nullptr)
        for (Component* component : object->Components())
            if (component->DynamicType().FindMethod(method)) return component;
    return nullptr;
}

void NamedCalls::operator()(const Component& caller) const {
    for (const NamedCall& call : calls) {
        bool aimed = call.target.Id();
        if (aimed ? !call.target : caller.IsDestroyed()) continue;
        if (Component* part = WhoKnows(call.method, aimed ? call.target.Get() : &caller.GetObject(), !aimed))
            CallByName(*part, call.method, call.arguments);
        else Log::Error(Format("Nobody has a function \"{0}\"", call.method), &caller);
    }
}

}
