/*
 * Keeps JSON trees in memory and reads them leniently: a missing key, an index past the end or a
 * handle that is none gives one shared null, so lookups can be chained without a check between
 * them. Writing into none throws instead. Copies of a value share their objects and arrays, while
 * DeepCopy gives a tree of its own. Lookups by key go through Find, and Set adds through
 * FindOrAdd. A value is a union whose kind says which member is alive, so Take and Release change
 * the two together.
 */
#include "engine/system/Json.h"

#include "engine/system/Math.h"

namespace Engine {

static const JsonValue& Null() {
    static const JsonValue null;
    return null;
}

// A const handle still gives content that can be changed: constness covers the handle and not what
// it shares.
template <class Content> static Content& Writable(const std::shared_ptr<Content>& content) {
    if (!content) throw std::logic_error("Writing into a JSON object or array that is none");
    return *content;
}

JsonArray::JsonArray() : values(std::make_shared<std::vector<JsonValue>>()) {}
JsonArray::JsonArray(std::vector<JsonValue> given)
    : values(std::make_shared<std::vector<JsonValue>>(std::move(given))) {}
size_t JsonArray::Count() const { return values ? values->size() : 0; }
const JsonValue& JsonArray::operator[](size_t index) const { return index < Count() ? (*values)[index] : Null(); }
// The value is a separate one by now, so an entry of this very array can be added. Growing may
// move the entries, which ends references to them.
void JsonArray::Add(JsonValue value) { Writable(values).push_back(std::move(value)); }
const JsonValue* JsonArray::begin() const { return values ? values->data() : nullptr; }
const JsonValue* JsonArray::end() const { return begin() + Count(); }

// Most objects are small and are searched from end to end; the few large ones get an index.
struct JsonObject::Content {
    static constexpr size_t indexedFrom = 32;
    std::vector<JsonMember> members;
    // Maps a key to its position; a pointer would dangle when the members grow.
    std::unique_ptr<NameMap<size_t>> index;
};

JsonObject::JsonObject() : content(std::make_shared<Content>()) {}

JsonObject::JsonObject(std::initializer_list<JsonMember> members) : JsonObject() {
    Reserve(members.size());
    // A key given twice keeps its first place and takes the later value.
    for (const auto& [key, value] : members) Set(key, value);
}

JsonObject JsonObject::FromJson(std::string_view text) {
    return JsonValue::FromJson(text).value_or(JsonValue()).AsObject();
}
std::string JsonObject::ToJson() const { return JsonValue(*this).ToJson(); }
JsonObject JsonObject::DeepCopy() const { return JsonValue(*this).DeepCopy().AsObject(); }
size_t JsonObject::Count() const { return content ? content->members.size() : 0; }

// Keys are short, and mostly differ in their first letter: that spares the call.
static bool SameKey(std::string_view a, std::string_view b) {
    return a.size() == b.size() && (a.empty() || (a[0] == b[0] && a == b));
}

JsonValue* JsonObject::Find(std::string_view key) const {
    if (!content) return nullptr;
    auto& [members, index] = *content;
    if (members.size() < Content::indexedFrom) {
        for (JsonMember& member : members)
            if (SameKey(member.key, key)) return &member.value;
        return nullptr;
    }
    if (!index) index = std::make_unique<NameMap<size_t>>();
    // Members are only appended while an index lives, so its size tells how many it knows: with 40
    // indexed and two added since, the loop takes up at 40. This needs unique keys, as a duplicate
    // would leave the size behind.
    for (size_t i = index->size(); i < members.size(); ++i) index->emplace(members[i].key, i);
    auto found = index->find(key);
    return found == index->end() ? nullptr : &members[found->second].value;
}

const JsonValue& JsonObject::operator[](std::string_view key) const {
    const JsonValue* value = Find(key);
    return value ? *value : Null();
}

std::string JsonObject::Get(std::string_view key, const char* fallback) const {
    return Get(key, std::string(fallback));
}
JsonObject JsonObject::GetObject(std::string_view key) const { return (*this)[key].AsObject(); }
JsonArray JsonObject::GetArray(std::string_view key) const { return (*this)[key].AsArray(); }

int JsonObject::GetIndex(std::string_view key, size_t count, int fallback) const {
    const int index = Get(key, -1);
    // With a count of 3, the indices 0 to 2 pass; 3, -1 and whatever didn't convert give the
    // fallback.
    return index >= 0 && size_t(index) < count ? index : fallback;
}

JsonValue& JsonObject::FindOrAdd(std::string_view key) {
    if (JsonValue* earlier = Find(key)) return *earlier;
    // Converted in its place: moving a short text costs as much as making it.
    struct Named {
        std::string_view key;
        operator JsonMember() const { return {std::string(key)}; }
    };
    // The reference holds until the next member is added or removed. For none, Find has found
    // nothing, so the write is refused here.
    return Writable(content).members.emplace_back(Named{key}).value;
}

void JsonObject::Set(std::string_view key, JsonValue value) { FindOrAdd(key) = std::move(value); }

bool JsonObject::Remove(std::string_view key) {
    if (!Has(key)) return false;
    // Erasing shifts the later members down by one, so the positions no longer hold. The next
    // lookup builds the index anew if enough members are left.
    content->index.reset();
    content->members.erase(std::ranges::find(content->members, key, &JsonMember::key));
    return true;
}

void JsonObject::Reserve(size_t count) { Writable(content).members.reserve(count); }
const JsonMember* JsonObject::begin() const { return content ? content->members.data() : nullptr; }
const JsonMember* JsonObject::end() const { return begin() + Count(); }

JsonValue::JsonValue(const char* text) : text(text), kind(Kind::Text) {}
JsonValue::JsonValue(std::string_view text) : text(text), kind(Kind::Text) {}
JsonValue::JsonValue(std::string text) : text(std::move(text)), kind(Kind::Text) {}

JsonValue::JsonValue(JsonObject given) {
    // None stays null and doesn't become an empty object.
    if (!given) return;
    std::construct_at(&object, std::move(given));
    kind = Kind::Object;
}

JsonValue::JsonValue(JsonArray given) {
    if (!given) return;
    std::construct_at(&array, std::move(given));
    kind = Kind::Array;
}

JsonValue::JsonValue(const JsonValue& other) { Take(other); }
JsonValue::JsonValue(JsonValue&& other) noexcept { Take(std::move(other)); }

// The argument is complete before anything is released, so a value can be assigned to itself or
// replaced by one of its own members, as in value = value["name"].
JsonValue& JsonValue::operator=(JsonValue other) noexcept {
    Release();
    Take(std::move(other));
    return *this;
}

// Needs a null target, as construct_at starts a member without ending another. A source that is
// moved from keeps its kind, so its destructor still ends the emptied member.
template <class Value> void JsonValue::Take(Value&& other) {
    switch (other.kind) {
    case Kind::Null: break;
    case Kind::Bool:
    case Kind::Whole: whole = other.whole; break;
    case Kind::Real:
    case Kind::Single: real = other.real; break;
    case Kind::Text: std::construct_at(&text, std::forward<Value>(other).text); break;
    case Kind::Object: std::construct_at(&object, std::forward<Value>(other).object); break;
    case Kind::Array: std::construct_at(&array, std::forward<Value>(other).array); break;
    }
    kind = other.kind;
    line = other.line;
    file = other.file;
}

void JsonValue::Release() {
    if (IsText()) std::destroy_at(&text);
    else if (IsObject()) std::destroy_at(&object);
    else if (IsArray()) std::destroy_at(&array);
    kind = Kind::Null;
}

JsonValue JsonValue::DeepCopy() const {
    if (IsObject()) {
        JsonObject copy;
        for (const auto& [key, value] : AsObject()) copy.Set(key, value.DeepCopy());
        // The rebuilt object has no place yet; its members brought theirs along in their own
        // copies.
        return JsonValue(copy).PlacedAt(*this);
    }
    if (IsArray()) {
        JsonArray copy;
        for (const JsonValue& value : AsArray()) copy.Add(value.DeepCopy());
        return JsonValue(copy).PlacedAt(*this);
    }
    return *this;
}

// A view into this value, which ends when the value is changed or destroyed.
std::string_view JsonValue::AsText() const { return IsText() ? std::string_view(text) : ""; }
JsonObject JsonValue::AsObject() const { return IsObject() ? object : nullptr; }
JsonArray JsonValue::AsArray() const { return IsArray() ? array : nullptr; }

const JsonValue& JsonValue::operator[](std::string_view key) const { return IsObject() ? object[key] : Null(); }

JsonValue JsonValue::PlacedAt(const JsonValue& other) const {
    JsonValue placed = *this;
    placed.file = other.file;
    placed.line = other.line;
    return placed;
}

std::optional<int64_t> JsonValue::ToWhole() const {
    if (IsWholeNumber()) return whole;
    // Not by way of a double, which would lose digits beyond 2^53: 9007199254740993 has no double
    // of its own.
    if (IsText()) return ParseNumber<int64_t>(AsText());
    auto number = ToReal();
    // The upper bound is exclusive, because 2^63 is a double but one more than the largest
    // int64_t; -2^63 fits exactly.
    return number && *number >= -0x1p63 && *number < 0x1p63 ? std::optional(RoundTo<int64_t>(*number)) : std::nullopt;
}

std::optional<double> JsonValue::ToReal() const {
    if (IsWholeNumber() || IsBool()) return double(whole);
    if (IsNumber()) return real;
    auto parsed = ParseNumber<double>(AsText());
    return parsed && std::isfinite(*parsed) ? parsed : std::nullopt;
}

std::optional<bool> JsonValue::ToBool() const {
    // Any number but zero is true, 0.5 included. A text has to be the word itself, so "1" gives
    // nothing.
    if (IsBool() || IsNumber()) return *ToReal() != 0;
    if (EqualIgnoringCase(AsText(), "true")) return true;
    if (EqualIgnoringCase(AsText(), "false")) return false;
    return {};
}

std::optional<std::string> JsonValue::ToString() const {
    switch (kind) {
    case Kind::Bool: return ToText(bool(whole));
    case Kind::Whole: return ToText(whole);
    case Kind::Real: return ToText(real);
    // Back to a float first: 0.1f held as a double is 0.10000000149..., and would show those
    // digits.
    case Kind::Single: return ToText(float(real));
    case Kind::Text: return text;
    default: return {};
    }
}

}
