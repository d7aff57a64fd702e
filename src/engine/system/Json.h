#pragma once

#include "engine/system/Strings.h"

namespace Engine {

class JsonValue;
struct JsonMember;

// Objects and arrays are handles: copies of one share its content. A new one is empty; nullptr is "none", which
// reads like an empty one and can't be written to.
class JsonArray {
public:
    JsonArray();
    JsonArray(std::nullptr_t) {}
    explicit JsonArray(std::vector<JsonValue> values);
    explicit operator bool() const { return bool(values); }

    size_t Count() const;
    const JsonValue& operator[](size_t index) const;  // null outside
    void Add(JsonValue value);
    const JsonValue* begin() const;
    const JsonValue* end() const;

private:
    std::shared_ptr<std::vector<JsonValue>> values;
};

// Members keep the order in which they were first set.
class JsonObject {
public:
    JsonObject();
    JsonObject(std::nullptr_t) {}
    JsonObject(std::initializer_list<JsonMember> members);
    explicit operator bool() const { return bool(content); }

    // None for text that is no JSON object; nothing is thrown or logged.
    static JsonObject FromJson(std::string_view text);
    std::string ToJson() const;
    JsonObject DeepCopy() const;

    size_t Count() const;
    bool Has(std::string_view key) const { return Find(key); }
    const JsonValue& operator[](std::string_view key) const;  // null when absent
    // The member as JsonValue::As converts it; the fallback when it is absent or doesn't convert.
    template <class T> T Get(std::string_view key, T fallback) const;
    std::string Get(std::string_view key, const char* fallback) const;
    JsonObject GetObject(std::string_view key) const;
    JsonArray GetArray(std::string_view key) const;
    // Overwrites the value only with a member that is there and converts.
    template <class T> bool Read(std::string_view key, T& value) const;

    // Profiles and servers are outside input. A number of theirs that serves as an index, a size, a count of rounds or
    // a term of a sum is read by these, never by Get or Read. One beyond the range, however far, becomes the nearer
    // end; what is absent or no number gives the fallback as it is. The type is the fallback's.
    //     slots = saved.GetWithin("slots", slots, 1, mostSlots);
    template <class T>
    T GetWithin(std::string_view key, T fallback, std::type_identity_t<T> least, std::type_identity_t<T> most) const;
    // A place in a list of that many; the fallback for any other.
    int GetIndex(std::string_view key, size_t count, int fallback = -1) const;

    void Set(std::string_view key, JsonValue value);
    bool Remove(std::string_view key);
    void Reserve(size_t count);
    const JsonMember* begin() const;
    const JsonMember* end() const;

private:
    friend class JsonParser;
    struct Content;
    JsonValue* Find(std::string_view key) const;
    // The member of that name, which is added as null when there is none.
    JsonValue& FindOrAdd(std::string_view key);
    std::shared_ptr<Content> content;
};

// A plain union, and little inline: nearly every source file sees this header, and a variant is slow to compile.
class JsonValue {
public:
    JsonValue() {}
    JsonValue(std::nullptr_t) {}
    JsonValue(const char* text);
    JsonValue(std::string_view text);
    JsonValue(std::string text);
    JsonValue(JsonObject object);
    JsonValue(JsonArray array);
    template <class Number>
    requires std::is_arithmetic_v<Number> JsonValue(Number number) {
        if constexpr (std::is_same_v<Number, bool>) kind = Kind::Bool, whole = number;
        else if constexpr (std::is_integral_v<Number>) kind = Kind::Whole, whole = int64_t(number);
        else kind = std::is_same_v<Number, float> ? Kind::Single : Kind::Real, real = number;
    }
    template <NamedEnum E> JsonValue(E value) : JsonValue(ToText(value)) {}

    JsonValue(const JsonValue& other);
    JsonValue(JsonValue&& other) noexcept;
    JsonValue& operator=(JsonValue other) noexcept;
    ~JsonValue() {
        if (kind >= Kind::Text) Release();
    }

    // Strict JSON; nothing when it does not parse, or has more values than that: a short text, packed, could
    // otherwise take all memory.
    static constexpr size_t mostValues = 500'000;
    static std::optional<JsonValue> FromJson(std::string_view text, std::string* whyNot = nullptr);
    // With comments and trailing commas, and every value knows its place. A mistake is logged, and gives null.
    static JsonValue FromAuthored(std::string_view text, std::string_view file);
    // Compact, and so that it reads back equal.
    std::string ToJson() const;
    JsonValue DeepCopy() const;

    bool IsNull() const { return kind == Kind::Null; }
    bool IsBool() const { return kind == Kind::Bool; }
    bool IsWholeNumber() const { return kind == Kind::Whole; }
    bool IsNumber() const { return kind == Kind::Whole || kind == Kind::Real || kind == Kind::Single; }
    bool IsText() const { return kind == Kind::Text; }
    bool IsObject() const { return kind == Kind::Object; }
    bool IsArray() const { return kind == Kind::Array; }

    // Numbers, truth values, texts and enumerations convert into each other where nothing is lost but a fraction.
    template <class T> std::optional<T> As() const;
    // For the entries of a list what JsonObject::GetWithin is for members.
    template <class T> T Within(T fallback, std::type_identity_t<T> least, std::type_identity_t<T> most) const;
    // These don't convert: empty or none for a value of another kind.
    std::string_view AsText() const;
    JsonObject AsObject() const;
    JsonArray AsArray() const;
    const JsonValue& operator[](std::string_view key) const;

    // "file:line" of an authored value.
    std::string Place() const;
    JsonValue PlacedAt(const JsonValue& other) const;

private:
    friend class JsonParser;
    friend class JsonWriter;
    // A single is held as a double, but written with no more digits than it has.
    enum class Kind : uint8_t { Null, Bool, Whole, Real, Single, Text, Object, Array };

    // Into one that is null.
    template <class Value> void Take(Value&& other);
    void Release();
    std::optional<int64_t> ToWhole() const;
    std::optional<double> ToReal() const;
    std::optional<bool> ToBool() const;
    std::optional<std::string> ToString() const;

    union {
        int64_t whole = 0;
        double real;
        std::string text;
        JsonObject object;
        JsonArray array;
    };
    Kind kind = Kind::Null;
    uint32_t line : 24 = 0, file = 0;
};

struct JsonMember {
    std::string key;
    JsonValue value;
};

template <class T> std::optional<T> JsonValue::As() const {
    if constexpr (std::is_same_v<T, bool>) return ToBool();
    else if constexpr (std::is_same_v<T, std::string>) return ToString();
    else if constexpr (std::is_same_v<T, JsonObject>) return IsObject() ? std::optional(AsObject()) : std::nullopt;
    else if constexpr (std::is_same_v<T, JsonArray>) return IsArray() ? std::optional(AsArray()) : std::nullopt;
    else if constexpr (std::is_floating_point_v<T>) {
        auto number = ToReal();
        return number && std::isfinite(T(*number)) ? std::optional(T(*number)) : std::nullopt;
    } else if constexpr (std::is_enum_v<T>) {
        if constexpr (NamedEnum<T>)
            if (IsText()) return FromText<T>(AsText());
        auto whole = IsBool() ? std::nullopt : As<std::underlying_type_t<T>>();
        return whole ? std::optional(T(*whole)) : std::nullopt;
    } else {
        auto whole = ToWhole();
        return whole && std::in_range<T>(*whole) ? std::optional(T(*whole)) : std::nullopt;
    }
}

template <class T> T JsonValue::Within(T fallback, std::type_identity_t<T> least, std::type_identity_t<T> most) const {
    if (auto number = As<T>()) return std::max(least, std::min(*number, most));
    // Beyond the type, or a text with a fraction.
    const double real = ToReal().value_or(NAN);
    return std::isnan(real) ? fallback : real <= double(least) ? least : real >= double(most) ? most : T(real);
}

template <class T>
T JsonObject::GetWithin(std::string_view key, T fallback, std::type_identity_t<T> least,
                        std::type_identity_t<T> most) const {
    return (*this)[key].Within(fallback, least, most);
}

template <class T> bool JsonObject::Read(std::string_view key, T& value) const {
    auto read = (*this)[key].template As<T>();
    if (read) value = std::move(*read);
    return bool(read);
}

template <class T> T JsonObject::Get(std::string_view key, T fallback) const {
    Read(key, fallback);
    return fallback;
}

}
