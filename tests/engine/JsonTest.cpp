/*
 * Checks the JSON values from both ends: text that is read, written and read again, and the typed
 * getters that turn a stored value into a number, enum, flag or string. Reading fails as a whole
 * on malformed text, whereas a getter falls back for one value. The last tests cover the limit on
 * the number of values and the sharing of one object's contents between copies.
 */
#include "engine/system/Json.h"
#include "support/GameTest.h"

namespace {
enum class Mood { Calm, Glad, GLAD };
ENUM(Mood, Calm, Glad, GLAD)

JsonValue Parsed(std::string_view text) { return JsonValue::FromJson(text).value(); }
}

using JsonTest = GameTest;

TEST_F(JsonTest, WritesWhatReadsBackEqualInTheOrderOfFirstSetting) {
    JsonObject json{{"a", 0},         {"big", INT64_MIN},   {"real", 5.0},
                    {"single", 0.1f}, {"mood", Mood::Glad}, {"none", nullptr}};
    // Setting "a" again replaces its value but leaves it in first place. The lone byte 0xFF is not
    // UTF-8, so it is written as the replacement character.
    json.Set("a", JsonArray({true, JsonObject(), "\"\\\n\x01ж\xFF"}));
    std::string text = json.ToJson();
    EXPECT_EQ(
        text,
        R"({"a":[true,{},"\"\\\n\u0001ж�"],"big":-9223372036854775808,"real":5.0,"single":0.1,"mood":"Glad","none":null})");
    EXPECT_EQ(JsonObject::FromJson(text).ToJson(), text);
}

TEST_F(JsonTest, ANumberThatCannotBeWrittenCostsOnlyItself) {
    EXPECT_EQ(JsonValue(JsonArray({-0.5, -0.0, 99'999.5f, 1e5, 0.25})).ToJson(), "[-0.5,-0.0,99999.5,1e+05,0.25]");
    // JSON has no NaN, so the member becomes null and one error names its key, while the rest of
    // the object is still written.
    EXPECT_EQ((JsonObject{{"bad", NAN}, {"good", 1}}.ToJson()), R"({"bad":null,"good":1})");
    EXPECT_TRUE(TookOneError("\"bad\""));
}

TEST_F(JsonTest, ReadsAllValidTextAndNothingElse) {
    // A repeated key takes the last value in the first one's place. A surrogate pair joins into
    // one character, but a lone half becomes the replacement character. 9223372036854775808 is one
    // more than an int64 holds, so it is read as a real.
    const std::pair<const char*, const char*> valid[] = {
        {"\xEF\xBB\xBF { \"a\" :\t[ ] }\r\n", R"({"a":[]})"},
        {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
        {R"({"a":"\ud83c\udf5e\/\ud83cx"})", R"({"a":"🍞/�x"})"},
        {R"({"a":{"x":[1]},"a":-0.0,"b":0.3,"c":-12.345678901,"d":0.1234567890123456789})",
         R"({"a":-0.0,"b":0.3,"c":-12.345678901,"d":0.12345678901234568})"},
        {R"({"a":1E2,"b":9223372036854775808,"c":1e-999})", R"({"a":100.0,"b":9223372036854775808.0,"c":0.0})"},
    };
    for (auto [text, written] : valid) EXPECT_EQ(JsonObject::FromJson(text).ToJson(), written);
    EXPECT_EQ(JsonObject::FromJson("{\"a\":0." + std::string(400, '0') + "1}").ToJson(), R"({"a":0.0})");

    // The hundred thousand open brackets must come back as an ordinary failure and not exhaust the
    // stack.
    const std::string invalid[] = {"",
                                   "[]",
                                   "{",
                                   "{}x",
                                   R"({"a":1,})",
                                   R"({"a":01})",
                                   R"({"a":.5})",
                                   R"({"a":1.})",
                                   "{/**/}",
                                   "{\"a\":\"\n\"}",
                                   R"({"a":"\u12"})",
                                   R"({"a":"\)",
                                   "{\"a\":" + std::string(100'000, '[')};
    for (const std::string& text : invalid) EXPECT_FALSE(JsonObject::FromJson(text)) << text.substr(0, 20);
}

TEST_F(JsonTest, ConvertsWhereNothingButAFractionIsLost) {
    // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4. Text is converted only when it
    // holds a whole number, so "1.5" in quotes gives nothing though a bare 2.5 does.
    const std::pair<const char*, std::optional<int8_t>> wholes[] = {{"2.5", 2},       {"3.5", 4},  {"128", {}},
                                                                    {"1e300", {}},    {"true", 1}, {R"(" 7 ")", 7},
                                                                    {R"("1.5")", {}}, {"[]", {}},  {"null", {}}};
    for (auto [text, whole] : wholes) EXPECT_EQ(Parsed(text).As<int8_t>(), whole) << text;

    // An exact name goes before one that differs in case, so "GLAD" is not taken for Glad. Numbers
    // pass even without a name, as -1 shows.
    const std::pair<const char*, std::optional<Mood>> moods[] = {{R"("GLAD")", Mood::GLAD},
                                                                 {R"("glad")", Mood::Glad},
                                                                 {R"("1")", Mood::Glad},
                                                                 {"-1", Mood(-1)},
                                                                 {R"("x")", {}},
                                                                 {"true", {}}};
    for (auto [text, mood] : moods) EXPECT_EQ(Parsed(text).As<Mood>(), mood) << text;

    JsonObject json{{"one", 1}, {"yes", "TRUE"}, {"list", JsonArray()}};
    EXPECT_EQ(json.Get("one", ""), "1");
    EXPECT_TRUE(json.Get("yes", false));
    EXPECT_EQ(json.Get("list", "fallback"), "fallback");
    EXPECT_EQ(JsonObject(nullptr).Get("one", 5), 5);
}

TEST_F(JsonTest, ANumberFromOutsideIsReadWithinItsRange) {
    // Each row holds the text, the count expected within 1 to 9 and the index expected below 3.
    // Numbers beyond the range are clamped, but the fallback 50 is returned as it is. An index is
    // never clamped: 3 gives -1.
    const std::tuple<const char*, int, int> countAndIndex[] = {
        {"2", 2, 2},       {"\"2\"", 2, 2},    {"3", 3, -1},       {"10", 9, -1},  {"-1", 1, -1},
        {"3e9", 9, -1},    {"1e999", 9, -1},   {"-1e300", 1, -1},  {"[]", 50, -1}, {"null", 50, -1},
        {"\"x\"", 50, -1}, {"\"2.0\"", 2, -1}, {"\"1e30\"", 9, -1}};
    for (auto [text, count, index] : countAndIndex) {
        const JsonObject saved{{"n", *JsonValue::FromJson(text)}};
        EXPECT_EQ(saved.GetWithin("n", 50, 1, 9), count) << text;
        EXPECT_EQ(saved.GetWithin("n", 50.f, 1, 9), float(count)) << text;
        EXPECT_EQ(saved.GetIndex("n", 3), index) << text;
    }
    EXPECT_FALSE(JsonValue(1e300).As<float>());
}

TEST_F(JsonTest, TheLimitIsOnValuesNotOnLength) {
    // The leading quote is escaped in the text. A count that took it for the string's end would
    // see every comma as another value.
    const std::string commas = "\"" + std::string(JsonValue::mostValues + 1, ',');
    EXPECT_EQ(JsonObject::FromJson(JsonObject{{"text", commas}}.ToJson()).Get("text", ""), commas);

    std::string nested = "[0", whyNot;
    // Each round adds three arrays and a zero, hence the step of 4. Counting commas alone would
    // find only a quarter of them.
    for (size_t values = 0; values <= JsonValue::mostValues; values += 4) nested += ",[[[0]]]";
    EXPECT_FALSE(JsonValue::FromJson(nested + "]", &whyNot));
    EXPECT_EQ(whyNot, "far too many values");
}

TEST_F(JsonTest, ALargeObjectIsSharedAndStillFindsItsKeysAfterARemoval) {
    // Assignment shares the contents and DeepCopy does not. After "10" is removed, setting "99"
    // must find the existing entry, or the count would be 100 and not 99.
    JsonObject json, same = json;
    for (int i = 0; i < 100; ++i) json.Set(ToText(i), i);
    JsonObject copy = json.DeepCopy();
    same.Remove("10");
    same.Set("99", -1);
    EXPECT_EQ(json.Count(), 99u);
    EXPECT_EQ(json.Get("50", 0), 50);
    EXPECT_EQ(json.Get("99", 0), -1);
    EXPECT_EQ(copy.Get("99", 0), 99);
}
