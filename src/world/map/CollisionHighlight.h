#pragma once

#include "engine/scene/Component.h"

class IMapObject;
class NodeArea;
namespace Engine {
class MeshRenderer;
class Sprite;
}

// Colours the cells under a dragged object, each by whether the object may stand on it. It draws with its object's
// mesh renderer, and must be awake before the map starts.
class CollisionHighlight : public Component {
    OBJECT(CollisionHighlight, Component)
public:
    // The mesh is a square of cells, whose rows run toward -x and whose columns toward -z. The footprint begins after
    // a margin, and is cut off at the other edge.
    static constexpr int MaxSize = 10, DepthBonusZone = 2;

    void ShowCollisions(IMapObject& object, const NodeArea& nodes);
    void HideCollisions();

private:
    template <class T> using PerVertex = std::array<T, MaxSize * MaxSize * 4>;

    void OnWake() override;
    void OnDragCellProgress(IMapObject& object, const NodeArea& nodes, bool) { ShowCollisions(object, nodes); }
    void RebuildHighlightMesh();
    void SetCell(int row, int column, Color color, const std::array<Vector2, 4>& pattern);
    void StartFade(bool visible);
    Routine LerpColors();
    bool StepColors();

    // In quarters: upper left, a footprint's corner; upper right, any other cell; lower left, a footprint of one cell.
    Ref<Sprite> pieces;
    Color normalColor, collisionColor;
    float lerpColorSpeed = 2;

    Ref<MeshRenderer> renderer;
    PerVertex<Color> currentColors, targetColors;
    PerVertex<Vector2> uvs;
    bool isVisible = false;
    RoutineHandle fade;
};
