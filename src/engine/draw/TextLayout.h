#pragma once

#include "engine/draw/Font.h"

namespace Engine {

// Lengths are in the units of the box that the text is laid into.
struct TextStyle {
    Ref<Font> font;  // none: the default one
    float size = 24;
    Color color;
    Vector2 align{0.5f};  // where in the box it lies: a fraction from the lower left corner
    float lineSpacing = 1;
    bool wrap = true;       // at blanks and hyphens, and inside a word that is wider than the box
    bool truncate = false;  // lines below the box are left out, but never the first
    bool richText = true;   // <color=#rrggbb[aa]> or <color=red> … </color>; <b> and <i> are passed over
    bool bestFit = false;   // the largest size from minSize up to size at which it fits the box, words whole
    float minSize = 10;
    float outline = 0;  // how far it reaches beyond the letters: 2.5 for a stroke 5 wide
    Color outlineColor = Color::Black;
    Vector2 shadow;  // its offset; none at zero
    Color shadowColor{0, 0, 0, 0.5f};
};

// Turns UTF-8 text into lines and quads. It needs no window, and allocates nothing once it has seen the letters.
namespace TextLayout {

struct Result {
    float fontSize = 0;  // as best fit chose it
    int lineCount = 0;
    Vector2 size;
    Vector2 end;  // behind the last letter, at half the line's height: where a caret stands
};

// At the style's own size, wrapped to a width if the style wraps. An empty text is one line high.
Vector2 Measure(std::string_view text, const TextStyle& style, float width = INFINITY);
// Appends shadow, outline and letters, at z = 0, to be drawn with Font::GetTexture(). The style's alpha fades all
// three. pixelsPerUnit says how large a unit is on the screen: roughly is enough.
Result Build(std::string_view text, const TextStyle& style, Rect box, float pixelsPerUnit, Geometry& geometry);

}

}
