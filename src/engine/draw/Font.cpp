/*
 * Turns text into glyphs by cutting it into stretches that one font file can show, and letting
 * that file's FontFace shape each. Width, Advance and RequestCharacters all go through Shape.
 * Width and RequestCharacters share the list shaped and clear it first, so neither may run while
 * its former contents are still being read. Fonts are looked up by name in art/fonts.json and held
 * for later requests.
 */
#include "engine/draw/Font.h"

#include "engine/draw/FontFace.h"
#include "engine/draw/Sheet.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Disk.h"

#include <hb.h>

namespace Engine {

FIELDS(Font)

static std::vector<Font::Glyph> shaped;

static const JsonValue& Typefaces() {
    static const JsonValue typefaces =
        JsonValue::FromAuthored(Disk::Read(Disk::GameFolder() / "art/fonts.json").value_or(""), "art/fonts.json");
    return typefaces;
}

// The parameter has been moved from by the time faces is sized, hence this->files; files must stay
// declared before faces.
Font::Font(std::string name, std::vector<std::filesystem::path> files)
    : name(std::move(name)), files(std::move(files)), faces(this->files.size()) {}

// Stands here because destroying the faces needs the whole FontFace, which the header only
// declares.
Font::~Font() = default;

// A name without files gives null and isn't remembered, so it is looked up again each time.
Font* Font::FindAsset(std::string_view name) {
    static NameMap<Ref<Font>> known;
    if (auto found = known.find(name); found != known.end() && found->second) return found->second;
    std::vector<std::filesystem::path> files;
    for (const JsonValue& file : Typefaces()[name].AsArray()) files.push_back(Disk::GameFolder() / file.AsText());
    if (files.empty()) return nullptr;
    return known[std::string(name)] = &Assets::Keep(Make<Font>(std::string(name), files));
}

Font& Font::Default() {
    if (Font* font = FindAsset("bold")) return *font;
    throw std::runtime_error("art/fonts.json has no typeface \"bold\"");
}

Texture& Font::GetTexture() { return Sheet::Get(); }

// An empty optional means not yet tried, a null inside it means that opening failed. So a damaged
// file is opened, and reported, only once.
FontFace* Font::Face(size_t index) {
    if (!faces[index]) faces[index] = FontFace::Open(files[index]);
    return faces[index]->get();
}

FontFace* Font::FaceWith(char32_t character) {
    for (size_t i = 0; i < files.size(); ++i)
        if (FontFace* face = Face(i); face && face->Has(character)) return face;
    return nullptr;
}

bool Font::HasCharacter(char32_t character) {
    // The category is asked before the files, since a file may well have a glyph for such a
    // character. The joiner U+200D, for one, counts as a format character.
    switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), character)) {
    case HB_UNICODE_GENERAL_CATEGORY_CONTROL:
    case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
    case HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR: return false;
    default: return FaceWith(character);
    }
}

// Puts the middle of the letters at the middle of the line. An ascender of 0.95 and a descender of
// -0.25 have their middle at 0.35, which gives 0.6 + 0.35 = 0.95.
float Font::Ascent() {
    FontFace* face = FaceWith(' ');
    return LineHeight() / 2 + (face ? face->Middle() : 0);
}

void Font::Shape(std::string_view text, std::vector<Glyph>& glyphs) {
    FontFace* current = FaceWith(' ');
    size_t start = 0;
    for (size_t next = 0; next < text.size();) {
        size_t at = next;
        char32_t character = NextCharacter(text, next);
        // What no file has stays with its neighbours, whose file shows a box for it.
        FontFace* face = character < ' ' ? nullptr : FaceWith(character);
        if (!face || face == current) continue;
        // Nothing is pending when the very first character already needs another file than the
        // space does.
        if (current && at > start) current->Shape(text, start, at, glyphs);
        current = face;
        start = at;
    }
    if (current && start < text.size()) current->Shape(text, start, text.size(), glyphs);
}

float Font::Width(std::string_view text, float size) {
    shaped.clear();
    Shape(text, shaped);
    float width = 0;
    for (const Glyph& glyph : shaped) width += glyph.advance;
    return width * size;
}

float Font::Advance(char32_t character, float size) {
    std::string text;
    AppendCharacter(text, character);
    return Width(text, size);
}

void Font::RequestCharacters(std::string_view characters, float size, float pixelsPerUnit, float outline) {
    shaped.clear();
    Shape(characters, shaped);
    for (const Glyph& glyph : shaped) {
        glyph.face->Prepare(glyph.index, size * pixelsPerUnit);
        // Faces measure outlines for size 1: an outline of 2 at size 40 is 0.05. The plain picture
        // is prepared as well.
        if (outline > 0) glyph.face->Prepare(glyph.index, size * pixelsPerUnit, outline / size);
    }
}

}
