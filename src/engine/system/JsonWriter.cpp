/*
 * Turns a JsonValue tree into compact JSON text. ToJson makes a writer for one call; Write picks
 * the form by kind, and objects and arrays call it again for what they hold. The bytes go through
 * a bare pointer that checks nothing, so room must have been made before each Put. The buffer
 * passes from writer to writer on the same thread.
 */
#include "engine/system/Json.h"
#include "engine/system/Log.h"

namespace Engine {

// Makes room once for each value, and then writes through a plain pointer.
class JsonWriter {
public:
    // Copies out only the bytes written, then hands the buffer on at its full size. The pointers
    // are stale after that, so a writer serves one call.
    std::string TextOf(const JsonValue& value) {
        Write(value);
        std::string written(text.data(), at);
        spare = std::move(text);
        return written;
    }

private:
    static constexpr size_t longestNumber = 32, longestEscape = 6, punctuation = 4;

    void Write(const JsonValue& value) {
        // Enough for a number or literal, or an opening bracket, with the comma that follows.
        MakeRoom(longestNumber);
        switch (value.kind) {
        case JsonValue::Kind::Null: return Put("null");
        case JsonValue::Kind::Bool: return value.whole ? Put("true") : Put("false");
        case JsonValue::Kind::Whole: return WriteHeld(value.whole);
        case JsonValue::Kind::Real: return WriteHeld(value.real);
        // Narrowed first, so that the shortest text is that of a float: 0.1f gives 0.1 and not
        // 0.10000000149011612.
        case JsonValue::Kind::Single: return WriteHeld(float(value.real));
        case JsonValue::Kind::Text: return WriteHeld(value.text);
        case JsonValue::Kind::Object: return WriteHeld(value.object);
        case JsonValue::Kind::Array: return WriteHeld(value.array);
        }
    }

    void WriteHeld(int64_t whole) { at = std::to_chars(at, end, whole).ptr; }

    void WriteHeld(std::floating_point auto real) {
        if (!std::isfinite(real)) return WriteNotFinite();
        // Counts and places on the grid are most of a save, and need no search for their shortest text.
        if (auto size = std::abs(real); size < 100'000 && double(int(size * 2)) == size * 2) {
            if (std::signbit(real)) Put('-');
            WriteHeld(int64_t(size));
            return int(size * 2) % 2 ? Put(".5") : Put(".0");
        }
        const char* start = std::exchange(at, std::to_chars(at, end, real).ptr);
        // A real that prints like a whole number gets .0 and so stays recognizable as real: 123456
        // becomes 123456.0, while 1e+20 stays as it is.
        if (std::string_view(start, at).find_first_of(".e") == std::string_view::npos) Put(".0");
    }

    // No reader takes it, and that would lose all the rest.
    void WriteNotFinite() {
        Log::Error(Format("JSON member \"{0}\" is not a finite number; null is written", lastKey ? *lastKey : ""));
        Put("null");
    }

    void WriteHeld(std::string_view held) {
        MakeRoom(held.size() * longestEscape);
        char* next = at;
        *next++ = '"';
        for (size_t i = 0; i < held.size();) {
            if (auto c = uint8_t(held[i]); c >= ' ' && c < 0x80 && c != '"' && c != '\\') {
                *next++ = held[i++];
            } else {
                // WriteSpecial writes through the member, so the local pointer is stored before
                // the call and fetched again after it.
                at = next;
                i += WriteSpecial(held.substr(i));
                next = at;
            }
        }
        *next++ = '"';
        at = next;
    }

    // The first character of a text; gives its length.
    [[gnu::noinline]] size_t WriteSpecial(std::string_view rest) {
        constexpr std::string_view hex = "0123456789abcdef", escaped = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
        size_t length = 0;
        char32_t c = NextCharacter(rest, length);
        // A broken byte comes back as U+FFFD with length 1 and is replaced; a valid sequence is
        // longer and is copied unchanged.
        if (c >= 0x80) Put(length > 1 ? rest.substr(0, length) : "\uFFFD");
        else if (size_t known = escaped.find(char(c)); known != escaped.npos) Put(std::string{'\\', letters[known]});
        else Put(std::string{'\\', 'u', '0', '0', hex[c >> 4], hex[c & 15]});
        return length;
    }

    void WriteHeld(const JsonObject& object) {
        Put('{');
        for (const auto& [key, value] : object) {
            WriteHeld(key);
            Put(':');
            lastKey = &key;
            Write(value);
            Put(',');
        }
        Close('}');
    }

    void WriteHeld(const JsonArray& array) {
        Put('[');
        for (const JsonValue& value : array) {
            Write(value);
            Put(',');
        }
        Close(']');
    }

    void Close(char bracket) {
        MakeRoom(0);
        // Drops the comma after the last element. An empty container has its opening bracket here,
        // so nothing is dropped.
        if (at[-1] == ',') --at;
        Put(bracket);
    }

    void Put(char c) { *at++ = c; }
    void Put(std::string_view part) { at = std::copy(part.begin(), part.end(), at); }

    // For so many bytes, and the punctuation around them.
    void MakeRoom(size_t bytes) {
        if (size_t(end - at) < bytes + punctuation) Grow(bytes + punctuation);
    }

    [[gnu::noinline]] void Grow(size_t bytes) {
        // Resizing may move the text, so the position is kept as an offset: 100 bytes used and 36
        // wanted give a size of 236.
        auto used = size_t(at - text.data());
        text.resize(2 * used + bytes);
        at = text.data() + used;
        end = text.data() + text.size();
    }

    // Growing costs more than writing, so each writer takes over the room of the last.
    static inline thread_local std::string spare;
    // Must stand before the two pointers, which are initialized from it. Taking the spare leaves
    // it empty, so a second writer started meanwhile gets its own buffer.
    std::string text = std::exchange(spare, {});
    char *at = text.data(), *end = at + text.size();
    const std::string* lastKey = nullptr;
};

std::string JsonValue::ToJson() const { return JsonWriter().TextOf(*this); }

}
