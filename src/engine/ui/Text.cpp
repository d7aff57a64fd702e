/*
 * Turns a string and its style into geometry, and tells the layout how much room it wants.
 * MakeStyle gathers the members for both measuring and building, so that the two agree. Changes
 * that can alter the size mark the layout as well as the graphic.
 */
#include "engine/ui/Text.h"

#include "engine/draw/TextLayout.h"
#include "engine/object/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace Engine {

FIELDS(Text, style, text, font, size, minSize, lineSpacing, align, wrap, truncate, bestFit, richText, outline,
       outlineColor, shadow, shadowColor)

static constexpr Color ink{0x5b / 255.f, 0x3a / 255.f, 0x1e / 255.f};

Text::Text() {
    SetColor(ink);
    SetTouchable(false);
}

void Text::SetText(std::string_view value) {
    if (text == value) return;
    text = value;
    MarkExtentChanged();
}

Font& Text::GetFont() const { return font ? *font : Font::Default(); }
void Text::SetFont(Font* value) { ChangeExtent(font, Ref<Font>(value)); }

void Text::SetAlign(Vector2 value) {
    // Alignment moves the text but doesn't change its size, so a rebuild is enough.
    if (std::exchange(align, Anchors::At(value)).Center() != value) MarkForRebuild();
}

void Text::MarkExtentChanged() {
    MarkForRebuild();
    Layout::Mark(GetObject());
}

TextStyle Text::MakeStyle() const {
    // Without a width yet there is nothing to wrap at or to fit into.
    bool bounded = GetFrame().Size().x > 0;
    return {.font = font,
            .size = size,
            .color = Tint(),
            .align = align.Center(),
            .lineSpacing = lineSpacing,
            .wrap = wrap && bounded,
            .truncate = truncate,
            .richText = richText,
            .bestFit = bestFit && bounded,
            .minSize = std::min(minSize, size),
            .outline = outline,
            .outlineColor = outlineColor,
            .shadow = shadow,
            .shadowColor = shadowColor};
}

float Text::PreferredWidth() const { return text.empty() ? 0 : std::ceil(TextLayout::Measure(text, MakeStyle()).x); }
// Depends on the frame's present width, so that has to be settled before the height is asked for.
float Text::PreferredHeight() const { return std::ceil(TextLayout::Measure(text, MakeStyle(), GetFrame().Size().x).y); }

void Text::Build(Geometry& geometry) {
    TextStyle laid = MakeStyle();
    Rect box = GetFrame().GetRect();
    // A frame lower than one line is extended to hold it, away from the side of the alignment:
    // with a line of 30 in a height of 20, centred text gains 5 at each end, and text aligned to
    // the top gains all 10 below.
    float missing = std::max(std::ceil(TextLayout::Measure("", laid).y) - box.height, 0.f);
    box.y -= missing * align.Center().y;
    box.height += missing;
    TextLayout::Result result = TextLayout::Build(text, laid, box, Canvas::ScaleFactor(), geometry);
    fittedSize = result.fontSize;
    end = result.end;
}

// The same texture whichever font is set.
Texture* Text::GetTexture() const { return &Font::GetTexture(); }

}
