/*
 * Reads the engine's value types from JSON for Codec, which falls back on these overloads.
 * Vectors, rotations, rectangles and colours written as lists all go through ReadNumbers. Mistakes
 * are reported to the reader and reading goes on.
 */
#include "engine/object/Codec.h"

namespace Engine {

template <int Size, class Number>
static void ReadNumbers(glm::vec<Size, Number>& value, const JsonValue& json, DataReader& reader) {
    // For a Vector3, 2 becomes (2, 2, 2). A list must have exactly Size numbers; otherwise the
    // error is reported and value stays as it was.
    if (json.IsNumber()) {
        ReadInto(value.x, json, reader);
        value = glm::vec<Size, Number>(value.x);
    } else if (JsonArray array = json.AsArray(); array.Count() == Size) {
        for (int i = 0; i < Size; ++i) ReadInto(value[i], array[i], reader);
    } else {
        reader.Error(json, Format("expected {0} numbers", Size));
    }
}

void ReadValue(Vector2& value, const JsonValue& json, DataReader& reader) { ReadNumbers(value, json, reader); }
void ReadValue(Vector3& value, const JsonValue& json, DataReader& reader) { ReadNumbers(value, json, reader); }
void ReadValue(Vector4& value, const JsonValue& json, DataReader& reader) { ReadNumbers(value, json, reader); }
void ReadValue(Vector2Int& value, const JsonValue& json, DataReader& reader) { ReadNumbers(value, json, reader); }
void ReadValue(Vector3Int& value, const JsonValue& json, DataReader& reader) { ReadNumbers(value, json, reader); }

void ReadValue(Quaternion& value, const JsonValue& json, DataReader& reader) {
    Vector3 angles;
    ReadNumbers(angles, json, reader);
    value = FromEuler(angles);
}

void ReadValue(Color& value, const JsonValue& json, DataReader& reader) {
    if (json.IsArray()) {
        // A list needs all four parts. The ones stay where a part can't be read.
        Vector4 parts(1);
        ReadNumbers(parts, json, reader);
        value = Color(parts);
    } else if (auto color = Color::FromText(json.AsText());
               reader.Expect(bool(color), json, "a colour, as \"#rrggbb\"")) {
        // Reached only when the text was a colour; otherwise the old one stays.
        value = *color;
    }
}

void ReadValue(Rect& value, const JsonValue& json, DataReader& reader) {
    Vector4 parts;
    ReadNumbers(parts, json, reader);
    value = {parts.x, parts.y, parts.z, parts.w};
}

void ReadValue(RectInt& value, const JsonValue& json, DataReader& reader) {
    glm::ivec4 parts;
    ReadNumbers(parts, json, reader);
    value = {parts.x, parts.y, parts.z, parts.w};
}

void ReadValue(const TypeInfo*& value, const JsonValue& json, DataReader& reader) {
    // Object as the base lets any class derived from it through. A name that is refused leaves
    // null, not the old class.
    value = json.IsNull() ? nullptr : reader.ReadClass(json, "Object");
}

void ReadValue(JsonValue& value, const JsonValue& json, DataReader&) { value = json; }

void ReadValue(JsonObject& value, const JsonValue& json, DataReader& reader) {
    // Null is accepted too; anything else is reported and value kept.
    if (reader.Expect(json.IsObject() || json.IsNull(), json, "an object")) value = json.AsObject();
}

void ReadValue(CallArgument& value, const JsonValue& json, DataReader& reader) {
    // Whole numbers are tested before other numbers, so 3 is kept as int64_t and 3.5 as double.
    // Text is copied into a string of its own, as AsText gives only a view. Null empties the
    // argument, while a list or an object is reported and leaves it alone.
    if (json.IsBool()) value = *json.As<bool>();
    else if (json.IsWholeNumber()) value = *json.As<int64_t>();
    else if (json.IsNumber()) value = *json.As<double>();
    else if (json.IsText()) value = std::string(json.AsText());
    else if (reader.Expect(json.IsNull(), json, "a number, a text or a truth value")) value = {};
}

}
