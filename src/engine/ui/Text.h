#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/NamedStyle.h"

namespace Engine {

class Font;
struct TextStyle;

// Letters in a frame; see TextStyle for the members. It wraps and shrinks to stay inside, but the frame counts as at
// least one line high, and one without a width sets no limit. The styles are in data/styles/Text.json.
class Text : public Graphic {
    OBJECT(Text, Graphic)
public:
    Text();

    virtual const std::string& GetText() const { return text; }
    virtual void SetText(std::string_view value);

    Font& GetFont() const;
    void SetFont(Font* value);
    float FontSize() const { return size; }
    void SetFontSize(float value) { ChangeExtent(size, value); }
    float LineSpacing() const { return lineSpacing; }
    void SetLineSpacing(float value) { ChangeExtent(lineSpacing, value); }
    // A fraction from the lower left corner; in data a place, as "left" or "top-right".
    void SetAlign(Vector2 value);
    void SetWrap(bool value) { ChangeExtent(wrap, value); }
    void SetBestFit(bool value) { ChangeExtent(bestFit, value); }
    void SetRichText(bool value) { ChangeExtent(richText, value); }
    float Outline() const { return outline; }
    Color OutlineColor() const { return outlineColor; }
    void SetOutlineColor(Color value) { Change(outlineColor, value); }
    Color ShadowColor() const { return shadowColor; }
    void SetShadowColor(Color value) { Change(shadowColor, value); }

    // At its full size: on one line, and wrapped to the frame's width.
    float PreferredWidth() const;
    float PreferredHeight() const;
    // As it is shown: the size that fitted, and the point behind the last letter.
    float FittedFontSize() { return GetGeometry(), fittedSize; }
    Vector2 EndPoint() { return GetGeometry(), end; }

    void Measure(Axis axis) override { preferred[axis] = axis == AxisX ? PreferredWidth() : PreferredHeight(); }
    std::optional<LayoutSize> ContentSize(Axis axis) const override { return LayoutSize{.preferred = preferred[axis]}; }

protected:
    void Build(Geometry& geometry) override;
    Texture* GetTexture() const override;

private:
    TextStyle MakeStyle() const;
    void MarkExtentChanged();
    template <class Value> void ChangeExtent(Value& member, const Value& value) {
        if (Change(member, value)) MarkExtentChanged();
    }

    NamedStyle style{*this, "Text"};
    std::string text;
    Ref<Font> font;
    float size = 24, minSize = 12, lineSpacing = 1;
    Anchors align;
    bool wrap = true, truncate = false, bestFit = true, richText = true;
    float outline = 0;
    Vector2 shadow;
    Color outlineColor = Color::Black, shadowColor{0, 0, 0, 0.5f};

    Vector2 preferred, end;
    float fittedSize = 0;
};

}
