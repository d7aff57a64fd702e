#include "engine/system/Json.h"
#include "engine/system/Log.h"

namespace Engine {

// The files that authored values come from; number 0 is none.
static std::vector<std::string> files{"(no file)"};

class JsonParser {
public:
    struct Mistake {
        const char* what;
    };

    // With a file, the text is authored data.
    JsonParser(std::string_view text, uint32_t file) : at(text.data()), end(at + text.size()), file(file) {}

    JsonValue Parse() {
        Take("\xEF\xBB\xBF");
        JsonValue value;
        ParseValue(value, 0);
        SkipBlanks();
        Require(at == end, "text after the end");
        return value;
    }
    uint32_t Line() const { return line; }

private:
    static constexpr int deepest = 256;

    static void Require(bool holds, const char* what) {
        if (!holds) throw Mistake{what};
    }
    char Peek() const { return at < end ? *at : '\0'; }
    bool Take(char c) { return Peek() == c && ++at; }
    bool Take(std::string_view word) { return std::string_view(at, end).starts_with(word) && (at += word.size()); }

    // Saves have none, so the first look is made in place.
    void SkipBlanks() {
        if (char c = Peek(); c <= ' ' || c == '/') SkipBlanksAndComments();
    }

    void SkipBlanksAndComments() {
        for (char c; (c = Peek()) <= '/';) {
            if (c == ' ' || c == '\t' || c == '\r' || c == '\n') line += *at++ == '\n';
            else if (file && Take("//")) at = std::find(at, end, '\n');
            else if (file && Take("/*")) SkipComment();
            else return;
        }
    }

    void SkipComment() {
        while (!Take("*/")) {
            Require(at < end, "a comment without its end");
            line += *at++ == '\n';
        }
    }

    void ParseValue(JsonValue& value, int depth) {
        SkipBlanks();
        value.file = file;
        value.line = line;
        char c = Peek();
        if (std::string unescaped; c == '"') value.held.emplace<std::string>(ParseText(unescaped));
        else if (c == '{') value.held = ParseObject(depth + 1);
        else if (c == '[') value.held = ParseArray(depth + 1);
        else if (c == '-' || (c >= '0' && c <= '9')) ParseNumber(value);
        else if (Take("true")) value.held = true;
        else if (Take("false")) value.held = false;
        else Require(Take("null"), "expected a value");
    }

    template <class Each> void ParseList(char close, int depth, Each&& each) {
        Require(depth <= deepest, "nested too deep");
        ++at;
        SkipBlanks();
        if (Take(close)) return;
        while (true) {
            each();
            SkipBlanks();
            if (Take(close)) return;
            Require(Take(','), "expected a comma or a closing bracket");
            SkipBlanks();
            if (file && Take(close)) return;
        }
    }

    JsonObject ParseObject(int depth) {
        JsonObject object;
        uint8_t* usualSize = nullptr;
        std::string unescaped;
        ParseList('}', depth, [&] {
            Require(Peek() == '"', "expected a name in quotes");
            std::string_view key = ParseText(unescaped);
            if (!usualSize) {
                // Objects that begin with the same key at the same depth are mostly records of one shape.
                usualSize = &usualSizes[uint32_t(NameHash(key) ^ depth) % usualSizes.size()];
                object.Reserve(*usualSize);
            }
            SkipBlanks();
            Require(Take(':'), "expected a colon");
            JsonValue value;
            ParseValue(value, depth);
            object.Set(key, std::move(value));
        });
        if (usualSize) *usualSize = uint8_t(std::min<size_t>(object.Count(), 16));
        return object;
    }

    JsonArray ParseArray(int depth) {
        std::vector<JsonValue> values;
        values.reserve(4);
        ParseList(']', depth, [&] { ParseValue(values.emplace_back(), depth); });
        return JsonArray(std::move(values));
    }

    // A text without escapes is seen where it stands; any other is put together in the given one.
    std::string_view ParseText(std::string& unescaped) {
        ++at;
        std::string_view plain = TakePlainText();
        if (Take('"')) return plain;
        for (unescaped = plain; !Take('"'); unescaped += TakePlainText()) ParseEscape(unescaped);
        return unescaped;
    }

    std::string_view TakePlainText() {
        const char* stop = at;
        while (stop < end && *stop != '"' && *stop != '\\' && uint8_t(*stop) >= ' ') ++stop;
        return {std::exchange(at, stop), stop};
    }

    void ParseEscape(std::string& text) {
        Require(Take('\\'), "a text without its end");
        if (Take('u')) return AppendCharacter(text, ParseCharacter());
        size_t escape = std::string_view("\"\\/bfnrt").find(Peek());
        Require(escape != std::string_view::npos, "an unknown escape");
        text += "\"\\/\b\f\n\r\t"[escape];
        ++at;
    }

    char32_t ParseCharacter() {
        char32_t high = ParseHex();
        if (high < 0xD800 || high > 0xDFFF) return high;
        const char* after = at;
        if (high < 0xDC00 && Take("\\u"))
            if (char32_t low = ParseHex(); low >= 0xDC00 && low <= 0xDFFF)
                return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00);
        at = after;
        return 0xFFFD;
    }

    char32_t ParseHex() {
        uint32_t code = 0;
        Require(end - at >= 4 && std::from_chars(at, at + 4, code, 16).ptr == at + 4, "expected four hex digits");
        at += 4;
        return code;
    }

    void SkipDigits() {
        const char* start = at;
        while (Peek() >= '0' && Peek() <= '9') ++at;
        Require(at > start, "expected a digit");
    }

    void ParseNumber(JsonValue& value) {
        const char* start = at;
        Take('-');
        if (!Take('0')) SkipDigits();
        const char* wholeEnd = at;
        if (Take('.')) SkipDigits();
        if (Take('e') || Take('E')) {
            if (!Take('+')) Take('-');
            SkipDigits();
        }
        if (at == wholeEnd && std::from_chars(start, at, value.held.emplace<int64_t>()).ec == std::errc{}) return;
        double& real = value.held.emplace<double>();
        if (std::from_chars(start, at, real).ec == std::errc{}) return;
        // Valid, but beyond a double: the nearest one serves.
        std::string_view text(start, at);
        bool tiny = text.find("e-") != text.npos || text.find("E-") != text.npos;
        real = std::copysign(tiny ? 0 : std::numeric_limits<double>::max(), *start == '-' ? -1 : 1);
    }

    const char* at;
    const char* end;
    uint32_t file, line = 1;
    std::array<uint8_t, 256> usualSizes{};
};

std::optional<JsonValue> JsonValue::FromJson(std::string_view text) {
    try {
        return JsonParser(text, 0).Parse();
    } catch (const JsonParser::Mistake&) {
        return {};
    }
}

JsonValue JsonValue::FromAuthored(std::string_view text, std::string_view file) {
    files.emplace_back(file);
    JsonParser parser(text, uint32_t(files.size() - 1));
    try {
        return parser.Parse();
    } catch (const JsonParser::Mistake& mistake) {
        Log::Error(Format("{0}:{1}: {2}", file, parser.Line(), mistake.what));
        return {};
    }
}

std::string JsonValue::Place() const { return Format("{0}:{1}", files[file], line); }

}
