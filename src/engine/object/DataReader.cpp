/*
 * Turns JSON into objects: ReadClass chooses the class, CreateObject makes the object and
 * ReadObject fills it through the fields that its type describes. ReadReference resolves a name or
 * makes an object written in place. Mistakes are logged with their place in the data, and reading
 * goes on with the rest. Finish comes last and calls OnLoaded on what was gathered.
 */
#include "engine/object/DataReader.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Assets.h"
#include "engine/system/Log.h"

namespace Engine {

void DataReader::Error(const JsonValue& where, std::string_view what) {
    Log::Error(Format("{0}: {1}", where.Place(), what));
}

void DataReader::Refuse(const JsonValue& value, std::string_view typeName) {
    Error(value, Format("{0} is no {1}", value.ToJson(), typeName));
}

bool DataReader::Expect(bool holds, const JsonValue& where, std::string_view expected) {
    if (!holds) Error(where, Format("expected {0}", expected));
    // Handed back so that a caller can test and report in one condition.
    return holds;
}

void DataReader::ReadObject(Object& object, const JsonValue& json) {
    // A text names only the class, so there are no members to read.
    if (!json.IsText()) ReadMembers(object.DynamicType(), &object, json);
    AfterLoad(object);
}

void DataReader::ReadMembers(const TypeInfo& type, void* owner, const JsonValue& json) {
    if (!json.IsObject()) return Error(json, Format("expected the members of {0}", type.name));
    for (const auto& [name, value] : json.AsObject())
        if (name != "is") ReadMember(type, owner, name, value);
}

void DataReader::ReadMember(const TypeInfo& type, void* owner, std::string_view name, const JsonValue& json) {
    if (const FieldInfo* field = type.FindField(name)) field->read(field->address(owner), json, *this);
    else Error(json, Format("{0} has no member \"{1}\"", type.name, name));
}

const TypeInfo* DataReader::ReadClass(const JsonValue& json, std::string_view baseName) {
    // With the base Shape, "Circle" and {"is": "Circle"} both give Circle, and an object without
    // "is" gives Shape itself. An "is" that is no text is refused.
    const JsonValue& named = json.IsObject() ? json["is"] : json;
    if (!Expect(named.IsText() || (json.IsObject() && named.IsNull()), json, "the name of a class")) return nullptr;
    std::string_view name = named.IsText() ? named.AsText() : baseName;
    const TypeInfo* type = Types::Find(name);
    if (type && type->IsA(baseName)) return type;
    Error(json, Format(type ? "{0} is no {1}" : "unknown class \"{0}\"", name, baseName));
    return nullptr;
}

Object* DataReader::CreateObject(const JsonValue& json, std::string_view baseName) {
    const TypeInfo* type = ReadClass(json, baseName);
    if (type && !type->create) Error(json, Format("{0} can't be made; name a class with \"is\"", type->name));
    // The object is returned unread and without an owner, so that the caller can take it over, and
    // Assets::Load can make it known, before its members are read.
    return type && type->create ? type->create() : nullptr;
}

Object* DataReader::ReadReference(const JsonValue& json, std::string_view className) {
    if (json.IsNull()) return nullptr;
    if (json.IsObject()) {
        Object* object = CreateObject(json, className);
        // A reference owns nothing, so Assets keeps the object that was written in place.
        if (object) ReadObject(Assets::Keep(Owned<Object>(object)), json);
        return object;
    }
    if (!Expect(json.IsText(), json, "a name")) return nullptr;
    std::string_view name = json.AsText();
    // Sprite::Get would not know where it is named.
    if (className == TypeName<Sprite>() && !name.empty() && !name.starts_with('#') && !Sprite::Find(name)) {
        Error(json, Format("there is no picture \"{0}\"", name));
        // A missing picture gives the marker instead of null.
        return &Sprite::Marker();
    }
    // "#door" looks for "door" in the tree; "door" alone is an asset or a template.
    Object* found = name.starts_with('#') ? FindInTree(name.substr(1), className) : Assets::Find(className, name);
    if (!found) Error(json, Format("there is no {0} \"{1}\"", className, name));
    return found;
}

void DataReader::Finish() {
    // The list is taken out first, so what an OnLoaded adds can't disturb the loop. Objects
    // destroyed in the meantime are passed over.
    for (Ref<Object> object : std::exchange(loaded, {}))
        if (object) Guarded(object, [&] { object->OnLoaded(); });
}

}
