/*
 * Resolves a call that data describes by name. Addressee picks where to look, FindPart finds the
 * component there that has the method, and ArgumentValues reads the arguments at the time of the
 * call.
 */
#include "engine/scene/NamedCall.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(NamedCall::Parameter, value, obj, field)
FIELDS(NamedCall, target, method, arguments)

CallArgument NamedCall::Parameter::Value() const {
    if (value.index() != 0 || !obj) return value;
    // A field that can't be read gives the object itself.
    return ReadByName(*obj, field).value_or(obj);
}

void NamedCall::Parameter::ReadData(const JsonValue& json, DataReader& reader) {
    if (json.IsObject()) reader.ReadMembers(StaticType(), this, json);
    else ReadInto(value, json, reader);
}

Object* NamedCall::Addressee(const Component* caller) const {
    // The id is tested, not the pointer: a target that was set but is gone gives null, and the
    // call doesn't stray to the caller's object.
    if (target.Id()) return target;
    return caller && !caller->IsDestroyed() ? &caller->GetObject() : nullptr;
}

Component* NamedCall::FindPart(const Component* caller) const {
    auto knows = [&](Component* part) { return part->DynamicType().FindMethod(method) != nullptr; };
    Object* addressee = Addressee(caller);
    if (auto* part = dynamic_cast<Component*>(addressee)) return knows(part) ? part : nullptr;
    // With a target, one object is searched; without one, the search climbs parent by parent to
    // the first that knows the name.
    for (auto* object = dynamic_cast<SceneObject*>(addressee); object; object = target ? nullptr : object->Parent())
        if (auto part = std::ranges::find_if(object->Components(), knows); part != object->Components().end())
            return *part;
    return nullptr;
}

std::vector<CallArgument> NamedCall::ArgumentValues() const {
    std::vector<CallArgument> values;
    for (const Parameter& argument : arguments) values.push_back(argument.Value());
    return values;
}

void NamedCall::ReadData(const JsonValue& json, DataReader& reader) {
    if (json.IsText()) method = json.AsText();
    else reader.ReadMembers(StaticType(), this, json);
}

}
