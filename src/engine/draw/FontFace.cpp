/*
 * Opens a font file with FreeType, which draws its glyphs, and has HarfBuzz shape text over the
 * same face. Shape yields glyph numbers and lengths for size 1; PictureOf and Prepare turn such a
 * number into a picture through Draw, which remembers it by glyph, raster size and outline. A new
 * picture's coverage waits in its Letter until PictureOf first asks for it, then moves into the
 * sheet and leaves its uv behind.
 */
#include "engine/draw/FontFace.h"

#include "engine/draw/Sheet.h"
#include "engine/system/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb-ft.h>

namespace Engine {

static FT_Library Library() {
    static FT_Library library = nullptr;
    if (!library && FT_Init_FreeType(&library)) throw std::runtime_error("Letters can't be drawn");
    return library;
}

// Finer than the screen, so that letters stay crisp between its pixels; and in steps, so that sizes share pictures.
static int RasterSize(float pixels) {
    constexpr float fineness = 1.4f, stepsPerDoubling = 4;
    // For 20 pixels: 28 after the fineness, 19.2 steps, rounded up to 20, which is 2 to the 5th,
    // so 32. The clamp keeps the results between 13 and 256.
    float steps = std::ceil(std::log2(Clamp(pixels * fineness, 12, 256)) * stepsPerDoubling);
    return std::max(RoundTo(std::exp2(steps / stepsPerDoubling)), 1);
}

// The radius is in 64ths of a pixel. The stroked glyph takes the old one's place and the old one
// is freed, so the caller still has exactly one to free. Without a stroker the glyph stays as it
// was.
static void Widen(FT_Glyph& glyph, FT_Fixed radius) {
    FT_Stroker stroker;
    if (FT_Stroker_New(Library(), &stroker)) return;
    FT_Stroker_Set(stroker, radius, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}

// With a clear pixel all round, into which its edge fades.
static Coverage WithClearEdge(const FT_Bitmap& drawn) {
    const int width = int(drawn.width), height = int(drawn.rows), row = width + 2;
    // Starts out all zero, which is what makes the border clear. FreeType's rows run from the top
    // and these from the bottom: with a height of 3, rows 0, 1 and 2 go to 3, 2 and 1.
    std::vector<uint8_t> alpha(size_t(row) * size_t(height + 2));
    for (int y = 0; y < height; ++y)
        std::copy_n(drawn.buffer + y * drawn.pitch, width, &alpha[size_t((height - y) * row + 1)]);
    return {{row, height + 2}, alpha};
}

std::unique_ptr<FontFace> FontFace::Open(const std::filesystem::path& file) {
    if (FT_Face face; !FT_New_Face(Library(), file.c_str(), 0, &face))
        return std::unique_ptr<FontFace>(new FontFace(face));
    Log::Error(Format("The font {0} is missing or damaged", file.filename().string()));
    return nullptr;
}

// The shaper holds its own reference to the tables, and they hold one to the face, so tables can
// be let go at once. The shaper's scale stays at the font's own units, untouched by the pixel
// sizes that Rasterize sets.
FontFace::FontFace(FT_Face face) : face(face) {
    hb_face_t* tables = hb_ft_face_create_referenced(face);
    shaper = hb_font_create(tables);
    hb_face_destroy(tables);
}

FontFace::~FontFace() {
    hb_font_destroy(shaper);
    FT_Done_Face(face);
}

bool FontFace::Has(char32_t character) const { return FT_Get_Char_Index(face, character); }
float FontFace::Middle() const { return float(face->ascender + face->descender) / 2 / face->units_per_EM; }

void FontFace::Shape(std::string_view text, size_t from, size_t to, std::vector<Font::Glyph>& glyphs) {
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // Passes the whole text and marks the stretch in it, so that neighbours beyond its ends still
    // count as context, and each cluster is a byte position in the whole text.
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(from), int(to - from));
    // Must come before the guess, which only fills in what is unset: script and language are
    // guessed, the direction stays.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(shaper, buffer, nullptr, 0);

    unsigned count;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    float unit = 1.f / face->units_per_EM;
    for (unsigned i = 0; i < count; ++i)
        glyphs.push_back({this, infos[i].codepoint, infos[i].cluster, float(places[i].x_advance) * unit,
                          Vector2(places[i].x_offset, places[i].y_offset) * unit});
}

const FontFace::Picture& FontFace::PictureOf(uint32_t glyph, float pixels, float outline) {
    auto& [picture, waiting] = Draw(glyph, pixels, outline);
    // The size is zero for a blank and for what is already in the sheet. Taking the coverage out
    // makes sure that it is added once.
    if (waiting.Size().x > 0) picture.uv = Sheet::Get().UvOf(Sheet::Get().Add(std::exchange(waiting, {})));
    return picture;
}

FontFace::Letter& FontFace::Draw(uint32_t glyph, float pixels, float outline) {
    // Outlines are counted in quarter pixels: 0.05 at size 32 is 6.4, so 6. The size is at most
    // 256 and the quarters at most 1024, so each fits its 16 bits of the key.
    int size = RasterSize(pixels), quarters = RoundTo(Clamp01(outline) * float(size) * 4);
    auto [known, isNew] = letters.try_emplace(uint64_t(glyph) << 32 | uint64_t(size) << 16 | uint64_t(quarters));
    // A failure is stored as an empty letter too, and so isn't tried again.
    if (isNew) known->second = Rasterize(glyph, size, quarters);
    return known->second;
}

FontFace::Letter FontFace::Rasterize(uint32_t index, int pixels, int outlineQuarters) {
    FT_Glyph glyph;
    if (FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels)) ||
        FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) || FT_Get_Glyph(face->glyph, &glyph))
        return {};
    // Holds the variable by reference, because widening and rendering both put another glyph into
    // it.
    Finally free([&] { FT_Done_Glyph(glyph); });
    // A quarter pixel is 16 of FreeType's 64ths.
    if (outlineQuarters > 0) Widen(glyph, outlineQuarters * 16);
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) return {};
    const auto& drawn = *reinterpret_cast<FT_BitmapGlyph>(glyph);
    if (drawn.bitmap.width == 0 || drawn.bitmap.rows == 0) return {};

    Coverage coverage = WithClearEdge(drawn.bitmap);
    // FreeType gives the bitmap's left and top edges from the pen, with y upward. Going one pixel
    // out and down by the full height finds the lower left corner: top 20 and 20 rows give 21 - 22
    // = -1.
    Vector2 corner(drawn.left - 1, drawn.top + 1 - coverage.Size().y), size(coverage.Size());
    return {{Rect::Between(corner / float(pixels), (corner + size) / float(pixels)), {}}, std::move(coverage)};
}

}
