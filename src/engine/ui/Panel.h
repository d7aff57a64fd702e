#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/NamedStyle.h"

namespace Engine {

// An image that, without a sprite, is a rounded box drawn from measures. The border lies inside the frame, the lower
// edge and the shadow below it; the colour tints all of them. The styles are in data/styles/Panel.json.
class Panel : public Image {
    OBJECT(Panel, Image)
public:
    void SetStyle(std::string_view name);
    void SetFill(Color top, std::optional<Color> bottom = {});
    float Edge() const { return edge; }
    // From 0 to 1, for a button that is pressed.
    void SetEdgeClosed(float value) { Change(edgeClosed, value); }

protected:
    void BuildShape(Geometry& geometry) const override;

private:
    NamedStyle style{*this, "Panel"};
    Color fill;
    std::optional<Color> fillBottom;
    float radius = 0;  // below 1 it is a share of the shorter side
    float border = 0, edge = 0;
    float shadow = 0, shadowDrop = 0;  // how far it is blurred, and how far it lies below the edge
    Color borderColor, edgeColor = Color::Black, shadowColor{0, 0, 0, 0.3f};

    float edgeClosed = 0;
};

}
