#pragma once

#include "engine/object/Type.h"
#include "engine/system/Json.h"

namespace Engine {

// One act of reading authored data. What is wrong is one error with file and line; the rest is read.
class DataReader {
public:
    virtual ~DataReader() = default;

    void Error(const JsonValue& where, std::string_view what);
    // The error that a value is not of that type.
    void Refuse(const JsonValue& value, std::string_view typeName);
    // Whether the condition holds; the error otherwise says what was expected.
    bool Expect(bool holds, const JsonValue& where, std::string_view expected);

    // Reads an object's members and, with Finish, tells it that it is loaded.
    void ReadObject(Object& object, const JsonValue& json);
    void ReadMembers(const TypeInfo& type, void* owner, const JsonValue& json);
    void ReadMember(const TypeInfo& type, void* owner, std::string_view name, const JsonValue& json);

    // The class that a text names, or that an object names under "is"; without "is" it is the base itself.
    const TypeInfo* ReadClass(const JsonValue& json, std::string_view baseName);
    // An object of that class, still unread; the caller owns it.
    Object* CreateObject(const JsonValue& json, std::string_view baseName);
    // "#path" inside the tree, the name of an asset, or an object written in place, which all copies then share.
    Object* ReadReference(const JsonValue& json, std::string_view className);

    void Finish();

protected:
    virtual Object* FindInTree(std::string_view /*path*/, std::string_view /*className*/) { return nullptr; }
    void AfterLoad(Object& object) { loaded.push_back(&object); }

private:
    std::vector<Ref<Object>> loaded;
};

}
