#pragma once

#include "engine/draw/Bitmap.h"
#include "engine/draw/Font.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace Engine {

// One font file: it shapes text, and draws its glyphs into the sheet.
class FontFace {
public:
    struct Picture {
        Rect place;  // around the pen, for size 1; empty for a blank
        Rect uv;
    };

    // Null, and an error, when the file is no font.
    static std::unique_ptr<FontFace> Open(const std::filesystem::path& file);
    FontFace(const FontFace&) = delete;
    ~FontFace();

    bool Has(char32_t character) const;
    // Halfway between its highest and its lowest reach.
    float Middle() const;
    // Appends the glyphs of the bytes from one place of a text up to another.
    void Shape(std::string_view text, size_t from, size_t to, std::vector<Font::Glyph>& glyphs);
    // For letters of that many pixels on the screen; widened all round by an outline, measured for size 1.
    const Picture& PictureOf(uint32_t glyph, float pixels, float outline = 0);
    // Does the slow part of it, and leaves the sheet's room to the letters that are shown.
    void Prepare(uint32_t glyph, float pixels, float outline = 0) { Draw(glyph, pixels, outline); }

private:
    struct Letter {
        Picture picture;
        Coverage waiting;  // until it is first shown
    };

    explicit FontFace(FT_FaceRec_* face);
    Letter& Draw(uint32_t glyph, float pixels, float outline);
    Letter Rasterize(uint32_t glyph, int pixels, int outlineQuarters);

    FT_FaceRec_* face;
    hb_font_t* shaper;
    std::unordered_map<uint64_t, Letter> letters;
};

}
