#pragma once

#include "engine/draw/SpriteRenderer.h"
#include "world/map/Node.h"

// Lays a picture flat over rectangles of the ground when it starts: lawns, paving. It takes no taps and no cells.
class GroundCover : public Component {
    OBJECT(GroundCover, Component)
private:
    void OnStart() override;
    void CoverRegions(Vector3 centre, int width, int depth);
    void Cover(Rect area);

    std::vector<Rect> areas;           // in the world's x and z
    std::vector<Node::Tag> regionsOf;  // and the map's regions with these tags, so that the two can't disagree
    float overhang = 0;                // beyond each side
    Ref<Sprite> sprite;                // seen from above, with its pivot in the middle
    SpriteDrawMode drawMode = SpriteDrawMode::Tiled;
    int sortingOrder = 0;  // in the ground's layer
};
