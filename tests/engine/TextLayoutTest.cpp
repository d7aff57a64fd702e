/*
 * Checks how text is turned into glyphs, broken into lines, aligned, shrunk to fit and coloured.
 * Each test sets the shared style, lays a text out in a box through Lay, and reads the result or
 * the vertices left in geometry. Expected widths are mostly measured with the font itself, so the
 * cases state which words share a line and not how wide they are.
 */
#include "engine/draw/TextLayout.h"
#include "engine/draw/RichText.h"
#include "support/GameTest.h"

namespace {

class TextLayoutTest : public GameTest {
protected:
    TextLayout::Result Lay(std::string_view text, Vector2 box) {
        // Without this the vertices of earlier layouts would remain and spoil the bounds and the
        // colours read afterwards.
        geometry.Clear();
        return TextLayout::Build(text, style, {0, 0, box.x, box.y}, 1, geometry);
    }
    float Width(std::string_view text) { return Font::Default().Width(text, style.size); }

    TextStyle style{.size = 20};
    Geometry geometry;
};

}

TEST_F(TextLayoutTest, AlphabetsComeFromTheirFilesAndPairsAreKerned) {
    std::vector<Font::Glyph> glyphs;
    Font::Default().Shape("aЖł", glyphs);
    ASSERT_EQ(glyphs.size(), 3u);
    EXPECT_EQ((std::set{glyphs[0].face, glyphs[1].face, glyphs[2].face}.size()), 3u);
    // Index 0 is the glyph a font shows for a character it lacks.
    for (const Font::Glyph& glyph : glyphs) EXPECT_NE(glyph.index, 0u);
    EXPECT_LT(Width("AV"), Font::Default().Advance('A', 20) + Font::Default().Advance('V', 20));
}

TEST_F(TextLayoutTest, BothTypefacesShowNamesFromAllOverTheWorld) {
    for (std::string_view typeface : {"bold", "black"})
        for (char32_t character : std::u32string_view(U"Ωễ李あ김"))
            EXPECT_TRUE(Font::FindAsset(typeface)->HasCharacter(character)) << typeface << uint32_t(character);
}

TEST_F(TextLayoutTest, BreaksLines) {
    // The box is as wide as the text in room, often one letter too narrow for the whole. Spaces at
    // a break take no width, an empty text still has one line, and a box without width gets one
    // letter per line. A hyphen, a minus and a no-break space don't part what they join, and a
    // dash stays with the word before it: "a" moves down although it would fit.
    const struct {
        std::string_view text, room;
        int lines;
        std::string_view widest;
    } cases[] = {
        {"", "m", 1, ""},
        {"one two", "one two", 1, "one two"},
        {"mmm   two", "mmm", 2, "mmm"},
        {"сыр что-то", "сыр что-т", 2, "что-то"},
        {"a -500", "a -50", 2, "-500"},
        {"mmmmm", "mm", 3, "mm"},
        {"mm", "", 2, "m"},
        {"хлеб\r\n\nи\n", "хлеб хлеб", 4, "хлеб"},
        {"a 1\u00a0000", "a 1\u00a000", 2, "1\u00a0000"},
        {"mmmm a — b", "mmmm a", 2, "mmmm"},
    };
    for (auto [text, room, lines, widest] : cases) {
        TextLayout::Result result = Lay(text, {Width(room), 500});
        EXPECT_EQ(result.lineCount, lines) << text;
        EXPECT_NEAR(result.size.x, Width(widest), 0.3f) << text;
        EXPECT_EQ(TextLayout::Measure(text, style, Width(room)), result.size) << text;
    }
}

TEST_F(TextLayoutTest, CentredParagraphsSpreadTheirWordsOverTheirLines) {
    // Centred, "one two three four" breaks into "one two" and "three four" instead of leaving
    // "four" alone. Each paragraph is spread by itself, so a first one that fits keeps its full
    // line.
    const struct {
        std::string_view text, room, widestAtLeft, widestInMiddle;
    } cases[] = {
        {"one two three four", "one two three four", "one two three four", "one two three four"},
        {"one two three four", "one two three fou", "one two three", "three four"},
        {"mmmmmmmm a b c", "mmmmmmmm a b", "mmmmmmmm a b", "mmmmmmmm"},
        {"one two three\none two three four", "one two three fou", "one two three", "one two three"},
        {"mm mmmmm", "mmm", "mmm", "mmm"},
    };
    for (auto [text, room, widestAtLeft, widestInMiddle] : cases) {
        const Vector2 box(Width(room), 500);
        style.align = {0, 0.5f};
        const TextLayout::Result plain = Lay(text, box);
        EXPECT_NEAR(plain.size.x, Width(widestAtLeft), 0.3f) << text;
        style.align = Vector2(0.5f);
        const TextLayout::Result balanced = Lay(text, box);
        EXPECT_NEAR(balanced.size.x, Width(widestInMiddle), 0.3f) << text;
        // Spreading the words may move a break but never add a line.
        EXPECT_EQ(balanced.lineCount, plain.lineCount) << text;
        EXPECT_EQ(AllocationsIn([&] { Lay(text, box); }), 0u);
    }
}

TEST_F(TextLayoutTest, AlignsSpacesAndTruncates) {
    style.align = {1, 0};
    style.lineSpacing = 2;
    TextLayout::Result result = Lay("H\nH", {200, 100});
    // At size 20 a line is 24 high. The spacing of 2 doubles the step to the second line, 48, but
    // not the first line.
    EXPECT_FLOAT_EQ(result.size.y, 24 + 48);
    EXPECT_LT(glm::distance(result.end, {200, 12}), 0.01f);
    style.align = Vector2(0.5f);
    Lay("H", {200, 100});
    EXPECT_LT(glm::distance(geometry.GetBounds().center, {100, 50, 0}), 1);
    style.truncate = true;
    // Two lines take 24 + 48 = 72 of the 80; a third would need 120. One line is kept even where
    // none fits.
    EXPECT_EQ(Lay("a\nb\nc", {200, 80}).lineCount, 2);
    EXPECT_EQ(Lay("a\nb\nc", {200, 1}).lineCount, 1);
}

TEST_F(TextLayoutTest, BestFitTakesTheLargestSizeThatKeepsWordsWhole) {
    style.bestFit = true;
    EXPECT_EQ(Lay("Bakery", {500, 100}).fontSize, 20);
    // 20 * 0.77 = 15.4, and sizes are whole, so 15.
    EXPECT_EQ(Lay("Bakery", {Width("Bakery") * 0.77f, 100}).fontSize, 15);
    // A line is 1.2 times the size: 12 needs 14.4 and fits into 15, while 13 would need 15.6.
    EXPECT_EQ(Lay("Bakery", {500, 15}).fontSize, 12);
    // The size stops at 10, even if the text then overflows the box.
    EXPECT_EQ(Lay("Bakery", {5, 5}).fontSize, 10);
}

TEST_F(TextLayoutTest, ColourTagsNestAndFadeWithTheText) {
    style.color = Color(0, 0, 1, 0.2f);
    constexpr std::string_view text = "a<color=red>ж<color=#00ff00>c</color><b>d</b></color>e";
    Lay(text, {500, 50});
    std::vector<Color32> colors;
    // Each letter has four vertices of one colour, so every fourth gives the colours letter by
    // letter.
    for (size_t i = 0; i < geometry.vertices.size(); i += 4) colors.push_back(geometry.vertices[i].color);
    // The opacity of the style, 0.2 * 255 = 51, also applies to colours from tags.
    Color32 blue(0, 0, 255, 51), red(255, 0, 0, 51), green(0, 255, 0, 51);
    EXPECT_EQ(colors, (std::vector{blue, red, green, red, blue}));
    EXPECT_EQ(AllocationsIn([&] { Lay(text, {500, 50}); }), 0u);

    RichText rich;
    // What is no complete, known and properly opened tag must stay visible as text.
    for (std::string_view plain : {"1 < 2 > 0", "</color>", "<color=mud>", "<color=red"}) {
        rich.Read(plain, true);
        EXPECT_EQ(rich.Plain(), plain);
    }
    rich.Read(text, false);
    EXPECT_EQ(rich.Plain(), text);
}
