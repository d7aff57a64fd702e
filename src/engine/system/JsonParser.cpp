/*
 * Turns JSON text into a tree of values by recursive descent, with one cursor that moves through
 * the text. ParseValue chooses by the first character, and lists lead back to it for their
 * entries, each built in its final place. Whatever breaks the grammar or a limit is thrown as a
 * Mistake, which FromJson and FromAuthored catch and turn into their own kind of failure. A file
 * number other than 0 marks authored text, and alone allows comments and trailing commas. The
 * names behind these numbers are kept for Place.
 */
#include "engine/system/Json.h"
#include "engine/system/Log.h"

namespace Engine {

// The files that authored values come from; number 0 is none.
static std::vector<std::string> files{"(no file)"};

class JsonParser {
public:
    // Points to a literal, so it outlives the parser that threw it.
    struct Mistake {
        const char* what;
    };

    // With a file, the text is authored data.
    JsonParser(std::string_view text, uint32_t file) : at(text.data()), end(at + text.size()), file(file) {}

    JsonValue Parse() {
        Take("\xEF\xBB\xBF");
        // A value takes at least one character, so a shorter text can't have too many and is
        // spared the extra pass.
        if (!file && size_t(end - at) > JsonValue::mostValues) RequireFewCommas();
        JsonValue value;
        ParseValue(value, 0);
        SkipBlanks();
        Require(at == end, "text after the end");
        return value;
    }
    uint32_t Line() const { return line; }

private:
    using Kind = JsonValue::Kind;
    // Bounds the recursion, and with it the stack: 256 lists within each other pass, one more is
    // refused.
    static constexpr int deepest = 256;

    static void Require(bool holds, const char* what) {
        if (!holds) throw Mistake{what};
    }
    static void RequireFew(size_t values) { Require(values <= JsonValue::mostValues, "far too many values"); }

    // Each stands before a value: most texts that have too many are refused before any is made.
    void RequireFewCommas() const {
        size_t commas = 0;
        bool inText = false;
        for (ptrdiff_t i = 0; i < end - at; ++i) {
            // Steps over the escaped character, so that \" doesn't end the text.
            if (at[i] == '\\') ++i;
            else if (at[i] == '"') inText = !inText;
            else if (at[i] == ',' && !inText) RequireFew(++commas);
        }
    }

    // The end looks like a zero byte, which starts no value and matches no punctuation, so callers
    // need no check of their own.
    char Peek() const { return at < end ? *at : '\0'; }
    // Both forms move the cursor only on a match, so a failed one can be followed by another try.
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

    // Straight into its place in the tree, which is null.
    void ParseValue(JsonValue& value, int depth) {
        // Counts lists as well as what is in them, but no keys, and refuses before the value is
        // filled.
        RequireFew(++valueCount);
        SkipBlanks();
        value.file = file;
        value.line = line;
        char c = Peek();
        if (c == '"') Become(value, Kind::Text, value.text, ParseText());
        else if (c == '{') ParseObject(Become(value, Kind::Object, value.object), depth + 1);
        else if (c == '[') Become(value, Kind::Array, value.array, ParseArray(depth + 1));
        else if (c == '-' || (c >= '0' && c <= '9')) ParseNumber(value);
        else if (Take("true")) Become(value, Kind::Bool, value.whole, 1);
        else if (Take("false")) Become(value, Kind::Bool, value.whole, 0);
        else Require(Take("null"), "expected a value");
    }

    template <class Held, class... Args> static Held& Become(JsonValue& value, Kind kind, Held& held, Args&&... args) {
        // The kind follows once the member exists: if making it throws, the value is still null
        // and its destructor leaves the union alone.
        std::construct_at(&held, std::forward<Args>(args)...);
        value.kind = kind;
        return held;
    }

    // Expects the cursor on the opening bracket. Each call of each must consume one entry.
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
            // Accepts [1,] in authored text. A lone comma as in [,] fails there too, since an
            // entry is expected first.
            if (file && Take(close)) return;
        }
    }

    void ParseObject(JsonObject& object, int depth) {
        uint8_t* usualSize = nullptr;
        ParseList('}', depth, [&] {
            Require(Peek() == '"', "expected a name in quotes");
            std::string_view key = ParseText();
            // Only a guess at the room needed: after an object of three members, the next that
            // begins with the same key at this depth reserves three. A collision costs some memory
            // or a reallocation, nothing else.
            if (!usualSize) {
                // Objects that begin with the same key at the same depth are mostly records of one shape.
                usualSize = &usualSizes[uint32_t(NameHash(key) ^ depth) % usualSizes.size()];
                object.Reserve(*usualSize);
            }
            SkipBlanks();
            Require(Take(':'), "expected a colon");
            // The key may be a view into unescaped, which the value's own texts overwrite, so it
            // is used up before ParseValue runs.
            JsonValue& value = object.FindOrAdd(key);
            // In {"a":1,"a":2} the second value replaces the first, which must be null again
            // before anything is built in it.
            if (!value.IsNull()) value.Release();
            ParseValue(value, depth);
        });
        if (usualSize) *usualSize = uint8_t(std::min<size_t>(object.Count(), 16));
    }

    std::vector<JsonValue> ParseArray(int depth) {
        std::vector<JsonValue> values;
        ParseList(']', depth, [&] {
            // Not before the first entry, so an empty array allocates no room for entries.
            if (values.empty()) values.reserve(4);
            ParseValue(values.emplace_back(), depth);
        });
        return values;
    }

    // A text without escapes is seen where it stands; any other is put together, and holds until the next.
    std::string_view ParseText() {
        ++at;
        std::string_view plain = TakePlainText();
        return Take('"') ? plain : ParseEscaped(plain);
    }

    [[gnu::noinline]] std::string_view ParseEscaped(std::string_view plain) {
        // Each round takes one escape and the plain text after it. If the plain text stopped at a
        // control character or the end instead, ParseEscape finds no backslash and refuses.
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
        // Both literals must keep the same order: n is found at 5, where the line feed stands.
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
        // from_chars is content with fewer digits, so its end is compared as well.
        Require(end - at >= 4 && std::from_chars(at, at + 4, code, 16).ptr == at + 4, "expected four hex digits");
        at += 4;
        return code;
    }

    // They are appended to the number, which may overflow.
    void TakeDigits(uint64_t& number) {
        const char* next = at;
        for (; next < end && *next >= '0' && *next <= '9'; ++next) number = number * 10 + uint64_t(*next - '0');
        Require(std::exchange(at, next) < next, "expected a digit");
    }

    void ParseNumber(JsonValue& value) {
        // So many digits are exact in a double, as is their power of ten: one division then rounds rightly.
        constexpr ptrdiff_t exactDigits = 15;
        const char* start = at;
        int sign = Take('-') ? -1 : 1;
        uint64_t digits = 0;
        // A leading zero stands alone, so 01 leaves its 1 behind and is refused by whoever reads
        // on.
        if (!Take('0')) TakeDigits(digits);
        const char* wholeEnd = at;
        if (Take('.')) TakeDigits(digits);

        // The length includes sign and point, which errs towards the slower way. For 12.5 the
        // digits are 125 and one follows the point, so 125 / 10.
        if (at - start > exactDigits || Peek() == 'e' || Peek() == 'E') ParseAnyNumber(value, start, wholeEnd);
        else if (at == wholeEnd) Become(value, Kind::Whole, value.whole, sign * int64_t(digits));
        else Become(value, Kind::Real, value.real, sign * (double(digits) / PowerOfTen(at - wholeEnd - 1)));
    }

    static double PowerOfTen(ptrdiff_t exponent) { return exponent ? 10 * PowerOfTen(exponent - 1) : 1; }

    [[gnu::noinline]] void ParseAnyNumber(JsonValue& value, const char* start, const char* wholeEnd) {
        if (uint64_t exponent = 0; Take('e') || Take('E')) {
            if (!Take('+')) Take('-');
            TakeDigits(exponent);
        }
        // A whole number that overflows int64_t goes on as a real: 9223372036854775807 stays
        // whole, one more doesn't.
        if (at == wholeEnd && std::from_chars(start, at, Become(value, Kind::Whole, value.whole)).ec == std::errc{})
            return;
        double& real = Become(value, Kind::Real, value.real);
        if (std::from_chars(start, at, real).ec == std::errc{}) return;
        // Valid, but beyond a double: the nearest one serves.
        constexpr double largest = std::numeric_limits<double>::max();
        // from_chars leaves its result alone when out of range; strtod tells too large from too
        // small. So 1e999 becomes the largest double, and no infinity enters the tree.
        real = std::clamp(std::strtod(std::string(start, at).c_str(), nullptr), -largest, largest);
    }

    const char* at;
    const char* end;
    uint32_t file, line = 1;
    size_t valueCount = 0;
    std::string unescaped;
    std::array<uint8_t, 256> usualSizes{};
};

std::optional<JsonValue> JsonValue::FromJson(std::string_view text, std::string* whyNot) {
    try {
        return JsonParser(text, 0).Parse();
    } catch (const JsonParser::Mistake& mistake) {
        if (whyNot) *whyNot = mistake.what;
        return {};
    }
}

JsonValue JsonValue::FromAuthored(std::string_view text, std::string_view file) {
    // Added on each call, even if parsing then fails: values hold only the number, so entries must
    // stay where they are.
    files.emplace_back(file);
    JsonParser parser(text, uint32_t(files.size() - 1));
    try {
        return parser.Parse();
    } catch (const JsonParser::Mistake& mistake) {
        Log::Error(Format("{0}:{1}: {2}", file, parser.Line(), mistake.what));
        return {};
    }
}

std::string JsonValue::Place() const { return Format("{0}:{1}", files[file], uint32_t(line)); }

}
