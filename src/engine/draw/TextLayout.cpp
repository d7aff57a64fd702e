/*
 * Breaks text into lines and writes its glyphs as quads. Read shapes the text once, with advances
 * for size 1, so that BreakLines can try many sizes by dividing the box's width instead of shaping
 * again. Measure stops after that; Build goes on with FitInto, which settles size and lines, and
 * Write, which places them. The calls share one Typesetter and must come in this order, as each
 * uses what the one before has left in it.
 */
#include "engine/draw/TextLayout.h"

#include "engine/draw/FontFace.h"
#include "engine/draw/RichText.h"

namespace Engine::TextLayout {

namespace {

// A box that was sized by measuring must hold its text, whatever rounding did since.
constexpr float tolerance = 0.01f;

// One text on its way from bytes to quads. It keeps its memory for the next.
class Typesetter {
public:
    // Keeps a pointer to the style, which must live until the text is measured or written.
    void Read(std::string_view source, const TextStyle& textStyle) {
        style = &textStyle;
        font = style->font ? style->font.Get() : &Font::Default();
        text.Read(source, style->richText);
        glyphs.clear();
        font->Shape(text.Plain(), glyphs);
    }

    void BreakLines(float fontSize, float boxWidth) {
        // Later steps divide by the size, so it may not be zero.
        size = std::max(fontSize, 0.01f);
        float limit = style->wrap ? (boxWidth + tolerance) / size : INFINITY;
        lines.clear();
        brokeWord = false;
        // The end itself counts as a beginning, so an empty text has one line, and one that ends
        // in a line break has an empty last line. Extent and Write rely on there being a line.
        for (size_t next = 0; next <= glyphs.size();) next = TakeLine(next, limit);
    }

    void FitInto(Vector2 box) {
        BreakLines(style->size, box.x);
        // Shrinking comes first, since it breaks the lines anew and would undo the balance.
        // Balancing keeps their number, so the height is the same when lines are cut off at the
        // end.
        if (style->bestFit && !Fits(box)) Shrink(box);
        if (style->wrap && IsCentred() && lines.size() > 1 && !brokeWord) Balance((box.x + tolerance) / size);
        while (style->truncate && lines.size() > 1 && Extent().y > box.y + tolerance) lines.pop_back();
    }

    // Three lines at size 20, with a line height of 1.2 and a spacing of 1.5, are 24 + 2 * 36 = 96
    // high. The spacing doesn't add to the first.
    Vector2 Extent() const {
        float width = std::ranges::max(lines, {}, &Line::width).width;
        return {width * size, font->LineHeight() * size + float(lines.size() - 1) * LineStep()};
    }

    Result Write(Rect box, float pixelsPerUnit, Geometry& geometry) {
        pixels = size * pixelsPerUnit;
        Align(box);
        // The outline is divided by the size because glyph pictures are measured for size 1.
        float alpha = style->color.a, outline = style->outline / size;
        auto faded = [alpha](Color color) { return color.WithAlpha(color.a * alpha); };
        // Shadow, outline and letters are added in this order, so that the later ones cover the
        // earlier.
        if (style->shadow != Vector2())
            AddGlyphs(geometry, style->shadow, outline, [&](size_t) { return faded(style->shadowColor); });
        if (outline > 0) AddGlyphs(geometry, {}, outline, [&](size_t) { return faded(style->outlineColor); });
        // The style's colour goes in opaque because faded multiplies by its alpha: 0.5 would
        // otherwise become 0.25.
        AddGlyphs(geometry, {}, 0,
                  [&](size_t byte) { return faded(text.ColorAt(byte).value_or(style->color.WithAlpha(1))); });

        const Line& last = lines.back();
        // Counts the blanks at the end, unlike the line's own width, and lies halfway up the line.
        Vector2 end = last.pen + Vector2(Width(last.first, last.end), font->Ascent() - font->LineHeight() / 2) * size;
        return {size, int(lines.size()), Extent(), end};
    }

private:
    struct Line {
        size_t first, end;  // glyphs
        float width;        // for size 1, without the blanks at its end
        Vector2 pen;        // where its baseline begins
    };

    char ByteOf(size_t glyph) const { return text.Plain()[glyphs[glyph].byte]; }
    bool IsDash(size_t glyph) const {
        return glyph < glyphs.size() && text.Plain().substr(glyphs[glyph].byte).starts_with("—");
    }
    float LineStep() const { return font->LineHeight() * style->lineSpacing * size; }

    float Width(size_t first, size_t end) const {
        float width = 0;
        for (size_t i = first; i < end; ++i) width += glyphs[i].advance;
        return width;
    }

    bool IsCentred() const { return style->align.x == 0.5f; }

    // Of a paragraph that needs several lines none is left with a single short word: it takes the narrowest width that
    // needs no more of them.
    void Balance(float limit) {
        lines.clear();
        for (size_t first = 0, next; first <= glyphs.size(); first = next) {
            const size_t linesBefore = lines.size();
            next = TakeParagraph(first, limit);
            const size_t count = lines.size() - linesBefore;
            // A paragraph of one line has nothing to balance and stays as it was taken.
            if (count == 1) continue;

            auto takeAgain = [&](float width) {
                lines.resize(linesBefore);
                brokeWord = false;
                TakeParagraph(first, width);
                return !brokeWord && lines.size() - linesBefore == count;
            };
            // The width enough always works and narrow never does. Eight halvings bring them
            // within 1/256 of the limit: for a limit of 16, within 0.0625.
            float narrow = 0, enough = limit;
            for (int halvings = 8; halvings > 0; --halvings) {
                const float tried = std::midpoint(narrow, enough);
                (takeAgain(tried) ? enough : narrow) = tried;
            }
            // The last width tried may have failed, and its lines are still there.
            takeAgain(enough);
        }
    }

    size_t TakeParagraph(size_t first, float limit) {
        // The glyph before the next line is a line break just where a paragraph ends. At the end
        // of the text first lies beyond the glyphs, which is checked before ByteOf.
        do first = TakeLine(first, limit);
        while (first <= glyphs.size() && ByteOf(first - 1) != '\n');
        return first;
    }

    // Gives the glyph with which the next line begins; beyond the end when there is none.
    size_t TakeLine(size_t first, float limit) {
        size_t wordStart = first;
        float width = 0;
        for (size_t i = first; i < glyphs.size(); ++i) {
            char byte = ByteOf(i);
            // The line break belongs to no line; the next begins behind it.
            if (byte == '\n') return AddLine(first, i) + 1;
            width += glyphs[i].advance;
            // Blanks may hang over the edge. The first glyph is taken however wide it is, or the
            // line would stay empty and the loop in BreakLines would never end.
            if (width > limit && byte != ' ' && i > first) {
                // No word has begun since the line did, so the break falls inside one. With
                // advances of 1 and a limit of 4, "aa bb" breaks cleanly before the b, but "aaaaa"
                // after four letters.
                brokeWord |= wordStart == first;
                return AddLine(first, wordStart > first ? wordStart : i);
            }
            // No line begins with a dash.
            if (byte == ' ' && !IsDash(i + 1)) wordStart = i + 1;
        }
        return AddLine(first, glyphs.size()) + 1;
    }

    // The blanks at the end stay in the line but not in its width, or centred text would sit too
    // far left.
    size_t AddLine(size_t first, size_t end) {
        size_t inked = end;
        while (inked > first && ByteOf(inked - 1) == ' ') --inked;
        lines.push_back({first, end, Width(first, inked)});
        return end;
    }

    bool Fits(Vector2 box) const { return !brokeWord && glm::all(glm::lessThanEqual(Extent(), box + tolerance)); }

    // Searches whole sizes between the smallest and the style's own, which FitInto has found too
    // large: from 10 to 30 it tries 20 first. The smallest is used even if the text doesn't fit.
    void Shrink(Vector2 box) {
        float smallest = std::min(style->minSize, style->size);
        int fitting = FloorTo(smallest), tooLarge = CeilTo(style->size);
        while (tooLarge - fitting > 1) {
            int tried = std::midpoint(fitting, tooLarge);
            BreakLines(float(tried), box.x);
            (Fits(box) ? fitting : tooLarge) = tried;
        }
        // Needed again, as the last size tried may have been too large. A smallest size of 10.5
        // was rounded down to 10 for the search and is restored here.
        BreakLines(std::max(float(fitting), smallest), box.x);
    }

    void Align(Rect box) {
        // An align.y of 1 is the top. With 0.5, a text 40 high in a box of 100 starts 30 below the
        // top; one that is too high sticks out equally on both sides.
        float baseline = box.Max().y - (box.height - Extent().y) * (1 - style->align.y) - font->Ascent() * size;
        for (Line& line : lines) {
            line.pen = {box.x + (box.width - line.width * size) * style->align.x, baseline};
            baseline -= LineStep();
        }
    }

    template <class ColorAt> void AddGlyphs(Geometry& geometry, Vector2 shift, float outline, ColorAt colorAt) const {
        for (const Line& line : lines) {
            Vector2 pen = line.pen + shift;
            for (const Font::Glyph& glyph : std::span(glyphs).subspan(line.first, line.end - line.first)) {
                const auto& [place, uv] = glyph.face->PictureOf(glyph.index, pixels, outline);
                // A blank has no picture, but the pen still moves on.
                if (place.width > 0)
                    geometry.AddQuad({pen.x + (place.x + glyph.offset.x) * size,
                                      pen.y + (place.y + glyph.offset.y) * size, place.width * size,
                                      place.height * size},
                                     uv, colorAt(glyph.byte));
                pen.x += glyph.advance * size;
            }
        }
    }

    const TextStyle* style = nullptr;
    Font* font = nullptr;
    RichText text;
    std::vector<Font::Glyph> glyphs;
    std::vector<Line> lines;
    float size = 0, pixels = 0;
    bool brokeWord = false;
};

// Both functions below overwrite it, so one call must end before another begins.
Typesetter typesetter;

}

// Uses the style's size as it is: neither bestFit nor truncate has a say, and lines aren't
// balanced.
Vector2 Measure(std::string_view text, const TextStyle& style, float width) {
    typesetter.Read(text, style);
    typesetter.BreakLines(style.size, width);
    return typesetter.Extent();
}

Result Build(std::string_view text, const TextStyle& style, Rect box, float pixelsPerUnit, Geometry& geometry) {
    typesetter.Read(text, style);
    typesetter.FitInto(box.Size());
    return typesetter.Write(box, pixelsPerUnit, geometry);
}

}
