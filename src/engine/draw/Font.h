#pragma once

#include "engine/draw/Geometry.h"
#include "engine/object/Type.h"

namespace Engine {

class FontFace;
class Texture;

// A typeface of art/fonts.json: "bold" for running text, "black" for titles, buttons and numbers. It is several
// files, of which the first that has a character serves. Lengths are for size 1, unless a size is given.
class Font : public Object {
    OBJECT(Font, Object)
public:
    struct Glyph {
        FontFace* face;
        uint32_t index;
        uint32_t byte;  // where in the text it comes from
        float advance;
        Vector2 offset;
    };

    Font(std::string name, std::vector<std::filesystem::path> files);
    ~Font() override;
    static Font& Default();
    static Font* FindAsset(std::string_view name);
    // The one in which the letters of all fonts lie.
    static Texture& GetTexture();

    const std::string& Name() const { return name; }
    float Ascent();
    float LineHeight() const { return 1.2f; }
    // Not of one that shows nothing by itself, as what joins emoji.
    bool HasCharacter(char32_t character);
    float Advance(char32_t character, float size);
    // Of one line without tags, kerning included.
    float Width(std::string_view text, float size);
    // Gets the letters ready, so that the frame that first shows them needn't.
    void RequestCharacters(std::string_view characters, float size, float pixelsPerUnit = 1, float outline = 0);

    // Appends the glyphs of a text.
    void Shape(std::string_view text, std::vector<Glyph>& glyphs);

private:
    FontFace* FaceWith(char32_t character);
    // Null for a file that can't be read.
    FontFace* Face(size_t index);

    std::string name;
    std::vector<std::filesystem::path> files;
    std::vector<std::optional<std::unique_ptr<FontFace>>> faces;  // opened when first needed
};

}
