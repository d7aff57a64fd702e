#pragma once

#include "engine/ui/PointerEvent.h"
#include "game_economy/mine/EntityMine.h"

namespace Engine {
class Image;
}
class UIMine;

// One tile of the mine's window: its block, with an edge wherever the neighbour isn't joined to it, and the dark over
// what hasn't been seen yet. A tap collects the ore that lies on it.
class UIMineTile : public Component, public IHoverHandler, public IClickHandler {
    OBJECT(UIMineTile, Component)
public:
    enum class HighlightType : uint8_t { Available, Unavailble, Center };

    static constexpr int Corners = 4;
    // By the shadow mask: the number of the piece for each corner, five bits each. The pieces 0 to 3 darken all but a
    // bite out of the corner; then come four for each corner: lit from its first side, both sides, its second, none.
    static const std::array<int, 256> Patterns;

    // The one under the finger.
    static inline Ref<UIMineTile> CurrentTile;

    const EntityMine::SharedTile& Target() const { return target; }
    void Init(const EntityMine::SharedTile& tile);
    void Deinit() { target = nullptr; }

    // All but the dark.
    void RefreshBlock();
    void RefreshMask();
    void RefreshOre();
    void RefreshShadowMask();

    void ShowHighlight(HighlightType type);
    void HideHightlight(bool instant);

    void OnPointerEnter(PointerEvent&) override { CurrentTile = this; }
    void OnPointerLeave(PointerEvent&) override;
    void OnPointerClick(PointerEvent&) override;

    void OnWake() override;

private:
    Routine Pulse(Color full);
    Routine FadeTo(Color wanted);
    Routine Fade();

    Ref<UIMine> Owner;
    std::vector<Ref<Image>> Images;  // the block, then its upper, right, lower, left edge
    Ref<Image> Damage, Ore;
    std::vector<Ref<Image>> ShadowParts;  // from the upper left corner clockwise
    Ref<Image> Highlight;
    Color HighlightCenter, HighlightAvailable, HighlightUnavailable;

    EntityMine::SharedTile target;
    std::array<Color, 3> highlightColors;  // by HighlightType
    RoutineHandle highlightRoutine;
};
