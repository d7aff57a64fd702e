/*
 * Chooses at compile time how a member of a given type is read from JSON and how it is copied. The
 * general Codec handles single values and records; its specialisations handle references, owned
 * objects and containers, and call Codec again for what they hold. Reading reports mistakes to the
 * DataReader and goes on. Copying hands the addresses of references to the Cloner, so copied
 * values must not move until Cloner::Finish.
 */
#pragma once

#include "engine/object/Cloner.h"
#include "engine/object/DataReader.h"
#include "engine/system/Math.h"

namespace Engine {

// One number stands for all of a vector's. A rotation is written as Euler angles.
void ReadValue(Vector2& value, const JsonValue& json, DataReader& reader);
void ReadValue(Vector3& value, const JsonValue& json, DataReader& reader);
void ReadValue(Vector4& value, const JsonValue& json, DataReader& reader);
void ReadValue(Vector2Int& value, const JsonValue& json, DataReader& reader);
void ReadValue(Vector3Int& value, const JsonValue& json, DataReader& reader);
void ReadValue(Quaternion& value, const JsonValue& json, DataReader& reader);
void ReadValue(Color& value, const JsonValue& json, DataReader& reader);
void ReadValue(Rect& value, const JsonValue& json, DataReader& reader);
void ReadValue(RectInt& value, const JsonValue& json, DataReader& reader);
void ReadValue(const TypeInfo*& value, const JsonValue& json, DataReader& reader);
void ReadValue(JsonValue& value, const JsonValue& json, DataReader& reader);
void ReadValue(JsonObject& value, const JsonValue& json, DataReader& reader);
void ReadValue(CallArgument& value, const JsonValue& json, DataReader& reader);

// How a member is read from authored data, and copied with its owner. Served here:
//   numbers, texts, enumerations, vectors [x, y, z], colours "#rrggbbaa", class names, raw JSON;
//   lists, optionals, and maps whose keys are texts or enumerations;
//   RECORDs, whose members are read over what they hold, and that may have an OnLoaded;
//   Ref<T>: see DataReader::ReadReference;  Owned<T>: written in place with "is", and copied deep;
//   any type with `void ReadData(const JsonValue&, DataReader&)`.
template <class Value> struct Codec {
    static constexpr bool isRecord = requires { &Value::DescribeFields; };

    // The first branch that fits wins, so a type's own ReadData goes before its fields. A type
    // that reaches the last branch needs a ReadValue overload, or it doesn't compile.
    static void Read(Value& value, const JsonValue& json, DataReader& reader) {
        if constexpr (requires { value.ReadData(json, reader); }) {
            value.ReadData(json, reader);
        } else if constexpr (isRecord) {
            // Members that the JSON doesn't name keep their values. A record's OnLoaded runs at
            // once, whereas objects get theirs in DataReader::Finish.
            reader.ReadMembers(Value::StaticType(), Owner(value), json);
            if constexpr (requires { value.OnLoaded(); }) value.OnLoaded();
        } else if constexpr (std::is_arithmetic_v<Value> || std::is_enum_v<Value> ||
                             std::is_same_v<Value, std::string>) {
            constexpr std::string_view name = TypeName<Value>();
            // A value that is refused leaves the old one in place.
            if (auto read = json.As<Value>()) value = *read;
            else reader.Refuse(json, name);
        } else {
            ReadValue(value, json, reader);
        }
    }

    // Plain assignment at the end registers nothing with the Cloner. A type that holds a Ref must
    // therefore be a record or have CopyData, or its reference stays with the original.
    static void Copy(const Value& from, Value& to, Cloner& cloner) {
        if constexpr (requires { to.CopyData(from, cloner); }) {
            to.CopyData(from, cloner);
        } else if constexpr (isRecord) {
            cloner.CopyMembers(Value::StaticType(), Owner(const_cast<Value&>(from)), Owner(to));
            // References in the record still point to the originals here; they are turned only in
            // Cloner::Finish.
            if constexpr (requires { to.OnLoaded(); }) to.OnLoaded();
        } else {
            to = from;
        }
    }

private:
    // A void pointer forgets its type, and with several bases the Object part may lie at another
    // address than the whole. DataReader::ReadObject and Cloner::Clone pass an Object pointer, so
    // an Object must be passed as one here too.
    static void* Owner(Value& value) {
        if constexpr (std::is_base_of_v<Object, Value>) return static_cast<Object*>(&value);
        else return &value;
    }
};

template <class T> struct Codec<Ref<T>> {
    static void Read(Ref<T>& value, const JsonValue& json, DataReader& reader) {
        constexpr std::string_view name = TypeName<T>();
        // Null or a name that can't be found replaces the old reference with none.
        value.id = Ref<Object>(reader.ReadReference(json, name)).Id();
    }
    static void Copy(const Ref<T>& from, Ref<T>& to, Cloner& cloner) {
        to.id = from.id;
        // The Cloner keeps the address of this id, not its value, and may overwrite it in Finish.
        if (to.id) cloner.Retarget(to.id);
    }
};

template <class T> struct Codec<Owned<T>> {
    static void Read(Owned<T>& value, const JsonValue& json, DataReader& reader) {
        constexpr std::string_view name = TypeName<T>();
        Object* object = json.IsNull() ? nullptr : reader.CreateObject(json, name);
        // Owned before its members are read, so it has an owner throughout. Null or a class that
        // can't be made leaves value empty.
        value.Reset(Ref<T>::FromId(object ? object->Id() : 0));
        if (object) reader.ReadObject(*object, json);
    }
    static void Copy(const Owned<T>& from, Owned<T>& to, Cloner& cloner) {
        Object* original = Ref<Object>::FromId(from.Id());
        // Clone also pairs the two, so references elsewhere to the owned original are turned to
        // this copy.
        to.Reset(Ref<T>::FromId(original ? cloner.Clone(*original)->Id() : 0));
    }
};

template <class T> struct Codec<std::vector<T>> {
    static void Read(std::vector<T>& list, const JsonValue& json, DataReader& reader) {
        if (!reader.Expect(json.IsArray(), json, "a list")) return;
        JsonArray array = json.AsArray();
        // The new list replaces the old one whole: three entries over a list of five leave three.
        // Elements start from their defaults, and one that is refused keeps its default.
        list = std::vector<T>(array.Count());
        for (size_t i = 0; i < list.size(); ++i) Codec<T>::Read(list[i], array[i], reader);
    }
    static void Copy(const std::vector<T>& from, std::vector<T>& to, Cloner& cloner) {
        // Sized once before any element is copied, because growing later would move the ids that
        // the Cloner points to.
        to = std::vector<T>(from.size());
        for (size_t i = 0; i < from.size(); ++i) Codec<T>::Copy(from[i], to[i], cloner);
    }
};

template <class T> struct Codec<std::optional<T>> {
    static void Read(std::optional<T>& value, const JsonValue& json, DataReader& reader) {
        if (json.IsNull()) value.reset();
        else Codec<T>::Read(value ? *value : value.emplace(), json, reader);
    }
    static void Copy(const std::optional<T>& from, std::optional<T>& to, Cloner& cloner) {
        if (from) Codec<T>::Copy(*from, to.emplace(), cloner);
        else to.reset();
    }
};

// Entries are read over those that are there.
template <class Key, class T, class Less> struct Codec<std::map<Key, T, Less>> {
    static void Read(std::map<Key, T, Less>& map, const JsonValue& json, DataReader& reader) {
        if (!reader.Expect(json.IsObject(), json, "an object")) return;
        for (const auto& [name, value] : json.AsObject()) {
            Key key{};
            // The name takes the place of its value, so that an error about the key can say where
            // it is.
            Codec<Key>::Read(key, JsonValue(name).PlacedAt(value), reader);
            Codec<T>::Read(map[key], value, reader);
        }
    }
    static void Copy(const std::map<Key, T, Less>& from, std::map<Key, T, Less>& to, Cloner& cloner) {
        to.clear();
        // Map entries don't move when others are added, so addresses given to the Cloner hold.
        // Keys are copied as they are, without Codec.
        for (const auto& [key, value] : from) Codec<T>::Copy(value, to[key], cloner);
    }
};

// For what is read by hand, in a ReadData for one.
template <class Value> void ReadInto(Value& value, const JsonValue& json, DataReader& reader) {
    // The type is deduced from value, so callers get the right specialisation without naming it.
    Codec<Value>::Read(value, json, reader);
}

}
